#include "city/building_pictures.hpp"
#include "city/buildings/options.hpp"
#include "city/buildings/top_badge.hpp"
#include "city/city_view.hpp"
#include "data/config/tasks.hpp"
#include "data/player/guide.hpp"
#include "game/open/buildings.hpp"
#include "game/open/harvest.hpp"
#include "game/open/tasks.hpp"
#include "kit/keyboard.hpp"
#include "model/alliance.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

using enum BuildingState;

constexpr PlotId CENTRE(40001001), HOUSE(20001001), MILL(30001001);
constexpr int CENTRE_1 = 10101, HOUSE_1 = 10201, HOUSE_2 = 10202, MILL_1 = 10301;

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
        EXPECT_EQ(joined(optionsOf(row, c.state, c.free), " "), c.options) << c.type << ' ' << int(c.state);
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
    // The same, and on until the clouds have parted.
    void openCity(const std::vector<JsonWriter>& buildings, const std::vector<JsonWriter>& jobs = {},
                  PlotId works = {})
    {
        stage_.play(std::make_unique<CityView>(stage_.size()));
        enter(buildings, jobs, works);
        say(MsgCode::ROLE_DATELINE_DATA);
        pass(3s);
    }
    void follow(std::string_view goal, Millis time = 2s)
    {
        taskJump(std::ranges::find(session().config.all<TaskRow>(), goal, &TaskRow::comConType)->id);
        pass(time);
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
    openCity({entry(CENTRE, CENTRE_1), entry(HOUSE, HOUSE_1)}, {entry(HOUSE, HOUSE_2, 1h)}, HOUSE);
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

    const PlotId nearest(20001002);
    enter({entry(HOUSE, HOUSE_1), entry(nearest, HOUSE_2)}, {});
    goToKind(
        {.type = "house", .choice = Choice::ToRaise, .level = 3, .then = [&](PlotId plot) { shown = plot; }});
    pass(2s);
    EXPECT_EQ(shown, nearest) << "to that level";
}

TEST_F(CityRecord, NoWayOffersASecondBuildingWhileTheFirstIsUnderConstruction)
{
    openCity({entry(CENTRE, CENTRE_1)}, {entry(HOUSE, HOUSE_1, 1min)}, HOUSE);
    follow("creBuilding:house|1");
    EXPECT_EQ(text("buildName"), "House") << "it has no level yet";
    for (const auto choice : {BuildingWanted::Choice::Highest, BuildingWanted::Choice::ToRaise}) {
        goToKind({.type = "house", .choice = choice, .level = 1});
        pass(2s);
        EXPECT_TRUE(openScreens().empty());
    }
    EXPECT_EQ(asked(MsgCode::CITY_QUICK_FREE), 0) << "a look finishes nothing";
    follow("creBuilding:house|2");
    EXPECT_TRUE(driver_.shows("offer_house/needBtn"));
}

