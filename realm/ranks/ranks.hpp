// Rankings are read from what lords have and have done, whenever somebody asks. A feature adds its kind:
//
//     std::vector<RankItem> rankCentres(const Player& asker)
//     {
//         std::vector<RankItem> items;
//         for (const auto& [lord, level] : standingsOf(asker.world(), centreLevel))
//             items.push_back(rankItem(nameOf(lord), levelOf(lord), powerOf(lord), level, lord.id()));
//         return items;
//     }
//     .hooks = {RankKind{rankView::CITY_LEVEL, rankCentres}},
#pragma once

#include "data/rank_kinds.hpp"
#include "realm/deeds.hpp"

namespace realm {

// The values of one row, in the order of its kind.
using RankItem = std::vector<std::string>;
[[nodiscard]] RankItem rankItem(const auto&... values)
{
    return {concat(values)...};
}

// A hook. A kind that nobody brings has an empty list.
struct RankKind
{
    int typeId;
    std::vector<RankItem> (*items)(const Player& asker); // the best first

    [[nodiscard]] int key() const { return typeId; }
};

struct Standing
{
    Player lord;
    std::int64_t score = 0;
};

} // namespace realm
