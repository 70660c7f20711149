#include "model/fort_overview.hpp"

#include "data/map_state.hpp"
#include "engine/base/find.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

FortWorldData readFort(const Json& entry)
{
    FortWorldData fort;
    fort.place = readTile(entry);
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
        overviewOf(session, mapKindOf(c)).fortWorldData.insert_or_assign(fort.defid, fort);
    }
}

std::vector<Tile> readPoints(const Json& list)
{
    std::vector<Tile> tiles;
    tiles.reserve(list.size());
    for (const Json point : list)
        tiles.push_back(readTile(point.at(0), point.at(1)));
    return tiles;
}

void fortressInit(Session& session, const Content& c)
{
    FortOverviewPart& overview = overviewOf(session, mapKindOf(c));
    overview.plotData = readPoints(c["point"]);
    overview.allianceplot.reset();
    if (c.has("mpoint"))
        overview.allianceplot.emplace();
    for (const Json city : c["mpoint"])
        overview.allianceplot->push_back({readTile(city.at(0), city.at(1)), city.at(2).toInt() == 1});
    overview.captiveplot = readPoints(c["cpoint"]);
    overview.AlloccFortData.clear();
    for (const Json lands : c["list"])
        overview.AlloccFortData.push_back({readPoints(lands["fmpoint"]), int(lands["fmcolor"].toInt())});
}

const Handles overview({{MsgCode::WORLD_FORTRESS_INIT, fortressInit},
                        {MsgCode::WORLD_FORTRESS_FAMILY_INIT, fortressFamilyInit}});

} // namespace

const FortWorldData& FortOverviewPart::holderOf(FortId fort) const
{
    static const FortWorldData nobody;
    const FortWorldData* const told = findIn(fortWorldData, fort);
    return told ? *told : nobody;
}

FortOverviewPart& overviewOf(Session& session, MapKind map)
{
    return map == MapKind::Cross ? mapOf(session, map).get<FortOverviewPart>()
                                 : session.user.get<FortOverviewPart>();
}