TEST_F(CityRecord, TheWaysToGrovesLeadWhereSomethingCanBeDone)
{
    std::vector<PlotId> places;
    for (const CityPlot& plot : cityMap().plots())
        if (!plot.kind.empty() && !findBuilding(session().config, CountryId(1), plot.kind, 1))
            places.push_back(plot.index);
    ASSERT_GE(places.size(), 2U);
    const auto grove = [](PlotId place, int work, int load) {
        return JsonWriter()
            .member("defId", 1)
            .member("place", place)
            .member("work", work)
            .member("outValue", load);
    };
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1)});
    const auto isSeen = [this](PlotId place, std::string_view sign) {
        return driver_.shows(concat("signs_", place.number(), '/', sign));
    };
    const PlotId emptied = places.front(), idle = places.back();
    say(MsgCode::CITY_RAND_RESOURCE_UPDATE,
        JsonWriter().member("list", std::vector{grove(emptied, 3, 50), grove(idle, 1, 0)}));
    follow("collect");
    EXPECT_TRUE(isSeen(emptied, "gainBtn"));
    say(MsgCode::CITY_RAND_RESOURCE_UPDATE,
        JsonWriter().member("list", std::vector{grove(emptied, 2, 0), grove(idle, 1, 0)}));
    follow("collect");
    EXPECT_TRUE(isSeen(idle, "optBtn"));
    say(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", std::vector{grove(emptied, 3, 50)}));
    follow("gather");
    EXPECT_TRUE(isSeen(emptied, "gainBtn")) << "the mill has nothing yet";

    say(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", std::vector{grove(emptied, 2, 0)}));
    follow("collect", 300ms);
    EXPECT_NE(text("").find(tr("USE_COLLECTION")), std::string::npos);
}

TEST_F(CityRecord, TheWayToAHarvestOffersWhatTheServerHasThereAndNothingElse)
{
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1).member("farmer", 1)});
    const auto isOffered = [this](int held) {
        follow("gather");
        say(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", MILL.number()).member("data", held));
        pass(100ms);
        return driver_.shows("signs_30001001/gainBtn");
    };
    EXPECT_FALSE(isOffered(0));
    EXPECT_TRUE(isOffered(5));
}

TEST_F(CityRecord, TheBuildersRowFinishesWhatKeepsThemBusy)
{
    openCity({entry(CENTRE, CENTRE_1), entry(HOUSE, HOUSE_1)}, {entry(HOUSE, HOUSE_2, 1h)}, HOUSE);
    session().user.wealth.diamond = 1000;
    session().user.wealth.stock = {1000, 1000, 1000, 1000};
    openUpgrade(CENTRE);
    pass(1s);
    EXPECT_EQ(text("levelupDesc"), session().config[BuildingId(CENTRE_1 + 1)].nextlvdes);
    ASSERT_EQ(tap("nlist_1/Button_more"), "");
    pass(1s);
    EXPECT_NE(text("msg").find(concat(*getImmeCost(workAt(HOUSE)), " diamonds")), std::string::npos);
    tap("btn_ok");
    pass(1s);
    EXPECT_EQ(asked(MsgCode::CITY_QUICK_GEM), 1);

    say(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, entry(HOUSE, HOUSE_2));
    enter({}, {entry(HOUSE, HOUSE_2 + 1, 1min)}, HOUSE);
    pass(1s);
    ASSERT_EQ(tap("nlist_1/Button_more"), "");
    pass(1s);
    EXPECT_EQ(asked(MsgCode::CITY_QUICK_FREE), 1);
}

TEST_F(CityRecord, TheShopScrollsToTheWantedKind)
{
    openCity({entry(CENTRE, CENTRE_1)});
    openBuildShop("abbey", 0);
    pass(1s);
    EXPECT_TRUE(driver_.shows("offer_abbey/needBtn"));
    EXPECT_TRUE(find("pointer")) << "and a hand shows what to tap";
}

TEST_F(CityRecord, ACentresBadgeTellsFirstWhatIsFreeAndThenThatTheCityHasFallen)
{
    const auto badge = [this](Millis left) {
        enter({entry(CENTRE, CENTRE_1)}, {entry(CENTRE, CENTRE_1 + 1, left)}, CENTRE);
        return topBadgeAt(CENTRE);
    };
    session().user.home.familyUid = AllianceId(1);
    EXPECT_EQ(badge(1h), TopBadge::AskForHelp);
    gameMap().lasting<CaptivePart>().masterInfo.emplace();
    EXPECT_EQ(badge(1h), TopBadge::Captive);
    EXPECT_EQ(badge(1s), TopBadge::Free);
}

// Only the lesson shows it, and says what to do.
TEST_F(CityRecord, ANewLordsMillKeepsItsHarvestForTheLesson)
{
    const std::string_view harvest = "signs_30001001/gainBtn";
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1).member("farmer", 1)});
    session_->user.get<GuidePart>().isCurrentInGuideState = true;
    mainCity()->lookAt(cityMap().plot(MILL)->middle());
    pass(2min);
    EXPECT_FALSE(driver_.shows(harvest));
    gainAction(MILL);
    pass(100ms);
    EXPECT_TRUE(driver_.shows(harvest));
}

