// Who is in which alliance, and with what rank. Features ask here, and hear of changes through the hooks:
//
//     const Alliance own = alliance::require(player, AllianceRight::Study);
//     alliance::log(world, own.id, AllianceLog::StudyBegun, {nameOf(player), tech.name, concat(level)});
//     alliance::sendToMembers(world, own.id, MsgCode::FAMILY_TECH_UPDATING, content);
//
// Joining, leaving and a new rank happen within changeProperties, so a `grant` may go by them.
#pragma once

#include "data/config/alliance.hpp"
#include "realm/language.hpp"
#include "rules/alliance.hpp"

namespace realm {

struct Alliance
{
    std::int64_t id = 0;
    std::string name{};
    std::string shortName{};
    std::string notice{};
    int flag = 1;
    int freeFlags = 1; // changes that cost nothing
    int level = 1;
    std::int64_t exp = 0;
    std::int64_t activity = 0;

    bool recruits = true;
    int minLevel = 0;
    std::int64_t minPower = 0;
    bool needsPack = false;

    std::int64_t heir = 0; // to whom the leader is handing it over
    Millis handedOverAt{0};
    Millis dissolvedAt{0}; // 0 unless its leader has asked for that
};

namespace alliance {

// --- Questions ---

// 0 for a lord in none.
[[nodiscard]] std::int64_t idOf(const Player& player);
[[nodiscard]] std::optional<Alliance> of(const Player& player);
[[nodiscard]] std::string tagOf(const Player& player); // the alliance's short name
[[nodiscard]] std::optional<Alliance> find(const World& world, std::int64_t id);
[[nodiscard]] std::vector<Alliance> all(const World& world);
[[nodiscard]] Degree degreeOf(const Player& player);
// The CONTRIBUTION that he has been given since he joined.
[[nodiscard]] std::int64_t contributionOf(const Player& player);
// Also a member and himself.
[[nodiscard]] bool areAllies(const Player& one, const Player& other);
// The highest rank first, then who came first. An alliance always has its leader.
[[nodiscard]] std::vector<Player> membersOf(World& world, std::int64_t id);
[[nodiscard]] Player leaderOf(World& world, std::int64_t id);
[[nodiscard]] std::int64_t powerOf(const World& world, std::int64_t id);
[[nodiscard]] const AllianceLevelRow& levelOf(const World& world, const Alliance& alliance);

// They refuse a lord in none, and one whose rank lacks the right.
Alliance require(const Player& player);
Alliance require(const Player& player, AllianceRight right);

// --- Telling ---

// familyName, shorName, familyFlag and degree, as messages tell them of a lord; empty for one in none.
void writeAllianceOf(const Player& lord, JsonWriter& entry);
void sendToMembers(World& world, std::int64_t id, MsgCode code, const JsonWriter& content = {},
                   std::int64_t except = 0, Link link = Link::Game);
void log(World& world, std::int64_t id, AllianceLog event, const std::vector<Wording>& values = {});

// --- Growing ---
// Both tell the members.

void gainExp(World& world, std::int64_t id, std::int64_t exp);
// It stops at its level's most; to spend more than there is is refused.
void changeActivity(World& world, std::int64_t id, std::int64_t points);

// --- Hooks ---

// Afterwards; a founder joins too, and the last member leaves before it is dissolved.
struct Joined
{
    void (*hear)(const Player&, std::int64_t alliance);
};
struct Left
{
    void (*hear)(const Player&, std::int64_t alliance);
};
struct Dissolved
{
    void (*hear)(World&, std::int64_t alliance);
};
// Its name, flag or level, or a member's rank.
struct Changed
{
    void (*hear)(World&, std::int64_t alliance);
};

// These throw their Refusal. A founder's alliance has no id yet; nothing holds back who is expelled.
struct MayJoin
{
    void (*check)(const Player&, const Alliance&);
};
// A condition of recruitment: it holds neither for the invited, nor for one who has applied before it was
// set.
struct MayApply
{
    void (*check)(const Player&, const Alliance&);
};
struct MayLeave
{
    void (*check)(const Player&);
};

// A feature's members of FAMILY_INIT (packageInfo) and of a member's record (helpNumber, maxHelp).
struct InRecord
{
    void (*write)(const Player& viewer, JsonWriter& record);
};
struct InMember
{
    void (*write)(const Player& member, JsonWriter& record);
};

} // namespace alliance
} // namespace realm
