#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"

#include "data/config/buildings.hpp"
#include "kit/rich_markup.hpp"
#include "realm/pay/products.hpp"
#include "realm/presence.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using enum MsgCode;

class Calendar : public RealmFixture
{
protected:
    // How many mails of activities bring that item.
    std::int64_t mailsWith(const TestPlayer& client, int item)
    {
        DbRows rows =
            world->db().query("SELECT count(*) FROM mail WHERE player = ? AND items LIKE ?"
                              " AND json_extract(content, '$.id') <> 3104", // not collected elsewhere
                              client.id(), concat('%', item, '%'));
        return rows.first()->integer(0);
    }
    static std::string lordsIn(TestPlayer& client, int kind)
    {
        std::string all;
        for (const Json row :
             client.ask(WORLD_RANK_LIST, JsonWriter().member("typeId", kind).member("duid", 0))["list"])
            all += concat(row["item"].at(0).toInt(), ':', row["item"].at(1).toInt(), ' ');
        return all;
    }
};

TEST_F(Calendar, ARunFollowsFromItsRowAndTheTime)
{
    CalendarRow row;
    row.first = 24h;
    row.length = 10h;
    row.period = 48h;
    row.announced = 2h;
    row.lingers = 1h;
    row.phases = {3h, 4h};
    constexpr Millis FOUNDED = 240h + 5h, BEGINS = 240h + 24h;
    const std::pair<Millis, std::string_view> CASES[]{
        // number, state, listed, phase
        {-3h, "0 0 0 0"},       {-2h, "0 0 1 0"},  {0h, "0 1 1 0"},  {3h, "0 1 1 1"},
        {10h - 1ms, "0 1 1 2"}, {10h, "0 -1 1 2"}, {11h, "1 0 0 0"}, {480h, "10 1 1 0"}};
    for (const auto& [since, expected] : CASES) {
        const calendar::Run run = calendar::runOf(row, FOUNDED, BEGINS + since);
        EXPECT_EQ(concat(run.number, ' ', int(run.state), ' ', int(run.listed), ' ', run.phase), expected)
            << since.count();
    }
}

TEST_F(Calendar, EveryActivityOpensInALordsFirstWeekAndAllButTheNewcomersComeAgain)
{
    for (const CalendarRow& row : config().all<CalendarRow>()) {
        SCOPED_TRACE(row.id.number());
        EXPECT_LT(row.first, 7 * 24h);
        EXPECT_TRUE(row.period > 0ms || row.length == 0ms || row.fromLord);
        if (!row.groups.empty() && findHook<calendar::Activity>(row.id.number())) {
            EXPECT_TRUE(config().find(row.id)) << "it has no name";
        }
        if (!row.points.empty()) {
            EXPECT_EQ((row.first % 24h + row.length % 24h + row.period % 24h).count(), 0)
                << "deeds count by days";
        }
    }
    for (const ActivityStepRow& step : config().all<ActivityStepRow>())
        for (const auto& [item, count] : step.items)
            EXPECT_TRUE(config().find(item)) << step.id.number();
    for (const ActivityPrizeRow& prize : config().all<ActivityPrizeRow>())
        for (const auto& [item, count] : prize.items)
            EXPECT_TRUE(config().find(item)) << prize.id.number();
}

TEST_F(Calendar, PointsAndClaimsBelongToTheirRun)
{
    TestPlayer ann = newLord("open 202; did tradeArmy 599");
    const auto claim = [&](int key) {
        return ann.refusal(PVE_REWARDDATA, JsonWriter().member("id", 202).member("key", key));
    };
    EXPECT_EQ(claim(600), "ACTIVITY_TASK_NOT_FINISH");
    EXPECT_EQ(claim(1), "ACTIVITY_TASK_NOT_FINISH");
    EXPECT_EQ(claim(200), "");
    EXPECT_EQ(claim(200), "ACTIVITY_TASK_REWAR_OVER");
    setUp(ann, "close 202; did tradeArmy 5000");
    EXPECT_EQ(claim(600), "ACTIVITY_OVER");
    setUp(ann, "open 202");
    EXPECT_EQ(claim(200), "ACTIVITY_TASK_NOT_FINISH");
    setUp(ann, "did tradeArmy 200");
    EXPECT_EQ(claim(200), "");
    EXPECT_EQ(ann.ask(PVE_WEEKALLRANK, JsonWriter().member("type", 2))["list"].at(0)["item"].at(1).toInt(),
              799);
}

