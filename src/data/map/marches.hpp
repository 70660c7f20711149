// The marches on a map, as its server has told of them: armies, scouts and caravans, troops of heroes, and
// the columns of a god-generals' battle. Nobody counts down in them: `end` says what is left.
//
//     if (const TroopLineData* line = findLine(gameMap(), id)) …
//     const int free = slots - queueNum(gameMap(), user.lord.uid);
#pragma once

#include "data/map/cells.hpp"
#include "data/player/heroes.hpp"

#include <vector>

enum HeroTroopAction : int // what a troop of heroes is doing, or is told to do
{
    HERO_TROOP_ACTION_GOHOME = 0, // only in requests: what it does on arrival
    HERO_TROOP_ACTION_MARCH = 1,
    HERO_TROOP_ACTION_MOVE = 2,
    HERO_TROOP_ACTION_RETURN = 3,
    HERO_TROOP_ACTION_ARCHAEOLOGY = 4,
    HERO_TROOP_ACTION_EXPLORE = 5,
    HERO_TROOP_ACTION_WAIT = 6,
    HERO_TROOP_ACTION_REMOVE = 7
};
// The state that an action puts the troop's heroes in; nothing where it leaves them as they are.
[[nodiscard]] std::optional<ServantState> heroStateOf(HeroTroopAction action);

enum MarchRelation : int // `occ`: whose march it is, as the player sees it
{
    MARCH_AGAINST_ALLY = -3,
    MARCH_OTHER = -2,
    MARCH_AGAINST_PLAYER = -1,
    MARCH_ALLIED = 0,
    MARCH_OWN = 1,
    MARCH_KING_TARGET = 10,
    MARCH_GOD_BATTLE = 13
};

// The tile that lies so far, from 0 to 1, on the straight way between two others.
[[nodiscard]] Tile tileBetween(Tile from, Tile to, float share);

// What all that moves on a map has.
struct MarchLine
{
    MarchId id;
    Tile ori{};               // where it comes from; where it is, if it stays
    Tile tag{};               // where it goes
    std::vector<Tile> list{}; // between them; only the dotted path follows these
    EndTime end{};            // of the way or of the stay
    Millis revTime{0};        // when it was told, by the device's elapsed time
    double speed = 0;         // with its bonus
    MarchRelation occ = MARCH_OTHER;

    PlayerId uid{};
    std::string name{};
    std::string shorName{}; // the alliance's tag
    std::string familyName{};
    std::int64_t power = 0;
    std::vector<HeroId> hero{}; // the first one leads

    [[nodiscard]] Tile tileNow(const Clock& clock) const { return tileBetween(ori, tag, end.share(clock)); }
};

struct TroopLineData : MarchLine
{
    struct Gathering
    {
        std::int64_t cTotalData = 0; // all that there is to get
        std::int64_t cData = 0;      // what it had at `revTime`
        double cSpeed = 0;           // a second, and the bonus on top
        double aSpeed = 0;
    };

    MarchStatus status = EXPED_STATE_OCC;
    std::vector<SoldierId> army{};
    ArmyType armyType = ARMYTYPEPVEANDPVP;
    double pro = 0; // the bonus on its speed: 0.5 is half as fast again

    std::optional<Gathering> gathering{}; // only while it does
    int gatherSpeedUpState = 0;           // 0: a speed-up can still be bought
    bool isAdd = false;                   // a lucky gathering
    bool isLight = false;                 // it gathers with a glow
    Millis archBookTime{0};               // of one dig

    std::int64_t teamUid = 0; // its rally
    bool leader = false;      // of that rally
    int degree = 0;           // its lord's rank in his alliance
    int slefType = 0;
    int targetType = 0;
    std::optional<EndTime> teamTime{}; // in a god-generals' battle: the wait of its team
    bool quickReturn = false;          // it has been called out of that battle, and takes no slot any more

    // It has arrived, and its tile shows it in place of a formation.
    [[nodiscard]] bool stays() const;
    [[nodiscard]] bool isTrade() const { return status == CITY_TRADING || status == CITY_TRADING_BACK; }
};

struct HeroTroopLineData : MarchLine
{
    [[nodiscard]] bool walks() const;

    HeroTroopAction status = HERO_TROOP_ACTION_WAIT;
    FlagId flag{};
    Millis countdown{0}; // at `revTime`; an exploration goes on beyond it, round after round
    Millis archTime = std::chrono::seconds(1); // of one dig
};

// One side's column in a god-generals' battle.
struct HeroFightTroopLineData : MarchLine
{
    MarchStatus status = GODGENERAL_FIGHT;
    SoldierId heroId{}; // the god-general
};

struct MarchesPart
{
    std::map<MarchId, TroopLineData> troopData; // changed only by storeLine and removeLine
    std::map<MarchId, HeroTroopLineData> heroTroopData;
    std::map<MarchId, HeroFightTroopLineData> heroFightTroopData;
};

// In place of the line with its id. Both keep the tiles' `stays` true.
void storeLine(MapState& map, TroopLineData line);
void removeLine(MapState& map, MarchId id);

// Each gives nullptr where there is none.
[[nodiscard]] const TroopLineData* findLine(const MapState& map, MarchId id);
[[nodiscard]] const TroopLineData* findLineAt(const MapState& map, Tile tile, MarchStatus staying);
[[nodiscard]] const HeroTroopLineData* playerHeroTroopData(const MapState& map, PlayerId lord);

// A lord's marches by their ids, and how many slots they take: caravans take none.
[[nodiscard]] std::vector<const TroopLineData*> linesOf(const MapState& map, PlayerId lord);
[[nodiscard]] int queueNum(const MapState& map, PlayerId lord);
