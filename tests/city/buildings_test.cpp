#include "city/buildings/options.hpp"
#include "city/city_view.hpp"
#include "game/open/buildings.hpp"
#include "model/city.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

using enum BuildingState;

constexpr PlotId CENTRE(40001001), HOUSE(20001001);
constexpr int CENTRE_1 = 10101, HOUSE_1 = 10201, HOUSE_2 = 10202;

std::string joined(const std::vector<std::string_view>& ids)
{
    std::string text;
    for (const std::string_view id : ids)
        text += concat(text.empty() ? "" : " ", id);
    return text;
}

TEST_F(KitTest, ABuildingsOptionsFollowFromWhatItIsAndDoes)
{
    const struct
    {
        std::string_view type;
        int level;
        BuildingState state;
        bool free;
        std::string_view options;
    } cases[] = {
        {"food", 1, BUILDINGSTATE_NORMAL, false, "foodspeed info upgrade inbuilding"},
        {"food", 30, BUILDINGSTATE_NORMAL, false, "foodspeed info inbuilding"}, // the highest level
        {"food", 1, BUILDINGSTATE_LEVEUP, false, "info foodspeed faster_item faster inbuilding"},
        {"center", 1, BUILDINGSTATE_NORMAL, false, "info upgrade tax guard"},
        {"center", 1, BUILDINGSTATE_LEVEUP, true, "info tax guard inbuilding"}, // no need to pay
        {"barrack", 1, BUILDINGSTATE_BUILD, false, "info faster_item faster inbuilding"},
        {"barrack", 1, BUILDINGSTATE_WORK_TRAIN, false, "info faster_item faster train inbuilding"},
        {"tower", 1, BUILDINGSTATE_WORK_STUDY, false, "info faster_item faster log war"},
        {"dock", 1, BUILDINGSTATE_WORK_TREAT, false, "info faster_item faster repair inbuilding"},
        {"castle", 1, BUILDINGSTATE_CHANGE, false, "info faster_item faster HeroEnter DrawCard"},
    };
    for (const auto& c : cases) {
        const BuildingRow& row = *findBuilding(session().config, CountryId(1), c.type, c.level);
        EXPECT_EQ(joined(optionsOf(row, c.state, c.free)), c.options) << c.type << ' ' << int(c.state);
    }
}

// What the server tells of the city at every entry.
class CityRecord : public KitTest
{
protected:
    void SetUp() override { connect(); }
    void enter(const std::vector<JsonWriter>& buildings, const std::vector<JsonWriter>& jobs,
               PlotId works = {})
    {
        const JsonWriter queue = JsonWriter()
                                     .member("id", 1)
                                     .member("defId", 1)
                                     .member("curFamer", 5)
                                     .member("time", -1)
                                     .member("buildId", works.number());
        say(MsgCode::CITY_BUILDING_INIT, JsonWriter().member("list", buildings));
        say(MsgCode::CITY_BUILDING_DATE_LINE,
            JsonWriter().member("lines", std::vector{queue}).member("list", jobs));
    }
    static JsonWriter entry(PlotId plot, int level, Millis left = 0ms)
    {
        return JsonWriter()
            .member("index", plot.number())
            .member("defId", level)
            .member("countdown", left.count());
    }
};

TEST_F(CityRecord, WorkUnderWayIsFoundAgainWithItsWholeLength)
{
    enter({entry(CENTRE, CENTRE_1), entry(HOUSE, HOUSE_1)}, {entry(HOUSE, HOUSE_2, 4s)}, HOUSE);
    const BuildingWork work = workAt(HOUSE);
    EXPECT_EQ(work.state, BUILDINGSTATE_LEVEUP);
    EXPECT_EQ(work.end.whole(), Millis(session().config[BuildingId(HOUSE_2)].time));
    EXPECT_TRUE(canFree(work));
    EXPECT_EQ(getImmeCost(work), 0);
    EXPECT_EQ(getImmeCost(workAt(CENTRE)), std::nullopt);
    EXPECT_EQ(getFreeBuildingQueue(), nullptr);

    // It has ended while the link was lost.
    enter({entry(HOUSE, HOUSE_2)}, {});
    EXPECT_EQ(workAt(HOUSE).state, BUILDINGSTATE_NORMAL);
    EXPECT_EQ(buildingAt(HOUSE)->level, 2);
    EXPECT_NE(getFreeBuildingQueue(), nullptr);
}

TEST_F(CityRecord, AConstructionThatIsCalledOffLeavesNothing)
{
    enter({entry(CENTRE, CENTRE_1)}, {entry(HOUSE, HOUSE_1, 8s)}, HOUSE);
    const BuildingRow& house = session().config[BuildingId(HOUSE_1)];
    EXPECT_EQ(workAt(HOUSE).state, BUILDINGSTATE_BUILD);
    EXPECT_EQ(getBuildingNum(house).count, 1);
    say(MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", HOUSE.number()));
    EXPECT_EQ(workAt(HOUSE).state, BUILDINGSTATE_NORMAL);
    EXPECT_EQ(getBuildingNum(house).count, 0);
    EXPECT_EQ(buildingAt(HOUSE), nullptr);
}

TEST_F(CityRecord, TheWayToAKindOfBuildingDependsOnWhatStands)
{
    stage_.play(std::make_unique<CityView>(stage_.size()));
    enter({entry(CENTRE, CENTRE_1), entry(HOUSE, HOUSE_1)}, {entry(HOUSE, HOUSE_2, 1h)}, HOUSE);
    say(MsgCode::ROLE_DATELINE_DATA);
    pass(3s);
    using Choice = BuildingWanted::Choice;
    const struct
    {
        BuildingWanted wanted;
        std::string_view leadsTo;
    } cases[] = {
        {{.type = "food"}, "offer_food"},                                           // the shop
        {{.type = "center"}, "optBtn_lvup"},                                        // its next level
        {{.type = "center", .choice = Choice::ToRaise, .level = 1}, "offer_house"}, // high enough
        {{.type = "house", .choice = Choice::ToRaise, .level = 2}, "faster"},       // busy: its options
    };
    for (const auto& c : cases) {
        goToKind(c.wanted);
        pass(2s);
        EXPECT_TRUE(find(c.leadsTo)) << c.wanted.type << " leads to " << c.leadsTo;
        closeScreens();
        pass(1s);
    }

    PlotId shown;
    goToKind({.type = "center", .choice = Choice::Lowest, .then = [&](PlotId plot) { shown = plot; }});
    pass(2s);
    EXPECT_EQ(shown, CENTRE);
    EXPECT_TRUE(openScreens().empty()) << "only a look";
}

} // namespace
