// Which features are open to a lord, and what waits for him behind their buttons. Both are told at the entry,
// and again where they differ after a change of the lord. A feature says what is its own:
//
//     .hooks = {Opens{OpenButtonID_Ranking, [](const Player& player) { return centreLevel(player) >= 5; }},
//               TipState{[](const Player& player, JsonWriter& tips) { tips.member("monthSign", …); }}},
//
// Where time alone changes an answer, the feature's timer calls player.changed().
#pragma once

#include "data/feature_buttons.hpp"
#include "realm/player.hpp"

namespace realm {

// For good: what a task has earned.
void openButton(const Player& player, OpenButtonID feature);
[[nodiscard]] bool hasEarned(const Player& player, OpenButtonID feature);
// Refuses until then.
void requireEarned(const Player& player, OpenButtonID feature);

// Open for as long as the function says so.
struct Opens
{
    OpenButtonID feature;
    bool (*isOpen)(const Player&);
};

// Writes the feature's members of UPDATE_STATE, all of them every time.
struct TipState
{
    void (*write)(const Player&, JsonWriter& tips);
};

} // namespace realm
