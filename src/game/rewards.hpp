// How a player sees what he has won, on whatever scene there is. None of it changes the record.
#pragma once

#include "data/config/items.hpp"

#include <functional>
#include <string_view>

// --- Items stand in the middle, one after the other; a tap goes on to the next ---
// What comes while others are shown waits its turn, also over a change of the scene. The model, which knows
// no screen, raises ItemsReceived for this.
struct RewardShow
{
    bool needColorLayer = true; // false: the scene around the item takes taps as usual
    // Once, when nothing is left to show or something flies into the bag. A later one takes its place. It may
    // outlive the screen that gave it.
    std::function<void()> then{};
};
void getItemAnim(const ItemAmounts& items, RewardShow show = {});

// --- Items rise and fly into the bag; nothing is seen on scenes without one ---
void packageAni(std::string_view picture, std::int64_t count);
// One every half second.
void playPackMoveToBackAni(const ItemAmounts& items);

// Both wait for a scene of the game. While this is on they take any, as the gallery needs.
void showRewardsOnAnyScene(bool on);

// --- A banner above everything, with one of the ALL_COMMON_… pictures of actors/effects.hpp ---
void showCommonAnimation(std::string_view picture);
// That of a victory, or a broken shield.
void showBattleResult(bool won);
[[nodiscard]] bool isBattleResultShown();
