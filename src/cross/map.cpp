// The cross-server map: the scene of the world with another profile, its thrones' buttons and the king's
// mark.
#include "cross/cross.hpp"
#include "data/config/cross.hpp"
#include "data/map/forts.hpp"
#include "data/map/terrain.hpp"
#include "data/texts.hpp"
#include "engine/draw/sprite.hpp"
#include "game/cell_actions.hpp"
#include "game/exped_path.hpp"
#include "game/open/rallies.hpp"
#include "kit/tips.hpp"
#include "model/cross_war.hpp"
#include "model/kingdom.hpp"
#include "net/msg/cross_server.hpp"
#include "world/world_view.hpp"

namespace cross {
namespace {

constexpr MapProfile CROSS_WORLD{.kind = MapKind::Cross,
                                 .state = GameState::GAME_STATE_WORLDMAP_NETBATTLE,
                                 .scene = ON_CROSS_MAP,
                                 .terrain = crossTerrain};
constexpr Vec2 FLAG_BESIDE{30, 10};
constexpr Size FLAG_SIZE{180, 128};
constexpr int BY_POINTS = 1;

const CrossPlacePart& place()
{
    return session().user.get<CrossPlacePart>();
}

class CrossWorld : public MapFeature
{
public:
    explicit CrossWorld(WorldMapView& view) : MapFeature(view)
    {
        for (const CrossPlacePart::Throne& throne : place().throne_plot)
            storeCell(world().state(), {.crood = throne.tile,
                                        .pointType = POINT_THRONE,
                                        .occState = throne.my ? OCC_STATE_ALLIED : OCC_STATE_HOSTILE});
        reckonMarchLimit(session());
        keepFresh([this] { setMarkKing(); });
        on<CellSelected>([this](const CellSelected& selected) {
            const MapCellData* const cell = getMapCellData(world().state(), selected.tile);
            if (cell && cell->pointType == POINT_THRONE)
                session().send(msg::Cross_Sever_Score_Rank(BY_POINTS));
        });
    }

private:
    void setMarkKing()
    {
        if (std::exchange(mark_, place().markKingPos) == place().markKingPos)
            return;
        for (Node* const drawn : std::exchange(drawn_, {}))
            drawn->remove();
        if (!mark_)
            return;
        const Vec2 target = world().placeOf(mark_->target);
        auto& way = world().skyLayer().make<ExpedPath>( // no wood may hide it
            std::vector{world().placeOf(mark_->from), target}, PathStyle{.occ = MARCH_KING_TARGET});
        Sprite& flag = world().skyLayer().make<Sprite>("map/flag-purple");
        flag.setName("kingsMark");
        flag.setSize(FLAG_SIZE);
        flag.setAnchor({0.5f, 0});
        flag.setPosition(target + FLAG_BESIDE);
        drawn_ = {&way, &flag};
    }

    std::optional<CrossPlacePart::KingsMark> mark_;
    std::vector<Node*> drawn_;
};
const OnMap<CrossWorld> crossWorld(ON_CROSS_MAP);

bool markAsKing(Tile tile)
{
    const Player& user = session().user;
    const kingdom_officerData& court = user.get<KingdomPart>().kingdom_OfficerData;
    // Who is crowned while he is here hears of it only from home.
    const bool isKing = place().isKing() || court.postOf(user.lord.uid) == KINGS_POST;
    if (isKing)
        session().send(msg::mapMarkKing(tile));
    else
        showTips(tr("MAPOPTMENULAYER_TIPS_P8"));
    return isKing;
}

void rallyOnThrone(Tile tile)
{
    callRally(buildingTileOf(gameMap(), tile), THRONE_TEAM_WAIT, TEAM_TYPE_CITY);
}

const CellActions actions({{.button = CellButton::SignKing, .attempt = markAsKing},
                           {.button = CellButton::ArchThrone, .run = rallyOnThrone},
                           {.button = CellButton::ArchThroneCross, .run = rallyOnThrone},
                           {.button = CellButton::LeaveCross, .run = [](Tile) { leaveCross(); }}});

const DisplayButtons button({{.name = "crossRankBtn",
                              .place = DisplayPlace::Tools,
                              .order = 20,
                              .scenes = ON_CROSS_MAP,
                              .icon = "trophy",
                              .caption = "IMG_CITY_RANK"_key,
                              .open = showRecords}});

} // namespace

void loadCrossMap(std::function<void(std::function<void()>)> admit)
{
    loadMap(CROSS_WORLD, {}, std::move(admit));
    FortsPart& forts = mapOf(session(), MapKind::Cross).get<FortsPart>();
    for (const FortRow& row : session().config.all<CrossFortRow>())
        forts.add(row.id);
}

} // namespace cross
