// Draws for heroes' fragments: plain ones, some of them free, and grand ones for tickets or diamonds.
#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/draws.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "rules/hero_growth.hpp"

namespace realm::heroes {
namespace {

constexpr ConstKey CK_FREE_DRAWS{2601};
constexpr ConstKey CK_FREE_DRAW_REST{2602};
constexpr ConstKey CK_ONE_COST{2603};
constexpr ConstKey CK_TEN_COST{2604};
constexpr std::string_view FREE_DRAW = "freeHeroDraw"; // the deed, and the timer that tells of the next one
constexpr std::int64_t SENIOR_POINTS = 10;             // for each grand draw; a plain one brings 1

std::int64_t number(const Player& player, ConstKey key)
{
    return std::int64_t(constant(player.config(), key));
}

std::int64_t freeDrawsLeft(const Player& player)
{
    return number(player, CK_FREE_DRAWS) - tally(player, FREE_DRAW, ANY_SUBJECT, today(player));
}

Millis untilFreeDraw(const Player& player)
{
    const Millis rested(player.db().integer("SELECT free FROM hero_draw WHERE player = ?", player.id()));
    return std::max(rested - player.now(), freeDrawsLeft(player) > 0 ? 0ms : untilTomorrow(player));
}

void tellDraws(Player& player)
{
    player.send(MsgCode::DRAWCARD_INITDATA, JsonWriter()
                                                .member("callCountDown", untilFreeDraw(player).count())
                                                .member("lastFreeNum", freeDrawsLeft(player))
                                                .member("freeDrawCardNum", number(player, CK_FREE_DRAWS))
                                                .member("oneCost", number(player, CK_ONE_COST))
                                                .member("tenCost", number(player, CK_TEN_COST))
                                                .member("oneSenior", 1)
                                                .member("tenSenior", DRAWCARDLAYER_TENNUM)
                                                .member("callRoll", owned(player, SUMMON_TICKET)));
}

void payForDraws(const Player& player, bool senior, int times)
{
    if (senior && owned(player, SUMMON_TICKET) >= times)
        return take(player, {{SUMMON_TICKET, times}}, Process::Spent);
    if (senior)
        return payDiamonds(player, SENIOR_ONEDIMOND * times);
    if (times != 1 || untilFreeDraw(player) > Millis(0))
        return payDiamonds(player, number(player, times == 1 ? CK_ONE_COST : CK_TEN_COST));
    did(player, FREE_DRAW);
    player.db().run("INSERT OR REPLACE INTO hero_draw VALUES (?, ?)", player.id(),
                    (player.now() + std::chrono::seconds(number(player, CK_FREE_DRAW_REST))).count());
    player.setTimer(FREE_DRAW, 0, player.now() + untilFreeDraw(player));
}

bool isOfUse(const Player& player, const DrawRow& prize)
{
    for (const HeroRow& book : player.config().all<HeroRow>())
        for (const auto& [item, count] : prize.goods)
            if (item == book.materials.first)
                return canServe(book, countryOf(player));
    return true;
}

// A lord's first draw of either kind brings a whole hero.
std::string_view poolFor(const Player& player, bool senior)
{
    const std::string_view first = senior ? "first grand summon" : "first summon";
    if (timesDrawn(player, first) == 0)
        return first;
    return senior ? "grand summon" : "summon";
}

void drawCards(Player& player, const Json& content)
{
    const std::int64_t kind = content["type"].toInt();
    const std::int64_t times = content["times"].toInt();
    const bool senior = kind == DRAWCARDLAYER_SENIOR;
    if ((!senior && kind != DRAWCARDLAYER_NORMAL) || (times != 1 && times != DRAWCARDLAYER_TENNUM))
        throw Refusal{"HERO_CANT_BE_SUMMONED"};
    payForDraws(player, senior, int(times));
    std::vector<std::vector<std::int64_t>> rewards;
    const auto allowed = [&player](const DrawRow& prize) { return isOfUse(player, prize); };
    for (int i = 0; i < times; ++i) {
        const ItemAmounts& goods = draw(player, poolFor(player, senior), allowed).goods;
        give(player, goods, Process::Reward);
        rewards.push_back(asPairs(goods).at(0));
    }
    const std::int64_t points = senior ? times * SENIOR_POINTS : times;
    give(player, {{SUMMON_POINTS, points}}, Process::Reward);
    did(player, "drawCard", times, kind);
    player.send(MsgCode::DRAWCARD_SENDMESSAGE,
                JsonWriter().member("rewards", rewards).member("drawCardIntegrall", points));
    tellDraws(player);
}

const Feature feature({
    .name = "summons",
    .tables = {"CREATE TABLE hero_draw (player INTEGER PRIMARY KEY, free INTEGER)"},
    .requests = {{MsgCode::DRAWCARD_INITDATA, [](Player& player, const Json&) { tellDraws(player); }},
                 {MsgCode::DRAWCARD_SENDMESSAGE, drawCards}},
    .timers = {{FREE_DRAW, [](Player& player, std::int64_t) { tellDraws(player); }}},
    .tell = tellDraws,
});

} // namespace
} // namespace realm::heroes
