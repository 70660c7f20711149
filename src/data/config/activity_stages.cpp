/*
 * Reads the stages' rows, whose deed ties each to the calendar's scoring.
 */
#include "data/config/activity_stages.hpp"

#include "data/config_row.hpp"

const Table<ActivityStageRow> ActivityStageRow::TABLE("activityStage");

void ActivityStageRow::read(ConfigRow& in)
{
    in("id", id)("deed", deed).text("desc", desc);
}
