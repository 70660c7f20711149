#include "data/config/buildings.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm_fixture.hpp"

namespace {

constexpr std::int64_t CENTRE = 40001001, HOUSE = 20001001, FARM = 30001001, MILL = 30002001;
constexpr int HOUSE_OFFER = 102, FARM_OFFER = 103, MILL_OFFER = 104, RANGE_OFFER = 107;

JsonWriter offer(int shopId, std::int64_t plot, int queue = 1, int atOnce = 0)
{
    return JsonWriter()
        .member("shopId", shopId)
        .member("index", plot)
        .member("farmer", 0)
        .member("quick", atOnce)
        .member("isFirst", queue);
}
JsonWriter oneWorkerTo(std::int64_t plot)
{
    return JsonWriter().member("blist", std::vector{JsonWriter().member("bid", plot).member("num", 1)});
}

JsonWriter higher(std::int64_t plot, int atOnce = 0)
{
    return JsonWriter().member("index", plot).member("farmer", 0).member("quick", atOnce);
}
JsonWriter at(std::int64_t plot)
{
    return JsonWriter().member("bid", plot);
}

class City : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        lord = player();
        lord.enter();
    }

    // As a client that has just come in sees it.
    Json entry(MsgCode code)
    {
        lord.ask(MsgCode::ROLE_INFO, JsonWriter().member("opt", 1).member("ver", ""));
        return lord.last(code);
    }
    Stock stock()
    {
        const Json record = entry(MsgCode::ROLE_INFO);
        return {record["food"].toInt(), record["wood"].toInt(), record["stone"].toInt(),
                record["gold"].toInt()};
    }
    std::int64_t diamonds() { return entry(MsgCode::ROLE_INFO)["gem"].toInt(); }
    int levelAt(std::int64_t plot)
    {
        for (const Json building : entry(MsgCode::CITY_BUILDING_INIT)["list"])
            if (building["index"].toInt() == plot)
                return config()[BuildingId(building["defId"].toInt())].level;
        return 0;
    }
    void finish(std::int64_t plot) { EXPECT_EQ(lord.refusal(MsgCode::CITY_QUICK_FREE, at(plot)), ""); }
    // Quick work for tests about something else.
    void build(int shopId, std::int64_t plot)
    {
        ASSERT_EQ(lord.refusal(MsgCode::CITY_BUILDING_STRUCT, offer(shopId, plot)), "");
        finish(plot);
    }
    void setOwned(const char* column, std::int64_t amount)
    {
        ASSERT_TRUE(world->db().run(concat("UPDATE lord SET ", column, " = ?"), amount));
    }
    void setLevel(std::int64_t plot, int level)
    {
        ASSERT_TRUE(
            world->db().run("UPDATE building SET def = def / 100 * 100 + ? WHERE plot = ?", level, plot));
    }

    TestPlayer lord;
};

TEST_F(City, ItsListsArriveBeforeThePlayerRecord)
{
    for (const MsgCode last : {MsgCode::ROLE_INFO, MsgCode::ROLE_DATELINE_DATA}) {
        lord.ask(last,
                 last == MsgCode::ROLE_INFO ? JsonWriter().member("opt", 0).member("ver", "") : JsonWriter());
        const auto place = [&](MsgCode code) {
            return std::find_if(lord.heard().begin(), lord.heard().end(),
                                [&](const Message& m) { return m.code == code; });
        };
        EXPECT_LT(place(MsgCode::CITY_BUILDING_INIT), place(MsgCode::CITY_BUILDING_DATE_LINE));
        EXPECT_LT(place(MsgCode::CITY_BUILDING_DATE_LINE), place(MsgCode::CITY_UPDATE));
        for (const MsgCode list : {MsgCode::CITY_UPDATE, MsgCode::ROLE_PROPERTY_UPDATE, MsgCode::TASK_LIST,
                                   MsgCode::ROLE_BACKPACK_ITEM, MsgCode::CITY_RAND_RESOURCE_UPDATE})
            EXPECT_LT(place(list), place(last)) << nameOf(list);
        EXPECT_EQ(place(last) + 1, lord.heard().end());
    }
}

