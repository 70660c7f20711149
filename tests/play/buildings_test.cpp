// The first hour of a new lord, through the screens and on both sides.
#include "game.hpp"

#include "city/city_view.hpp"
#include "engine/base/text.hpp"

namespace {

// Plot numbers kept as text, because they are pasted into node names such as signs_20001001; visit
// and levelAt parse them.
constexpr std::string_view CENTRE = "40001001", HOUSE = "20001001", FARM = "30001001", SAWMILL = "30002001";

// A brand-new lord, with the player's gestures for building. Each gesture waits for the button it
// needs, since views open over several frames.
class Lord : public Game
{
public:
    Lord() : Game(NO_PRESET) {}

    // Takes the kind and not a plot: the game picks the ground, so building "house" twice fills
    // two plots.
    void build(std::string_view kind)
    {
        tap("buildBtn/Button_open");
        wait(concat("offer_", kind, "/needBtn"));
        tap(concat("offer_", kind, "/needBtn"));
        begin();
    }
    // Qualified because this overload hides the one in Game.
    void visit(std::string_view plot) { Game::visit(PlotId(parseInt(plot).value())); }
    void upgrade(std::string_view plot)
    {
        visit(plot);
        tap("upgrade/Button_open");
        begin();
    }
    // Confirms in the open building view and leaves a second for the realm to answer. It also
    // serves when the realm refuses, as the wood shortage below shows.
    void begin()
    {
        wait("optBtn_lvup");
        tap("optBtn_lvup");
        pass(1s);
    }

    // Gives 0 for a plot without a building, which is also what a house gives until its first work
    // is finished.
    [[nodiscard]] int levelAt(std::string_view plot)
    {
        const auto& buildings = user().city.building;
        const auto building = buildings.find(PlotId(parseInt(plot).value()));
        return building == buildings.end() ? 0 : session().config[building->second.defid].level;
    }
    [[nodiscard]] std::int64_t wood() { return user().wealth.stock.wood; }
};

// What a lord has, in words: as the client knows it, and as the realm has saved it.
std::string clientState(Game& game)
{
    // Every line must be spelled and sorted exactly as realmState does it, because the tests
    // compare the two texts as a whole. A field added here has to be added there too.
    const Player& user = game.user();
    std::string state;
    for (const auto& [plot, building] : user.city.building)
        state += concat(plot.number(), ": ", building.defid.number(), " with ", building.worker, '\n');
    for (const auto& [plot, job] : user.city.buildingDateLine)
        state += concat("building ", plot.number(), ": ", job.defid.number(), '\n');
    for (const auto& [number, queue] : user.city.buildingQueue)
        state += concat("queue ", number, " at ", queue.buildId.number(), '\n');
    const Stock& stock = user.wealth.stock;
    return state +
           concat(stock.food, ' ', stock.wood, ' ', stock.stone, ' ', stock.gold, ' ', user.wealth.diamond);
}

// Lets the database write the lines, with char(10) as the line break. The queries name no lord, so
// they fit a save that holds a single one.
std::string realmState(Game& game)
{
    std::string state;
    // Only the first column is read, so each query joins its row into one text.
    const auto add = [&](std::string_view query) {
        for (const DbRow& row : game.world().db().query(query))
            state += row.text(0);
    };
    add("SELECT plot || ': ' || def || ' with ' || workers || char(10) FROM building ORDER BY plot");
    add("SELECT 'building ' || plot || ': ' || subject || char(10) FROM work ORDER BY plot");
    add("SELECT 'queue ' || number || ' at ' || plot || char(10) FROM build_queue ORDER BY number");
    add("SELECT food || ' ' || wood || ' ' || stone || ' ' || gold || ' ' || gem FROM lord");
    return state;
}

} // namespace

