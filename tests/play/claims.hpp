#pragma once

#include "tests/play/game.hpp"

// Takes the reward of the task on the display, and puts away the window of a new level that it may bring.
inline void claimMainTask(Game& game)
{
    game.tapThrough({"Button_mainTaskTips"});
    if (game.shows("Image_levelUp/Button_close"))
        game.tapThrough({"Image_levelUp/Button_close"});
}
