// Plays the game from a shell: reads commands from standard input and answers each with one line, `ok …` or
// `error …`. The game goes on while it waits for the next one.
#pragma once

#include "start/client.hpp"

class Window;

// What a new player taps, from the login screen on, and what can be tapped once the clouds have parted.
inline constexpr std::string_view WAY_INTO_THE_CITY[] = {"Button_fastRegister", "Button_begin", "c2",
                                                         "enterGame"};
inline constexpr std::string_view SIGN_OF_THE_CITY = "buildBtn/Button_open";
// One of these may greet him there, and lie over it until it is closed.
inline constexpr std::string_view GREETINGS[] = {
    "sevenDaysPoster/Button_close",     "NewPushBackLayer/Button_close", "packageShowView/Button_close",
    "NewActivityWealView/Button_close", "promotionView/Button_close",    "Layer_cross_city/Button_close"};

// What lies beyond the client.
struct Backstage
{
    std::function<void(Millis)> pass; // moves all clocks forward
    // Set-up commands for the realm inside the game, if it has one. Gives what went wrong.
    std::function<std::string(PlayerId, std::string_view commands)> setUp{};
    std::string setUpHelp{};
};

// Ends with `quit`, with the end of the input, or with the game.
void drive(Client& client, Window& window, Backstage backstage);
