// What coach and market hold for the lord.
#include "data/player/deliveries.hpp"

#include "data/item_amounts.hpp"
#include "model/reconnect.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

DeliveriesPart& deliveries(Session& session)
{
    return session.user.get<DeliveriesPart>();
}

ItemAmounts loadsIn(const Content& c)
{
    ItemAmounts loads;
    for (const Json load : c["list"])
        if (const ItemId item(load["itemId"].toInt()); item)
            loads.emplace_back(item, load["num"].toInt());
    return loads;
}

// Only a coach's has a list.
void takeCoachYield(Session& session, const Content& c)
{
    if (isList(c["list"]))
        deliveries(session).coachresdata = loadsIn(c);
}

// What waits of each of these; other goods stay.
void takeTradeGoods(Session& session, const Content& c)
{
    ItemAmounts& goods = deliveries(session).tradingRes;
    for (std::size_t i = 0; i < c["keys"].size(); ++i) {
        const ItemId item(c["keys"].at(i).toInt());
        std::erase_if(goods, [item](const auto& known) { return known.first == item; });
        addTo(goods, {{item, c["vals"].at(i).toInt()}});
    }
}

const ForgottenOnReconnect loads(deliveries);

const Handles goods({
    {MsgCode::CITY_RESOURCE_INFO, takeCoachYield},
    {MsgCode::NEWCOACHRES_INFO, [](Session& s, const Content& c) { deliveries(s).resInfo = loadsIn(c); }},
    {MsgCode::GET_NEWCOACHRES, [](Session& s, const Content&) { deliveries(s).resInfo.clear(); }},
    {MsgCode::MSG_TRADING_FINISH, takeTradeGoods},
    {MsgCode::MSG_GET_TRADING_RES, [](Session& s, const Content&) { deliveries(s).tradingRes.clear(); }},
});

} // namespace
