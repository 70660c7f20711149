#include "data/map/footprints.hpp"
#include "data/map/marches.hpp"
#include "data/map/terrain.hpp"
#include "data/player/warnings.hpp"
#include "data/texts.hpp"
#include "game/actors/battle_ani.hpp"
#include "game/cell_actions.hpp"
#include "game/open/marches.hpp"
#include "game/rewards.hpp"
#include "guide/story.hpp"
#include "guide/story_cast.hpp"
#include "model/story_mail.hpp"
#include "rules/guide.hpp"
#include "world/world_view.hpp"

#include <set>

namespace guide {
namespace {

constexpr MapProfile STORY_MAP{.kind = MapKind::Story,
                               .state = GameState::GAME_STATE_WORLDMAP_DUMMY,
                               .scene = ON_STORY_MAP,
                               .terrain = homeTerrain};
constexpr Millis MARCH = 7s;
constexpr Millis HALTS_AFTER = 5s;
constexpr Millis SCOUTING = 5s;
constexpr Millis BATTLE = 1s;
constexpr Millis WARNING = 20s;
constexpr std::int64_t MARCH_LIMIT = 50'000;
constexpr MarchId ENEMY_MARCH{-100};
constexpr MarchId OWN_MARCH{-300};

struct Played
{
    std::set<StoryScene> begun;
    std::set<StoryScene> over;
};
struct StoryAsked
{
    StoryScene scene;
};

class StoryMap : public MapFeature
{
public:
    explicit StoryMap(WorldMapView& view) : MapFeature(view)
    {
        session().part<Played>() = {};
        session().part<StoryMailbox>() = {};
        placeOwnCity();
        setUnionCity(OCC_STATE_HOSTILE);
        on<StoryAsked>([this](const StoryAsked& asked) { play(asked.scene); });
    }

private:
    void placeOwnCity()
    {
        const Player& user = session().user;
        OverLordData& lord = world().state().get<CellsPart>().overLordDatas[user.lord.uid];
        lord.uid = user.lord.uid;
        lord.name = user.lord.name;
        if (const BuildIngData* const centre = user.city.centerBuild(session().config))
            lord.centerId = centre->defid;
        MapCellData cell{
            .crood = home_, .pointType = POINT_CITY, .ownerId = lord.uid, .occState = OCC_STATE_OWN};
        storeCell(world().state(), cell);
        cell.pointType = POINT_CBASE;
        cell.centerPos = home_;
        for (const Tile base : getUnionCityNearCrood(home_)) {
            cell.crood = base;
            storeCell(world().state(), cell);
        }
    }

    void setUnionCity(OccState state)
    {
        storeCell(world().state(),
                  {.crood = town_, .pointType = POINT_STORY_UNIONCITY, .occState = state, .buildingId = 1});
        session().changed();
    }

    void play(StoryScene scene)
    {
        if (!session().part<Played>().begun.insert(scene).second)
            return;
        switch (scene) {
        case StoryScene::LookAtEnemy:
            world().lookMapAt(town_, 1s);
            return endAfter(1.2s, scene);
        case StoryScene::EnemySetsOut:
            return enemySetsOut();
        case StoryScene::Defence:
            return defend();
        case StoryScene::Scouting:
            return scout();
        case StoryScene::Conquest:
            return conquer();
        }
    }

    void endAfter(Seconds time, StoryScene scene, std::function<void()> last = {})
    {
        after(time, [scene, then = std::move(last)] {
            if (then)
                then();
            session().part<Played>().over.insert(scene);
        });
    }

    void enemySetsOut()
    {
        showAttackAlert(true);
        walk(enemy(EXPED_STATE_OCC, town_, home_), MARCH);
        follow(town_, tileBetween(town_, home_, float(Seconds(HALTS_AFTER) / MARCH)), HALTS_AFTER);
        endAfter(HALTS_AFTER, StoryScene::EnemySetsOut, [this] { halt(true); });
    }

    void defend()
    {
        halt(false);
        world().lookMapAt(home_, MARCH - HALTS_AFTER);
        after(MARCH - HALTS_AFTER, [this] { fight(home_, StoryMail::Defence); });
        endAfter(MARCH - HALTS_AFTER + BATTLE, StoryScene::Defence, [this] {
            showAttackAlert(false);
            showBattleResult(true);
            goHome(enemy(EXPED_STATE_BACKHOME, home_, town_));
        });
    }

    void scout()
    {
        walk(own(TEAM_SPY, home_, town_), SCOUTING);
        follow(home_, town_, SCOUTING);
        endAfter(SCOUTING, StoryScene::Scouting, [this] {
            removeLine(world().state(), OWN_MARCH);
            addStoryMail(StoryMail::Scouting);
        });
    }

    void conquer()
    {
        walk(own(EXPED_STATE_OCC, home_, town_), MARCH);
        follow(home_, town_, MARCH);
        after(MARCH, [this] { fight(town_, StoryMail::Conquest); });
        endAfter(MARCH + BATTLE, StoryScene::Conquest, [this] {
            setUnionCity(OCC_STATE_NONE);
            showBattleResult(true);
            goHome(own(EXPED_STATE_BACKHOME, town_, home_));
        });
    }

