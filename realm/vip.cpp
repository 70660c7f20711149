// VIP points raise a lord's level for good. Its privileges hold while his VIP time runs, of which each new
// level brings some. Two shops belong to it: of points and time, and of a pack for each level.
#include "data/config/vip.hpp"
#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/buttons.hpp"
#include "realm/item_use.hpp"
#include "realm/pay/products.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "realm/shops.hpp"

namespace realm {
namespace {

constexpr ConstKey CK_VIP_TIME_OF_A_LEVEL{8601};
constexpr int PRODUCT_VIP_STAGE = 13, LEVEL_OF_ALL_STAGES = 5;
constexpr std::string_view TIME_ENDS = "vip", DAY_ENDS = "vip day", POINTS_GAINED = "vipPoints";

struct Vip
{
    std::int64_t points = 0;
    Millis until{0}; // 0 once its end has been seen to
};

Vip vipOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT points, until FROM vip WHERE player = ?", player.id());
    const DbRow* const row = rows.first();
    return row ? Vip{row->integer(0), Millis(row->integer(1))} : Vip();
}

int levelAt(const Config& config, std::int64_t points)
{
    int level = 0;
    while (level < topVipLevel(config) && points >= config.all<VipLevelRow>().find(level)->exp)
        ++level;
    return level;
}

int vipLevelOf(const Player& player)
{
    return levelAt(player.config(), vipOf(player).points);
}

void describe(const Player& player, std::string_view levelKey, JsonWriter& record)
{
    const Vip vip = vipOf(player);
    record.member(levelKey, levelAt(player.config(), vip.points))
        .member("vipExp", vip.points)
        .member("todayExp", tally(player, POINTS_GAINED, ANY_SUBJECT, today(player)))
        .member("vipTime", std::max(0ms, vip.until - player.now()).count());
}

void tell(const Player& player)
{
    JsonWriter update;
    describe(player, "level", update);
    player.on(Link::Game).send(MsgCode::ROLE_VIP_UPDATE, update);
}

void keepAndTell(const Player& player, const Vip& vip)
{
    changeProperties(player, [&] {
        player.db().run("INSERT OR REPLACE INTO vip VALUES (?, ?, ?)", player.id(), vip.points,
                        vip.until.count());
    });
    if (vip.until > 0ms)
        player.setTimer(TIME_ENDS, 0, vip.until);
    tell(player);
}

void gain(const Player& player, std::int64_t points, Millis time)
{
    const Config& config = player.config();
    Vip vip = vipOf(player);
    const int levels = levelAt(config, vip.points + points) - levelAt(config, vip.points);
    time += levels * std::chrono::seconds(std::int64_t(constant(config, CK_VIP_TIME_OF_A_LEVEL)));
    vip.points += points;
    if (time > 0ms)
        vip.until = std::max(vip.until, player.now()) + time;
    if (points > 0) {
        did(player, POINTS_GAINED, points);
        player.setTimer(DAY_ENDS, 0, player.now() + untilTomorrow(player));
    }
    keepAndTell(player, vip);
}

std::int64_t pointsToTheTop(const Player& player)
{
    const Config& config = player.config();
    return config.all<VipLevelRow>().find(topVipLevel(config) - 1)->exp - vipOf(player).points;
}

void usePoints(Player& player, const ItemRow& item, std::int64_t count)
{
    gain(player, std::int64_t(item.useEffect) * count, 0ms);
}

// Without a level the time would run for nothing.
void useTime(Player& player, const ItemRow& item, std::int64_t count)
{
    if (vipLevelOf(player) == 0)
        throw Refusal{"VIP_LEVEL_NOT_ENOUGH"};
    gain(player, 0, std::chrono::seconds(std::int64_t(item.useEffect) * count));
}

void endTime(Player& player, std::int64_t)
{
    keepAndTell(player, {.points = vipOf(player).points});
}

void grantPrivileges(Player& player, Properties& properties)
{
    const Vip vip = vipOf(player);
    if (vip.until == 0ms)
        return;
    const int level = levelAt(player.config(), vip.points);
    for (const VipPrivilegeRow& privilege : player.config().all<VipPrivilegeRow>())
        if (privilege.at(level) != 0)
            properties[privilege.property] += privilege.at(level);
}

Progress measureLevel(const Player& player, const Goal& goal)
{
    return {vipLevelOf(player), goal.number(0, 1)};
}

void writeWaitingPack(const Player& player, JsonWriter& tips)
{
    const int level = vipLevelOf(player);
    if (level > 0 &&
        std::ranges::any_of(offersOf(player.config(), VIP_NEWSHOP_TYPE.number()), [&](const OfferRow* pack) {
            return pack->level() <= level && boughtOf(player, *pack) < pack->limit;
        }))
        tips.member("vipPakgState", true);
}

// What the packs are worth together, and how much more that is than they cost, in per cent.
void advertisePacks(const Player& player, JsonWriter& shop)
{
    const Config& config = player.config();
    std::int64_t worth = 0, price = 0;
    for (const OfferRow* const pack : offersOf(config, VIP_NEWSHOP_TYPE.number())) {
        price += pack->price.at(0).second;
        for (const auto& [item, count] : config[pack->goods.at(0).first].contents)
            worth += config[item].price * count;
    }
    if (price > 0)
        shop.member("vip", JsonWriter().member("cd", concat(worth, ',', (worth - price) * 100 / price)));
}

// --- Stages for money, which are bought one after another ---

std::vector<std::int64_t> stagesBought(const Player& player)
{
    std::vector<std::int64_t> places;
    for (const ProductRow* const stage : payment::productsOf(player.config(), PRODUCT_VIP_STAGE))
        if (payment::purchasesLeft(player, *stage) == 0)
            places.push_back(std::int64_t(places.size()) + 1);
    return places;
}

const ProductRow* nextStage(const Player& player)
{
    for (const ProductRow* const stage : payment::productsOf(player.config(), PRODUCT_VIP_STAGE))
        if (payment::purchasesLeft(player, *stage) > 0)
            return stage;
    return nullptr;
}

void describeStages(const Player& player, const calendar::Run&, JsonWriter& detail)
{
    std::vector<ProductId> list;
    std::int64_t diamonds = 0, worth = 0;
    for (const ProductRow* const stage : payment::productsOf(player.config(), PRODUCT_VIP_STAGE)) {
        list.push_back(stage->id);
        diamonds += stage->diamond;
        worth += stage->diamond * stage->pricePercent;
    }
    detail.member("list", list)
        .member("gls", stagesBought(player))
        .member("cd", concat(diamonds, ',', worth / std::max<std::int64_t>(1, diamonds) - 100));
}

void finishStage(const Player& player, const ProductRow&)
{
    const std::int64_t needed = player.config().all<VipLevelRow>().find(LEVEL_OF_ALL_STAGES - 1)->exp;
    if (const std::int64_t lacking = needed - vipOf(player).points; lacking > 0 && !nextStage(player))
        gain(player, lacking, 0ms);
    calendar::tellUpdate(player, ACTIVITY_ID_VIPTIMEL, JsonWriter().member("gls", stagesBought(player)));
}

void setUpVip(Player& player, Words& words)
{
    const std::int64_t level = words.number();
    if (level < 1 || level > topVipLevel(player.config()))
        throw SetupMistake{"there is no such level"};
    const Millis time = words.atEnd() ? 24h : words.time();
    keepAndTell(player, {player.config().all<VipLevelRow>().find(int(level) - 1)->exp, player.now() + time});
}

const Feature feature({
    .name = "vip",
    .tables = {"CREATE TABLE vip (player INTEGER PRIMARY KEY, points INTEGER, until INTEGER)"},
    .timers = {{TIME_ENDS, endTime}, {DAY_ENDS, [](Player& player, std::int64_t) { tell(player); }}},
    .hooks = {ItemEffect{ITEM_USE_TYPE_VIPEXP, usePoints, pointsToTheTop},
              ItemEffect{ITEM_USE_TYPE_VIPTIME, useTime},
              Measure{"vipLevel", measureLevel, {"VIP_LEVEL_NOT_ENOUGH"}}, Shop{VIPSHOP_TYPE, true},
              Shop{VIP_NEWSHOP_TYPE},
              Opens{OpenButtonID_VipPremium, [](const Player& player) { return vipLevelOf(player) > 0; }},
              TipState{writeWaitingPack}, payment::InPackageShop{advertisePacks},
              calendar::Activity{.id = ACTIVITY_ID_VIPTIMEL, .describe = describeStages},
              payment::Sells{.type = PRODUCT_VIP_STAGE,
                             .isOnSale = [](const Player& player,
                                            const ProductRow& stage) { return &stage == nextStage(player); },
                             .credited = finishStage},
              Setup{"vip", "LEVEL [TIME]", "sets the VIP level, and the time for which it works", setUpVip}},
    .describe = [](Player& player, JsonWriter& record) { describe(player, "vipLevel", record); },
    .grant = grantPrivileges,
});

} // namespace
} // namespace realm
