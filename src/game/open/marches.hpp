// Sending soldiers out. A button of the map only says where to and what for:
//
//     startMarch(fort, EXPED_STATE_OCC);
//
// Rallies, fleets and the tutorial know more of their march, and open the expedition screen with a plan.
#pragma once

#include "data/config/troops.hpp"
#include "data/map/forts.hpp"
#include "data/player/heroes.hpp"
#include "kit/opener.hpp"
#include "net/ids.hpp"
#include "net/march_status.hpp"

#include <functional>

enum TeamType : int
{
    TEAM_TYPE_CITY = 0,   // and every march that is no rally, and the call to one on a throne
    TEAM_TYPE_THRONE = 1, // as such a rally is told afterwards
    TEAM_TYPE_LEGION = 2,
    TEAM_TYPE_GOD_GENERAL = 3,
    TEAM_TYPE_FLEET = 4,
    TEAM_TYPE_FLEET_AID = 5,
    TEAM_TYPE_FORT = 6
};

// A rally that is called or joined, or a city that is reinforced.
struct RallyTerms
{
    std::int64_t waitTime = 0; // minutes; only for who calls it
    RallyId teamId{};
    std::optional<std::int64_t> room{}; // for soldiers
    EndTime leaves{};
};

struct MarchPlan
{
    struct Voyage
    {
        OceanWarId ncId{};
        double distance = 0;
        double speed = 1; // of the fleet, in distance a second
        SoldierId ship{};
        int shipSpeed = 0;
        std::int64_t room = 0; // for soldiers, without what the lord's properties add
    };
    // The tutorial's: nothing is sent.
    struct Rehearsal
    {
        SoldierCounts army{};
        std::int64_t limit = 0;
        Millis time{0};
        std::function<void()> leaves{};
        std::optional<ServantData> hero{}; // leads it in place of the lord's own
    };

    Tile ori{};
    Tile tag{};
    int status = EXPED_STATE_OCC; // a MarchStatus; of a fleet, its ship's state
    int armyType = 0;             // an ArmyType, or 0
    std::int64_t npc = 0;         // who defend the target for nobody
    TeamType teamType = TEAM_TYPE_CITY;

    RallyTerms rally{};
    FortId fort{};                                // where the god-generals' battle is
    std::optional<BastionData> stronghold{};      // that soldiers move into, or come home from
    std::optional<BastionData> otherStronghold{}; // that they leave for it
    std::optional<Voyage> voyage{};
    std::optional<Rehearsal> rehearsal{};
};
inline constinit Opener<MarchPlan> showExpedLayer;

// On a map: tests soldiers and slots, asks for the start if the lord has a stronghold, and opens the screen.
inline constinit Opener<Tile, MarchStatus> startMarch;
// In any scene: asks for the start of a march that joins a rally or reinforces a city, and opens the screen.
inline constinit Opener<Tile, MarchStatus, TeamType, RallyTerms> ConvergeStrong;

inline constinit Opener<> openNewPowerBuyView;
// The items and offers that make marches larger.
inline constinit Opener<> openMarchSizeShop;
