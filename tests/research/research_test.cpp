#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/widgets.hpp"
#include "game/open/research.hpp"
#include "game/option_ids.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "model/research.hpp"
#include "net/msg/city.hpp"
#include "net/msg/troops.hpp"
#include "realm/deeds.hpp"

#include "tests/play/game.hpp"

#include <set>

namespace {

constexpr int CROP_ROTATION = 1, LONG_SAWS = 2, SCAFFOLDS = 4, MASTER_MASONS = 10, CRANES = 13,
              STEEL_EDGES = 21;

std::string frameOf(std::string_view node)
{
    return Form(*openScreens().back()->find<Node>(node)).the("Image_frame").look();
}

class Research : public testing::Test
{
protected:
    Research() { game.setUp("soldiers none"); }

    const TechRow& row(int techid, int level)
    {
        return *findTech(game.session().config, techid, level, game.user().lord.countryId);
    }
    TechData tech(int techid) { return techDataOf(row(techid, 1)); }
    double property(std::string_view name) { return propertyOf(game.user().lord.propertyValue, name); }
    std::int64_t food() { return game.user().wealth.stock.food; }
    std::int64_t diamonds() { return game.user().wealth.diamond; }
    Millis left() { return workAt(college).end.left(game.session().device.clock); }
    void send(const Request& request)
    {
        game.session().send(request);
        game.pass(1s);
    }
    void begin(int techid, int level) { send(msg::techUpLevel(TechnologyId(techid), level, college)); }
    void openPanel(int techid)
    {
        game.session();
        openTechnology(college, techid);
        game.pass(1s);
    }

