// Armies, scouts and caravans on a map: a sprite for each that moves, the signs of a lucky gathering, battles
// and their results.
#include "data/config/troops.hpp"
#include "game/actors/battle_ani.hpp"
#include "game/actors/effects.hpp"
#include "game/actors/formation.hpp"
#include "game/cell_actions.hpp"
#include "game/exped_load_bar.hpp"
#include "game/rewards.hpp"
#include "kit/form.hpp"
#include "net/codes.hpp"
#include "world/map_effects.hpp"
#include "world/march_sprite.hpp"
#include "world/world_view.hpp"

namespace {

// --- Sprites ---

void addSingle(Node& figures, std::string_view armature, float scale, std::optional<Facing> direction)
{
    Actor& actor = figures.make<Actor>(armature);
    actor.setScale(scale);
    actor.doAction(MANI_STATE_MOVE, direction);
}

NodePtr makeFigures(const TroopLineData& line, Vec2 from, Vec2 to)
{
    constexpr SoldierId SCOUT{201};
    auto figures = std::make_unique<Node>(concat("march_", line.id.number()));
    const std::optional<Facing> direction = getDirPTP(from, to);
    if (line.status == TEAM_SPY) {
        addSingle(*figures, concat("bing_", session().config[SCOUT].icon), 1.15f, direction);
    } else if (line.isTrade()) {
        addSingle(*figures, "bing_maoyi_2", 1.15f, direction);
    } else {
        auto& formation = figures->make<TroopsAniNode>(getHeroInTroopsFront(line.hero), line.army);
        formation.setScale(0.75f);
        formation.setAniPosition(from, to);
        formation.doAction(MANI_STATE_MOVE, direction);
    }
    figures->make<ExpedLoadBar>(line).setPosition({0, 84});
    return figures;
}

MarchLook lookOf(const MapState& map, const TroopLineData& line)
{
    if (line.status == TEAM_WAIT || line.status == THRONE_TEAM_WAIT)
        return {.path = PathStyle{line.occ, line.status, PathStyle::Planned}};
    if (line.status == TEAM_ARMY_WAIT)
        return {};
    // The figures come later, when they are seen, and the record may be newer by then.
    const auto figures = [&map, told = line](Vec2 from, Vec2 to) {
        const TroopLineData* const newest = findLine(map, told.id);
        return makeFigures(newest ? *newest : told, from, to);
    };
    return {.figures = figures, .path = PathStyle{line.occ, line.status}};
}

// Of a rally on its way only the leader's formation is seen.
bool followsLeader(const MapState& map, const TroopLineData& line)
{
    const bool runs = line.status == TEAM_RUN || line.status == THRONE_TEAM_RUN;
    const TroopLineData* const leader = runs && !line.leader ? findLine(map, MarchId(line.teamUid)) : nullptr;
    return leader && leader->leader;
}

class MarchSprites : public MapFeature
{
public:
    explicit MarchSprites(WorldMapView& view) : MapFeature(view)
    {
        keepFresh([this] { followRecords(); });
    }

private:
    // With another of these it is another picture.
    struct Leg
    {
        MarchStatus status;
        MarchRelation occ;
        Tile ori;
        Tile tag;
        bool operator==(const Leg&) const = default;
    };
    struct Shown
    {
        Leg leg;
        std::unique_ptr<TroopMartix> sprite;
    };
    static Leg legOf(const TroopLineData& line) { return {line.status, line.occ, line.ori, line.tag}; }

    void followRecords()
    {
        const MapState& map = world().state();
        for (auto shown = troopsGroup_.begin(); shown != troopsGroup_.end();) {
            const TroopLineData* const line = findLine(map, shown->first);
            if (line && legOf(*line) == shown->second.leg && !followsLeader(map, *line)) {
                (shown++)->second.sprite->retime(line->end);
            } else {
                shown->second.sprite->purge();
                shown = troopsGroup_.erase(shown);
            }
        }
        for (const auto& [id, line] : map.get<MarchesPart>().troopData)
            if (!line.stays() && !troopsGroup_.contains(id) && !followsLeader(map, line))
                troopsGroup_[id] = {legOf(line),
                                    std::make_unique<TroopMartix>(world(), line, lookOf(map, line))};
    }

