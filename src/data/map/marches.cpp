#include "data/map/marches.hpp"

#include "engine/base/find.hpp"

#include <cmath>

Tile tileBetween(Tile from, Tile to, float share)
{
    const auto between = [share](int a, int b) {
        return int(std::lround(std::lerp(float(a), float(b), share)));
    };
    return {between(from.x, to.x), between(from.y, to.y)};
}

std::optional<ServantState> heroStateOf(HeroTroopAction action)
{
    using enum ServantState;
    switch (action) {
    case HERO_TROOP_ACTION_MARCH:
    case HERO_TROOP_ACTION_MOVE:
    case HERO_TROOP_ACTION_RETURN:
        return SERVANT_STATE_MOVE;
    case HERO_TROOP_ACTION_ARCHAEOLOGY:
        return SERVANT_STATE_ARCH;
    case HERO_TROOP_ACTION_EXPLORE:
        return SERVANT_STATE_SEARCH;
    case HERO_TROOP_ACTION_WAIT:
        return SERVANT_STATE_WAIT;
    case HERO_TROOP_ACTION_REMOVE:
        return SERVANT_STATE_FREE;
    default:
        return {};
    }
}

bool HeroTroopLineData::walks() const
{
    return heroStateOf(status) == ServantState::SERVANT_STATE_MOVE;
}

bool TroopLineData::stays() const
{
    return status == EXPED_STATE_STATIONED || status == EXPED_STATE_COLLECTING ||
           status == EXPED_STATE_ARCHING || status == THRONE_DEFEND || status == TEAM_ARMY_DEFENS_WAIT ||
           status == HERO_FIGHT_LINE_WAIT || status == HERO_FIGHT_TEAM_FIGHT;
}

void storeLine(MapState& map, TroopLineData line)
{
    removeLine(map, line.id);
    if (line.stays())
        map.get<CellsPart>().stays.emplace(map.grid.tile(line.ori),
                                           StayingMarch{.id = line.id,
                                                        .status = line.status,
                                                        .occ = line.occ,
                                                        .end = line.end,
                                                        .archBookTime = line.archBookTime,
                                                        .isLight = line.isLight});
    const MarchId id = line.id;
    map.get<MarchesPart>().troopData.emplace(id, std::move(line));
}

void removeLine(MapState& map, MarchId id)
{
    const TroopLineData* const line = findLine(map, id);
    if (!line)
        return;
    if (line->stays())
        std::erase_if(map.get<CellsPart>().stays, [id](const auto& at) { return at.second.id == id; });
    map.get<MarchesPart>().troopData.erase(id);
}

const TroopLineData* findLine(const MapState& map, MarchId id)
{
    return findIn(map.get<MarchesPart>().troopData, id);
}

const TroopLineData* findLineAt(const MapState& map, Tile tile, MarchStatus staying)
{
    for (const auto& [id, line] : map.get<MarchesPart>().troopData)
        if (line.status == staying && line.ori == tile)
            return &line;
    return nullptr;
}

const HeroTroopLineData* playerHeroTroopData(const MapState& map, PlayerId lord)
{
    for (const auto& [id, line] : map.get<MarchesPart>().heroTroopData)
        if (line.uid == lord)
            return &line;
    return nullptr;
}

std::vector<const TroopLineData*> linesOf(const MapState& map, PlayerId lord)
{
    std::vector<const TroopLineData*> lines;
    for (const auto& [id, line] : map.get<MarchesPart>().troopData)
        if (line.uid == lord && !line.quickReturn)
            lines.push_back(&line);
    return lines;
}

int queueNum(const MapState& map, PlayerId lord)
{
    return int(std::ranges::count(linesOf(map, lord), false, &TroopLineData::isTrade));
}
