// Draws for heroes' fragments: plain ones, some of them free, and grand ones for tickets or diamonds.
#include "realm/deeds.hpp"
#include "realm/draws.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "rules/hero_growth.hpp"

namespace realm::heroes {
namespace {

constexpr std::int64_t FREE_DRAWS_A_DAY = 3;
constexpr Millis FREE_DRAW_REST = std::chrono::minutes(10);
constexpr std::int64_t ONE_COST = 100;
constexpr std::int64_t TEN_COST = 900;
constexpr std::string_view FREE_DRAW = "freeHeroDraw";

std::int64_t freeDrawsLeft(const Player& player)
{
    return FREE_DRAWS_A_DAY - tally(player, FREE_DRAW, ANY_SUBJECT, today(player));
}

Millis untilFreeDraw(const Player& player)
{
    if (freeDrawsLeft(player) <= 0)
        return Millis(std::chrono::days(dayOf(player.now()) + 1)) - player.now();
    Millis left(0);
    for (const DbRow& row : player.db().query("SELECT free FROM hero_draw WHERE player = ?", player.id()))
        left = std::max(left, Millis(row.integer(0)) - player.now());
    return left;
}

void tellDraws(Player& player)
{
    player.send(MsgCode::DRAWCARD_INITDATA, JsonWriter()
                                                .member("callCountDown", untilFreeDraw(player).count())
                                                .member("lastFreeNum", freeDrawsLeft(player))
                                                .member("freeDrawCardNum", FREE_DRAWS_A_DAY)
                                                .member("oneCost", ONE_COST)
                                                .member("tenCost", TEN_COST)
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
        return payDiamonds(player, times == 1 ? ONE_COST : TEN_COST);
    did(player, FREE_DRAW);
    player.db().run("INSERT OR REPLACE INTO hero_draw VALUES (?, ?)", player.id(),
                    (player.now() + FREE_DRAW_REST).count());
}

bool isOfUse(const Player& player, const DrawRow& prize)
{
    for (const HeroRow& book : player.config().all<HeroRow>())
        for (const auto& [item, count] : prize.goods)
            if (item == book.materials.first)
                return canServe(book, countryOf(player));
    return true;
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
        const ItemAmounts& goods = draw(player, senior ? "grand summon" : "summon", allowed).goods;
        give(player, goods, Process::Reward);
        rewards.push_back(asPairs(goods).at(0));
    }
    player.send(MsgCode::DRAWCARD_SENDMESSAGE, JsonWriter().member("rewards", rewards));
    tellDraws(player);
}

const Feature feature({
    .name = "summons",
    .tables = {"CREATE TABLE hero_draw (player INTEGER PRIMARY KEY, free INTEGER)"},
    .requests = {{MsgCode::DRAWCARD_INITDATA, [](Player& player, const Json&) { tellDraws(player); }},
                 {MsgCode::DRAWCARD_SENDMESSAGE, drawCards}},
    .tell = tellDraws,
});

} // namespace
} // namespace realm::heroes
