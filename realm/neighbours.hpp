// The lords without accounts who live around the first city. They play no city: once a day, set-up commands
// lift them to about the level of the people. All that others can see or feel they do through World::act.
//
//     .hooks = {Lift{[](int level) { return concat("vip ", level / 4); }},
//               Habit{.name = "help", .turn = askForHelp, .answers = "askHelp", .answer = helpPerson}},
#pragma once

#include "realm/player.hpp"

namespace realm {

[[nodiscard]] bool isNeighbour(const Player& player);
// The hero whose head stands for him; none for a person.
[[nodiscard]] HeroId faceOfNeighbour(const Player& player);
// Not while the device sleeps with the game open: nobody could answer what neighbours do, and a whole night of
// their turns at once would keep the player waiting in the morning.
[[nodiscard]] bool isSomebodyThere(const World& world);
// The nearest to the first city first.
[[nodiscard]] std::vector<Player> neighboursOf(World& world);

// A hook: the set-up commands, parted by ";", that give a neighbour whose town centre has that level what a
// feature adds. They run every day, so they must bear repeating.
struct Lift
{
    std::string (*commands)(int level);
};

// A hook: what neighbours do. Either function may be refused, and then nothing has happened.
struct Habit
{
    std::string_view name; // as timers know it: it never changes
    // Each minute one neighbour follows one habit, all of them in turn, while a person is signed in.
    void (*turn)(Player& neighbour) = nullptr;
    // Within a minute of a person's deed of that kind; once, however often it was done meanwhile.
    std::string_view answers{};
    void (*answer)(Player& person) = nullptr;

    [[nodiscard]] std::string_view key() const { return name; }
};

} // namespace realm
