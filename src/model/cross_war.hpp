// What the client knows of the cross-server war. Nothing of it takes the place of what the record holds of
// the home world, so nothing has to be put back.
#pragma once

#include "data/config/cross.hpp"
#include "data/player.hpp"
#include "rules/properties.hpp"

#include <map>
#include <optional>
#include <string>
#include <vector>

class Json;
class Session;

// --- The lord over there: `session().user.get<CrossPlacePart>()`, empty once he has left the war ---

struct CrossPlacePart : Domain
{
    struct Throne
    {
        Tile tile;
        bool my = false;
    };
    struct KingsMark
    {
        Tile from;
        Tile target;

        friend bool operator==(const KingsMark&, const KingsMark&) = default;
    };

    [[nodiscard]] bool isKing() const { return officeDegree == 1; }

    int Maxlansize = 0; // the most land
    int officeDegree = 0;
    std::vector<Throne> throne_plot;
    std::optional<KingsMark> markKingPos;
};

// The lord's properties, with what that server adds while its map is shown: his marches there go by them.
[[nodiscard]] Properties propertiesAtWar(const Session& session);
// `maxTroopsNum` follows from these.
void reckonMarchLimit(Session& session);

// --- Rounds, ranks and results: `session().user.get<CrossWarPart>()` ---

struct OpenCrossThronetime
{
    CrossPhase status = CrossPhase::ToCome;
    EndTime Time;
};

struct Cross_PolicyData // a round
{
    int id = 0;
    std::string name;
    std::string des;
    CrossPhase status = CrossPhase::ToCome;
    EndTime Time;        // until it begins, and then until it ends
    bool ExtOut = false; // the lord has left it
};

struct Cross_SeverRank // how the servers of one group have fared
{
    struct Entry
    {
        std::int64_t id = 0;
        std::string name;
        std::string score;
        std::int64_t fellTo = 0;
    };

    std::vector<Entry> data; // the best first
    Millis begin{0};
    Millis timeend{0};
};
[[nodiscard]] std::vector<Cross_SeverRank> readServerRanks(const Json& list);

struct CrossScoreRank
{
    PlayerId uid;
    std::int64_t score = 0;
    std::string rname;
    std::string Severid;
    std::string SeverName;
    int level = 0;
};

struct CrossThroneOccpy
{
    std::string mstShortName; // who has taken the throne
    std::string mstName;
    std::string shortName;
    std::string name;
    bool win = false;

    friend bool operator==(const CrossThroneOccpy&, const CrossThroneOccpy&) = default;
};

struct CrossThroneEnd
{
    std::int64_t id = 0;
    std::string shortName;
    std::string name;
    std::int64_t socre = 0;
    std::string mstShortName; // to whom it fell; empty if to nobody
    std::string mstName;

    friend bool operator==(const CrossThroneEnd&, const CrossThroneEnd&) = default;
};

struct CrossWarPart
{
    bool OpenThrone = false;
    std::map<int, OpenCrossThronetime> OpenCrossThroneTime;
    std::vector<Cross_PolicyData> Cross_PolicyData_Military;
    std::vector<Cross_SeverRank> CrossSeverRank;     // this round
    std::vector<Cross_SeverRank> CrossSeverLastRank; // from the login server
    std::vector<CrossScoreRank> scoreRank;           // the best first
    CrossThroneOccpy Cross_Throne_Occupy;
    std::vector<CrossThroneEnd> Cross_Throne_End;
};
