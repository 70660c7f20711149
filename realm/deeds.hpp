// What lords do, for all that reward it: tasks, achievements, activities, ranks. A feature reports its deeds
// and knows nothing of who counts them:
//
//     did(player, "tradeArmy", trained, soldier.number());
//     tally(player, "tradeArmy", ANY_SUBJECT, today(player));
//
// Kinds are named as the goals of tasks. What the state shows, such as a level, is no deed but a Measure.
#pragma once

#include "data/goal.hpp"
#include "realm/day.hpp"

#include <limits>

namespace realm {

// Days since 1970, by UTC, both included.
struct Days
{
    std::int64_t first = 0;
    std::int64_t last = std::numeric_limits<std::int64_t>::max();
};
[[nodiscard]] inline Days today(const Player& player)
{
    return {dayOf(player.now()), dayOf(player.now())};
}
inline constexpr std::optional<std::int64_t> ANY_SUBJECT;

// Call it after the change and before the message that reports it: a client needs the finished task first.
// The subject is what it was done to or with, such as an item's or a soldier's id, or a land's level.
void did(const Player& player, std::string_view deed, std::int64_t count = 1, std::int64_t subject = 0);
[[nodiscard]] std::int64_t tally(const Player& player, std::string_view deed,
                                 std::optional<std::int64_t> subject = ANY_SUBJECT, Days days = {});

struct Deed
{
    std::string_view kind;
    std::int64_t count;
    std::int64_t subject;
};

// A hook for whoever must act at once; the tally holds the deed already.
struct Hears
{
    void (*hear)(const Player&, const Deed&);
};

using ::Goal;

struct Progress
{
    std::int64_t value = 0;
    std::int64_t needed = 1;

    [[nodiscard]] bool isReached() const { return value >= needed; }
};

// A hook that reads a kind of goal from what a lord has: Measure{"vipLevel", measureVipLevel}.
struct Measure
{
    std::string_view kind;
    Progress (*read)(const Player&, const Goal&);
    Refusal lacking{"LEVEL_NOT_ENOUGH"};

    [[nodiscard]] std::string_view key() const { return kind; }
};
// Nothing where no feature measures that kind: then it is a deed.
[[nodiscard]] std::optional<Progress> measure(const Player& player, const Goal& goal);
// Refuses, in the words of its Measure, until it is reached.
void require(const Player& player, const Goal& goal);

} // namespace realm
