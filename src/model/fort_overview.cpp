#include "model/fort_overview.hpp"

#include "data/map_state.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

FortOverviewPart& overviewIn(Session& session, const Content& message)
{
    return overviewOf(session, message.from() == Server::Cross ? MapKind::Cross : MapKind::Home);
}

FortWorldData readFort(const Json& entry)
{
    FortWorldData fort;
    take(entry["x"], fort.place.x);
    take(entry["y"], fort.place.y);
    fort.defid = fortAt(fort.place.x, fort.place.y);
    fort.stid = FortWorldState(entry["stid"].toInt());
    take(entry["type"], fort.vType);
    fort.start = entry["start"].toInt() == 1;
    fort.competition = entry["competition"].toInt() == 1;
    take(entry["mine"], fort.mine);
    take(entry["name"], fort.name);
    take(entry["shorName"], fort.shortName);
    take(entry["familyFlag"], fort.familyFlag);
    take(entry["familyColor"], fort.familyColor);
    take(entry["appointName"], fort.appointName);
    return fort;
}

void fortressFamilyInit(Session& session, const Content& c)
{
    for (const Json entry : c["list"]) {
        const FortWorldData fort = readFort(entry);
        overviewIn(session, c).fortWorldData.insert_or_assign(fort.defid, fort);
    }
}

Tile readPoint(const Json& point)
{
    return {int(point.at(0).toInt()), int(point.at(1).toInt())};
}

std::vector<Tile> readPoints(const Json& list)
{
    std::vector<Tile> tiles;
    tiles.reserve(list.size());
    for (const Json point : list)
        tiles.push_back(readPoint(point));
    return tiles;
}

void fortressInit(Session& session, const Content& c)
{
    FortOverviewPart& overview = overviewIn(session, c);
    overview.plotData = readPoints(c["point"]);
    overview.allianceplot.reset();
    if (c.has("mpoint"))
        overview.allianceplot.emplace();
    for (const Json city : c["mpoint"])
        overview.allianceplot->push_back({readPoint(city), city.at(2).toInt() == 1});
    overview.captiveplot = readPoints(c["cpoint"]);
    overview.AlloccFortData.clear();
    for (const Json lands : c["list"])
        overview.AlloccFortData.push_back({readPoints(lands["fmpoint"]), int(lands["fmcolor"].toInt())});
}

const Handles overview({{MsgCode::WORLD_FORTRESS_INIT, fortressInit},
                        {MsgCode::WORLD_FORTRESS_FAMILY_INIT, fortressFamilyInit}});

} // namespace

FortOverviewPart& overviewOf(Session& session, MapKind map)
{
    return map == MapKind::Cross ? mapOf(session, map).get<FortOverviewPart>()
                                 : session.user.get<FortOverviewPart>();
}
