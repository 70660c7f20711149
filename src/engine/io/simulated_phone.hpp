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

    // By method; one without an answer gives an empty text. Tests change both as they like.
    std::map<std::string, std::string, std::less<>> answers;
    std::map<std::string, Report, std::less<>> reports;
    std::vector<std::pair<std::string, std::string>> calls; // methods with what they were handed

    SimulatedPhone();
};