TEST_F(City, ABuildingGrowsFromTheShopToItsNextLevel)
{
    const Stock before = stock();
    const Json started = lord.ask(MsgCode::CITY_BUILDING_STRUCT, offer(HOUSE_OFFER, HOUSE));
    const BuildingRow& house = config()[BuildingId(started["defId"].toInt())];
    EXPECT_EQ(started["countdown"].toInt(), Millis(house.time).count());
    EXPECT_EQ(started["line"]["buildId"].toInt(), HOUSE);
    EXPECT_EQ(stock(), before - house.cost);
    EXPECT_EQ(levelAt(HOUSE), 0);
    EXPECT_EQ(entry(MsgCode::CITY_BUILDING_DATE_LINE)["list"].at(0)["index"].toInt(), HOUSE);

    const std::int64_t workers = entry(MsgCode::CITY_UPDATE)["farmer"].toInt();
    pass(house.time);
    EXPECT_EQ(lord.last(MsgCode::CITY_BUILDING_STRUCT_FINISH)["addFarmer"].toInt(), house.capacity);
    EXPECT_EQ(lord.last(MsgCode::UPDATE_BUILDING_QUEUE)["list"].at(0)["buildId"].toInt(), 0);
    EXPECT_EQ(lord.last(MsgCode::CITY_UPDATE)["farmer"].toInt(), workers + house.capacity);

    lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE));
    finish(CENTRE);
    EXPECT_EQ(lord.last(MsgCode::CITY_BUILDING_UPLEVEL_FINISH)["index"].toInt(), CENTRE);
    EXPECT_EQ(levelAt(CENTRE), 2);
}

TEST_F(City, WorkersGoNowhereUnlessTheyAreSent)
{
    build(FARM_OFFER, FARM);
    EXPECT_FALSE(lord.has(MsgCode::CITY_BUILDING_FARMERCHANGE));
    pass(1h);
    EXPECT_EQ(lord.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toInt(), 0);
}

TEST_F(City, RefusalsNameTheirReasonAndCostNothing)
{
    build(HOUSE_OFFER, HOUSE);
    setOwned("gem", 0);
    ASSERT_EQ(lord.refusal(MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, FARM)), "");
    setOwned("food", 10);
    const Stock before = stock();
    const struct
    {
        MsgCode code;
        JsonWriter content;
        const char* alert;
    } cases[] = {
        {MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE), "BUILD_LINE_BUYSY"},
        {MsgCode::CITY_BUILDING_UPLEVEL, higher(FARM), "BUILD_NOT_FOUND"},
        {MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE), "BUILD_LEVEL_NOT_ENOUGH"},
        {MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE, 1), "GEM_NOT_ENOUGH"},
        {MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, FARM), "REPEAT_BUILD_INDEX"},
        {MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, HOUSE + 1), "BUILDING_NOT_MATCH"},
        {MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, FARM + 99), "BUILDING_NOT_MATCH"},
        {MsgCode::CITY_BUILDING_STRUCT, offer(RANGE_OFFER, 30006001), "BUILD_LEVEL_NOT_ENOUGH"},
        {MsgCode::CITY_BUILDING_STRUCT, offer(202, HOUSE + 1), "COUNTRY_NOT_MACTH"},
        {MsgCode::CITY_GET_RESOURCE, JsonWriter().member("index", HOUSE), "BUILDING_NOT_MATCH"},
        {MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, JsonWriter().member("lineId", 2), "GEM_NOT_ENOUGH"},
        {MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, JsonWriter().member("lineId", 1), "NOT_HAVE_SECOND_LINE"},
        {MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER, JsonWriter().member("lineId", 1).member("famer", 99),
         "WORKER_THAN_MAX"},
        {MsgCode::TASK_COMPLETE, JsonWriter().member("taskDefId", 999999), "TASK_NOT_FINISH"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(lord.refusal(c.code, c.content), c.alert) << nameOf(c.code) << c.content.text();
    EXPECT_EQ(stock(), before);
    EXPECT_EQ(diamonds(), 0);

    finish(FARM);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE)), "FOOD_NOT_ENOUGH");
    EXPECT_EQ(stock().food, 10);
}

