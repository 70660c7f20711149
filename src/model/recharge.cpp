// The products that are on sale for money, and the lord's cards.
#include "data/player/recharge.hpp"
#include "data/texts.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "net/stores.hpp"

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

void openStores(Session& session, const Content& c)
{
    if (!isList(c["pay"]))
        return;
    RechargePart& part = session.user.get<RechargePart>();
    part.paymentIOSChanels.clear();
    part.paymentAndroidChanels.clear();
    for (const Json store : c["pay"]) {
        if (store["state"].toInt() != 1)
            continue;
        if (store["type"].toInt() == STORES_OF_IOS)
            part.paymentIOSChanels.insert(int(store["chanel"].toInt()));
        else if (store["type"].toInt() == STORES_OF_ANDROID)
            part.paymentAndroidChanels.insert(int(store["chanel"].toInt()));
    }
}

void takeChinesePrices(Session& session, const Content&)
{
    if (texts().language() != "hans")
        return;
    auto& prices = session.user.get<RechargePart>().iaplocalize;
    prices.clear();
    for (const int yuan : {6, 30, 68, 128, 328, 648, 18, 198, 3, 1})
        prices.emplace(concat("shop.diamond", prices.size() + 1), concat("￥", yuan, ".00"));
}

// By the `select` of a request.
MonthWeekData::Kind kindOfTab(std::int64_t select)
{
    using enum MonthWeekData::Kind;
    return select == 1 ? Month : select == 2 ? Week : HalfMonth;
}

// A server may list the cards of the asked tab alone: those of the others stay as they were told.
void monthInfo(Session& session, const Content& c)
{
    if (!isList(c["list"]))
        return;
    std::vector<MonthWeekData> listed;
    for (const Json record : c["list"])
        if (const MonthWeekData card(record); card.id != 0)
            listed.push_back(card);
    auto& cards = session.user.get<RechargePart>().monthWeekInfos;
    std::erase_if(cards, [&listed, asked = kindOfTab(c["select"].toInt())](const MonthWeekData& card) {
        return card.type == asked || std::ranges::count(listed, card.type, &MonthWeekData::type) > 0;
    });
    std::ranges::move(listed, std::back_inserter(cards));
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
    {MsgCode::RECHARGE, openStores},
    {MsgCode::ROLE_INFO, takeChinesePrices},
    {MsgCode::CHECK_MONTH, monthInfo},
    {MsgCode::UPDATE_MONTH, updateMonthInfo},
});

} // namespace
