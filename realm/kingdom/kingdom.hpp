// The throne of the home world. Alliances fight for it and gain morale while they hold it; the first with
// full morale rules for a term, through a king and his officers.
#pragma once

#include "data/config/kingdom.hpp"
#include "realm/player.hpp"

namespace realm::kingdom {

// --- The throne ---

struct Throne
{
    std::int64_t holder = 0; // an alliance
    Millis heldSince{0};     // up to then its morale is booked
    std::int64_t fallenGuards = 0;
    Millis reignEnds{0}; // 0 until it is won
    bool isOpenedEarly = false;

    [[nodiscard]] bool isRuled() const { return reignEnds > 0ms; }
};
[[nodiscard]] Throne throneOf(const World& world);
[[nodiscard]] ThroneState stateOf(const World& world);
// The alliance that has won it; 0 while it is fought for.
[[nodiscard]] std::int64_t rulersOf(const World& world);
// Refuses while nobody rules.
void requireReign(const World& world);

// What a strategy does when it strikes.
void weakenDefenders(World& world, double share, std::int64_t morale);
// How far an alliance has readied each, as the throne's panel lists them.
[[nodiscard]] std::vector<JsonWriter> strategiesOf(const World& world, std::int64_t alliance);

enum class Chronicle // rows of noticeInfo
{
    TakenFromGuards = 1501, // tag, lord
    TakenFromAlliance,      // tag, lord, alliance
    Repulsed,               // tag, lord
    StrategyReadied,        // tag, lord, strategy
    Won,                    // alliance
    StrategyStruck,         // strategy, alliance
    Crowned                 // tag, lord
};
void chronicle(const World& world, Chronicle event, const std::vector<std::string>& values);
// The values of a record, each after a comma.
[[nodiscard]] std::string asFields(const std::vector<std::string>& values);

// Hooks, for the parts of the kingdom.
struct ReignBegins
{
    void (*hear)(World&);
};
struct ReignEnds
{
    void (*hear)(World&);
};
struct Crowned
{
    void (*hear)(const Player& king);
};

// --- The court ---

[[nodiscard]] PostId postOf(const Player& lord);
[[nodiscard]] std::optional<Player> kingOf(World& world);
// The king and his officers.
[[nodiscard]] std::vector<Player> courtOf(World& world);
// After a change: they see it on whichever page of the kingdom they have open.
void tellPages(std::span<const Player> court);
[[nodiscard]] std::string mottoOf(const World& world);
// Without a price. Refuses a post that is taken, and a lord who has one or is a captive.
void appointOfficer(const Player& king, const Player& lord, PostId post);
// As a client has typed it. Refuses a name that nobody bears.
[[nodiscard]] Player lordNamed(World& world, const Json& name);

// --- The treasury ---

[[nodiscard]] std::int64_t crystalsOf(const World& world);
// Refuses to take more than there is.
void addCrystals(const World& world, std::int64_t count);
void levyTaxes(const Player& officer);

// A hook: the members of one page of KINGDOM_TYPE_DETAIL.
struct DetailPage
{
    KingdomDetail type;
    void (*write)(const Player&, JsonWriter& page);

    [[nodiscard]] int key() const { return type; }
};
// As the pages tell times.
[[nodiscard]] inline std::int64_t secondsTo(const World& world, Millis end)
{
    return std::chrono::ceil<std::chrono::seconds>(std::max(0ms, end - world.now())).count();
}

} // namespace realm::kingdom
