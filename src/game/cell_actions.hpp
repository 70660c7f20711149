// What a player can do with a tile of a world map: the buttons of the menu that a tap on it opens. Which tile
// offers which is the menu's business. Each feature says in its own file what its buttons do, and what nobody
// has added isn't offered:
//
//     const CellActions scouts({{.button = CellButton::Spy, .run = [](Tile tile) { sendScouts(tile); }}});
#pragma once

#include "engine/base/clock.hpp"
#include "kit/opener.hpp"
#include "model/map.hpp"

#include <initializer_list>

// Their widgets are "Button_" and the name, as the menu's table has it. They stand in this order.
enum class CellButton
{
    // The column at the right.
    Strategy,
    ArchThrone, // a rally and a single march on a throne,
    Occupy,
    OccupyCross, // and the same to defend one of the cross-server map
    ArchThroneCross,
    LeaveCross, // for a captive there
    FortAction, // rally for a god-general
    FortTrial,
    FortTrialCooling,
    HoldInfo,
    Mobilize,
    Recall,
    BattleFort,
    SpeedUp,
    SpeedCallback, // recall the gatherers
    Task,
    PveExplore,
    Spy,
    Eexplore,
    Battle,
    PveArchaeology,
    Station,
    HeroMove,
    CitystateShop,
    SignKing,
    EnterFortress,
    BuildStrongHold,
    ArchBattle, // rally
    ArchDef,    // reinforce
    ArchInfo,   // the reinforcement that is there
    BuildImm,
    Lord, // back into the city
    Kingdom,

    // The small ones below the tile.
    Sign,
    SignCancel,
    Fort, // move the city here
    ShareEvents,
    ThroneEvents,
    GiveUp,
    GiveUpCancel,
    GiveUpFortress,
    GiveUpCancelFortress
};

struct CellAction
{
    CellButton button;
    void (*run)(Tile) = nullptr;
    // Comes first, if both are there. With `false`, a guard has told the player why not: then the menu stays.
    bool (*attempt)(Tile) = nullptr;
    std::int64_t (*price)(Tile) = nullptr; // in diamonds, to be seen on the button
    std::optional<MapKind> onlyOn{};       // there it takes the place of the usual one
};

class CellActions
{
public:
    CellActions(std::initializer_list<CellAction> actions);
};

// Raised for a player who is led somewhere: the tile is chosen as by a tap, and a hand points at that button.
struct CellButtonWanted
{
    Tile tile;
    std::optional<CellButton> button; // none: the menu says enough
};

// nullptr while no feature has added it.
[[nodiscard]] const CellAction* cellAction(CellButton button, MapKind map);

// What only other features know of a tile and the lord. Without them it is as it stands here.
struct CellNews
{
    struct Gathering
    {
        std::string name; // of its lord
        bool mine = false;
        bool allied = false; // as the lord's own also are
        bool spedUp = false;
        double cSpeed = 0; // a second, and the bonus on top
        double aSpeed = 0;
        std::int64_t cData = 0; // what it had at `revTime`, by the device's elapsed time
        std::int64_t cTotalData = 0;
        Millis revTime{0};
    };
    enum class Heroes
    {
        AtHome,
        Waiting,
        DiggingHere,
        ExploringHere,
        Busy
    };

    std::optional<Gathering> gathering{};
    Heroes heroes = Heroes::AtHome;
    std::optional<EndTime> heroTask{}; // while the lord has one
    bool reinforced = false;           // by one of the lord's marches
    bool marked = false;               // it has a bookmark
    bool inAllianceMove = false;       // the alliance moves here
    bool trialCooling = false;         // the lord must wait for the fort's trial
    bool hasTool = false;              // one that is good enough to dig here
    bool guiding = false;              // a step of the tutorial runs
    bool guideFinished = true;
};

//     const TellsOfCells bookmarks([](Tile tile, CellNews& news) { news.marked = isMarked(tile); });
class TellsOfCells
{
public:
    explicit TellsOfCells(void (*tell)(Tile, CellNews&));
};
[[nodiscard]] CellNews newsOf(Tile tile);

// Until it is fought for, the throne of the home world is explained in place of a menu.
inline constinit Opener<Tile> openThroneInfo;