TEST_F(City, DiamondsFinishAtOnceAndOnlyOnceForTwoTaps)
{
    build(HOUSE_OFFER, HOUSE);
    setLevel(CENTRE, 30);
    setOwned("gem", 100000);
    setOwned("wood", 0);
    lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE, 1));
    EXPECT_TRUE(lord.last(MsgCode::CITY_BUILDING_UPLEVEL)["quick"].toBool());
    const std::int64_t left = lord.last(MsgCode::ROLE_GEM_UPDATE)["value"].toInt();
    EXPECT_LT(left, 100000) << "diamonds stand in for the wood";
    clock.pass(100ms);
    lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE, 1));
    EXPECT_EQ(levelAt(HOUSE), 2);
    EXPECT_EQ(diamonds(), left);
    clock.pass(1s);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE, 1)), "");
    EXPECT_EQ(levelAt(HOUSE), 3) << "now it is meant";
}

TEST_F(City, LongWorkIsWorthDiamondsUntilItIsFree)
{
    build(HOUSE_OFFER, HOUSE);
    setLevel(CENTRE, 30);
    setLevel(HOUSE, 14);
    for (const char* owned : {"gem", "food", "wood", "stone", "gold"})
        setOwned(owned, 100'000'000);

    const Millis time(lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE))["countdown"].toInt());
    ASSERT_GT(time, 1h);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_QUICK_FREE, at(HOUSE)), "BUILD_LINE_BUYSY");
    EXPECT_EQ(lord.refusal(MsgCode::CITY_QUICK_GEM, at(HOUSE)), "");
    EXPECT_EQ(levelAt(HOUSE), 15);
    const std::int64_t left = diamonds();
    EXPECT_LT(left, 100'000'000);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_QUICK_GEM, at(HOUSE)), "") << "it has ended already";
    EXPECT_EQ(diamonds(), left);

    pass(Millis(lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE))["countdown"].toInt()) - 300s);
    finish(HOUSE);
    EXPECT_EQ(levelAt(HOUSE), 16);
    EXPECT_EQ(diamonds(), left);
}

TEST_F(City, TheSecondQueueIsHiredAndLeavesAgain)
{
    setOwned("gem", 100000);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_STRUCT, offer(HOUSE_OFFER, HOUSE)), "");
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, FARM, 2)), "BUILD_LINE_BUYSY");
    const Json queue = lord.ask(MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, JsonWriter().member("lineId", 2));
    const Millis hired(queue["time"].toInt());
    EXPECT_GT(hired, 1h);
    pass(10s);
    const JsonWriter again = JsonWriter().member("lineId", 2);
    const Millis longer(lord.ask(MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, again)["time"].toInt());
    EXPECT_EQ(longer, 2 * hired - 10s) << "what is left isn't lost";
    EXPECT_EQ(lord.ask(MsgCode::CITY_BUILDING_STRUCT, offer(FARM_OFFER, FARM, 2))["line"]["id"].toInt(), 2);
    pass(longer);
    EXPECT_EQ(lord.last(MsgCode::UPDATE_BUILDING_QUEUE)["list"].at(1)["time"].toInt(), 0);
    EXPECT_EQ(levelAt(FARM), 1);
}