TEST(Play, TheFirstHour)
{
    Lord lord;
    lord.tap(concat("building_", CENTRE));
    lord.wait("upgrade/Button_open");
    EXPECT_EQ(lord.text("buildName"), "Town Centre Lv. 1");
    // Looks at the upgrade and closes it again without starting, so the centre is still at level 1
    // for the later step.
    lord.tap("upgrade/Button_open");
    lord.wait("optBtn_lvup");
    lord.tap("Button_close");
    lord.pass(1s);

    lord.build("house");
    EXPECT_EQ(lord.levelAt(HOUSE), 0);
    lord.tap(concat("signs_", HOUSE, "/Button_help")); // short work is finished free
    lord.pass(1s);
    EXPECT_EQ(lord.levelAt(HOUSE), 1);

    // Two crews build at once.
    lord.build("food");
    // The farm occupies the only crew. The second one must be bought before the centre can be
    // upgraded alongside.
    lord.tap("Button_buildingQueueSecond");
    lord.wait("Button_buy");
    lord.tap("Button_buy");
    lord.wait("btn_ok");
    lord.tap("btn_ok");
    lord.pass(1s);
    lord.upgrade(CENTRE);
    EXPECT_EQ(lord.user().city.buildingDateLine.size(), 2U);
    // Compared while both works are running, so that jobs and queues are covered and not just
    // finished buildings.
    EXPECT_EQ(clientState(lord), realmState(lord));
    lord.pass(1min);
    EXPECT_EQ(lord.levelAt(FARM), 1);
    EXPECT_EQ(lord.levelAt(CENTRE), 2);

    // Until there is no more wood.
    lord.build("stone");
    lord.pass(1min);
    lord.build("lumber");
    lord.pass(1min);
    lord.build("house");
    lord.pass(1min);
    // The buildings above have used up the wood, so the realm's price cannot be met. A message
    // appears, no work begins, and confirming leads to the view for getting wood.
    lord.upgrade(HOUSE);
    EXPECT_NE(lord.text("msg").find("wood"), std::string::npos) << lord.text("msg");
    lord.tap("btn_ok");
    lord.pass(1s);
    EXPECT_TRUE(lord.user().city.buildingDateLine.empty());
    EXPECT_EQ(lord.text("rescourceView/title"), "Get wood");
    lord.tapThrough({"rescourceView/close"});
    lord.tap("Button_close");
    // Puts a worker into the lumber building, without whom the half hour below would bring nothing
    // to gain.
    lord.openOption(BUILDING_TYPE_LUMBER, "inbuilding");
    lord.tapThrough({"btn_add", "btn_ok"});
    const std::int64_t before = lord.wood();
    lord.pass(30min);
    lord.visit(SAWMILL);
    lord.tap(concat("signs_", SAWMILL, "/gainBtn"));
    lord.pass(1s);
    EXPECT_GT(lord.wood(), before);
    EXPECT_EQ(clientState(lord), realmState(lord));

    // It all goes on without the player.
    lord.upgrade(HOUSE);
    // The upgrade is affordable after the gain. It ends during the two hours away, so the client
    // has to learn of it when it returns.
    lord.comeBack(2h);
    EXPECT_EQ(lord.levelAt(HOUSE), 2);
    EXPECT_EQ(clientState(lord), realmState(lord));
}

TEST(Play, TwoHousesBegunAtOnceStandOnGroundsOfTheirOwn)
{
    Lord lord;
    // The diamonds pay for the second crew, and the stock for two houses.
    lord.setUp("city 5; stock 100000; diamonds 1000");
    lord.tapThrough({"Button_buildingQueueSecond", "Button_buy", "btn_ok"});
    lord.build("house");
    lord.build("house");
    // Jobs are kept by plot, so two entries prove two different plots. Had the second house been
    // given the ground of the first, there would be one.
    EXPECT_EQ(lord.user().city.buildingDateLine.size(), 2U);
    EXPECT_EQ(clientState(lord), realmState(lord));
}

