// A server as the source of a map: it is asked for the block around where the camera rests, and for what the
// menu of some cells needs before it can open.
#include "city/city_feature.hpp"
#include "data/map/building_type.hpp"
#include "data/map/forts.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/forts.hpp"
#include "net/msg/kingdom.hpp"
#include "net/msg/world.hpp"
#include "world/world_view.hpp"

namespace {

constexpr Seconds ASK_AFTER = 0.75s; // whoever moves on meanwhile needs no block here

class Blocks : public MapFeature
{
public:
    explicit Blocks(WorldMapView& view) : MapFeature(view)
    {
        on<MapRests>([this](const MapRests&) { getScreenCenterCoord(); });
        on<TileTapped>([this](const TileTapped& tap) { tap.taken = tap.taken || askBeforeMenu(tap.tile); });
        onOtherChoice([this] { question_ = {}; });
        on(MsgCode::WORLD_FORT_HERO_OPEN, [this](const Content&) { askForBlock(); });
        on(MsgCode::GIVEUPL_FORTRESS, [this](const Content&) { askForBlock(); });
    }

private:
    // The first block is there when the clouds part.
    void getScreenCenterCoord()
    {
        if (std::exchange(entered_, true))
            delaySending_ = after(ASK_AFTER, [this] { askForBlock(); });
        else
            askForBlock();
    }

    void askForBlock()
    {
        const bool later = std::exchange(session().user.get<WorldPart>().mFirstWorld, true);
        session().send(msg::worldMapView(world().centre(), later));
    }

    // True if the tile is chosen only with the answer.
    bool askBeforeMenu(Tile tile)
    {
        const MapCellData* const cell = getMapCellData(world().state(), tile);
        if (!cell)
            return false;
        const FortData* const fort = getFortData(world().state(), *cell);
        if (fort && fort->famdata && fort->famdata->mine && fort->start) {
            chooseOnAnswer(msg::worldfortherorankgeneral(getCoordByFortId(fort->id)), tile, true);
            return true;
        }
        if (buildingType(cell->pointType) == POINT_THRONE && world().profile().kind == MapKind::Home) {
            chooseOnAnswer(msg::worldthronecreate(), tile, false);
            return true;
        }
        if (cell->boss && cell->boss->newType)
            session().send(msg::msgmumborankinit());
        return false;
    }

    void chooseOnAnswer(const Request& request, Tile tile, bool fortRank)
    {
        const auto ended = [this, tile, fortRank](Outcome outcome) {
            // A frame later the record has taken the answer in.
            if (outcome == Outcome::Answered)
                after(0s, [this, tile, fortRank] { world().doClickEvent(tile, fortRank); });
        };
        question_ = keep(session().send(request, {.ended = ended}));
    }

    Started delaySending_;
    Started question_;
    bool entered_ = false;
};
const OnMap<Blocks> blocks(ON_SERVED_MAPS);

// The first block after a stay in the city says so.
class FirstWorld : public CityFeature
{
public:
    explicit FirstWorld(CityView& view) : CityFeature(view)
    {
        session().user.get<WorldPart>().mFirstWorld = false;
    }
};
const InCity<FirstWorld> firstWorld;

} // namespace