TEST_F(City, TheSecondQueueStaysForItsJobAndNoLonger)
{
    build(FARM_OFFER, FARM);
    build(HOUSE_OFFER, HOUSE);
    for (const auto& [plot, level] : {std::pair{CENTRE, 30}, {FARM, 26}, {HOUSE, 26}})
        setLevel(plot, level);
    for (const char* owned : {"gem", "food", "wood", "stone", "gold"})
        setOwned(owned, 100'000'000);
    const JsonWriter second = JsonWriter().member("lineId", 2);
    const auto staff = [&](int builders) {
        return lord.refusal(MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER,
                            JsonWriter(second).member("famer", builders));
    };
    const Millis hired(lord.ask(MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, second)["time"].toInt());
    EXPECT_EQ(staff(20), "");
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_UPLEVEL, higher(FARM)), "");
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_UPLEVEL, higher(HOUSE)), "");
    EXPECT_EQ(staff(5), "");
    EXPECT_EQ(lord.last(MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER)["line"]["time"].toInt(), hired.count());
    pass(hired + 1h);
    EXPECT_EQ(staff(20), "") << "they are still at it";
    EXPECT_EQ(lord.refusal(MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, second), "BUILD_LINE_BUYSY");
    EXPECT_EQ(lord.refusal(MsgCode::CITY_QUICK_GEM, at(HOUSE)), "");
    const Json crew = lord.last(MsgCode::UPDATE_BUILDING_QUEUE)["list"].at(1);
    EXPECT_EQ(crew["time"].toInt(), 0);
    EXPECT_EQ(crew["curFamer"].toInt(), 5) << "the others have gone back to the city";
    const auto last = std::ranges::find_if(lord.heard() | std::views::reverse, [](const Message& m) {
        return m.code == MsgCode::UPDATE_BUILDING_QUEUE || m.code == MsgCode::CITY_UPDATE;
    });
    EXPECT_EQ(last->code, MsgCode::CITY_UPDATE) << "clients count the crew's people by its queue";
}

TEST_F(City, MoreBuildersAreFaster)
{
    const std::int64_t whole = lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE))["countdown"].toInt();
    const int few = int(lord.last(MsgCode::CITY_BUILDING_UPLEVEL)["line"]["curFamer"].toInt());
    const Json reply = lord.ask(MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER,
                                JsonWriter().member("lineId", 1).member("famer", few + 1));
    EXPECT_EQ(reply["countdown"].toInt(), whole * few / (few + 1));
    pass(Millis(whole * few / (few + 1)));
    EXPECT_EQ(levelAt(CENTRE), 2);
}

TEST_F(City, HoweverMuchHelpsATenthOfTheTimeIsLeft)
{
    setUp(lord, "techs 10; vip 10 1d; buff 5 1d; alliance Oaks; alliance-level 15; hero 105 50; "
                "appoint 105 center");
    const BuildingRow& next = *findBuilding(config(), CountryId(1), BUILDING_TYPE_CENTER, 2);
    const std::int64_t time = lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE))["countdown"].toInt();
    EXPECT_NEAR(double(time), next.time.count() * 1000 / 10., 1);
}

TEST_F(City, ACrewGoesOnWorkingWhereTheNextLevelTakesMore)
{
    build(FARM_OFFER, FARM);
    setLevel(CENTRE, 30);
    setLevel(FARM, 13);
    for (const char* owned : {"food", "wood", "stone", "gold"})
        setOwned(owned, 100'000'000);
    ASSERT_GT(findBuilding(config(), CountryId(1), BUILDING_TYPE_FOOD, 14)->infarmer, 1);
    lord.ask(MsgCode::CITY_BUILDING_FARMERCHANGE, oneWorkerTo(FARM));
    const std::int64_t before = lord.last(MsgCode::ROLE_OUT_INFO)["food"].toInt();
    pass(Millis(lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(FARM))["countdown"].toInt()));
    EXPECT_EQ(lord.last(MsgCode::CITY_BUILDING_UPLEVEL_FINISH)["farmer"].toInt(), 2);
    EXPECT_GT(lord.last(MsgCode::ROLE_OUT_INFO)["food"].toInt(), before);
}

