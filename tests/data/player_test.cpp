#include "data/map_state.hpp"
#include "data/player.hpp"
#include "data/player/army.hpp"
#include "data/player/items.hpp"
#include "data/settings_records.hpp"
#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

namespace {

Json json(std::string_view text)
{
    return Json::parse(text).value();
}

class PlayerRecord : public testing::Test
{
protected:
    PlayerRecord() { EXPECT_TRUE(config.loadAll(resources(), "en")); }

    ManualClock clock;
    Config config;
    Player user;
};

} // namespace

TEST(EndTime, RunsWithElapsedTimeAndStandsStillWhenHalted)
{
    ManualClock clock;
    EXPECT_TRUE(EndTime().over(clock));
    EXPECT_EQ(EndTime().share(clock), 1.f);

    EndTime end(clock, 30s, 60s);
    EXPECT_EQ(end.share(clock), 0.5f);
    clock.setWall(Millis(0)); // somebody sets the device's date
    clock.pass(10s);
    EXPECT_EQ(end.left(clock), 20s);
    end.halt(clock);
    clock.pass(1h);
    end.halt(clock);
    EXPECT_EQ(end.left(clock), 20s);
    end.resume(clock);
    clock.pass(5s);
    EXPECT_EQ(end.left(clock), 15s);
    clock.pass(1h);
    EXPECT_TRUE(end.over(clock));
    EXPECT_EQ(end.left(clock), 0s);
}

TEST_F(PlayerRecord, TimesLeftFollowFromWhatTheServerSends)
{
    const TrainData training(json(R"({"num":5,"time":60000,"ptime":20000,"buildIndex":7,"defId":101})"),
                             clock);
    EXPECT_EQ(training.end.left(clock), 280s);
    EXPECT_EQ(training.sid, SoldierId(101));

    const CityResourceRow& row = config[CityResourceId(1)];
    const CityRandResource grove(json(R"({"defId":1,"place":20009001,"value":150,"work":2})"), config, clock);
    EXPECT_EQ(grove.end.left(clock), Millis(row.time) * (row.out - 150) / row.out);
    const CityRandResource unknown(json(R"({"defId":99,"place":1})"), config,
                                   clock); // no row, no division by 0
    EXPECT_TRUE(unknown.end.over(clock));

    const BuildingQueue own(json(R"({"id":5,"defId":1,"curFamer":5,"time":-1,"buildId":0})"), clock);
    EXPECT_TRUE(own.free(clock));
    BuildingQueue second(json(R"({"id":6,"defId":2,"curFamer":5,"time":0,"buildId":0})"), clock);
    EXPECT_EQ(second.queueType, BQ_BUILDING_QUEUE_SECOND);
    EXPECT_FALSE(second.free(clock));
    second = BuildingQueue(json(R"({"id":6,"defId":2,"time":1000})"), clock);
    EXPECT_TRUE(second.free(clock));
    clock.pass(1s);
    EXPECT_FALSE(second.free(clock));
    EXPECT_EQ(getDuration(config, BQ_BUILDING_QUEUE_SECOND), 48h);
    EXPECT_GT(getCost(config, BQ_BUILDING_QUEUE_SECOND), 0);
    EXPECT_EQ(getCost(config, BQ_BUILDING_QUEUE_FIRST), 0);
}

TEST_F(PlayerRecord, ShopsSellForDiamondsOrOtherItems)
{
    const ShopItemData sold(json(R"({"id":1,"defId":1102,"amount":1,"sellType":1,"price":[[6,0]]})"));
    EXPECT_EQ(sold.price, 6);
    const ShopItemData swapped(json(R"({"id":2,"defId":1102,"sellType":3,"price":[[9020,5],[73,1]]})"));
    EXPECT_EQ(swapped.price, 0);
    ASSERT_EQ(swapped.gift.size(), 2u);
    EXPECT_EQ(swapped.gift[1].first, ItemId(73));
    EXPECT_EQ(ShopItemData(json(R"({"id":3,"sellType":2})")).price, 0);
}

TEST_F(PlayerRecord, OneAssignmentForgetsEverything)
{
    struct Feature
    {
        int seen = 0;
    };
    user.get<Feature>().seen = 3;
    user.wealth.diamond = 5;
    user.city.building[PlotId(1)];
    EXPECT_EQ(user.get<Feature>().seen, 3);
    user = Player();
    EXPECT_EQ(user.get<Feature>().seen, 0);
    EXPECT_EQ(user.wealth.diamond, 110);
    EXPECT_TRUE(user.city.building.empty());
}

TEST_F(PlayerRecord, TheDeviceKeepsPresetsAndMarksForIt)
{
    const TestFolder folder("player");
    std::string problem;
    Settings settings(folder, &problem);

    user.get<ArmyPart>().quickTroops[1][SoldierId(101)] = 50;
    user.get<ArmyPart>().quickHeros[2][4] = HeroId(201);
    saveTroopPresets(settings, user.get<ArmyPart>());
    EXPECT_EQ(settings.get(keys::QUICKTROOPS), R"({"1":{"101":50}})");
    ArmyPart army;
    loadTroopPresets(settings, army);
    EXPECT_EQ(army.quickTroops, user.get<ArmyPart>().quickTroops);
    EXPECT_EQ(army.quickHeros, user.get<ArmyPart>().quickHeros);

    setUserHistoryAccounts(settings, {{"a\"b", "x", 1}, {"c", "y", 2}});
    const auto accounts = getUserHistoryAccounts(settings);
    ASSERT_EQ(accounts.size(), 2u);
    EXPECT_EQ(accounts[0].account, "a\"b");

    EventPopAction today = getEventPopAction(settings, "2024_05_17");
    today.checkInPop = EventPopAction::Shown;
    setEventPopAction(settings, today);
    EXPECT_EQ(getEventPopAction(settings, "2024_05_17").checkInPop, EventPopAction::Shown);
    EXPECT_EQ(getEventPopAction(settings, "2024_05_18").checkInPop, EventPopAction::NotDue);
}

TEST(MapState, IdsFollowTheMap)
{
    EXPECT_EQ(HOME_GRID.tile(3, 2), TileId(3 + 2 * 1201));
    EXPECT_EQ(CROSS_GRID.tile(3, 2), TileId(3 + 2 * 101));
    EXPECT_EQ(HOME_GRID.y(HOME_GRID.tile(3, 2)), 2);
    EXPECT_EQ(fortAt(3, 2), FortId(30002));
    EXPECT_EQ(segmentBetween(TileId(100), TileId(25)), SegmentId(1'000'000'025));
    EXPECT_EQ(segmentBetween(TileId(25), TileId(100)), SegmentId(1'000'000'025));
}
