/*
 * Reads the tables behind the activities: their texts, their calendar, their steps and their
 * prizes. Calendar rows need the most work, as their times and scoring rules are written as short
 * texts that the helpers here parse. What can't be parsed is reported and replaced by zero or left
 * out, and the rest of the row is still read. Steps and prizes are found by their ids, which
 * contain that of their activity.
 */
#include "data/config/activities.hpp"

#include "data/config_row.hpp"
#include "data/time_words.hpp"

namespace {

// An empty text is a zero without a report. One that can't be read is reported and then counts as
// zero too.
Millis timeIn(ConfigRow& in, std::string_view column, std::string_view text)
{
    const std::optional<Millis> time = text.empty() ? 0ms : parseTime(text);
    if (!time)
        in.report(column, "is no time such as 90m, 8h or 2d");
    return time.value_or(0ms);
}

Millis timeIn(ConfigRow& in, std::string_view column)
{
    std::string text;
    in.optional(column, text);
    return timeIn(in, column, text);
}

// Each text has an optional second part after a slash. A deed "a/7" worth "5/100" gives subject 7
// and 5 points per 100, while "a" worth "5" has no subject and counts per 1. Zero, negative or
// unreadable numbers make the whole rule invalid.
std::optional<CalendarRow::Scoring> scoringOf(std::string_view deed, std::string_view worth)
{
    const std::vector<std::string_view> what = split(deed, '/'), rate = split(worth, '/');
    if (what.empty() || rate.empty())
        return std::nullopt;
    CalendarRow::Scoring scoring{.deed = std::string(what[0]),
                                 .subject = what.size() > 1 ? parseInt(what[1]) : std::nullopt,
                                 .points = parseInt(rate[0]).value_or(0),
                                 .per = rate.size() > 1 ? parseInt(rate[1]).value_or(0) : 1};
    if (scoring.points <= 0 || scoring.per <= 0 || (what.size() > 1 && !scoring.subject))
        return std::nullopt;
    return scoring;
}

template<class Row>
std::vector<const Row*> rowsOf(const Config& config, ActivityId activity)
{
    std::vector<const Row*> rows;
    // The thousands of a row's id are its activity: 12003 belongs to 12. The rows come in the
    // order of their ids and point into the config's table.
    for (const Row& row : config.all<Row>())
        if (row.id.number() / 1000 == activity.number())
            rows.push_back(&row);
    return rows;
}

} // namespace

const Table<ActivityRow> ActivityRow::TABLE("activity");

void ActivityRow::read(ConfigRow& in)
{
    in("id", id)("order", order)("banner", banner).text("name", name).text("desc", desc);
    if (in.optional("richTest", richTest); !richTest.empty())
        in.text("richTest", richTest);
}

const Table<CalendarRow> CalendarRow::TABLE("calendar");

void CalendarRow::read(ConfigRow& in)
{
    std::vector<std::string> lengths;
    std::vector<std::pair<std::string, std::string>> deeds;
    in("id", id)("groups", groups).optional("fromLord", fromLord);
    in.optional("phases", lengths).optional("points", deeds);
    first = timeIn(in, "first");
    length = timeIn(in, "length");
    period = timeIn(in, "period");
    announced = timeIn(in, "announced");
    lingers = timeIn(in, "lingers");
    // A period of zero skips the check. Otherwise a run and its lingering have to fit in: 6 days
    // and 2 more are too long for a period of 7.
    if (period > 0ms && (length == 0ms || length + lingers > period))
        in.report("period", "is shorter than a run");
    for (const std::string& phase : lengths)
        phases.push_back(timeIn(in, "phases", phase));
    for (const auto& [deed, worth] : deeds)
        if (const auto scoring = scoringOf(deed, worth))
            points.push_back(*scoring);
        else
            in.report("points", concat("can't be ", deed, ':', worth));
}

const Table<ActivityStepRow> ActivityStepRow::TABLE("activityStep");

void ActivityStepRow::read(ConfigRow& in)
{
    in("id", id).optional("need", need)("items", items);
}

const Table<ActivityPrizeRow> ActivityPrizeRow::TABLE("activityPrize");

void ActivityPrizeRow::read(ConfigRow& in)
{
    in("id", id)("first", first)("last", last)("items", items);
}

std::vector<const ActivityStepRow*> stepsOf(const Config& config, ActivityId activity)
{
    return rowsOf<ActivityStepRow>(config, activity);
}

std::vector<const ActivityPrizeRow*> prizesOf(const Config& config, ActivityId activity)
{
    return rowsOf<ActivityPrizeRow>(config, activity);
}
