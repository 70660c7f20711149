// Whatever walks over a map for a lord. Slots, soldiers and heroes, timers, what clients see, warnings,
// speed-ups, recall and the way home are written once; a feature brings what its own statuses do:
//
//     void arrive(Player& player, March& march)
//     {
//         march.load = …;
//         turnHome(player.world(), march);
//     }
//     .hooks = {war::MarchKind{.status = EXPED_STATE_PILLAGE, .check = checkTarget, .arrive = arrive}},
#pragma once

#include "data/item_amounts.hpp"
#include "net/message.hpp"
#include "realm/map/cells.hpp"
#include "rules/marches.hpp"

namespace realm::war {

inline constexpr int SEA_MAP = 2; // of the ocean war: it has points in place of tiles

struct March
{
    MarchId id{};
    std::int64_t lord = 0;
    int map = HOME_MAP;
    MarchStatus status = EXPED_STATE_OCC;
    Tile origin{}; // where it set out, and goes back to
    Tile target{};
    Millis begins{0}; // of what it does now; a speed-up moves both, so that it stays where it is
    Millis ends{0};   // 0 while it stays until it is called
    Millis way{0};    // from the one to the other, as it was forecast

    SoldierCounts soldiers{};
    std::vector<HeroId> heroes{};
    ItemId pet{};
    int speed = 0;
    double bonus = 0; // on that speed
    double carry = 1; // see carryFactor
    ItemAmounts load{};

    std::int64_t against = 0; // the lord whom it comes for, until it arrives or turns
    std::int64_t stamina = 0; // paid, and not used yet: it comes home with the march
    std::int64_t rally = 0;   // the march of its leader

    // For its kind to use. Where one is no amount or rate, a function of that kind's names what it is.
    std::int64_t amount = 0; // digs that were ordered; what has been gathered, or will be traded for the load
    double rate = 0;         // a second, and what comes on top
    double extraRate = 0;
    bool isBoosted = false;
    bool isLucky = false;

    [[nodiscard]] Place place() const { return {target, map}; }
    // From its origin, with so much more on top of its bonus.
    [[nodiscard]] Millis timeThere(double more = 0) const
    {
        return marchTime(getMarchDis(origin, target), speed, bonus + more);
    }
    [[nodiscard]] Link link() const { return map == SEA_MAP ? Link::Game : Link(map); }
    [[nodiscard]] ArmyType armyType() const
    {
        return against != 0 || map == SEA_MAP || status == GODGENERAL_BATTLE_MASS ? ARMYTYPEPVP : ARMYTYPEPVE;
    }
};

struct MarchKind
{
    enum Way
    {
        Out,
        Staying, // at its target
        Home
    };

    MarchStatus status;
    Way way = Out;
    // Refuses what can't be done at the target, and names the lord who is in the way, if any. It is asked
    // before the march leaves and again when it arrives. A client can order the kinds that have one.
    std::int64_t (*check)(const Player&, const March&) = nullptr;
    // Takes the whole order, where that says more than the usual one: see orders.hpp.
    void (*send)(Player&, MarchStatus, const Json& content) = nullptr;
    void (*depart)(const Player&, March&) = nullptr; // may refuse too, and sets its `stamina`
    // When its time is up. It ends with `stay`, `turnHome` or `disband`; without one the march turns home.
    void (*arrive)(Player&, March&) = nullptr;
    // When something keeps it from what it came for. True if it has reported that itself.
    bool (*thwarted)(const Player&, const March&, const Refusal&) = nullptr;
    void (*leave)(const Player&, March&) = nullptr; // before it turns home or is disbanded
    void (*tell)(const Player& viewer, const March&, JsonWriter& line) = nullptr;

    bool hasSoldiers = true; // else it is no order of the expedition screen
    bool takesSlot = true;
    bool turnsFreely = false; // it can be recalled on its way out, too
    MarchStatus homeward = EXPED_STATE_BACKHOME;
    std::optional<MsgCode> code{}; // of its line, else WORLD_ARMY_DP
    // For one that no map of tiles shows: tells of each change, and of its end, in messages of its own.
    void (*show)(World&, const March&, bool isOver) = nullptr;

    [[nodiscard]] int key() const { return status; }
};
[[nodiscard]] const MarchKind& kindOf(const March& march);

// --- Where they are ---
[[nodiscard]] std::optional<March> findMarch(const World& world, MarchId id);
// One that a client names. Refuses another lord's, and one that is over.
[[nodiscard]] March ownMarch(const Player& player, const Json& id);
[[nodiscard]] std::vector<March> marchesOf(const Player& player);
[[nodiscard]] std::vector<March> marchesAgainst(const Player& player);
// The leader's first.
[[nodiscard]] std::vector<March> marchesOfRally(const World& world, std::int64_t rally);
[[nodiscard]] std::vector<March> marchesStayingAt(const World& world, Place place);
// Those whose way may lead through it.
[[nodiscard]] std::vector<March> marchesAround(const World& world, Area area);

// --- What they are ---
[[nodiscard]] std::vector<ServantData> heroesOf(World& world, const March& march);
[[nodiscard]] std::int64_t powerOf(World& world, const March& march);
[[nodiscard]] std::int64_t soldiersIn(std::span<const March> marches);
// The load that its soldiers can still take up.
[[nodiscard]] std::int64_t roomIn(const Config& config, const March& march);

// --- What they do. Each saves the march, and tells who sees it. ---
// From its origin, with its `way` known. Takes a slot, the soldiers, the heroes and the stamina, or refuses.
void setOut(const Player& player, March& march);
// At its target; for no time: until it is called.
void stay(World& world, March& march, MarchStatus status, Millis time = 0ms);
// From wherever it is. One that has lost all its soldiers is over at once.
void turnHome(World& world, March& march);
// The same, and its lord hears what has kept it from what it came for.
void turnBack(World& world, March& march, const Refusal& why);
// It is at home at once, with all that it carries.
void disband(World& world, March& march);
// Takes that share off the time that is left.
void hasten(World& world, March& march, double share);
// The city there moves away: whoever is on his way to it walks on, and comes for nobody.
void callOffAttacksOn(World& world, Place city);
// After any other change.
void keepAndTell(World& world, const March& march);

// For what needs all armies at home, such as moving the city.
void refuseWhileMarching(const Player& player);
// Nobody strikes from behind a shield, also not with another's rally.
void refuseWhileStriking(const Player& player);

} // namespace realm::war
