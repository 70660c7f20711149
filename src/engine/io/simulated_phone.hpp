// A phone that exists only in memory, to play a phone's build on a desktop and to test it: questions have
// fixed answers, and what a player would do in another app succeeds at once.
#pragma once

#include "engine/io/native_bridge.hpp"

#include <map>

class SimulatedPhone : public NativeSide
{
public:
    struct Report
    {
        std::string callback;
        std::string json;
    };

    std::optional<std::string> call(std::string_view method, std::string_view json) override;

    // By method; one without an answer gives an empty text. Tests change both as they like: a report for a
    // payment takes the place of its success.
    std::map<std::string, std::string, std::less<>> answers;
    std::map<std::string, Report, std::less<>> reports;
    std::vector<std::pair<std::string, std::string>> calls; // methods with what they were handed

    // Stands for the publishing channel's server, which tells the pay server of a payment by itself.
    std::function<void(std::string_view order, std::string_view receipt)> channelIsPaid;

    SimulatedPhone();
    // The app becomes the edition that signs in with QQ.
    void installQQEdition();

    // The phone's own time goes on, whether the game runs or not: what is due is announced.
    void advance(Millis now);
    std::vector<std::string> announced; // titles of notifications

private:
    struct Notification
    {
        std::string title;
        Millis due;
    };

    void keepNotifications(std::string_view method, const Json& request);
    void actAsQQGroups(std::string_view method, const Json& request);
    void actAsStore(std::string_view method, const Json& request);
    void pay(int payMode, const Json& request);

    std::map<std::string, std::string> unfinished_; // reports of payments, by their details
    std::map<std::string, Notification> pending_;
    std::map<std::string, std::string> groups_; // their names, by alliance
    Millis now_{0};
};
