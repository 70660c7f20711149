#include "net/codes.hpp"
#include "realm_fixture.hpp"

#include "realm/city/work.hpp"
#include "realm/city/workers.hpp"
#include "realm/goods.hpp"
#include "tests/test_folder.hpp"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

class Setups : public RealmFixture
{
protected:
    realm::WorldOptions options() override
    {
        realm::WorldOptions saved = RealmFixture::options();
        saved.file = folder_ / "realm.db";
        return saved;
    }
    void TearDown() override { world.reset(); }

private:
    const TestFolder folder_{"setups"};
};

TEST_F(Setups, AMistakeIsNamedAndChangesNothing)
{
    const TestPlayer ann = newLord("diamonds 7");
    const std::pair<const char*, const char*> cases[] = {
        {"dance", "dance: there is no such command"},
        {"give", "something is missing (give ITEM [COUNT])"},
        {"give 4 1", "no row 4"},
        {"give 9008 many", "\"many\" is no number"},
        {"give 9008 -1", "\"-1\" is no number"},
        {"give 9008 1 2", "\"2\" is too much"},
        {"take 9008 8", "refused with GEM_NOT_ENOUGH"},
        {"build palace 3", "no building palace of level 3"},
        {"build center 2 2", "no city has room for 2"},
        {"skip 3", "\"3\" is no time"},
        {"give 9008; preset palace", "no preset \"palace\", only"},
        {"dance; give 9008", "dance: "},
    };
    for (const auto& [commands, problem] : cases)
        EXPECT_THAT(world->setUp(ann.id(), commands), HasSubstr(problem)) << commands;
    EXPECT_EQ(owned(inRealm(ann), DIAMOND_GET), 7);
    EXPECT_THAT(world->setUp(ann.id() + 1, "give 9008"), HasSubstr("no lord"));
}

TEST_F(Setups, AGrownCityCouldHaveBeenBuiltAndGoesOn)
{
    for (const int level : {2, 9, 20}) {
        TestPlayer ann = newLord(concat("stock 100000000; level 7; city ", level));
        const realm::Player lord = inRealm(ann);
        for (const realm::Building& building : buildingsOf(lord)) {
            EXPECT_EQ(building.row->level, level) << building.row->type;
            EXPECT_LE(config()[building.row->openLevel].level, level) << building.row->type;
        }
        EXPECT_GE(workersOf(lord).idle(), 0);
        EXPECT_EQ(ann.last(MsgCode::ROLE_EXP_UPDATE)["level"].toInt(), 7);
        const JsonWriter centre =
            JsonWriter().member("index", 40001001).member("farmer", 0).member("quick", 0);
        EXPECT_EQ(ann.refusal(MsgCode::CITY_BUILDING_UPLEVEL, centre), "") << level;
        setUp(ann, "finish");
        EXPECT_TRUE(workOf(lord).empty());
        EXPECT_EQ(buildingAt(lord, PlotId(40001001)).row->level, level + 1);
    }
}

TEST_F(Setups, SkippedTimeOutlastsARestart)
{
    const Millis begin = world->now();
    setUp(newLord(), "skip 3d; skip 90m");
    EXPECT_EQ(world->now() - begin, 72h + 90min);

    world.reset();
    clock.pass(1h); // goes on top of it
    open();
    EXPECT_EQ(world->now() - begin, 73h + 90min);
}

} // namespace
