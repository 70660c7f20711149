#include "land/move_state.hpp"

#include "data/map/floor.hpp"
#include "data/player/alliance.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/action.hpp"
#include "game/cell_actions.hpp"
#include "land/strongholds.hpp"
#include "model/messages.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

#include <cstdlib>

namespace land {
namespace {

struct AllianceRingPart
{
    int allianceNowhuan = 0; // 0: none
};

const Handles ring({{MsgCode::ROLE_PROPERTY_UPDATE, [](Session& s, const Content& c) {
                         take(c["fhuan"], s.user.get<AllianceRingPart>().allianceNowhuan);
                     }}});

// nullptr while none runs.
const AllianceMoveData* allianceMove()
{
    const AllianceMoveData& move = session().user.get<AlliancePart>().allianceMoveData;
    return move.tm.over(session().device.clock) ? nullptr : &move;
}

const TellsOfCells square([](Tile tile, CellNews& news) { news.inAllianceMove = isInAllianceMove(tile); });

// The square pulses on the ground, for as long as the alliance moves.
class AllianceMoveMark : public MapFeature
{
public:
    explicit AllianceMoveMark(WorldMapView& view)
        : MapFeature(view), mark_(view.groundLayer().make<Sprite>("map/land-ally"))
    {
        constexpr float FAINTEST = 50 / 255.f;
        mark_.setName("allianceMove");
        mark_.setAnchor({0.5f, 0.5f});
        mark_.run(act::forever(act::sequence(act::fadeTo(2s, 1), act::fadeTo(2s, FAINTEST))));
        keepFresh([this] { openAllianceMove(); });
        every(1s, [this] { openAllianceMove(); });
    }

private:
    void openAllianceMove()
    {
        const AllianceMoveData* const move = allianceMove();
        mark_.setVisible(move != nullptr);
        if (!move)
            return;
        mark_.setPosition(world().placeOf(move->centre));
        mark_.setScale(float(2 * reachOfMove(move->value) + 1));
    }

    Sprite& mark_;
};
const OnMap<AllianceMoveMark> mark(ON_WORLD_MAP);

} // namespace

bool isInAllianceMove(Tile tile)
{
    const AllianceMoveData* const move = allianceMove();
    return move && std::max(std::abs(tile.x - move->centre.x), std::abs(tile.y - move->centre.y)) <=
                       reachOfMove(move->value);
}

MoveState moveStateAt(Tile tile)
{
    MapState& map = gameMap();
    if (!isWallState(map.get<MapFloor>(), tile))
        return MoveState::LandWall;
    if (const AllianceMoveData* const move = allianceMove()) {
        const bool inSquare = isInAllianceMove(tile);
        if (inSquare && move->huan > ringOf(tile))
            return MoveState::Ishuan;
        if (landAt(tile).highLand)
            return MoveState::LandQuelity;
        if (inSquare)
            return MoveState::Enable;
    }
    if (!getMapCellData(map, tile))
        return MoveState::IsHigh;
    if (!isGrid(map, tile))
        return MoveState::Disable;
    return ringOf(tile) < session().user.get<AllianceRingPart>().allianceNowhuan ? MoveState::IsAllianceNow
                                                                                 : MoveState::Enable;
}

} // namespace land
