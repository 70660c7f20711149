#include "realm/activities/prize_tables.hpp"

#include "net/codes.hpp"
#include "realm/goods.hpp"

namespace realm::calendar {
namespace {

void showPrizes(Player& player, const Json& content)
{
    const std::int64_t type = content["type"].toInt();
    JsonWriter award;
    if (const PrizeTable* const table = findHook<PrizeTable>(type))
        for (const ActivityPrizeRow* const prize : table->rows(player.config()))
            award.member(concat(prize->first), JsonWriter()
                                                   .member("bg", prize->first)
                                                   .member("ed", prize->last)
                                                   .member("rw", asPairs(prize->items)));
    player.send(
        MsgCode::CROSS_SEVER_REWARD,
        JsonWriter().member("type", type).member("stp", content["stp"].toInt()).member("award", award));
}

const Feature feature({.name = "prize tables", .requests = {{MsgCode::CROSS_SEVER_REWARD, showPrizes}}});

} // namespace
} // namespace realm::calendar
