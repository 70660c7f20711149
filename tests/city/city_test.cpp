#include "city/building_pictures.hpp"
#include "city/city_view.hpp"
#include "city/harbour_ship.hpp"
#include "city/harvest_numbers.hpp"
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/heroes.hpp"
#include "data/settings_keys.hpp"
#include "engine/scene/canvas.hpp"
#include "game/actors/actor.hpp"
#include "game/open/city.hpp"
#include "kit/time_text.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

#include <set>

namespace {

constexpr PlotId CENTRE(40001001), HOUSE(20001001), BARRACKS(30004001), ABBEY(30008001);
constexpr BuildingId CENTRE_1(10101), CENTRE_6(10106), HOUSE_1(10201), BARRACKS_1(10601), ABBEY_1(11201);

class CityTest : public KitTest
{
protected:
    void SetUp() override
    {
        connect();
        record().building[CENTRE].index = CENTRE;
        record().building[CENTRE].defid = CENTRE_1;
        opened_ = session().signals.on<CityOpened>([this](const CityOpened&) { ++openings_; });
        auto made = std::make_unique<CityView>(stage_.size());
        city_ = made.get();
        stage_.play(std::move(made));
    }
    void enter()
    {
        say(MsgCode::ROLE_DATELINE_DATA);
        pass(1s);
    }
    // As when the server tells of something.
    void change(const std::function<void(Player&)>& what)
    {
        what(session().user);
        session().signals.raise(DataChanged{});
    }
    static CityPart& record() { return session().user.city; }
    int figures(std::string_view state = "") // all of them, or only those that do this
    {
        const auto& all = city_->maplayer().buildLayer().children();
        return int(std::ranges::count_if(all, [&](const NodePtr& node) {
            const auto* const actor = dynamic_cast<const Actor*>(node.get());
            return actor && (state.empty() || actor->state() == state);
        }));
    }
    int named(std::string_view name)
    {
        return int(std::ranges::count(city_->maplayer().buildLayer().children(), name,
                                      [](const NodePtr& node) { return std::string_view(node->name()); }));
    }
    static void put(PlotId plot, BuildingId building)
    {
        record().building[plot].index = plot;
        record().building[plot].defid = building;
    }
    // Of the next minute.
    int secondsAsleep(PlotId plot)
    {
        int seconds = 0;
        for (int i = 0; i < 60; ++i) {
            pass(1s);
            const Node* const sleep = buildingPicture(plot)->find("scene_uild_sleep");
            seconds += sleep && sleep->visible();
        }
        return seconds;
    }
    // A mine or grove that takes more than one worker.
    static const CityResourceRow& grove()
    {
        return *std::ranges::max_element(session().config.all<CityResourceRow>(), {},
                                         &CityResourceRow::worker);
    }
    void tellGroves(int count, int work, int gathered)
    {
        std::vector<JsonWriter> list;
        for (const CityPlot& plot : cityMap().plots())
            if (plot.kind == "resource" && std::ssize(list) < count)
                list.push_back(JsonWriter()
                                   .member("defId", grove().id)
                                   .member("place", plot.index)
                                   .member("work", work)
                                   .member("value", gathered));
        say(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", list));
    }

    CityView* city_ = nullptr;
    int openings_ = 0;
    Scoped opened_;
};

TEST(CityMap, ARoadLeadsToEveryPlot)
{
    std::set<PlotId> known;
    for (const CityPlot& plot : cityMap().plots()) {
        EXPECT_TRUE(known.insert(plot.index).second) << plot.name;
        ASSERT_FALSE(plot.way.empty()) << plot.name;
        EXPECT_LT(distance(plot.way.back(), plot.middle()), 330) << plot.name;
        EXPECT_EQ(cityMap().plot(plot.index), &plot);
    }
}

TEST_F(CityTest, TheCloudsPartWhenTheDataAreThereAndOnlyOnce)
{
    pass(3s);
    EXPECT_EQ(openings_, 0);
    EXPECT_NE(tap("userInfoBtn"), "") << "what lies under the clouds can't be touched";
    enter();
    EXPECT_EQ(openings_, 1);
    EXPECT_TRUE(city_->opened());
    enter(); // told once more
    EXPECT_EQ(openings_, 1);
    EXPECT_EQ(settings_.get(keys::centerLevel), 1);
    change([](Player& user) { user.city.building[CENTRE].defid = CENTRE_6; });
    EXPECT_EQ(settings_.get(keys::centerLevel), 6);
}

TEST_F(CityTest, ABuildUnderReviewGreetsOnceBeforeAnythingBegins)
{
    profile_.IS_IOS_IN_REVIEW_STATE = true;
    enter();
    EXPECT_TRUE(driver_.shows("Image_dummyTips"));
    EXPECT_LT(city_->maplayer().camera().zoom, 1);
    EXPECT_EQ(openings_, 0);
    pass(3s);
    EXPECT_FALSE(find("Panel_iosReviewLayer"));
    EXPECT_EQ(openings_, 1);

    stage_.play(std::make_unique<CityView>(stage_.size()));
    enter();
    EXPECT_FALSE(find("Panel_iosReviewLayer"));
    EXPECT_EQ(openings_, 2);
}

TEST_F(CityTest, TheServersTimeIsAskedForWithTheData)
{
    enterCity(CityEntry::Return);
    pass(500ms);
    EXPECT_EQ(asked(MsgCode::ROLE_DATELINE_DATA), 1);
    EXPECT_EQ(asked(MsgCode::PING), 1);
}

TEST_F(CityTest, WhoLeavesSeesTheCloudsCloseWhereverTheCameraIs)
{
    enter();
    int closed = 0;
    city_->maplayer().setCamera({{0, 0}, 1.5f});
    city_->cloudClose([&] { ++closed; });
    pass(3s);
    EXPECT_EQ(closed, 1);
    session().signals.raise(ConnectionLost{Server::Game}); // no other scene comes
    pass(1s);
    EXPECT_FALSE(find("Panel_Cloud")->visible());
    city_->cloudClose([&] { ++closed; }); // the camera is there already
    pass(1s);
    EXPECT_EQ(closed, 2);
}

TEST_F(CityTest, ACrewWalksToTheSiteWorksAndGoesHome)
{
    enter();
    change([this](Player& user) {
        user.city.buildingDateLine[HOUSE].index = HOUSE;
        user.city.buildingDateLine[HOUSE].defid = HOUSE_1;
        user.city.buildingDateLine[HOUSE].end = EndTime(clock_, 60s);
        user.city.buildingQueue[BQ_BUILDING_QUEUE_FIRST].buildId = HOUSE;
        user.city.buildingQueue[BQ_BUILDING_QUEUE_FIRST].curFamer = 5;
    });
    pass(3s);
    EXPECT_EQ(figures("build"), 0);
    EXPECT_TRUE(find("expedPath"));
    pass(30s);
    EXPECT_EQ(figures("build"), 3);
    EXPECT_FALSE(find("expedPath"));
    const int all = figures();
    change([](Player& user) { user.city.buildingDateLine.clear(); });
    EXPECT_EQ(figures("build"), 0);
    pass(30s);
    EXPECT_EQ(figures(), all - 3);
}

TEST_F(CityTest, GatherersWalkToTheirGroveAndAllCrewsTogetherAreEight)
{
    enter();
    tellGroves(1, 1, 0);
    tellGroves(1, 2, 0);
    tellGroves(1, 2, 1); // told again, it calls nobody more
    EXPECT_EQ(named("crewman"), grove().worker);
    EXPECT_TRUE(find("expedPath"));
    pass(60s);
    EXPECT_EQ(figures(grove().isFood() ? "collect" : "mining"), grove().worker);
    tellGroves(6, 2, 0);
    EXPECT_EQ(named("crewman"), 8);
    tellGroves(0, 1, 0);
    EXPECT_EQ(named("crewman"), 0);
}

TEST_F(CityTest, AGrovesInformationCountsDownOnlyWhileItIsGathered)
{
    enter();
    const auto openInfo = [this] {
        EXPECT_EQ(tap("info/Button_open"), "");
        pass(10s);
    };
    tellGroves(1, 1, 0);
    const PlotId place = record().cityRandResource.begin()->first;
    city_->maplayer().lookAt(cityMap().plot(place)->middle());
    pass(5s);
    EXPECT_EQ(tap(concat("grove_", place.number())), "");
    pass(2s);
    openInfo();
    EXPECT_EQ(driver_.text("production/Text_value"), numberText(grove().out));
    EXPECT_EQ(driver_.text("needtime/Text_value"), formartSecTime(grove().time));
    EXPECT_EQ(tap("close"), "");
    pass(1s);

    tellGroves(1, 2, grove().out / 2);
    openInfo(); // the options have stayed
    const std::string early = driver_.text("production/Text_value");
    pass(grove().time / 4);
    EXPECT_NE(driver_.text("production/Text_value"), early);
    pass(grove().time / 4);
    EXPECT_EQ(driver_.text("production/Text_value"), "0");
    EXPECT_EQ(driver_.text("needtime/Text_value"), formartSecTime(0ms));
}

TEST_F(CityTest, RecruitsWalkToTheirGroundWhereAtMost21Stand)
{
    const auto own = [](SoldierId kind, int count) {
        session().user.get<ArmyPart>().soldierData[kind] = count;
    };
    const auto finish = [this](int kind) {
        say(MsgCode::CITY_P_SOLDIER_FINISH,
            JsonWriter().member("buildIndex", BARRACKS).member("defId", kind));
    };
    own(SoldierId(101), 500);
    own(SoldierId(201), 1);
    own(SoldierId(901), 50); // traps
    enter();
    EXPECT_EQ(named("soldier_101"), 2);
    EXPECT_EQ(named("soldier_201"), 1);
    for (int i = 0; i < 25; ++i)
        finish(101);
    finish(901);
    EXPECT_EQ(named("soldier_101"), 21);
    EXPECT_EQ(named("soldier_901"), 0);
    const Node& recruit = *find("soldier_101");
    EXPECT_LT(distance(recruit.position(), cityMap().plot(BARRACKS)->middle()), 160);
    pass(60s);
    EXPECT_LE(distance(recruit.position(), cityMap().point("crowds_army1")), 101);
    own(SoldierId(101), 0);
    pass(2s);
    EXPECT_EQ(named("soldier_101"), 0);
    EXPECT_EQ(named("soldier_201"), 1);
}

TEST_F(CityTest, TheTwoStrongestFreeHeroesLoiterAndASummonedOneWalksIn)
{
    enter();
    const auto hero = [](int id, int level) {
        return JsonWriter().member("id", id).member("lv", level).member("step", 1);
    };
    say(MsgCode::SERVANT_LIST,
        JsonWriter().member("list", std::vector{hero(101, 1), hero(102, 40), hero(103, 40)}));
    pass(2s);
    EXPECT_EQ(named("loiterer_102") + named("loiterer_103"), 2);
    EXPECT_EQ(named("loiterer_101"), 0);
    session().user.get<HeroesPart>().servant.at(HeroId(102)).state = ServantState::SERVANT_STATE_EXPED;
    pass(2s);
    EXPECT_EQ(named("loiterer_102"), 0);
    EXPECT_EQ(named("loiterer_101"), 1);

    say(MsgCode::SERVANT_SUMMON, hero(104, 1));
    EXPECT_EQ(figures("moveHero"), 1);
    pass(60s);
    EXPECT_LE(distance(find("loiterer_104")->position(), cityMap().point("crowds_army6")), 101);
}

TEST_F(CityTest, NobodyWalksThroughTheFireOnTheSquare)
{
    put(BARRACKS, BARRACKS_1);
    enter();
    change([](Player& user) {
        user.city.buildingQueue[BQ_BUILDING_QUEUE_FIRST].buildId = ABBEY;
        user.city.buildingQueue[BQ_BUILDING_QUEUE_FIRST].curFamer = 3;
        user.city.buildingDateLine[ABBEY].index = ABBEY;
        user.city.buildingDateLine[ABBEY].defid = ABBEY_1;
        user.city.buildingDateLine[ABBEY].state = BuildingState::BUILDINGSTATE_BUILD;
    });
    ASSERT_GT(named("crewman"), 0);
    float nearest = CITY_LAND.width;
    for (int step = 0; step < 200; ++step) { // until the patrol has crossed the square
        if (step == 100)
            change([](Player& user) { user.city.buildingDateLine.clear(); });
        for (const NodePtr& node : city_->maplayer().buildLayer().children())
            if (dynamic_cast<const Actor*>(node.get()))
                nearest = std::min(nearest, distance(node->position(), cityMap().point("crowds")));
        pass(200ms);
    }
    EXPECT_GT(nearest, 40);
}

TEST_F(CityTest, OnlyBuildingsThatCouldBeBusyDoze)
{
    put(BARRACKS, BARRACKS_1);
    put(ABBEY, ABBEY_1);
    put(HOUSE, HOUSE_1);
    enter();
    const int asleep = secondsAsleep(BARRACKS);
    EXPECT_GE(asleep, 10);
    EXPECT_LE(asleep, 55);
    EXPECT_EQ(secondsAsleep(HOUSE), 0);
    EXPECT_EQ(secondsAsleep(ABBEY), 0);
    change([](Player& user) {
        user.get<ArmyPart>().desableSoldiers[SoldierId(101)];
        user.city.buildingDateLine[BARRACKS].index = BARRACKS;
        user.city.buildingDateLine[BARRACKS].state = BuildingState::BUILDINGSTATE_LEVEUP;
        user.city.buildingDateLine[BARRACKS].defid = BuildingId(BARRACKS_1.number() + 1);
    });
    EXPECT_EQ(secondsAsleep(BARRACKS), 0);
    EXPECT_GT(secondsAsleep(ABBEY), 0);
}

TEST_F(CityTest, TheTownCentreBurnsForTenMinutesAfterALostDefence)
{
    const auto attack = [this](int x, bool win) {
        say(MsgCode::ATTACKEDFAILED_SHOWFIR,
            JsonWriter().member("x", x).member("y", session().user.home.y).member("win", win));
        pass(1s);
    };
    const auto burns = [] { return buildingPicture(CENTRE)->find("gongji_huo_zhucheng") != nullptr; };
    enter();
    attack(session().user.home.x + 1, false);
    attack(session().user.home.x, true);
    EXPECT_FALSE(burns());
    attack(session().user.home.x, false);
    EXPECT_TRUE(burns());
    clock_.pass(4min);
    stage_.play(std::make_unique<CityView>(stage_.size()));
    enter();
    clock_.pass(5min);
    pass(50s);
    EXPECT_TRUE(burns());
    pass(15s);
    EXPECT_FALSE(burns());
}

TEST_F(CityTest, TheWaterRipplesOnlyOnHighQuality)
{
    const auto waterTime = [this] { // below 0 where nothing is bent
        mainCity()->maplayer().lookAt({2800, 2800});
        Canvas canvas;
        canvas.begin({0, 0, stage_.size().width, stage_.size().height});
        stage_.draw(canvas);
        for (const Canvas::Batch& batch : canvas.batches())
            if (batch.effect.shader && batch.quadCount > 0)
                return batch.effect.values[0];
        return -1.f;
    };
    enter();
    const float first = waterTime();
    EXPECT_GT(first, 0);
    pass(1s);
    EXPECT_GT(waterTime(), first);
    settings_.set(keys::userHighQuality, false);
    stage_.play(std::make_unique<CityView>(stage_.size()));
    enter();
    EXPECT_LT(waterTime(), 0);
}

TEST_F(CityTest, AShipDrawsAWaveOnlyWhileItSails)
{
    enter();
    Actor& ship = addHarbourShip(city_->maplayer().floor(), "10002", {1000, 1000});
    const Node& wave = *ship.find("waveEffect");
    ship.moveToPoint({1100, 1000});
    pass(1s);
    EXPECT_TRUE(wave.visible());
    const Vec2 stern = wave.convertTo(city_->maplayer().floor(), {}) - ship.position();
    EXPECT_LT(distance(stern, {-39, -32}), 0.1f);
    pass(2s);
    EXPECT_FALSE(wave.visible());
}

TEST_F(CityTest, AFeatureFindsABuildingThatItHearsOfBeforeTheCityDoes)
{
    enter();
    EXPECT_FALSE(buildingPicture(HOUSE));
    record().building[HOUSE].index = HOUSE;
    record().building[HOUSE].defid = HOUSE_1;
    const Node* const picture = buildingPicture(HOUSE);
    ASSERT_TRUE(picture);
    EXPECT_TRUE(buildingSigns(HOUSE)->find("Text_level"));
    pass(2s);
    EXPECT_EQ(buildingPicture(HOUSE), picture);
}

TEST_F(CityTest, AHarvestRisesOverWhereItWasAskedFor)
{
    constexpr int HARVEST = 33, REWARD = 5;
    enter();
    HarvestNumbers& numbers = city_->feature<HarvestNumbers>();
    Node& farm = city_->maplayer().buildLayer().make<Node>("farm");
    Node& mill = city_->maplayer().buildLayer().make<Node>("mill");
    farm.setPosition({100, 200});
    mill.setPosition({700, 200});
    const auto receive = [&](MsgCode code, int process, int total) {
        say(code, JsonWriter().member("process", process).member("value", total));
    };
    const auto rising = [&](float x) -> std::string {
        for (const NodePtr& node : city_->maplayer().skyLayer().children())
            if (const auto* const number = dynamic_cast<const Text*>(node.get());
                number && number->position().x == x)
                return number->text();
        return "";
    };
    const int food = int(session().user.wealth.stock.food);
    receive(MsgCode::ROLE_FOOD_UPDATE, HARVEST, food + 10); // nobody has asked
    EXPECT_EQ(rising(100), "");
    numbers.setActionNum(mill, MsgCode::ROLE_FOOD_UPDATE); // refused: that harvest never comes
    pass(15s);
    numbers.setActionNum(mill, MsgCode::ROLE_WOOD_UPDATE); // nor does this one, which is empty
    numbers.setActionNum(farm, MsgCode::ROLE_FOOD_UPDATE);
    receive(MsgCode::ROLE_FOOD_UPDATE, REWARD, food + 30); // of something else
    EXPECT_EQ(rising(100), "");
    receive(MsgCode::ROLE_FOOD_UPDATE, HARVEST, food + 80);
    EXPECT_EQ(rising(100), "Food +50");
    EXPECT_EQ(rising(700), "");
    pass(3s);
    EXPECT_EQ(rising(100), "");

    // Each harvest has its own message, and nothing else comes.
    numbers.setActionNum(farm, MsgCode::ROLE_FOOD_UPDATE);
    numbers.setActionNum(mill, MsgCode::ROLE_FOOD_UPDATE);
    receive(MsgCode::ROLE_FOOD_UPDATE, HARVEST, food + 81);
    receive(MsgCode::ROLE_FOOD_UPDATE, HARVEST, food + 83);
    EXPECT_EQ(rising(100), "Food +1");
    EXPECT_EQ(rising(700), "Food +2");
}

} // namespace
