// Roads between forts are paved once the player's side holds one of them. Nothing closes them again while the
// map is shown.
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace {

class Roads : public MapFeature
{
public:
    explicit Roads(WorldMapView& view) : MapFeature(view)
    {
        openRoad();
        on(MsgCode::WORLD_FORTRESS_UPDATE, [this](const Content&) { openRoad(); });
    }

private:
    void openRoad()
    {
        MapState& map = world().state();
        for (const auto& [id, segment] : map.lasting<RoadsPart>().lineSegmentDatas)
            if (const auto [from, to] = converDualCrood(id); segment.connected)
                map.get<MapFloor>().openRoad(converCoordbyId(map.grid, from), converCoordbyId(map.grid, to));
    }
};
const OnMap<Roads> roads(ON_SERVED_MAPS);

} // namespace