    static TroopLineData line(MarchId id, MarchStatus status, Tile from, Tile to)
    {
        TroopLineData march;
        march.id = id;
        march.status = status;
        march.ori = from;
        march.tag = to;
        march.speed = 10;
        march.power = 7000;
        march.armyType = ARMYTYPEPVE;
        return march;
    }

    static TroopLineData enemy(MarchStatus status, Tile from, Tile to)
    {
        TroopLineData march = line(ENEMY_MARCH, status, from, to);
        march.uid = PlayerId(STORY_ENEMY);
        march.name = tr("STORY_ENEMY_NAME");
        march.occ = MARCH_AGAINST_PLAYER;
        march.hero.assign(std::begin(HENCHMEN), std::end(HENCHMEN));
        march.army.assign(std::begin(RAIDERS), status == EXPED_STATE_OCC ? std::end(RAIDERS) : RAIDERS + 1);
        return march;
    }

    static TroopLineData own(MarchStatus status, Tile from, Tile to)
    {
        TroopLineData march = line(OWN_MARCH, status, from, to);
        march.uid = session().user.lord.uid;
        march.name = session().user.lord.name;
        march.occ = MARCH_OWN;
        if (status != TEAM_SPY) {
            march.hero = {STORY_HERO};
            march.army = {GUARDS};
        }
        return march;
    }

    void walk(TroopLineData march, Millis time)
    {
        march.end = EndTime(session().device.clock, time);
        storeLine(world().state(), std::move(march));
        session().changed();
    }

    void goHome(const TroopLineData& march)
    {
        walk(march, MARCH);
        after(MARCH, [this, id = march.id] {
            removeLine(world().state(), id);
            session().changed();
        });
    }

    void halt(bool halted)
    {
        TroopLineData march = *findLine(world().state(), ENEMY_MARCH);
        halted ? march.end.halt(session().device.clock) : march.end.resume(session().device.clock);
        storeLine(world().state(), std::move(march));
        session().changed();
    }

    void follow(Tile from, Tile to, Seconds time)
    {
        world().lookMapAt(from);
        world().lookMapAt(to, time);
    }

    void fight(Tile tile, StoryMail report)
    {
        world().skyLayer().make<BattleAni>().setPosition(world().placeOf(tile));
        addStoryMail(report);
    }

    const Tile home_ = majorCityCrood();
    const Tile town_ = ucCrood();
};
const OnMap<StoryMap> storyMap(ON_STORY_MAP);

void planConquest(Tile town)
{
    const auto leaves = [] { runStory(StoryScene::Conquest); };
    ServantData hero;
    hero.id = STORY_HERO;
    hero.step = STORY_HERO_STAGE;
    hero.lv = STORY_HERO_LEVEL;
    showExpedLayer({.ori = majorCityCrood(),
                    .tag = town,
                    .armyType = ARMYTYPEPVE,
                    .rehearsal = MarchPlan::Rehearsal{.army = {{GUARDS, STORY_ARMY}},
                                                      .limit = MARCH_LIMIT,
                                                      .time = MARCH,
                                                      .leaves = leaves,
                                                      .hero = hero}});
}

const CellActions actions({{.button = CellButton::Battle, .run = planConquest, .onlyOn = MapKind::Story},
                           {.button = CellButton::Spy,
                            .run = [](Tile) { runStory(StoryScene::Scouting); },
                            .onlyOn = MapKind::Story}});

} // namespace

void runStory(StoryScene scene)
{
    session().signals.raise(StoryAsked{scene});
}

bool hasBegun(StoryScene scene)
{
    return session().part<Played>().begun.contains(scene);
}

bool isOver(StoryScene scene)
{
    return session().part<Played>().over.contains(scene);
}

// At the edge of the world it lies on the other side.
Tile ucCrood()
{
    constexpr int AWAY = 5;
    const Tile home = majorCityCrood();
    return {home.x + AWAY < HOME_GRID.width() - 1 ? home.x + AWAY : home.x - AWAY,
            home.y > 2 ? home.y - 1 : home.y + 1};
}

// It begins in the city and goes on over the story's land.
void showAttackAlert(bool shown)
{
    for (const MapKind map : {MapKind::Home, MapKind::Story})
        mapOf(session(), map).lasting<WarningsPart>().remove(STORY_ENEMY);
    if (shown) {
        WarningData warning;
        warning.uid = STORY_ENEMY;
        warning.name = tr("STORY_ENEMY_NAME");
        warning.time = session().serverClock.now();
        warning.ox = ucCrood().x;
        warning.oy = ucCrood().y;
        warning.x = majorCityCrood().x;
        warning.y = majorCityCrood().y;
        warning.city = true;
        warning.arrival = EndTime(session().device.clock, WARNING);
        warning.arrival.halt(session().device.clock); // the enemy waits for the lord's taps
        gameMap().lasting<WarningsPart>().add(std::move(warning), session().device.clock);
    }
    session().changed();
}

void goStoryWorld()
{
    leaveScene([] { loadMap(STORY_MAP, {}); });
}

} // namespace guide
