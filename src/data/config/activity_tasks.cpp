/*
 * Reads the task tables of three events; the one column that packs several steps into a text is
 * taken apart here.
 */
#include "data/config/activity_tasks.hpp"

#include "data/config_row.hpp"

const Table<ActivityTaskRow> ActivityTaskRow::TABLE("activityTask");

void ActivityTaskRow::read(ConfigRow& in)
{
    in("id", id).text("describe", describe)("deed", deed)("need", need)("reward", reward);
}

const Table<DailyHappyRow> DailyHappyRow::TABLE("dailyHappy");

void DailyHappyRow::read(ConfigRow& in)
{
    std::string steps;
    in("id", id).text("stage", stage).text("desc", desc)("deed", deed)("perAward", steps);
    // The text 3|10;8|25 gives two steps: a count of 3 with 10 points and a count of 8 with 25.
    for (const std::string_view step : split(steps, ';')) {
        const std::vector<std::string_view> parts = split(step, '|');
        Step& added = perAward.emplace_back();
        // The size is tested first, so parts[1] is never touched when an entry has no bar.
        if (parts.size() != 2 || !unpack(parts[0], added.count) || !unpack(parts[1], added.points))
            in.report("perAward", concat("can't be ", steps));
    }
}

const Table<ParadeScoreRow> ParadeScoreRow::TABLE("paradeScore");

void ParadeScoreRow::read(ConfigRow& in)
{
    in("id", id).text("describe", describe)("icon", icon)("deed", deed)("per", per)("most", most);
    if (per < 1)
        in.report("per", "is less than one");
}
