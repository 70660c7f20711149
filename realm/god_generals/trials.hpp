// What the files of the trials share. An alliance opens a trial at one of its forts, and its members march
// against the god-general, layer by layer.
#pragma once

#include "realm/god_generals/friendship.hpp"
#include "realm/player.hpp"

namespace realm::gods {

inline constexpr Millis TRIAL_LASTS = 8h; // unless its god-general or its fort falls
inline constexpr int ATTEMPTS = 5;        // of each lord in a trial
inline constexpr double BONUS_OF_A_KILL = 0.05;

struct Trial
{
    std::int64_t id = 0;
    std::int64_t allianceId = 0;
    const FortRow* fort = nullptr;      // never null
    const GodGeneralRow* god = nullptr; // as he was when it began; never null
    Millis ends{0};                     // at the latest
    int kills = 0;
    std::int64_t hp = 0;
    bool isOver = false;

    [[nodiscard]] Millis opened() const { return ends - TRIAL_LASTS; }
    [[nodiscard]] int layer() const { return std::min(kills + 1, god->bossnum); }
    [[nodiscard]] double bonus() const { return kills * BONUS_OF_A_KILL; }
};

struct Challenger
{
    std::int64_t lord = 0;
    std::int64_t damage = 0;
    int attempts = 0;
    Millis restsUntil{0};
};

// The one that runs or, if it `isOver`, the last that did.
[[nodiscard]] std::optional<Trial> trialOf(const World& world, std::int64_t allianceId, int herotype,
                                           bool isOver = false);
[[nodiscard]] std::optional<Trial> trialAt(const World& world, const FortRow& fort, std::int64_t allianceId);
// The one that his alliance fights there. Refuses where there is none.
Trial requireTrial(const Player& member, Tile place);
void keep(const World& world, const Trial& trial);
// Mails its ranks their rewards.
void end(World& world, Trial trial);

// Who has struck, the best first.
[[nodiscard]] std::vector<Challenger> standingsOf(const World& world, const Trial& trial);
[[nodiscard]] Challenger challengerOf(const Player& player, const Trial& trial);
void keep(const World& world, const Trial& trial, const Challenger& who);

} // namespace realm::gods
