/*
 * Ties achievement rows to their table and reads their columns, of which sort and after may be
 * missing.
 */
#include "data/config/achievements.hpp"

#include "data/config_row.hpp"

const Table<AchievementRow> AchievementRow::TABLE("achievement");

void AchievementRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon)("time", time)("reward", reward)("goal", goal);
    in.text("name", name).text("desc", desc).optional("sort", sort).optional("after", after);
}