    std::map<MarchId, Shown> troopsGroup_;
};
const OnMap<MarchSprites> sprites(ON_TILE_MAPS);

// The heroes of others are only said to be there: they leave when their time is up.
class PassingHeroes : public MapFeature
{
public:
    explicit PassingHeroes(WorldMapView& view) : MapFeature(view)
    {
        every(1s, [this] {
            const auto hasPassed = [](const auto& troop) {
                return troop.second.uid != session().user.lord.uid &&
                       troop.second.end.over(session().device.clock);
            };
            if (std::erase_if(world().state().get<MarchesPart>().heroTroopData, hasPassed) > 0)
                session().changed();
        });
    }
};
const OnMap<PassingHeroes> passingHeroes(ON_SERVED_MAPS);

// --- Marches that stay ---

class LuckyGatherings : public MapFeature
{
public:
    explicit LuckyGatherings(WorldMapView& view) : MapFeature(view)
    {
        keepFresh([this] { followRecords(); });
    }

private:
    static bool isLucky(const TroopLineData* line) { return line && line->gathering && line->isAdd; }

    void followRecords()
    {
        std::erase_if(effects_, [this](const auto& effect) {
            return !isLucky(findLine(world().state(), effect.first));
        });
        for (const auto& [id, line] : world().state().get<MarchesPart>().troopData)
            if (isLucky(&line) && !effects_.contains(id))
                begin(line);
    }

    void begin(const TroopLineData& line)
    {
        Armature& effect = world().skyLayer().add(createAnimation("godTroopsEffect", playHeroTroopLine));
        effect.setName("luckyGathering");
        effect.setSpeed(0.6f);
        effect.setScale(1.5f);
        effect.setPosition(world().placeOf(line.ori));
        effects_[line.id] = keptOnMap(effect);
        if (line.gathering->cData == 0)
            tell(effect.position() + Vec2{0, 150});
    }

    void tell(Vec2 place)
    {
        Node& text = world().skyLayer().add(loadLayout("luckyGathering"));
        text.setAnchor({0.5f, 0.5f});
        text.setPosition(place);
        text.setScale(0.4f);
        text.run(act::moveBy(2s, {0, 65}));
        text.run(act::sequence(act::scaleTo(0.1s, 1), act::delay(0.9s), act::fadeOut(1s), act::removeSelf()));
    }

    std::map<MarchId, Scoped> effects_;
};
const OnMap<LuckyGatherings> luckyGatherings(ON_SERVED_MAPS);

const TellsOfCells stays([](Tile tile, CellNews& news) {
    const PlayerId lord = session().user.lord.uid;
    if (const TroopLineData* const line = findLineAt(gameMap(), tile, EXPED_STATE_COLLECTING);
        line && line->gathering)
        news.gathering = {.name = line->name,
                          .mine = line->uid == lord,
                          .allied = line->uid == lord || line->occ == MARCH_ALLIED,
                          .spedUp = line->gatherSpeedUpState != 0,
                          .cSpeed = line->gathering->cSpeed,
                          .aSpeed = line->gathering->aSpeed,
                          .cData = line->gathering->cData,
                          .cTotalData = line->gathering->cTotalData,
                          .revTime = line->revTime};
});

// --- Battles ---

class Battles : public MapFeature
{
public:
    explicit Battles(WorldMapView& view) : MapFeature(view)
    {
        constexpr int DEFEAT = 98; // notices
        constexpr int VICTORY = 99;
        on(MsgCode::WORLD_BATTLE_INFO, [this](const Content& c) {
            if (&mapOf(session(), c) == &world().state())
                world().skyLayer().make<BattleAni>().setPosition(world().placeOf(readTile(c)));
        });
        on(MsgCode::ROLE_NOTICE, [](const Content& c) {
            if (const std::int64_t id = c["id"].toInt(); id == VICTORY || id == DEFEAT)
                showBattleResult(id == VICTORY);
        });
        on(MsgCode::HERO_FIGHT_END, [](const Content& c) { showBattleResult(c["st"].toInt() == 1); });
    }
};
const OnMap<Battles> battles(ON_SERVED_MAPS);

} // namespace
