// Questions and messages that stand above everything else. A dialog answers once: from its first tap on it
// takes no other. Inside a screen call the screen's own functions of these names, whose dialogs close with
// it.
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

struct DialogLook
{
    std::string_view confirm{}; // titles of the buttons; by default "Yes" and "No"
    std::string_view cancel{};
    bool oneButton = false;   // nothing to choose, as always when nobody waits for an answer
    bool closeButton = false; // one in the corner, which answers nothing
    bool warns = false;       // its text is red
};

Screen& showMessageDialog(std::string_view text, OnAnswer answer, const DialogLook& look = {});
// Only tells something.
Screen& showTipsMessageDialog(std::string_view text);
// After a lost connection.
Screen& reconnectDialog(std::string_view text, OnAnswer answer);
Screen& removeStrongHoldDialog(std::string_view text, OnAnswer answer);
Screen& removeAllianceTechCoolDownDialog(std::string_view text, OnAnswer answer);

// What diamonds are spent on decides the words of the question.
enum class Spending
{
    Usual,
    Collecting,
    CardDraw
};
// Asks before diamonds are spent. What costs nothing goes on at once; without a known price nothing happens.
// The dialog is nullptr when there is nothing to ask.
Screen* confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then,
                        Spending kind = Spending::Usual);

// Asks for a number from 1 to `highest`.
Screen& showMessageDialogSelectNum(int highest, std::function<void(int)> then, const DialogLook& look = {});
