#include "realm/shield.hpp"

#include "data/player.hpp"
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/cross/war.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"
#include "realm/war/marches.hpp"
#include "rules/shield.hpp"

namespace realm {
namespace {

using enum ProtectedType;

constexpr std::string_view TIMER = "shield";

struct Shield
{
    bool newcomer = false;
    Millis ends{0};
    Millis restEnds{0};
    Millis fallenUntil{0};
};

Shield shieldOf(const Player& player)
{
    for (const DbRow& row : player.db().query(
             "SELECT newcomer, ends, rest_ends, fallen_until FROM shield WHERE player = ?", player.id()))
        return {row.integer(0) != 0, Millis(row.integer(1)), Millis(row.integer(2)), Millis(row.integer(3))};
    return {};
}

struct Protection
{
    ProtectedType type = PROTECTED_TYPE_NONE;
    Millis left{0};

    [[nodiscard]] std::int64_t seconds() const
    {
        return std::chrono::ceil<std::chrono::seconds>(left).count();
    }
};

Protection protectionOf(const Player& player)
{
    const Shield shield = shieldOf(player);
    if (shield.ends > player.now())
        return {PROTECTED_TYPE_MINE, shield.ends - player.now()};
    if (shield.newcomer)
        return {PROTECTED_TYPE_NEWPLAYER};
    if (shield.fallenUntil > player.now())
        return {PROTECTED_TYPE_CAPTIVE, shield.fallenUntil - player.now()};
    if (shield.restEnds > player.now())
        return {PROTECTED_TYPE_COUNT_TIME, shield.restEnds - player.now()};
    return {};
}

void tell(const Player& player, MsgCode code = MsgCode::ROLE_PROTECTED_INFO)
{
    const Protection now = protectionOf(player);
    player.send(code, JsonWriter().member("time", now.seconds()).member("ptype", int(now.type)));
    showCell(player.world(), {homeOf(player)});
}

void awaitNextChange(const Player& player)
{
    if (const Millis left = protectionOf(player).left; left > 0ms)
        player.setTimer(TIMER, 0, player.now() + left);
    else
        player.stopTimer(TIMER, 0);
}

void keep(const Player& player, const Shield& shield)
{
    player.db().run("INSERT OR REPLACE INTO shield VALUES (?, ?, ?, ?, ?)", player.id(), int(shield.newcomer),
                    shield.ends.count(), shield.restEnds.count(), shield.fallenUntil.count());
    awaitNextChange(player);
}

void endAt(const Player& player, Millis ends)
{
    keep(player, {shieldOf(player).newcomer, ends, ends + COOLING_COUNT_TIME});
}

void raiseShield(Player& player, const Json&)
{
    const ProtectedType type = protectionOf(player).type;
    if (type == PROTECTED_TYPE_MINE)
        throw Refusal{"MINE_IN_PROTECTED"};
    if (type == PROTECTED_TYPE_NEWPLAYER)
        throw Refusal{"NEWCOMER_IN_PROTECTED", {concat(NEWCOMER_ENDS_AT)}};
    if (type == PROTECTED_TYPE_COUNT_TIME)
        throw Refusal{"MINE_IN_PROTECTED_COUNTDOWN"};
    war::refuseWhileStriking(player);
    if (owned(player, SHIELD_ITEM) > 0)
        take(player, {{SHIELD_ITEM, 1}}, Process::ItemUsed);
    else
        payDiamonds(player, SHIELD_PRICE);
    endAt(player, player.now() + protectTime(player.config()));
    tell(player, MsgCode::ROLE_PROTECTED);
}

void lowerShield(Player& player, const Json&)
{
    const Protection now = protectionOf(player);
    if (now.type != PROTECTED_TYPE_MINE)
        throw Refusal{"MINE_NOT_IN_PROTECTED"};
    if (!canDropShield(player.config(), now.left))
        throw Refusal{"MINE_IN_PROTECTED_CANT_CANCEL"};
    endAt(player, player.now());
    tell(player, MsgCode::ROLE_CANCEL_PROTECTED);
}

void skipRest(Player& player, const Json&)
{
    if (protectionOf(player).type != PROTECTED_TYPE_COUNT_TIME)
        throw Refusal{"MINE_NOT_IN_PROTECTED_COUNTDOWN"};
    payDiamonds(player, CLEAR_COOLING_PRICE);
    keep(player, Shield());
    tell(player, MsgCode::ROLE_CLEAN_PROTECTED_COUNTDONW);
}

void changeInTime(Player& player, std::int64_t)
{
    awaitNextChange(player);
    tell(player);
}

void outgrowNewcomersShield(Player& player)
{
    Shield shield = shieldOf(player);
    if (!shield.newcomer || centreLevel(player) < NEWCOMER_ENDS_AT)
        return;
    shield.newcomer = false;
    keep(player, shield);
    tell(player.on(Link::Game));
}

void describeShield(const Player& player, JsonWriter& record)
{
    const Protection now = player.link() == Link::Cross ? Protection() : protectionOf(player);
    record.member("protectedType", int(now.type)).member("protectedTime", now.seconds());
}

void setUpShield(Player& player, Words& words)
{
    const Millis time = words.time();
    keep(player, time > 0ms ? Shield{.ends = player.now() + time,
                                     .restEnds = player.now() + time + COOLING_COUNT_TIME}
                            : Shield());
    tell(player);
}

const Feature feature({
    .name = "shield",
    .tables = {"CREATE TABLE shield (player INTEGER PRIMARY KEY, newcomer INTEGER, ends INTEGER,"
               " rest_ends INTEGER)",
               "ALTER TABLE shield ADD COLUMN fallen_until INTEGER DEFAULT 0"},
    .requests = {{MsgCode::ROLE_PROTECTED, raiseShield},
                 {MsgCode::ROLE_CANCEL_PROTECTED, lowerShield},
                 {MsgCode::ROLE_CLEAN_PROTECTED_COUNTDONW, skipRest},
                 {MsgCode::ROLE_PROTECTED_INFO, [](Player& player, const Json&) { tell(player); }},
                 {MsgCode::CANCALPROTECTSTATE, [](Player& player, const Json&) { dropShield(player); }}},
    .timers = {{TIMER, changeInTime}},
    .hooks = {LordOnMap{describeShield},
              Setup{"shield", "TIME", "leaves the city a shield for so long; 0s none at all", setUpShield}},
    .found = [](Player& player) { keep(player, {.newcomer = centreLevel(player) < NEWCOMER_ENDS_AT}); },
    .describe = [](Player& player, JsonWriter& record) { describeShield(player, record); },
    .settle = outgrowNewcomersShield,
});

} // namespace

bool isShielded(const Player& player)
{
    if (player.link() == Link::Cross)
        return false;
    const ProtectedType type = protectionOf(player).type;
    return cross::hasLeftHome(player) || type == PROTECTED_TYPE_MINE || type == PROTECTED_TYPE_NEWPLAYER ||
           type == PROTECTED_TYPE_CAPTIVE;
}

void shieldFallenCity(const Player& player, Millis time)
{
    keep(player, {.fallenUntil = player.now() + time});
    tell(player.on(Link::Game));
}

void dropShield(const Player& player)
{
    if (!isShielded(player))
        return;
    const bool wasRaised = protectionOf(player).type == PROTECTED_TYPE_MINE;
    keep(player, {.restEnds = wasRaised ? player.now() + COOLING_COUNT_TIME : 0ms});
    tell(player.on(Link::Game));
}

} // namespace realm
