// The list of all that works for or against a lord. Its first tab is the lord's own; the others are empty
// until a feature fills them:
//
//     .hooks = {BuffTab{WholeBuffKind::NEWWHOLEBUFF_FORT, writeFortBonuses}},
#pragma once

#include "data/config/boosts.hpp"
#include "realm/player.hpp"

namespace realm {

struct BuffTab
{
    WholeBuffKind kind;
    void (*write)(const Player&, JsonWriter& reply); // its members of ALLIANCEWHOLEBUFF

    [[nodiscard]] int key() const { return int(kind); }
};

// After a purchase: if it was made in that list, the list shows what it has brought.
void refreshBuffList(const Player& player, const Json& purchase);

} // namespace realm
