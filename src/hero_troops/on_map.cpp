// Troops of heroes on the map: their figures and marks, their buttons in a tile's menu, and word of what they
// have found.
#include "city/city_feature.hpp"
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "game/actors/formation.hpp"
#include "game/cell_actions.hpp"
#include "game/exped_load_bar.hpp"
#include "game/open/hero_troops.hpp"
#include "hero_troops/pieces.hpp"
#include "kit/tips.hpp"
#include "net/msg/heroes.hpp"
#include "world/march_sprite.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

// --- Figures ---

bool isOwn(const HeroTroopLineData& troop)
{
    return troop.uid == session().user.lord.uid;
}

// At work, a sign stands for them.
NodePtr makeFigures(const HeroTroopLineData& troop, Vec2 from, Vec2 to)
{
    auto figures = std::make_unique<Node>(concat("heroTroop_", troop.id.number()));
    const bool works = !troop.walks() && troop.status != HERO_TROOP_ACTION_WAIT;
    if (works) {
        Node& mark = figures->add(loadLayout("heroTroopMark"));
        Form(mark).setPicture("Image_work",
                              troop.status == HERO_TROOP_ACTION_EXPLORE ? "icon/search" : "icon/dig");
        mark.setAnchor({0.5f, 0.5f});
        mark.setPosition({0, 36});
    } else {
        auto& leader = figures->make<TroopsAniNode>(getHeroInTroopsFront(troop.hero), std::nullopt);
        leader.doAction(troop.walks() ? MANI_STATE_MOVE_HERO : MANI_STATE_IDLE,
                        troop.walks() ? getDirPTP(from, to) : std::nullopt);
    }
    auto& bar = figures->make<ExpedLoadBar>(troop, ItemId(session().device.settings.get(keys::dressPetId)));
    bar.setPosition({0, works ? 76.f : 100.f});
    if (!works && !(troop.walks() && isOwn(troop)))
        for (const std::string_view part : {"Imag_timeBar", "Panel_heros", "petCell"})
            Form(bar).setShown(part, false);
    return figures;
}

std::unique_ptr<TroopMartix> makeSprite(WorldMapView& world, HeroTroopLineData troop)
{
    const bool showsWay = troop.walks() && isOwn(troop);
    if (!troop.walks())
        troop.ori = troop.tag;
    return std::make_unique<TroopMartix>(
        world, troop,
        MarchLook{.figures = [troop](Vec2 from, Vec2 to) { return makeFigures(troop, from, to); },
                  .path = showsWay ? std::optional(PathStyle{MARCH_OWN}) : std::nullopt,
                  .hasFlag = showsWay});
}

class HeroTroopSprites : public MapFeature
{
public:
    explicit HeroTroopSprites(WorldMapView& view) : MapFeature(view)
    {
        keepFresh([this] { followRecords(); });
    }

private:
    struct Shown
    {
        HeroTroopAction status;
        Millis revTime;
        std::unique_ptr<TroopMartix> sprite;
    };

    // A stranger's troop that has no time to stay is gone within a second, and isn't worth showing.
    void followRecords()
    {
        const auto& troops = world().state().get<MarchesPart>().heroTroopData;
        std::erase_if(heroTroopsGroup_, [&troops](const auto& shown) {
            const auto troop = troops.find(shown.first);
            return troop == troops.end() || troop->second.status != shown.second.status ||
                   troop->second.revTime != shown.second.revTime;
        });
        for (const auto& [id, troop] : troops)
            if (!heroTroopsGroup_.contains(id) && (isOwn(troop) || !troop.end.over(session().device.clock)))
                heroTroopsGroup_[id] = {troop.status, troop.revTime, makeSprite(world(), troop)};
    }

    std::map<MarchId, Shown> heroTroopsGroup_;
};
const OnMap<HeroTroopSprites> sprites(ON_WORLD_MAP);

// --- News ---

void tellLoot(const Content& encounter)
{
    if (isWorkShown())
        return;
    for (const auto& [item, count] : readItemAmounts(encounter["rewards"]))
        if (const ItemRow* const row = session().config.find(item))
            showTips(concat(row->name, " x ", numberText(count)));
}

class NewsOnMap : public MapFeature
{
public:
    explicit NewsOnMap(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::SERVANT_PVE_EXPLORE_ACTION, tellLoot);
        on(MsgCode::SERVANT_PVE_ARCHAEOLOGY_ACTION,
           [](const Content&) { showTips(tr("PVEEXPLOREVIEW_STARTARCH")); });
        on<HeroTroopVisited>([](const HeroTroopVisited& visit) {
            if (troopDoes(HERO_TROOP_ACTION_WAIT) && ownTask() && ownTask()->place == visit.tile)
                openPveExploreView(PveExploreView::VIEW_TYPE_EXPLORE);
        });
    }
};
const OnMap<NewsOnMap> newsOnMap(ON_WORLD_MAP);

class NewsInCity : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override { on(MsgCode::SERVANT_PVE_EXPLORE_ACTION, tellLoot); }
};
const InCity<NewsInCity> newsInCity;

// --- A tile's menu ---

CellNews::Heroes doingAt(Tile tile)
{
    using enum CellNews::Heroes;
    if (!ownTroop())
        return AtHome;
    if (troopDoes(HERO_TROOP_ACTION_WAIT))
        return Waiting;
    if (ownTroop()->tag != tile || ownTroop()->walks())
        return Busy;
    return troopDoes(HERO_TROOP_ACTION_EXPLORE) ? ExploringHere : DiggingHere;
}

bool explore(Tile tile)
{
    if (!ownTask()) {
        showTips(tr("PVEEXPLOREVIEW_TASKNOTHAVE"));
        return false;
    }
    if (troopDoes(HERO_TROOP_ACTION_EXPLORE))
        session().send(msg::pveExproleStop());
    else if (troopDoes(HERO_TROOP_ACTION_WAIT))
        openPveExploreView(PveExploreView::VIEW_TYPE_EXPLORE);
    else if (troopDoes(HERO_TROOP_ACTION_ARCHAEOLOGY))
        showTips(tr("SERVANT_TEXT_ARCH"));
    else if (!ownTroop())
        openServantAdventureView(tile);
    return true;
}

void dig(Tile tile)
{
    if (troopDoes(HERO_TROOP_ACTION_ARCHAEOLOGY))
        session().send(msg::servantPveArchaeologyStop(ownTroop()->id));
    else if (!newsOf(tile).hasTool)
        showTips(tr("CN2_10115"));
    else
        openDigging(tile);
}

bool callHome(Tile)
{
    if (!troopDoes(HERO_TROOP_ACTION_WAIT)) {
        showTips(tr("MAPOPTMENULAYER_TIPS_STOP_ACTION"));
        return false;
    }
    session().send(returnHome(msg::heroList(ownTroop()->hero)));
    return true;
}

const TellsOfCells heroes([](Tile tile, CellNews& news) {
    news.heroes = doingAt(tile);
    if (ownTask())
        news.heroTask = ownTask()->end;
});
const CellActions buttons({{.button = CellButton::PveExplore, .attempt = explore},
                           {.button = CellButton::PveArchaeology, .run = dig},
                           {.button = CellButton::HeroMove, .attempt = callHome}});

} // namespace
} // namespace hero_troops