TEST_F(Calendar, WhatComesTogetherInARunWhileItsLordIsAwayIsBroughtToHim)
{
    TestPlayer ann = newLord();
    ann.disconnect();
    pass(3 * 24h);
    setUp(ann, "did tradeArmy 200");
    pass(3 * 24h);
    ann.enter();
    EXPECT_EQ(broughtAfter(ann, 202), config()[Id<ActivityStepRow>(202001)].items);
}

TEST_F(Calendar, ARacePaysEachPlaceOnceWhoeverIsSignedIn)
{
    constexpr int FOR_THE_FIRST = 1204, FOR_THE_SECOND = 1203;
    TestPlayer ann = newLord("did tradeArmy 300"), bo = newLord("did tradeArmy 900"),
               cy = newLord("did tradeArmy 199");
    bo.disconnect();
    pass(5 * 24h);
    EXPECT_EQ(mailsWith(bo, FOR_THE_FIRST), 1);
    EXPECT_EQ(mailsWith(ann, FOR_THE_FIRST), 0);
    EXPECT_EQ(mailsWith(ann, FOR_THE_SECOND), 1);
    EXPECT_EQ(mailsWith(cy, FOR_THE_SECOND), 0);
}

TEST_F(Calendar, EventsWithoutAButtonMailEachGiftOnce)
{
    const struct
    {
        std::string_view before, earning;
        int item;
    } CASES[]{{"open 30; did recharged 999", "did recharged 1", 2019},
              {"open 40; did spent 1999 9008; did spent 5000 9001", "did spent 1 9008", 1105}};
    for (const auto& c : CASES) {
        const TestPlayer ann = newLord(c.before);
        EXPECT_EQ(mailsWith(ann, c.item), 0) << c.before;
        setUp(ann, c.earning);
        setUp(ann, c.earning);
        EXPECT_EQ(mailsWith(ann, c.item), 1) << c.before;
    }

    TestPlayer bo = newLord("open 41; alliance Oaks");
    bo.disconnect();
    pass(48h);
    bo.enter();
    EXPECT_EQ(concat(mailsWith(bo, 1103), mailsWith(bo, 1113), mailsWith(bo, 1402)),
              "101"); // he missed a day
    setUp(bo, "close 31");
    EXPECT_EQ(mailsWith(bo, 1105), 1);
}

// These pages tell their rewards in words of the table, which no message brings.
TEST_F(Calendar, TheRulesPromiseWhatTheMailsBring)
{
    const auto promised = [](ActivityId id) {
        std::string all;
        for (const MarkupRun& run : parseRichText(config()[id].richTest))
            if (run.kind == MarkupRun::Kind::Item)
                all += concat(' ', run.item.number());
            else if (trim(run.text).starts_with("×"))
                all += trim(run.text);
        return all;
    };
    const auto given = [](const auto& rows) {
        std::string all;
        for (const auto* const row : rows)
            for (const auto& [item, count] : row->items)
                all += concat(' ', item.number(), "×", count);
        return all;
    };
    EXPECT_EQ(promised(ACTIVITY_ID_DAILY_LIMIT), given(stepsOf(config(), ACTIVITY_ID_DAILY_LIMIT)));
    EXPECT_EQ(promised(ACTIVITY_ID_LEAGUE_HEGEMONY), given(prizesOf(config(), ACTIVITY_ID_LEAGUE_HEGEMONY)));

    std::string lines = config()[ACTIVITY_ID_CONSUMPTION].desc;
    std::erase(lines, ',');
    for (const ActivityStepRow* const step : stepsOf(config(), ACTIVITY_ID_CONSUMPTION)) {
        const auto [item, count] = step->items.at(0);
        const std::string line =
            concat("Spend ", step->need, " diamonds: ", config()[item].name, " ×", count, '|');
        EXPECT_NE(lines.find(line), lines.npos) << line;
    }
}

