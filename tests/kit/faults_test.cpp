// One fault is logged, and takes neither the scene nor the questions of others along.
#include "city/city_feature.hpp"
#include "display/part.hpp"
#include "game/open/world.hpp"
#include "kit/ask.hpp"
#include "kit/dialogs.hpp"
#include "net/msg/activities.hpp"
#include "tests/kit/kit_test.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

void fail()
{
    throw std::out_of_range("a fault");
}

struct FailsAtItsEnd : Node
{
    void onExit() override { fail(); }
};

struct FaultsTest : KitTest
{};

TEST_F(FaultsTest, ASceneWhoseEndFailsMakesWayForTheNext)
{
    const ExpectedLog log("a fault");
    stage_.scene().make<FailsAtItsEnd>();
    for (const std::string_view name : {"second", "third"}) {
        const Scoped soon = stage_.scheduler().after(0s, [&] { stage_.play(std::make_unique<Node>(name)); });
        pass(1s);
        EXPECT_EQ(stage_.scene().name(), name);
    }
}

struct BadWindow : Screen
{
    BadWindow() : Screen("badWindow") { onClick("Button_bad", fail); }
};

TEST_F(FaultsTest, ATapThatFailsOwnsNoLaterQuestion)
{
    const ExpectedLog log("a fault");
    addLayout("badWindow",
              R"(<layout name="badWindow"><button name="Button_bad" size="200 80" center="0 0"/></layout>)");
    Screen& window = open<BadWindow>();
    pass(1s);
    EXPECT_EQ(tap("Button_bad"), "");
    const Weak<Screen> question = &reconnectDialog("Lost", [](Choice) {});
    pass(1s);
    window.close();
    pass(1s);
    EXPECT_TRUE(question);
}

bool faulty = false;

template<class Part, class Scene>
struct Faulty : Part
{
    explicit Faulty(Scene& scene) : Part(scene)
    {
        if (faulty)
            fail();
    }
};
const OnDisplay<Faulty<DisplayPart, Display>> onDisplay;
const OnMap<Faulty<MapFeature, WorldMapView>> onMap;
const InCity<Faulty<CityFeature, CityView>> inCity;

struct FailsLater : CityFeature
{
    using CityFeature::CityFeature;
    void build() override
    {
        if (faulty)
            fail();
    }
};
const InCity<FailsLater> inCityLater;

TEST(Faults, TheCityAndTheMapOpenWithoutWhatFails)
{
    const ExpectedLog log("a fault");
    Game game("town");
    faulty = true;
    game.comeBack();
    EXPECT_TRUE(game.shows("bagBtn/Button_open"));
    goToWorldMap({});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    EXPECT_TRUE(game.shows("bagBtn/Button_open"));
    faulty = false;
}

TEST(Faults, AnAnswerThatIsHandledBadlyHoldsUpNoOther)
{
    const ExpectedLog log("a fault");
    Game game("town");
    game.session();
    bool heard = false;
    askInScene(msg::activityList(ActivityGroup::Centre), [](const Content&) { fail(); });
    askInScene(msg::activityList(ActivityGroup::Centre), [&heard](const Content&) { heard = true; });
    game.waitUntil([&heard] { return heard; });
}

} // namespace