    Game game{"town"};
    const PlotId college = game.plotOf(BUILDING_TYPE_COLLEGE);
};

TEST_F(Research, ALevelUnlocksTheNextNodeAndGivesWhatItPromised)
{
    const std::int64_t before = food();
    const double output = property("OutType2");
    game.openOption(college, BTN_STUDY);
    game.tapThrough({"Field_1/Button_checkTech"});
    EXPECT_EQ(frameOf("Tech_2"), "tech-off");
    game.tapThrough({"Tech_1/Button_center"});
    EXPECT_EQ(game.text("Text_next"), "Next level: +4%");
    game.tapThrough({"Button_study", "btn_ok"});
    game.pass(1s);
    EXPECT_TRUE(game.shows("Tech_1/Panel_time"));
    EXPECT_EQ(before - food(), row(CROP_ROTATION, 1).cost.food);
    EXPECT_EQ(tech(LONG_SAWS).lockStatus, TechStatus::TECH_UNUSED);

    game.pass(left() + 1s);
    EXPECT_EQ(game.text("Tech_1/Text_level"), "1/10");
    EXPECT_EQ(frameOf("Tech_2"), "tech-ready");
    EXPECT_EQ(tech(SCAFFOLDS).lockStatus, TechStatus::TECH_UNUSED);
    EXPECT_NEAR(property("OutType2"), output + 0.04, 1e-9);
}

TEST_F(Research, AtOnceItCostsTheDiamondsShownAlsoForWhatIsLacking)
{
    game.setUp("tech 1 5; stock 100");
    const double output = property("OutType2");
    const std::int64_t before = diamonds();
    openPanel(CROP_ROTATION);
    const std::string price = game.text("Button_now/Text_detail");
    game.tapThrough({"Button_now", "btn_ok"});
    EXPECT_EQ(numberText(before - diamonds()), price);
    EXPECT_EQ(tech(CROP_ROTATION).level(), 6);
    EXPECT_NEAR(property("OutType2"), output + 0.04, 1e-9) << "a level takes the place of the one below";
}

TEST_F(Research, ItOutlastsARestartAndIsFinishedForThePriceShown)
{
    game.setUp("tech 1 5");
    begin(CROP_ROTATION, 6);
    const Millis whole = workAt(college).end.whole();
    game.comeBack(10min);
    EXPECT_EQ(tech(CROP_ROTATION).level(), 5);
    EXPECT_EQ(workAt(college).end.whole(), whole);
    EXPECT_LT(left(), whole - 10min);

    const std::int64_t before = diamonds();
    openPanel(CROP_ROTATION);
    const std::string price = game.text("Button_immediately/Text_detail");
    game.tapThrough({"Button_immediately", "btn_ok"});
    EXPECT_EQ(numberText(before - diamonds()), price);
    EXPECT_EQ(tech(CROP_ROTATION).level(), 6);
}

TEST_F(Research, WhereTheServerTellsOnlyWhatIsLeftTheTableTellsTheWhole)
{
    const TechRow& sixth = row(CROP_ROTATION, 6);
    const JsonWriter running = JsonWriter()
                                   .member("techDefId", sixth.id.number())
                                   .member("index", college.number())
                                   .member("countdown", 5000);
    game.relay().say(MsgCode::CITY_TECH_INIT, JsonWriter().member("teching", std::vector{running}).text());
    game.pass(1s);
    EXPECT_EQ(workAt(college).end.whole(), sixth.time1);
}

TEST_F(Research, CalledOffItKeepsItsLevelAndHalfComesBack)
{
    game.setUp("tech 1 5");
    begin(CROP_ROTATION, 6);
    const std::int64_t before = food();
    send(msg::buildingCancel(college));
    EXPECT_EQ(food() - before, row(CROP_ROTATION, 6).cost.food / 2);
    EXPECT_EQ(tech(CROP_ROTATION).lockStatus, TechStatus::TECH_USED);
    EXPECT_EQ(tech(CROP_ROTATION).level(), 5);
}

TEST_F(Research, WorkersAndItemsShortenItAndWithoutWorkersItStandsStill)
{
    game.setUp("tech 1 5; staff college 2");
    begin(CROP_ROTATION, 6);
    const Seconds withTwo = left();
    game.setUp("staff college 4");
    EXPECT_NEAR(Seconds(left()).count(), withTwo.count() / 2, 5);

    const Millis before = left();
    openPanel(CROP_ROTATION);
    game.tapThrough({"Button_useTools", "Button_use", "btn_ok"});
    EXPECT_LT(left(), before - 50s);

    game.setUp("staff college 0");
    const Millis halted = left();
    game.comeBack(1h);
    EXPECT_NEAR(Seconds(left()).count(), Seconds(halted).count(), 1);
    EXPECT_TRUE(workAt(college).end.halted());

    send(msg::buildQuickItem(college, ItemId(1102), 1));
    const Millis saved = game.session().config[ItemId(1102)].seeEffect;
    game.pass(10s);
    EXPECT_NEAR(Seconds(left()).count(), Seconds(halted - saved).count(), 1) << "and it still stands";
}

TEST_F(Research, BusyScholarsBeginNothingElse)
{
    game.setUp("tech 1 5");
    begin(CROP_ROTATION, 6);
    begin(STEEL_EDGES, 1);
    EXPECT_EQ(tech(STEEL_EDGES).lockStatus, TechStatus::TECH_UNLOCKED);

    game.tapThrough({"battleBtn"});
    game.wait("homeBtn");
    openPanel(STEEL_EDGES);
    game.tapThrough({"Button_now"});
    EXPECT_TRUE(game.says("Your scholars are busy"));
    game.tapThrough({"btn_ok"});
    game.wait(BTN_FASTER);
    EXPECT_TRUE(game.says(tr("USE_LEVEL", buildingAt(college)->level))) << "home, where they can be hurried";
}

TEST_F(Research, EveryBuildingThatOffersItHasTheSameFieldsAndScholars)
{
    const PlotId hall = game.plotOf(BUILDING_TYPE_CASTLE);
    game.setUp("staff college 5");
    const Seconds time = getTechUpgradeTime(row(CROP_ROTATION, 1), college);
    EXPECT_EQ(getTechUpgradeTime(row(CROP_ROTATION, 1), hall), time);
    game.openOption(hall, BTN_STUDY);
    game.tapThrough({"Field_1/Button_checkTech"});
    EXPECT_EQ(game.text("Text_workers"), "College workers: 5");
    game.tapThrough({"Tech_1/Button_center", "Button_study", "btn_ok"});
    game.pass(1s);
    EXPECT_EQ(workAt(hall).state, BuildingState::BUILDINGSTATE_WORK_STUDY);
    const Millis left = workAt(hall).end.left(game.session().device.clock);
    EXPECT_LT(left, time);
    game.setUp("staff college 0");
    EXPECT_GT(workAt(hall).end.left(game.session().device.clock), left);

    begin(STEEL_EDGES, 1);
    EXPECT_EQ(workAt(college).state, BuildingState::BUILDINGSTATE_NORMAL);
    game.pass(30s);
    EXPECT_EQ(tech(CROP_ROTATION).level(), 1);
}

TEST_F(Research, MoreFreeTimeComesOnTopOfTheUsual)
{
    const auto free = [&] { return freeTime(game.user().lord.propertyValue); };
    const std::chrono::seconds usual = free();
    game.setUp(concat("tech ", MASTER_MASONS, " 1"));
    EXPECT_EQ(free(), usual + 30s);
}

TEST_F(Research, GoalsAreMeasuredByTheLevelOfTheLordsOwnCountry)
{
    game.setUp("tech 1 2");
    const std::int64_t own = game.user().lord.countryId.number();
    const std::pair<std::string, bool> goals[]{
        {concat("studyTech:college|9,1|", own, ',', row(CROP_ROTATION, 1).id.number()), true},
        {concat("studyTech:college|", own, ',', row(CROP_ROTATION, 3).id.number()), false},
        {concat("upTech:college|9,2|", own, ",1|2"), true},
        {concat("upTech:college|9,1|", own, ",2|1"), false},
        {concat("upTech:college|", own, ",1|3"), false}};
    for (const auto& [goal, reached] : goals)
        EXPECT_EQ(realm::measure(game.lord(), realm::Goal(goal)).value().isReached(), reached) << goal;
}

TEST_F(Research, TheRealmRefusesWhatIsNotOpen)
{
    game.setUp("tech 11 4; tech 12 4; tech 13 4; tech 21 2; tech 4 1");
    const std::int64_t before = food();
    const struct
    {
        const char* why;
        int techid, level;
        PlotId plot;
    } cases[] = {{"a level left out", CROP_ROTATION, 2, college},
                 {"a level again", STEEL_EDGES, 2, college},
                 {"a prerequisite", LONG_SAWS, 1, college},
                 {"half a prerequisite", 6, 1, college},
                 {"a low college", CRANES, 5, college},
                 {"no such technology", 999, 1, college},
                 {"another building", CROP_ROTATION, 1, game.plotOf(BUILDING_TYPE_BARRACK)}};
    for (const auto& refused : cases) {
        send(msg::techUpLevel(TechnologyId(refused.techid), refused.level, refused.plot));
        EXPECT_TRUE(lordsResearch().teching.empty()) << refused.why;
        EXPECT_EQ(food(), before) << refused.why;
    }
}

TEST_F(Research, ATaskIsLedToItsNodeFarDownTheTree)
{
    game.setUp("techs 10");
    game.session();
    openResearch(college, CRANES);
    game.pass(2s);
    game.tapThrough({"Tech_13/Button_center"});
    EXPECT_TRUE(game.shows("Panel_complete"));
    EXPECT_EQ(game.text("Text_now"), "Now: +15%");
}

TEST_F(Research, OnTheMapTheWayToAMissingBuildingBeginsAtHome)
{
    game.setUp("techs 4");
    game.tapThrough({"battleBtn"});
    game.wait("homeBtn");
    openPanel(CRANES);
    game.tapThrough({"Panel_conditions/Button_more"});
    game.wait("optBtn_lvup");
    EXPECT_TRUE(game.says(buildingAt(college)->name));
}

TEST(ResearchTables, EveryTechnologyHasAPlaceOfItsOwnAfterWhatItNeeds)
{
    const Config& config = realmConfig();
    std::set<std::tuple<CountryId, int, int, int>> places;
    for (const TechRow& tech : config.all<TechRow>()) {
        if (tech.level != 1)
            continue;
        EXPECT_TRUE(places.emplace(tech.countryId, tech.type, tech.posi, tech.sort).second) << tech.name;
        for (const auto& [techid, level] : tech.needtekId) {
            const TechRow* const needed = findTech(config, techid, level, tech.countryId);
            ASSERT_TRUE(needed) << tech.name;
            EXPECT_TRUE(needed->type == tech.type && needed->posi < tech.posi) << tech.name;
        }
    }
}

} // namespace
