// What archaeology brings and the atlas makes. It has a bag of its own, to which goods.hpp leads. Materials
// lie there in stacks; what can be worn lies piece by piece, since each has its own place and magic.
#pragma once

#include "data/config/map.hpp"
#include "data/player/items.hpp"
#include "realm/goods.hpp"

namespace realm::gear {

struct Find
{
    std::int64_t uid = 0;
    const ItemRow* item = nullptr; // never null
    std::int64_t count = 1;
    int place = FIND_IN_BAG;
    int slot = 0; // of a hero item in use, from 1
    int holes = 0;
    std::vector<Attribute> magic{};
    std::vector<Attribute> rolled{}; // waits for its confirmation

    [[nodiscard]] bool isWorn() const { return place == FIND_WORN; }
};

[[nodiscard]] std::vector<Find> findsOf(const Player& player);
// By the uid that a client names. Refuses one that isn't this lord's.
[[nodiscard]] Find findNamed(const Player& player, const Json& uid);
// Tells nobody.
void keep(const Player& player, const Find& find);
void discard(const Player& player, const Find& find, Process process);
[[nodiscard]] std::vector<JsonWriter> describe(const std::vector<Attribute>& attributes);

// What was in its place is taken off. Only hero items need a slot.
void wear(const Player& player, Find find, int slot = 0);

[[nodiscard]] bool hasToolFor(const Player& player, const LandRow& land);

// For goods.cpp: what is worn can't be spent.
[[nodiscard]] std::int64_t countUnworn(const Player& player, ItemId item);
void addFinds(const Player& player, ItemId item, std::int64_t change, Process process);

} // namespace realm::gear
