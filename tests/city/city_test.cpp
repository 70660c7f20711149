#include "city/building_pictures.hpp"
#include "city/city_view.hpp"
#include "city/harvest_numbers.hpp"
#include "data/settings_keys.hpp"
#include "game/actors/actor.hpp"
#include "game/open/city.hpp"
#include "tests/kit/kit_test.hpp"

#include <set>

namespace {

constexpr PlotId CENTRE(40001001), HOUSE(20001001);
constexpr BuildingId CENTRE_1(10101), CENTRE_6(10106), HOUSE_1(10201);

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
    city_->cloudClose([&] { ++closed; }); // it is there already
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
    EXPECT_TRUE(find("footsteps"));
    pass(30s);
    EXPECT_EQ(figures("build"), 3);
    EXPECT_FALSE(find("footsteps"));
    const int all = figures();
    change([](Player& user) { user.city.buildingDateLine.clear(); });
    EXPECT_EQ(figures("build"), 0);
    pass(30s);
    EXPECT_EQ(figures(), all - 3);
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
    HarvestNumbers& numbers = *city_->feature<HarvestNumbers>();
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
