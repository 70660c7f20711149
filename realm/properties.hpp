// What research, heroes, gear and boosts improve for a lord.
#pragma once

#include "realm/player.hpp"

namespace realm {

// The sum of what all features grant, as far as it may go.
[[nodiscard]] Properties propertiesOf(const Player& player);

// Whatever alters what a feature grants does it in here: what has grown so far keeps its old rate, and the
// client hears of the new ones.
void changeProperties(const Player& player, const std::function<void()>& change);
void changeProperties(std::span<const Player> lords, const std::function<void()>& change);

// A hook, for what grows at a rate that properties set.
struct GrowsByProperties
{
    void (*bank)(const Player&); // sets down what has grown, before they change
    void (*tell)(const Player&); // the new rate, afterwards
};

} // namespace realm
