/*
 * Loads tasks, guide texts and buttons, each from a table of its own; `text` columns come in the
 * game's language, the others as they stand.
 */
#include "data/config/tasks.hpp"

#include "data/config_row.hpp"

const Table<TaskRow> TaskRow::TABLE("task");

void TaskRow::read(ConfigRow& in)
{
    // In `awards`, "5:100,7:2" gives 100 of item 5 and 2 of item 7.
    in("id", id)("type", type)("sort", sort)("comConType", comConType)("count", count)("awards", awards);
    in.text("name", name).text("gole", gole).text("desc", desc);
    in.optional("taskMark", taskMark).optional("titleColor", titleColor).optional("next", next);
    in.optional("acceptOpen", acceptOpen).optional("exchange", exchange);
    in.optional("picture", picture).optional("ever", ever);
}

const Table<GuideTextRow> GuideTextRow::TABLE("guideText");

void GuideTextRow::read(ConfigRow& in)
{
    in("id", id).text("desc", desc);
}

const Table<ButtonRow> ButtonRow::TABLE("button");

void ButtonRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon);
}
