// What the city costs: a frame when it is full, the way into it, and what twenty rounds of logging out and in
// leave behind.
#include "city/city_view.hpp"
#include "client.hpp"
#include "compare.hpp"
#include "data/config/heroes.hpp"
#include "data/config/troops.hpp"
#include "data/player/army.hpp"
#include "data/player/heroes.hpp"
#include "engine/anim/armature.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/canvas.hpp"
#include "net/codes.hpp"
#include "played.hpp"

namespace {

constexpr int BUILDINGS = 59;
constexpr int FIGURES = 60;
constexpr int RECRUITS = 84; // fill all four grounds
constexpr PlotId BARRACKS(30004001);
constexpr int ROUNDS = 20;

// --- One frame ---

void fillRecord(Session& session)
{
    session.config.loadAll(resources(), "en");
    // Each plot gets the first row of level 10 whose iconWeight equals the plot's range; a plot
    // for which there is none is left as it was. The tables have to be loaded by then, and
    // measureFrame calls this before it makes the CityView.
    for (const CityPlot& plot : cityMap().plots())
        for (const BuildingRow& row : session.config.all<BuildingRow>())
            if (row.iconWeight == plot.range && row.level == 10) {
                session.user.city.building[plot.index].index = plot.index;
                session.user.city.building[plot.index].defid = row.id;
                break;
            }
}

// Soldiers of all kinds, heroes, two sites, every grove at work, and a town centre on fire.
void enliven(MeasuredClient& client)
{
    Player& user = client.session.user;
    const Config& config = client.session.config;
    for (const SoldierRow& row : config.all<SoldierRow>())
        if (row.id.number() < 1000)
            user.get<ArmyPart>().soldierData[row.id] = 1000;
    for (const HeroRow& row : config.all<HeroRow>())
        user.get<HeroesPart>().servant[row.id].id = row.id;
    user.wealth.curfarmer = 100;
    // All groves are of the first kind in the table, which therefore must not be empty.
    std::vector<JsonWriter> groves;
    for (const CityPlot& plot : cityMap().plots()) {
        if (plot.kind == "resource")
            groves.push_back(JsonWriter()
                                 .member("defId", config.all<CityResourceRow>().begin()->id)
                                 .member("place", plot.index)
                                 .member("work", 2));
        if (plot.kind == "center" || plot.kind == "college") {
            // The at() below counts on fillRecord having given this plot a building. The end lies
            // 10 hours ahead on the client's clock, while the measurement lets less than two
            // minutes pass (3.2 s, then 104 rounds of 1.016 s), so the sites last throughout.
            BuildIngStructData& job = user.city.buildingDateLine[plot.index];
            job.index = plot.index;
            job.defid = config[user.city.building.at(plot.index).defid].nextlvid;
            job.state = BuildingState::BUILDINGSTATE_LEVEUP;
            job.end = EndTime(client.clock, 10h);
        }
    }
    client.stream.deliver(frameOf(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", groves)));
    client.stream.deliver(frameOf(MsgCode::ATTACKEDFAILED_SHOWFIR,
                                  JsonWriter().member("x", 0).member("y", 0).member("win", false)));
    // The remainder gives the ids 101, 201, 301 and 401 in turn, 21 recruits of each among 84.
    for (int recruit = 0; recruit < RECRUITS; ++recruit)
        client.stream.deliver(
            frameOf(MsgCode::CITY_P_SOLDIER_FINISH,
                    JsonWriter().member("buildIndex", BARRACKS).member("defId", recruit % 4 * 100 + 101)));
    client.session.update();
}

void measureFrame()
{
    MeasuredClient client;
    fillRecord(client.session);
    // The stage takes the view over, but the object itself stays where it is, so the reference
    // taken before the move remains good while the stage keeps it.
    auto made = std::make_unique<CityView>(client.stage.size());
    CityView& city = *made;
    client.stage.play(std::move(made));
    client.stream.deliver(frameOf(MsgCode::ROLE_DATELINE_DATA, {}));
    client.session.update();
    enliven(client);
    // All of them where they can be seen, beside those that the city has made by itself.
    const Vec2 center = cityMap().center();
    Node& land = city.maplayer().buildLayer();
    // Ten to a row: the first stands at (-550, -270) from the centre, the last, i = 58, at (330,
    // 180).
    for (int i = 0; i < BUILDINGS; ++i)
        land.make<Sprite>("building/house-2-west")
            .setPosition(center + Vec2{float(i % 10 * 110 - 550), float(i / 10 * 90 - 270)});
    for (int i = 0; i < FIGURES; ++i) {
        Armature& figure = land.make<Armature>("nongminAni");
        figure.setPosition(center + Vec2{float(i % 12 * 90 - 500), float(i / 12 * 100 - 250)});
        figure.play("move1", Armature::Repeat::Loop);
    }
    // 3.2 s in steps of a frame go by untimed, so that the figures are on their way before the
    // first measured frame.
    for (int i = 0; i < 200; ++i) {
        client.clock.pass(16ms);
        client.stage.advance();
    }
    // Outlives the lambda, so that after compare it still holds the last frame, whose vertices are
    // counted below, four to a quad.
    Canvas canvas;
    const auto frameAfter = [&](Millis time) {
        client.clock.pass(time);
        client.session.update();
        client.stage.advance();
        canvas.begin({0, 0, client.stage.size().width, client.stage.size().height});
        client.stage.draw(canvas);
    };
    city.maplayer().zoomTo(0.75f, 0s);
    compare(
        "A full, living city from afar, with 59 more buildings and 60 more figures in view",
        {{"a frame outside of the GL calls", [&] { frameAfter(16ms); }, {.milliseconds = 4}},
         {"one in which all that follows time is refreshed", [&] { frameAfter(1s); }, {.milliseconds = 4}}},
        101);
    std::printf("  it consists of %zu quads\n", canvas.vertices().size() / 4);
}

// --- Signing in ---

// What has been asked for and not given back; what the system holds besides goes up and down by itself.
void measureSignIn()
{
    Played game;
    std::vector<Seconds> times;
    const auto signInAgain = [&] {
        game.logOut();
        times.push_back(game.signInAgain());
    };
    for (int i = 0; i < 3; ++i) // what is loaded once is there then
        signInAgain();
    // Read after the three rounds above, so that what these load does not count as growth over the
    // 20 that follow.
    const double before = megabytesInUse();
    for (int i = 0; i < ROUNDS; ++i)
        signInAgain();
    std::ranges::sort(times);
    // The first three times are in the list too: the median is that of 23, at index 11 once they
    // are sorted.
    const double median = times[times.size() / 2].count();
    std::printf("\nSigning in again\n  %-52s %9.2f s ",
                "from the server's answer until the clouds have parted", median);
    printLimit("  at most %.3g s", 1.5, median);
    std::printf("\n  memory in use: %.1f MB, and %.1f MB %d rounds later\n", before, megabytesInUse(),
                ROUNDS);
}

// The city has gone on meanwhile, and so have its neighbours.
void measureMonthAway()
{
    Played game("leader");
    // Time passes between logging out and signing in, and only the signing in is on the stopwatch.
    // The result is in seconds.
    const auto signInAfter = [&](Millis away) {
        game.logOut();
        game.clock.pass(away);
        return millisecondsOf([&] { game.signInAgain(); }) / 1000;
    };
    std::vector<double> usual, late;
    // In turn, so that whatever slows the machine or grows with the rounds meets both lists. The
    // clock is not set back: 150 days have passed in the end.
    for (int round = 0; round < 5; ++round) {
        usual.push_back(signInAfter(0ms));
        late.push_back(signInAfter(30 * 24h));
    }
    const auto median = [](std::vector<double>& times) {
        std::ranges::sort(times);
        return times[times.size() / 2];
    };
    // May come out below 0 when the difference is smaller than the noise; printLimit then calls it
    // kept.
    const double more = median(late) - median(usual);
    std::printf("  %-52s %9.2f s ", "signing in takes so much more after a month away", more);
    printLimit("  at most %.3g s", 1, more);
    std::printf("\n");
}

} // namespace

int main()
{
    // An empty sink keeps log lines out of the printed tables.
    setLogSink([](LogLevel, std::string_view) {});
    measureFrame();
    measureSignIn();
    measureMonthAway();
}
