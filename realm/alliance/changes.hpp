// What the files of the alliance share. Each change here tells all whom it concerns, and checks no right.
#pragma once

#include "realm/alliance/alliance.hpp"

namespace realm::alliance {

inline constexpr Millis WAIT_AFTER_LEAVING = 1h;
inline constexpr int PACK_LEVEL = 5; // from which an alliance may ask for its pack

// A lord as all lists show him.
[[nodiscard]] JsonWriter describe(const Player& player, std::string_view nameKey = "name",
                                  std::string_view levelKey = "level");

[[nodiscard]] std::optional<Alliance> findByName(const World& world, std::string_view name);
// Those who are signed in.
[[nodiscard]] std::vector<Player> presentMembers(World& world, std::int64_t id);
// The other members whom the computer plays.
[[nodiscard]] std::vector<Player> neighboursAlliedWith(const Player& person);

// For what alters the properties of all members: see changeProperties.
void changePropertiesOfAll(World& world, std::int64_t id, const std::function<void()>& alter);
// His colours have changed for all who see him, and everybody's for him.
void showOnMap(const Player& lord);

// Keeps it without a word; one without an id gets one.
void keep(const World& world, Alliance& alliance);
// Keeps it, and tells the members.
void keepAndTell(World& world, Alliance alliance);
// The same for what others see of it too: its names, flag and level.
void changeLooks(World& world, const Alliance& alliance);

void join(const Player& player, std::int64_t id, Degree degree = DEGREE_MEMBER);
// With its last member an alliance ends.
void leave(const Player& player);
void setDegree(const Player& member, Degree degree);
// At once; the former one becomes a deputy.
void makeLeader(const Player& member);

// What his rank brings him; nullptr for a lord whose rank brings nothing.
[[nodiscard]] const Privileges* privilegesOf(const Player& player);
[[nodiscard]] std::vector<JsonWriter> describeBonuses(const Privileges& privileges);

// Each reader has a neighbours' alliance's in his own language.
[[nodiscard]] Wording noticeOf(const World& world, const Alliance& alliance);
// What lists tell of an alliance.
[[nodiscard]] JsonWriter describe(World& world, const Alliance& alliance);
// To the lord: whose member he is, if any, and as which.
void tellBelonging(const Player& player);
void tellMembership(const Player& member);
void tellAlliance(const Player& member);
[[nodiscard]] JsonWriter memberList(World& world, const Alliance& alliance);
void tellMemberList(World& world, std::int64_t id);
// What is left of a dissolution, or -1.
[[nodiscard]] std::int64_t dissolutionTime(const World& world, const Alliance& alliance);

// Whatever the price and the names.
void establish(const Player& founder, Alliance alliance);
// Refuses a lord who can't join it now, invited or not.
void requireFreeToJoin(const Player& player, const Alliance& alliance);
// He has left by his own will, and can't join another for a while.
void beginWait(const Player& player);
// The oldest application comes first, but the newest invitation.
[[nodiscard]] std::vector<Player> applicantsOf(World& world, std::int64_t id);
[[nodiscard]] std::vector<Alliance> invitationsOf(const Player& player);

} // namespace realm::alliance