TEST_F(Calendar, TheRaceToGrowRewardsTheCentreThatItNames)
{
    const TestPlayer ann = newLord();
    for (const BuildingRow& row : config().all<BuildingRow>())
        if (row.type == BUILDING_TYPE_CENTER ? row.level == 7 : row.level == 8)
            setUp(ann, concat("did dailyBuilding 1 ", row.id.number()));
    EXPECT_EQ(mailsWith(ann, 2019), 0);
    for (const BuildingRow& row : config().all<BuildingRow>())
        if (row.type == BUILDING_TYPE_CENTER && row.level == 8)
            setUp(ann, concat("did dailyBuilding 1 ", row.id.number()));
    EXPECT_EQ(mailsWith(ann, 2019), 1);
}

TEST_F(Calendar, TheStagedEventsRankAStageTheWholeAndTheLastRun)
{
    TestPlayer ann = newLord("open 68; did tradeArmy 50"), bo = newLord("skip 1d; did tradeArmy 30");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_SINGLE), "2:30 ");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_TOTAL), "1:50 2:30 ");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_HISTORY), "");
    setUp(bo, "open 67; did event 2 2; open 62; did pillage 900; open 12; did tradeArmy 7");
    EXPECT_EQ(lordsIn(ann, rankView::INVADE_SCORE), "2:200 ");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_TOTAL), "2:7 ");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_HISTORY), "") << "no other event's";
    setUp(bo, "open 68");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_TOTAL), "");
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_HISTORY), "1:50 2:30 ");
    setUp(bo, "skip 5d");
    ann.ask(ACTIVITY_INIT_VIEW, JsonWriter().member("id", ACTIVITY_ID_LINGZHUXUANJU));
    EXPECT_EQ(lordsIn(ann, rankView::PROMITION_HISTORY), "2:7 ") << "of the election that is announced";
}

TEST_F(Calendar, OnlineTimeAddsUpOverADayAndGiftsComeAnewWithTheNext)
{
    TestPlayer ann = newLord("open 220 next");
    const auto claim = [&](int id) {
        return ann.refusal(MSG_ONLINEREWARDS_GET, JsonWriter().member("id", id));
    };
    pass(3min);
    ann.disconnect();
    pass(2h);
    ann.enter();
    pass(1min);
    EXPECT_EQ(timeOnlineToday(inRealm(ann)), 4min);
    EXPECT_EQ(claim(2), "ACTIVITY_TASK_NOT_FINISH");
    EXPECT_EQ(ann.refusal(GET_PACKAGE, JsonWriter().member("packageId", 1)), "");
    EXPECT_EQ(ann.last(PACKAGE_UPDATE)["times"].toInt(), 60'000);
    EXPECT_EQ(claim(1), "ACTIVITY_TASK_REWAR_OVER");
    setUp(ann, "open 220 next");
    EXPECT_EQ(claim(1), "ACTIVITY_TASK_NOT_FINISH");
    pass(1min);
    EXPECT_EQ(claim(1), "");

    TestPlayer bo = newLord("build market 1"), cy = newLord();
    pass(5min);
    EXPECT_EQ(bo.refusal(MSG_ONLINEREWARDS_GET, JsonWriter().member("id", 1)), "");
    bo.disconnect();
    cy.disconnect();
    pass(48h);
    bo.enter();
    cy.enter();
    EXPECT_EQ(broughtAfter(bo, 220), config()[Id<ActivityStepRow>(220002)].items);
    EXPECT_TRUE(broughtAfter(cy, 220).empty()) << "without a market he has never seen them";
}

TEST_F(Calendar, TheStagesAreSoldInTheirOrderAndLeadToVipFive)
{
    const TestPlayer ann = newLord("purchase 1301");
    const auto onSale = [&](int id) { return payment::isOnSale(inRealm(ann), config()[ProductId(id)]); };
    EXPECT_EQ(concat(int(onSale(1301)), int(onSale(1302)), int(onSale(1303))), "010");
    setUp(ann, "purchase 1302; purchase 1303; purchase 1304");
    EXPECT_FALSE(measure(inRealm(ann), Goal("vipLevel:5"))->isReached());
    setUp(ann, "purchase 1305");
    EXPECT_TRUE(measure(inRealm(ann), Goal("vipLevel:5"))->isReached());
    EXPECT_EQ(ann.last(ACTIVITY_UPDATE_DETAIL)["gls"].size(), 5u);
}

} // namespace
