// What a lord owns and is worth. The server tells new amounts, never differences, and what has changed them:
// some of these changes are worth a word.
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "model/cross_war.hpp"
#include "model/domain.hpp"
#include "model/events.hpp"
#include "model/reconnect.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "net/process.hpp"
#include "rules/properties.hpp"

#include <algorithm>
#include <limits>

namespace {

// These causes are worth a word, each in its way. Only other servers than the realm send those without names.
using Causes = std::initializer_list<Process>;
constexpr Causes GIVES_RESOURCE{Process::ItemUsed, Process{146}, Process{176}};
constexpr Causes FINDS_RESOURCE{Process::DugUp};
constexpr Causes GIVES_ALL_RESOURCES{Process{57}};
constexpr Causes SHOWS_DIAMONDS{Process::ItemUsed, Process::Forged};
constexpr Causes FINDS_DIAMONDS{Process::DugUp, Process{59}, Process{176}};
constexpr Causes GIVES_EXPERIENCE{Process::DugUp, Process::Reward};
constexpr Causes GIVES_ENERGY{Process{3}, Process::ItemUsed};

bool isOneOf(const Content& c, Causes causes)
{
    return std::ranges::find(causes, causeOf(c)) != causes.end();
}

void tell(Session& session, std::string text)
{
    session.signals.raise(ShortNews{std::move(text)});
}

// --- Resources and diamonds ---

void updateResource(Session& session, const Content& c)
{
    const Resource& resource = *findResource(&Resource::update, c.code());
    std::int64_t& owned = session.user.wealth.stock.*resource.amount;
    const std::int64_t before = owned;
    take(c["value"], owned);
    const std::int64_t gain = owned - before;
    if (gain <= 0)
        return;
    if (isOneOf(c, GIVES_RESOURCE))
        tell(session, concat("+ ", tr(resource.name), ' ', numberText(gain)));
    else if (isOneOf(c, FINDS_RESOURCE))
        tell(session, concat(tr(resource.name), " x ", numberText(gain)));
}

void updateAllResources(Session& session, const Content& c)
{
    Stock& owned = session.user.wealth.stock;
    const Stock before = owned;
    take(c, owned);
    Stock gain; // one may have fallen meanwhile, as soldiers eat
    for (const Resource& resource : RESOURCES)
        gain.*resource.amount = std::max<std::int64_t>(owned.*resource.amount - before.*resource.amount, 0);
    if (isOneOf(c, GIVES_ALL_RESOURCES) && gain != Stock())
        session.signals.raise(StockReceived{gain});
}

void updateGem(Session& session, const Content& c)
{
    std::int64_t& owned = session.user.wealth.diamond;
    const std::int64_t before = owned;
    take(c["value"], owned);
    const std::int64_t gain = owned - before;
    if (gain <= 0)
        return;
    if (isOneOf(c, SHOWS_DIAMONDS))
        session.signals.raise(ItemsReceived{{{DIAMOND_GET, gain}}});
    else if (isOneOf(c, FINDS_DIAMONDS))
        tell(session, concat(tr("DIAMOND"), " x ", numberText(gain)));
}

// --- Energy ---

EndTime nextEnergy(const Session& session)
{
    return {session.device.clock, energyRecoveryTime(session.config, session.user.lord.propertyValue)};
}

void updatePower(Session& session, const Content& c)
{
    WealthPart& wealth = session.user.wealth;
    const int before = wealth.currentPower;
    const bool wasFull = before >= wealth.maxPower;
    take(c["value"], wealth.currentPower);
    take(c["maxPower"], wealth.maxPower);
    const int gain = wealth.currentPower - before;
    if (wealth.currentPower >= wealth.maxPower)
        wealth.recover = {};
    else if (wasFull || (isOneOf(c, {Process::Recovered}) && gain == 1))
        wealth.recover = nextEnergy(session);
    if (gain > 0 && isOneOf(c, GIVES_ENERGY))
        tell(session, concat(tr("FRESHMEATSUBCELL_ENERGY"), " + ", gain));
}

// Some servers tell of a sale with its answer alone.
void buyPower(Session& session, const Content& c)
{
    take(c["power"], session.user.wealth.currentPower);
    take(c["maxPower"], session.user.wealth.maxPower);
}

// --- Rank and renown ---

void updateExp(Session& session, const Content& c)
{
    LordPart& lord = session.user.lord;
    const std::int64_t before = lord.exp;
    const int levelBefore = lord.lv;
    take(c["exp"], lord.exp);
    take(c["level"], lord.lv);
    if (lord.exp > before && isOneOf(c, GIVES_EXPERIENCE))
        tell(session, concat(tr("EXPEEIENCE"), " x ", numberText(lord.exp - before)));
    if (lord.lv == levelBefore)
        return;
    session.signals.raise(LevelReached{LevelReached::Lord, lord.lv});
    session.signals.raise(LordReported{LordReported::LevelChanged});
}

void updateVipInfo(Session& session, const Content& c)
{
    constexpr Millis CLOCKS_DIFFER = 5s; // what is left, as both sides see it
    const Clock& clock = session.device.clock;
    VipPart& vip = session.user.vip;
    const VipPart before = vip;
    take(c["level"], vip.vip);
    take(c["todayExp"], vip.todayExp);
    take(c["vipExp"], vip.vipExp);
    if (c.has("vipTime"))
        vip.vipTime = endInMillis(c["vipTime"], clock);

    if (vip.todayExp > before.todayExp)
        tell(session, concat(tr("VIP_POINTS"), " + ", vip.todayExp - before.todayExp));
    if (vip.vipTime.left(clock) > before.vipTime.left(clock) + CLOCKS_DIFFER)
        tell(session, tr(before.vipTime.over(clock) ? "VIP_BUY_SUCCEED"_key : "VIP_TIME_EXTEND"_key));
    if (vip.vip > before.vip)
        session.signals.raise(LevelReached{LevelReached::Vip, vip.vip});
}

void updateProperties(Session& session, const Content& c)
{
    auto& properties = session.user.lord.propertyValue;
    for (const Json entry : c["list"])
        if (entry["name"].isText())
            take(entry["value"], properties[entry["name"].toText()]);
    reckonMarchLimit(session);
}

const ForgottenOnReconnect bonuses([](Session& session) -> auto& { return session.user.lord.propertyValue; });

void onChangeName(Session& session, const Content& c)
{
    take(c["name"], session.user.lord.name);
    take(c["updateName"], session.user.lord.updateName);
    tell(session, tr("USE_AMEND_NAME_SUCCEED"));
    session.signals.raise(LordReported{LordReported::Renamed});
}

const Handles wealth({
    {MsgCode::ROLE_FOOD_UPDATE, updateResource},
    {MsgCode::ROLE_WOOD_UPDATE, updateResource},
    {MsgCode::ROLE_STONE_UPDATE, updateResource},
    {MsgCode::ROLE_GOLD_UPDATE, updateResource},
    {MsgCode::ROLE_RESOURCE_UPDATE, updateAllResources},
    {MsgCode::ROLE_OUT_INFO, [](Session& s, const Content& c) { take(c, s.user.wealth.perHour); }},
    {MsgCode::ROLE_GEM_UPDATE, updateGem},
    {MsgCode::ROLE_POWER_UPDATE, updatePower},
    {MsgCode::NEW_POWER_BUY, buyPower},
    {MsgCode::ROLE_EXP_UPDATE, updateExp},
    {MsgCode::ROLE_VIP_UPDATE, updateVipInfo},
    {MsgCode::ROLE_PROPERTY_UPDATE, updateProperties},
    {MsgCode::ROLE_FIGHT_UPDATE, [](Session& s, const Content& c) { take(c["v"], s.user.lord.grade); }},
    {MsgCode::CITYSTATE_RLFALSHPRESTIGE,
     [](Session& s, const Content& c) { take(c["value"], s.user.lord.prestige); }},
    {MsgCode::ROLE_LANDSIZE_UPDATE,
     [](Session& s, const Content& c) { take(c["v"], domainOf(s, c).lansize); }},
    {MsgCode::ROLE_ORIGIN_UPDATE, takeDomain},
    {MsgCode::LORD_RENAME, onChangeName},
});

} // namespace