TEST(Play, AnUpgradeBringsThePowerThatItPromised)
{
    Lord lord;
    // Taken before the work, so the difference at the end is the gain of this upgrade alone. It
    // must equal the text shown beforehand, sign included.
    const std::int64_t before = lord.user().lord.grade;
    lord.visit(CENTRE);
    lord.tap("upgrade/Button_open");
    lord.wait("optBtn_lvup");
    const std::string promised = lord.text("Text_more");
    lord.begin();
    lord.pass(1min);
    EXPECT_EQ(promised, concat('+', lord.user().lord.grade - before));
}

TEST(Play, NothingIsPaidTwice)
{
    Lord lord;
    const std::int64_t before = lord.wood();
    lord.visit(CENTRE);
    lord.tap("upgrade/Button_open");
    lord.wait("optBtn_lvup");
    // Holds back the traffic, so the tap stays unanswered and the view can be examined while it
    // waits.
    lord.network().setSilent(true);
    lord.tap("optBtn_lvup");
    EXPECT_FALSE(lord.shows("optBtn_lvup")); // a second finger finds it locked
    EXPECT_FALSE(lord.shows("optBtn_imme"));
    lord.network().setSilent(false);
    lord.pass(2s);
    const BuildingRow& next =
        *findBuilding(realmConfig(), lord.user().lord.countryId, BUILDING_TYPE_CENTER, 2);
    // The price of level 2 is taken once.
    EXPECT_EQ(lord.wood(), before - next.cost.wood);
    EXPECT_EQ(clientState(lord), realmState(lord));

    // The realm goes down with a request on its way, and comes back.
    lord.tap(concat("signs_", CENTRE, "/Button_help"));
    // Killed right after the tap, so the request may or may not have been carried out.
    lord.killRealm();
    lord.pass(1s);
    lord.startRealm();
    lord.wait("btn_ok", 60s);
    lord.tap("btn_ok");
    lord.wait("buildBtn/Button_open", 60s);
    EXPECT_EQ(clientState(lord), realmState(lord));
    // Either outcome is allowed. If the work is still unfinished the player asks again; if it is
    // done there is no button left to tap.
    if (lord.levelAt(CENTRE) == 1)
        lord.tap(concat("signs_", CENTRE, "/Button_help"));
    lord.pass(1s);
    EXPECT_EQ(lord.levelAt(CENTRE), 2);
    EXPECT_EQ(lord.wood(), before - next.cost.wood);
}

TEST(Play, AGroveIsGatheredUntilNothingIsLeft)
{
    Lord lord;
    const PlotId place = lord.user().city.cityRandResource.begin()->first;
    // The signs can only be tapped where the view shows them.
    mainCity()->lookAt(cityMap().plot(place)->middle());
    lord.pass(2s);
    const int idle = lord.user().wealth.idlefarmer();
    const std::string signs = concat("signs_", place.number());
    lord.tap(signs + "/optBtn");
    lord.pass(1s);
    EXPECT_LT(lord.user().wealth.idlefarmer(), idle);

    // Looked up while the grove still exists; once it is empty its entry may be gone and at would
    // throw.
    const CityResourceRow& grove = realmConfig()[lord.user().city.cityRandResource.at(place).defid];
    const Stock before = lord.user().wealth.stock;
    // Collects once halfway and once after the end. Together the two must give exactly the grove's
    // output, so the early visit neither loses nor adds anything.
    lord.pass(grove.time / 2);
    lord.tap(signs + "/gainBtn");
    lord.pass(grove.time);
    lord.tap(signs + "/gainBtn");
    lord.pass(1s);
    const Stock gained = lord.user().wealth.stock - before;
    // Summed, so the check fits a grove of food as well as one of gold.
    EXPECT_EQ(gained.food + gained.gold, grove.out);
    EXPECT_EQ(lord.user().wealth.idlefarmer(), idle);
    EXPECT_FALSE(lord.shows(signs));
}
