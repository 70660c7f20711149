// The products that are on sale for money, and the lord's cards.
#include "data/player/recharge.hpp"
#include "model/session.hpp"

namespace {

void recharge(Session& session, const Content& c)
{
    if (!isList(c["list"]))
        return;
    auto& products = session.user.get<RechargePart>().recharge;
    products.clear();
    for (const Json record : c["list"])
        if (const RechargeData product(record); product.id != 0)
            products[product.id] = product;
}

void monthInfo(Session& session, const Content& c)
{
    if (!isList(c["list"]))
        return;
    auto& cards = session.user.get<RechargePart>().monthWeekInfos;
    cards.clear();
    for (const Json record : c["list"])
        if (const MonthWeekData card(record); card.id != 0)
            cards.push_back(card);
}

void updateMonthInfo(Session& session, const Content& c)
{
    auto& cards = session.user.get<RechargePart>().monthWeekInfos;
    const auto held = std::ranges::find(cards, c["id"].toInt(), &MonthWeekData::id);
    if (held != cards.end())
        *held = MonthWeekData(c);
}

const Handles purchases({
    {MsgCode::RECHARGE, recharge},
    {MsgCode::CHECK_MONTH, monthInfo},
    {MsgCode::UPDATE_MONTH, updateMonthInfo},
});

} // namespace
