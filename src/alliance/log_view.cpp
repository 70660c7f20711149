/*
 * Turns the alliance's log, a list of JSON records, into rows of a table, with a heading before
 * the events of each day. The constructor reads every record into a Line, drops those whose event
 * has no words in the config, sorts the rest from new to old and puts in the headings. How a
 * record's values become text is decided by the event's entry in KINDS, whose letters are matched
 * one by one with the record's values. Rows are then drawn from lines_, and a tap uses the row's
 * index in that same list, so the list must stay as the table was given it.
 */
#include "alliance/log_view.hpp"

#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "game/coordinates.hpp"
#include "kit/pieces.hpp"
#include "kit/rich_markup.hpp"
#include "kit/time_text.hpp"

namespace alliance {
namespace {

// How an event's line is filled. A letter stands for each value: "t" a text as it is, "n" a number, "r" a
// rank, "a" an alliance or none, "f" a fort's id, "k" the throne, "p" a place, and "+" a place that joins the
// text before it.
struct Kind
{
    AllianceLog event;
    std::string_view values;
    std::string_view icon;
};
using enum AllianceLog;
// Each letter takes the next value of the record, so the order of the letters must be the order in
// which the values come. "t+t" takes three values but yields two texts, as the place is joined to
// the first. A "+" needs a letter before it, for read() appends to the last text.
constexpr Kind KINDS[] = {{Joined, "t", "alliance"},
                          {Left, "t", "log-out"},
                          {Promoted, "ttr", "up"},
                          {Demoted, "ttr", "down"},
                          {MemberFreed, "t+", "unlock"},
                          {MemberCaptured, "t+t", "captive"},
                          {CastellanAppointed, "ttt", "medal"},
                          {EnemyCaptured, "t+t", "army"},
                          {StudyBegun, "ttt", "book"},
                          {FortTaken, "f", "flag"},
                          {Founded, "t", "star"},
                          {BuffStarted, "ttn", "lightning"},
                          {LevelReached, "t", "trophy"},
                          {Expelled, "tt", "forbidden"},
                          {Renamed, "", "edit"},
                          {Rallied, "tnnatp", "army"},
                          {FortLost, "tatn", "flag-white"},
                          {FlagChanged, "", "flag"},
                          {NoticeChanged, "", "horn"},
                          {HandedOver, "tt", "heroes"},
                          {ThroneTaken, "tnkt", "throne"},
                          {ThroneLost, "tkt", "throne"}};

// An event without an entry still gets a line with the news icon: one text if its number is below
// that of Joined, none otherwise.
Kind kindOf(AllianceLog event)
{
    const auto kind = std::ranges::find(KINDS, event, &Kind::event);
    return kind != std::end(KINDS) ? *kind : Kind{event, event < Joined ? "t" : "", "news"};
}

// An empty alliance is given the words for roaming, the throne has fixed words whatever the value,
// and a fort whose id the config does not know falls back to the value's own text.
std::string wordsFor(char kind, const Json& value)
{
    const std::string text = value.toText();
    if (kind == 'n')
        return numberText(text);
    if (kind == 'r')
        return alliancedegree(int(value.toInt()));
    if (kind == 'a' && text.empty())
        return tr("USE_ROAM");
    if (kind == 'k')
        return tr("ALLIANCE_LOG_THRONE");
    const FortRow* const fort = kind == 'f' ? session().config.find(FortId(value.toInt())) : nullptr;
    return fort ? fort->name : text;
}

// Gives the first place found in the text, or none if the text holds no coordinates.
std::optional<Tile> placeIn(const Json& value)
{
    for (const MarkupRun& run : parsePosition({plainRun(value.toText())}, WHITE))
        if (run.place)
            return run.place;
    return std::nullopt;
}

// Counts calendar days on the device, not spans of 24 hours: an event of 23:50 read at 00:10 is
// already one day old. A time ahead of the server's clock counts as today.
std::string dayLabel(Millis time)
{
    const auto days = dayOnDevice(session().serverClock.now()) - dayOnDevice(time);
    return days > std::chrono::days(0) ? timeAgo(days) : tr("MAIL_TIME_TODAY");
}

} // namespace

AllianceLogView::AllianceLogView(const Json& list) : Screen("allianceLogView", {.popIn = "bg"})
{
    std::vector<Line> events;
    for (const Json record : list)
        if (Line line = read(record); session().config.all<UnionLogRow>().find(*line.event))
            events.push_back(std::move(line));
        else
            logInfo("the alliance's log has no words for an event of type ", int(*line.event));
    std::ranges::stable_sort(events, std::greater(), &Line::time);
    for (Line& event : events) {
        // The heading is a Line with a time and no event. It is added for the first event and
        // whenever the day differs from the last line's, which works only because the events are
        // sorted already.
        if (lines_.empty() || dayOnDevice(lines_.back().time) != dayOnDevice(event.time))
            lines_.push_back({.time = event.time});
        lines_.push_back(std::move(event));
    }

    TableView& table = the<TableView>("body");
    showEach(table, lines_, show);
    // Headings are rows too, so the row's index fits lines_ directly. A heading has no place, and
    // a tap on it does nothing.
    table.onTap([this](int i) {
        if (const std::optional<Tile> place = lines_[std::size_t(i)].place)
            jumpToPlace({*place, MapKind::Home});
    });
}

// Only the value that carries a place is searched for one: a lord may be called "5,5".
AllianceLogView::Line AllianceLogView::read(const Json& record)
{
    Line line{.time = Millis(record["time"].toInt()), .event = AllianceLog(record["id"].toInt())};
    std::size_t next = 0;
    for (const char kind : kindOf(*line.event).values) {
        const Json value = record["info"].at(next++);
        if (kind == 'p' || kind == '+')
            line.place = placeIn(value);
        // A value that should be a place but holds no coordinates is shown as its plain text, and
        // the row then leads nowhere.
        const std::string words =
            (kind == 'p' || kind == '+') && line.place ? coordinatesText(*line.place) : wordsFor(kind, value);
        if (kind == '+')
            line.values.back() += ' ' + words;
        else
            line.values.push_back(words);
    }
    return line;
}

void AllianceLogView::show(const Form& row, const Line& line)
{
    row.setShown("time", !line.event);
    row.setShown("Panel_record", line.event.has_value());
    if (!line.event)
        return row.setText("timeText", dayLabel(line.time));
    // A copy, since a piece is added to it and the config's own row must stay unchanged.
    std::vector<std::string> pieces = session().config.all<UnionLogRow>().find(*line.event)->data;
    pieces.emplace_back(); // a value may follow the last one too
    row.setPicture("Image_event", concat("icon/", kindOf(*line.event).icon));
    row.setText("Text_time", GetSecToHMSTime(line.time));
    row.the<RichText>("Rich_line").show(richRuns(fillRichText(pieces, line.values)));
    row.setShown("Image_pin", line.place.has_value());
}

} // namespace alliance