TEST_F(City, AFarmFillsUntilItIsHarvested)
{
    build(FARM_OFFER, FARM);
    lord.ask(MsgCode::CITY_BUILDING_FARMERCHANGE, oneWorkerTo(FARM));
    const BuildingRow& farm = *findBuilding(config(), CountryId(1), BUILDING_TYPE_FOOD, 1);
    const std::int64_t hourly = lord.last(MsgCode::ROLE_OUT_INFO)["food"].toInt();
    EXPECT_GE(hourly, farm.out1);
    const std::int64_t before = stock().food;
    const JsonWriter farmIndex = JsonWriter().member("index", FARM);
    pass(2h);
    EXPECT_EQ(entry(MsgCode::CITY_BUILDING_INIT)["list"].at(0)["data"].toInt(), 2 * hourly);
    lord.ask(MsgCode::CITY_GET_RESOURCE, farmIndex);
    EXPECT_EQ(lord.last(MsgCode::ROLE_FOOD_UPDATE)["value"].toInt(), before + 2 * hourly);
    EXPECT_EQ(lord.last(MsgCode::ROLE_FOOD_UPDATE)["process"].toInt(), 34);
    lord.ask(MsgCode::CITY_GET_RESOURCE, farmIndex);
    EXPECT_FALSE(lord.has(MsgCode::ROLE_FOOD_UPDATE)) << "nothing has grown since";
    for (int minute = 0; minute < 50; ++minute) {
        pass(1min);
        lord.ask(MsgCode::CITY_GET_RESOURCE, farmIndex);
    }
    EXPECT_EQ(tally(inRealm(lord), "hourlyHarvest"), 1) << "crumbs are no harvests";

    // Twice the hands bring more, from then on.
    const int more = farm.infarmer + 1;
    const JsonWriter change = JsonWriter().member("bid", FARM).member("num", more).member("build", 0);
    pass(1h);
    lord.ask(MsgCode::CITY_BUILDING_FARMERCHANGE, JsonWriter().member("blist", std::vector{change}));
    const std::int64_t faster = lord.last(MsgCode::ROLE_OUT_INFO)["food"].toInt();
    EXPECT_GT(faster, hourly);
    pass(1h);
    EXPECT_NEAR(
        double(lord.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toInt()),
        double(hourly + faster), 1);
    pass(1000h);
    const std::int64_t full =
        lord.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toInt();
    pass(10h);
    EXPECT_EQ(lord.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toInt(),
              full);
}

TEST_F(City, CallingOffGivesHalfBack)
{
    const Stock before = stock();
    lord.ask(MsgCode::CITY_BUILDING_STRUCT, offer(MILL_OFFER, MILL));
    const Stock cost = before - stock();
    EXPECT_EQ(lord.ask(MsgCode::CITY_BUILDING_CANCEL, at(MILL))["bid"].toInt(), MILL);
    EXPECT_EQ(stock().food, before.food - cost.food + cost.food / 2);
    lord.ask(MsgCode::CITY_BUILDING_CANCEL, at(MILL));
    EXPECT_EQ(stock().food, before.food - cost.food + cost.food / 2);
    pass(1h);
    EXPECT_EQ(levelAt(MILL), 0);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_BUILDING_STRUCT, offer(MILL_OFFER, MILL)), "") << "the plot is free";
}

TEST_F(City, ItsGrovesAreGatheredAndGrowAgain)
{
    const Json points = entry(MsgCode::CITY_RAND_RESOURCE_UPDATE)["list"];
    ASSERT_GT(points.size(), 0U);
    const CityResourceRow& row = config()[CityResourceId(points.at(0)["defId"].toInt())];
    const JsonWriter place = JsonWriter().member("place", points.at(0)["place"].toInt());
    const std::int64_t busy = entry(MsgCode::CITY_UPDATE)["workFarmer"].toInt();
    ASSERT_EQ(lord.refusal(MsgCode::CITY_RAND_RESOURCE, place), "");
    EXPECT_EQ(lord.last(MsgCode::CITY_UPDATE)["workFarmer"].toInt(), busy + row.worker);
    EXPECT_EQ(lord.refusal(MsgCode::CITY_RAND_RESOURCE, place), "RANDRESOURCE_WORKED");

    const Stock before = stock();
    pass(Millis(row.time) / 2);
    lord.ask(MsgCode::CITY_RAND_RESOURCE_GET, place);
    pass(row.time);
    lord.ask(MsgCode::CITY_RAND_RESOURCE_GET, place);
    const Stock gained = stock() - before;
    EXPECT_EQ(gained.food + gained.gold, row.out);
    EXPECT_EQ(tally(inRealm(lord), "collect"), 2) << "the rest may be another day's task";
    EXPECT_EQ(entry(MsgCode::CITY_UPDATE)["workFarmer"].toInt(), busy);
    EXPECT_EQ(entry(MsgCode::CITY_RAND_RESOURCE_UPDATE)["list"].size(), points.size() - 1);
    pass(24h);
    EXPECT_EQ(entry(MsgCode::CITY_RAND_RESOURCE_UPDATE)["list"].size(), points.size());
}

