// What the activities are called, when they run and what they give. A feature keeps its rows in files of its
// own, in the folders activity/, calendar/, activityStep/ and activityPrize/.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/clock.hpp"
#include "net/activity_ids.hpp"

#include <optional>

struct ActivityRow
{
    static const Table<ActivityRow> TABLE;

    ActivityId id;
    int order = 0; // in the centre's list
    std::string name;
    std::string desc;
    std::string richTest; // markup
    std::string banner;   // of the pictures offer-banner/ and offer-tile/

    void read(ConfigRow& in);
};

// Times are written as "90m", "8h" or "2d".
struct CalendarRow
{
    static const Table<CalendarRow> TABLE;

    // "tradeArmy:2" gives 2 points for each soldier, "spent/9001:1/100" one for every 100 of that subject.
    struct Scoring
    {
        std::string deed;
        std::optional<std::int64_t> subject;
        std::int64_t points = 1;
        std::int64_t per = 1;
    };

    ActivityId id;
    std::vector<ActivityGroup> groups; // the windows that list it
    bool fromLord = false;             // its time begins with the lord's first day, else with the realm's
    Millis first{0};                   // from the midnight (UTC) before that until the first run
    Millis length{0};                  // 0: it never ends
    Millis period{0};                  // from one beginning to the next; 0: there is one run
    Millis announced{0};               // it is listed for so long before a run
    Millis lingers{0};                 // and after one
    std::vector<Millis> phases;        // their lengths; what is left of a run is one more
    std::vector<Scoring> points;       // deeds are counted by whole days

    void read(ConfigRow& in);
};

// A reward for points, or for a day.
struct ActivityStepRow
{
    static const Table<ActivityStepRow> TABLE;

    Id<ActivityStepRow> id; // its activity × 1000 + its place, from 1
    std::int64_t need = 0;
    ItemAmounts items;

    [[nodiscard]] int place() const { return int(id.number() % 1000); }
    void read(ConfigRow& in);
};

// What the lords on some ranks get when a run has ended.
struct ActivityPrizeRow
{
    static const Table<ActivityPrizeRow> TABLE;

    Id<ActivityPrizeRow> id; // its activity × 1000 + its place, from 1
    int first = 1;
    int last = 1;
    ItemAmounts items;

    void read(ConfigRow& in);
};

// Both in the order of their places.
[[nodiscard]] std::vector<const ActivityStepRow*> stepsOf(const Config& config, ActivityId activity);
[[nodiscard]] std::vector<const ActivityPrizeRow*> prizesOf(const Config& config, ActivityId activity);
