// Questions and messages that stand above everything else. A dialog answers once: from its first tap on it
// takes no other. It closes with the screen whose button led to it, or else with the scene; those that an
// answer or a timer leads to are opened by the screen's own functions of these names, and close with it too.
// Where the reason for a question may pass while it is open, name the condition:
//
//     confirmDiamonds(price, [id] { … }, [id] { return isStillWaiting(id); });
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

class Screen;

enum class Choice
{
    Ok,
    Close
};
using OnAnswer = std::function<void(Choice)>;
// Asked whenever data has changed; the dialog closes as soon as it no longer holds, and answers nothing.
using AsLongAs = std::function<bool()>;

struct DialogSetup
{
    std::string_view confirm{}; // titles of the buttons; by default "Yes" and "No"
    std::string_view cancel{};
    bool oneButton = false;   // nothing to choose, as always when nobody waits for an answer
    bool closeButton = false; // one in the corner, which answers nothing
    bool warns = false;       // its text is red
    AsLongAs asLongAs{};
};

Screen& showMessageDialog(std::string_view text, OnAnswer answer, const DialogSetup& setup = {});
// For what only a "Yes" leads on from.
Screen& confirm(std::string_view text, std::function<void()> then, AsLongAs asLongAs = {});
// Only tells something.
Screen& showTipsMessageDialog(std::string_view text);
// After a lost connection.
Screen& reconnectDialog(std::string_view text, OnAnswer answer);
// Like confirm(), with looks of their own.
Screen& removeStrongHoldDialog(std::string_view text, std::function<void()> then);
Screen& removeAllianceTechCoolDownDialog(std::string_view text, std::function<void()> then,
                                         AsLongAs asLongAs);

// What diamonds are spent on decides the words of the question.
enum class Spending
{
    Usual,
    Collecting,
    CardDraw
};
// Asks before diamonds are spent. What costs nothing goes on at once; without a known price nothing happens.
// The dialog is nullptr when there is nothing to ask.
Screen* confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then, AsLongAs asLongAs = {},
                        Spending kind = Spending::Usual);
// The same for a price that changes with time, stores or workers. The question follows when it rises, and
// closes when there is none any more.
using PriceNow = std::function<std::optional<std::int64_t>()>;
Screen* confirmPrice(const PriceNow& price, std::function<void()> then);

// Asks for a number from 1 to `highest`.
Screen& showMessageDialogSelectNum(int highest, std::function<void(int)> then, const DialogSetup& setup = {});
