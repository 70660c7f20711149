// Who holds the forts and the land of the whole map, for its overview. A fort stays as it was told last.
#pragma once

#include "data/map/forts.hpp"
#include "model/map.hpp"

#include <map>

struct FortWorldData
{
    FortId defid;
    Tile place;
    FortWorldState stid = FORT_NORMAL;
    int vType = 0;            // how it is occupied; 0: not at all
    bool start = false;       // its trial runs
    bool competition = false; // it is fought over

    // Of the alliance that holds it.
    int mine = -1; // 1 the player's, 0 another
    std::string name;
    std::string shortName;
    FlagId familyFlag;
    int familyColor = 0;
    std::string appointName; // the castellan
};

struct AllianceCity
{
    Tile place;
    bool isLeader = false;
};

struct AllianceLands
{
    std::vector<Tile> fmpoint;
    int fmcolor = 0;
};

struct FortOverviewPart
{
    [[nodiscard]] const FortWorldData& holderOf(FortId fort) const; // without a record it is nobody's

    std::map<FortId, FortWorldData> fortWorldData;
    std::optional<std::vector<AllianceCity>> allianceplot; // nothing for a lord in no alliance
    std::vector<Tile> plotData;                            // the lord's own
    std::vector<Tile> captiveplot;
    std::vector<AllianceLands> AlloccFortData;
    EndTime freshUntil;
};

// Each map has its own.
[[nodiscard]] FortOverviewPart& overviewOf(Session& session, MapKind map);
