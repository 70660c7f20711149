// Which alliance holds a fort, and who is its castellan. A fort's bonuses count for all members, those of its
// buff for the castellan.
#pragma once

#include "data/config/map.hpp"
#include "realm/player.hpp"

namespace realm::alliance {

struct HeldFort
{
    const FortRow* row = nullptr; // never null
    std::int64_t castellan = 0;
    Millis coolsUntil{0}; // no other can be appointed before
};

[[nodiscard]] std::vector<HeldFort> fortsOf(const World& world, std::int64_t id);
// 0 for none.
[[nodiscard]] std::int64_t holderOf(const World& world, FortId fort);
// Neither in its ring nor in all does the alliance hold as many as it may.
[[nodiscard]] bool hasRoomFor(const World& world, std::int64_t id, const FortRow& fort);
// From whoever has held it, and without a castellan; to 0, it is nobody's.
void handFortTo(World& world, FortId fort, std::int64_t id);

// A hook: afterwards. Either alliance may be 0.
struct FortHandedOver
{
    void (*hear)(World&, const FortRow&, std::int64_t from, std::int64_t to);
};

} // namespace realm::alliance
