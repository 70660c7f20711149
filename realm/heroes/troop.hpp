// A lord's troop of heroes: one march without soldiers, which waits wherever its work has ended. troop.cpp
// moves it, digs.cpp and city_tasks.cpp bring its work.
#pragma once

#include "data/map/marches.hpp"
#include "realm/goods.hpp"
#include "realm/war/marches.hpp"

namespace realm::heroes {

// A troop's status as a march is the action that its client knows.
[[nodiscard]] constexpr MarchStatus statusOf(HeroTroopAction action)
{
    return MarchStatus(int(action));
}
[[nodiscard]] war::MarchKind troopKind(HeroTroopAction action, war::MarchKind::Way way,
                                       void (*timeIsUp)(Player&, war::March&) = nullptr);

// A hook: what a troop can be sent to do.
struct TroopWork
{
    HeroTroopAction action;
    // Refuses what can't be done at the troop's target, and gives the energy that is paid ahead. It is asked
    // when the troop leaves, and again when it arrives.
    std::int64_t (*price)(const Player&, const war::March&);
    void (*begin)(const Player&, war::March&);

    [[nodiscard]] int key() const { return action; }
};

// What the plate above a lord's heroes tells of him.
void writeOwner(const Player& lord, JsonWriter& line);

[[nodiscard]] std::optional<war::March> troopOf(const Player& player);
[[nodiscard]] std::optional<war::March> troopThat(const Player& player, HeroTroopAction does);

// Where it stands; refuses as its work does.
void setToWork(const Player& player, war::March& troop, HeroTroopAction action);
void work(const Player& player, war::March& troop, HeroTroopAction action, Millis time);
// The energy that it hasn't used goes back to its lord.
void standBy(const Player& player, war::March& troop);

// Loot is the lord's at once. A list for each work remembers it until that work begins anew.
void giveLoot(const Player& player, HeroTroopAction action, const ItemAmounts& loot);
[[nodiscard]] ItemAmounts lootOf(const Player& player, HeroTroopAction action);
void forgetLoot(const Player& player, HeroTroopAction action);

} // namespace realm::heroes
