// Who holds a place, and what comes of attacking it. `fight` reckons a battle; here it is booked. A feature
// says of its kind of point who may attack it, who defends it and what its fall brings:
//
//     .hooks = {war::Target{POINT_FORT, FightKind::Fort, checkFort, wavesOf, takeFort}},
#pragma once

#include "realm/war/marches.hpp"
#include "realm/war/reports.hpp"

namespace realm::war {

struct Target
{
    PointType type;
    FightKind ground;
    // Refuses, or names the lord against whom an attack goes: 0 for none.
    std::int64_t (*check)(const Player& attacker, const Cell&);
    // Who holds it, without the marches that stay there.
    Party (*garrison)(World&, const Cell&);
    // It has fallen to the lord. Gives the loot, of which so much load finds room.
    ItemAmounts (*fall)(const Player& victor, const Cell&, std::int64_t room);
    // In place of one battle and `fall`, for what takes several. The marches turn home afterwards.
    void (*storm)(const Player& leader, std::span<March> attackers) = nullptr;
    // The lord's side holds it, so that his soldiers may stay there.
    bool (*isOurs)(const Player&, const Cell&) = nullptr;
    int map = HOME_MAP;

    [[nodiscard]] int key() const { return keyOf(type, map); }
};
[[nodiscard]] bool isOurs(const Player& player, const Cell& cell);

// What a lord fights with on the map of his connection.
[[nodiscard]] Properties propertiesAtWar(const Player& lord);
// The stones that these soldiers break from a wall.
[[nodiscard]] std::int64_t blowsOf(const Config& config, std::span<const March> attackers);

// On each map.
[[nodiscard]] std::int64_t mostLandsOf(const Player& player);

// Neither one lord, nor bound to each other.
[[nodiscard]] bool areEnemies(const Player& player, std::int64_t other);
void requireEnemy(const Player& player, std::int64_t other);

// The lord of the first hostile march that stays there; 0 for none.
[[nodiscard]] std::int64_t enemyStayingAt(const Player& player, Place place);

// With his properties and these heroes' skills, and without soldiers yet.
[[nodiscard]] Party partyOf(const Player& lord, std::vector<ServantData> heroes = {});
[[nodiscard]] Party partyOf(World& world, const March& march);
// What its soldiers strike with at once, with all that raises their attack.
[[nodiscard]] double attackOf(const Config& config, const Party& party);
// So many of that tier, mixed from the lines.
[[nodiscard]] Party wildParty(std::string name, Tile tile, int level, std::int64_t count);

// Whom that lord would meet there, the holder first; scouts count the same. What has come to a tile is
// defended in place of the tile. Empty where there is nothing to fight for.
[[nodiscard]] std::vector<Party> defendersAt(const Player& attacker, const Cell& cell);
// How many of them belong to no lord.
[[nodiscard]] std::int64_t wildDefendersAt(const Player& attacker, Place place);

// Fights it out and books the losses. The attackers' marches are changed but not saved; beaten defenders turn
// home. The caller adds the loot and then calls `conclude`.
[[nodiscard]] BattleReport battle(World& world, std::span<March> attackers, std::vector<Party> defenders,
                                  FightKind ground);
// The same with parties of the caller's: one for each march, and then any that belong to no lord.
[[nodiscard]] BattleReport battle(World& world, std::span<March> attackers, std::vector<Party> parties,
                                  std::vector<Party> defenders, FightKind ground);
// As it comes out of a fight in which nobody falls.
[[nodiscard]] Member unharmed(Party party);
// Counts the deeds, and tells whoever hears of war.
void conclude(World& world, const BattleReport& battle);

// All that an attack on a Target does on arrival, for one march or a rally's: they share the loot by their
// room, and turn home.
void assault(const Player& leader, std::span<March> attackers);
// It stays on a throne as a march of its own, also when a `storm` has just taken that.
void standGuard(World& world, March& march);

} // namespace realm::war