TEST_F(CityRecord, OptionsAskForTheHarvestOnceAndGoWhenAJobEnds)
{
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1)}, {entry(MILL, MILL_1 + 1, 1h)}, MILL);
    for (int tap = 0; tap < 2; ++tap) {
        goToBuilding(MILL);
        pass(2s);
    }
    EXPECT_EQ(asked(MsgCode::CITY_RESOURCE_INFO), 1);
    EXPECT_TRUE(driver_.shows("faster/Button_open"));
    EXPECT_TRUE(buildingSigns(MILL)->visible());
    EXPECT_FALSE(buildingSigns(CENTRE)->visible()) << "the options stand alone";
    say(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, entry(MILL, MILL_1 + 1));
    EXPECT_FALSE(find("Panel_options")->parent()->visible());
    EXPECT_TRUE(buildingSigns(CENTRE)->visible());
}

TEST_F(CityRecord, EscapeClosesTheOptionsUnlessTheTutorialNeedsThem)
{
    const Scoped keys = stage_.keys.add(tapWithKey);
    openCity({entry(CENTRE, CENTRE_1)});
    goToBuilding(CENTRE);
    pass(2s);
    for (const bool guided : {true, false}) {
        session_->user.get<GuidePart>().isCurrentInGuideState = guided;
        driver_.key("Escape");
        EXPECT_EQ(find("Panel_options")->parent()->visible(), guided);
    }
}

TEST_F(CityRecord, TheTutorialKeepsItsOptionsWhenAnotherBuildingIsDone)
{
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1)}, {entry(MILL, MILL_1 + 1, 1h)}, MILL);
    session_->user.get<GuidePart>().isCurrentInGuideState = true;
    goToBuilding(CENTRE);
    pass(2s);
    say(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, entry(MILL, MILL_1 + 1));
    EXPECT_TRUE(driver_.shows("upgrade/Button_open"));
}

TEST_F(CityRecord, AHarvestLeavesNothingInTheRecord)
{
    openCity({entry(CENTRE, CENTRE_1), entry(MILL, MILL_1).member("data", 500).member("farmer", 1)});
    mainCity()->lookAt(cityMap().plot(MILL)->middle());
    pass(2s);
    ASSERT_EQ(tap("signs_30001001/gainBtn"), "");
    EXPECT_EQ(session().user.city.building.at(MILL).data, 0);
}

TEST_F(CityRecord, AYardThatTheServerGrantsOffersItsGoodsAtOnce)
{
    openCity({entry(CENTRE, CENTRE_1)});
    const BuildingRow& yard = *findBuilding(session().config, CountryId(1), BUILDING_TYPE_COACH, 1);
    const PlotId plot(20004001);
    say(MsgCode::COACH_BUILD,
        JsonWriter().member("list", std::vector{entry(plot, int(yard.id.number())).member("data", 7)}));
    mainCity()->lookAt(cityMap().plot(plot)->middle());
    pass(2s);
    EXPECT_TRUE(driver_.shows("signs_20004001/gainBtn"));
}

TEST_F(CityRecord, ABuildingWithoutAPlotIsReportedOnce)
{
    openCity({entry(CENTRE, CENTRE_1)});
    const auto isReported = [this] { return text("").find(tr("TID_BUILD_NO_TILED")) != std::string::npos; };
    enter({entry(PlotId(20001077), HOUSE_1)}, {});
    EXPECT_TRUE(isReported());
    pass(10s);
    EXPECT_FALSE(isReported());
    const auto grove = JsonWriter().member("defId", 1).member("place", 20001078);
    say(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", std::vector{grove}));
    pass(500ms);
    EXPECT_TRUE(isReported());
}

} // namespace
