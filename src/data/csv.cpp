/*
 * Turns comma-separated text into a map of rows by id. The text is cut into lines first, then each
 * line into fields, and the first line kept names the columns for the rest. The two `take` helpers
 * shorten the view that they are given, and their callers go on from what is left.
 */
#include "data/csv.hpp"

#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <span>
#include <utility>

namespace {

constexpr std::string_view WHITESPACE = " \t\r\n\v\f";
using Fields = std::vector<std::string>;

// Takes what stands before the first of `ends` off the text, or all of it.
std::string_view takeUntil(std::string_view& text, std::string_view ends)
{
    // The character that ends it stays in the text; a caller that didn't remove it would never get
    // further.
    const std::string_view taken = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(taken.size());
    return taken;
}

// Takes a field off the line, up to its comma. Nothing if a quote stays open.
std::optional<std::string> takeField(std::string_view& line)
{
    const bool beginsQuoted = line.starts_with('"');
    bool endsQuoted = false;
    std::string value;
    while (!line.empty() && line.front() != ',') {
        // True only if a quoted piece ended right before this quote: "a""b" reads as a, then a
        // quote, then b, which makes a"b.
        const bool afterQuote = std::exchange(endsQuoted, line.front() == '"');
        if (!endsQuoted) {
            value += takeUntil(line, ",\"");
            continue;
        }
        if (afterQuote) // two quotes stand for one
            value += '"';
        line.remove_prefix(1);
        value += takeUntil(line, "\"");
        if (line.empty())
            return std::nullopt;
        line.remove_prefix(1);
    }
    // In an unquoted field of blanks only, the search gives npos, which erases all of it.
    if (!beginsQuoted)
        value.erase(0, value.find_first_not_of(WHITESPACE));
    if (endsQuoted)
        value.erase(value.find_last_not_of(WHITESPACE) + 1);
    return value;
}

std::optional<Fields> fieldsOf(std::string_view line)
{
    Fields fields;
    while (std::optional<std::string> field = takeField(line)) {
        fields.push_back(std::move(*field));
        // Checked before the comma is removed, so that "a," still gives a second, empty field.
        if (line.empty())
            return fields;
        line.remove_prefix(1);
    }
    return std::nullopt;
}

std::vector<Fields> readableLines(std::string_view text)
{
    std::vector<Fields> lines;
    while (!text.empty()) {
        const std::string_view line = takeUntil(text, "\r\n");
        // One line end goes at a time, so "\r\n" passes as an end and an empty line.
        if (line.empty())
            text.remove_prefix(1);
        else if (std::optional<Fields> fields = fieldsOf(line))
            lines.push_back(std::move(*fields));
    }
    return lines;
}

} // namespace

CsvTable parseCsv(std::string_view text)
{
    std::vector<Fields> lines = readableLines(text);
    if (lines.empty())
        return {};
    Fields& header = lines.front();
    header.front() = "id";
    CsvTable table;
    for (const Fields& fields : std::span(lines).subspan(1)) {
        CsvRow row;
        for (std::size_t place = 0; place < std::min(header.size(), fields.size()); ++place)
            row[header[place]] = fields[place];
        // A repeated id replaces the whole earlier row; their columns aren't merged.
        table[fields.front()] = std::move(row);
    }
    return table;
}

CsvTable LoadCsv(const SearchPath& files, std::string_view name)
{
    logInfo("load ", name, " from ", files.find(name).value_or("nowhere").string());
    return parseCsv(files.read(name).value_or(""));
}