TEST_F(City, NoGroveIsLostWhileAnotherOneGrows)
{
    const auto listed = [this] { return entry(MsgCode::CITY_RAND_RESOURCE_UPDATE)["list"]; };
    const std::size_t all = listed().size();
    for (int i = 0; i < 1000; ++i) {
        for (const Json point : listed()) {
            const JsonWriter place = JsonWriter().member("place", point["place"].toInt());
            lord.ask(MsgCode::CITY_RAND_RESOURCE, place);
            lord.ask(MsgCode::CITY_RAND_RESOURCE_GET, place);
        }
        pass(7min);
    }
    pass(1h);
    EXPECT_EQ(listed().size(), all);
}

TEST_F(City, TasksLeadThroughTheFirstBuildings)
{
    const Json task = entry(MsgCode::TASK_LIST)["list"].at(0);
    EXPECT_EQ(task["progress"].toInt(), 1);
    const JsonWriter id = JsonWriter().member("taskDefId", task["defId"].toInt());
    EXPECT_EQ(lord.refusal(MsgCode::TASK_COMPLETE, id), "TASK_NOT_FINISH");
    build(HOUSE_OFFER, HOUSE);
    EXPECT_EQ(lord.last(MsgCode::TASK_UPDATE)["list"].at(0)["progress"].toInt(), 3);
    EXPECT_EQ(lord.ask(MsgCode::TASK_COMPLETE, id)["id"].toInt(), task["defId"].toInt());
    EXPECT_GT(lord.last(MsgCode::TASKVIEW_ALLREWARDS)["awards"].size(), 0U);
    EXPECT_NE(lord.last(MsgCode::TASK_UPDATE)["list"].at(0)["defId"].toInt(), task["defId"].toInt())
        << "the next one";
    EXPECT_EQ(lord.refusal(MsgCode::TASK_COMPLETE, id), "TASK_NOT_FINISH") << "one reward is all";
}

// The realm's time goes on without players, and without the realm.
class Lasting : public City
{
protected:
    ~Lasting() override { std::filesystem::remove_all(folder_); }
    realm::WorldOptions options() override
    {
        realm::WorldOptions with = City::options();
        std::filesystem::create_directories(folder_);
        with.file = folder_ / "realm.db";
        return with;
    }
    const std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) / concat("realm_", clock.elapsed().count(), getpid());
};

TEST_F(Lasting, WorkGoesOnWhileNobodyIsThere)
{
    build(FARM_OFFER, FARM);
    lord.ask(MsgCode::CITY_BUILDING_FARMERCHANGE, oneWorkerTo(FARM));
    lord.ask(MsgCode::CITY_BUILDING_UPLEVEL, higher(CENTRE));
    lord.disconnect();
    const std::string account = lord.account();
    world.reset();
    clock.pass(3h);
    open();
    lord = player(account);
    lord.enter();
    EXPECT_EQ(levelAt(CENTRE), 2);
    EXPECT_EQ(entry(MsgCode::CITY_BUILDING_DATE_LINE)["list"].size(), 0U);
    EXPECT_GT(lord.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toInt(), 0);
}

TEST_F(Lasting, ADateThatWasWrongOnceTakesNothingAwayAndStopsNothing)
{
    const auto playAt = [this](Millis date) {
        world.reset();
        clock.setWall(date);
        open();
        pass(5min);
    };
    for (const Millis wrong : {Millis(-48h), Millis(9000h), -clock.wall()}) {
        playAt(clock.wall());
        const Millis before = world->now();
        playAt(clock.wall() + wrong);
        playAt(clock.wall() - wrong);
        const Millis rightAgain = world->now();
        EXPECT_EQ((rightAgain - before).count(), (std::max(wrong, 0ms) + 10min).count());
        clock.pass(500h);
        playAt(clock.wall());
        EXPECT_EQ((world->now() - rightAgain).count(), Millis(500h + 5min).count());
    }
}

} // namespace
