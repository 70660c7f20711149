#include "data/table_words.hpp"

#include "data/language_style.hpp"
#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <vector>

namespace {

std::size_t digitsFrom(std::string_view text, std::size_t at)
{
    std::size_t end = at;
    while (end < text.size() && isDigit(text[end]))
        ++end;
    return end - at;
}

// Of a number such as "1,200.5" at the text's begin.
std::size_t numberLength(std::string_view text)
{
    std::size_t length = digitsFrom(text, 0);
    while (length < text.size() && text[length] == ',' && digitsFrom(text, length + 1) == 3)
        length += 4;
    if (length < text.size() && text[length] == '.')
        if (const std::size_t fraction = digitsFrom(text, length + 1); fraction > 0)
            length += 1 + fraction;
    return length;
}

// Behind the markup or the placeholder that begins at `at`, or `at` itself.
std::size_t behindSigns(std::string_view text, std::size_t at)
{
    if (text[at] == '<')
        if (const std::size_t close = text.find('>', at); close != text.npos)
            return close + 1;
    if (text[at] != '%' || at + 1 == text.size())
        return at;
    const std::size_t kind = isDigit(text[at + 1]) && text.substr(at + 2, 1) == "$" ? at + 3 : at + 1;
    return kind < text.size() && (text[kind] == 's' || text[kind] == 'd') ? kind + 1 : at;
}

// The next one from `from` on; an empty one at the end where there is none.
std::string_view nextNumber(std::string_view text, std::size_t from)
{
    for (std::size_t at = from; at < text.size();) {
        if (isDigit(text[at]))
            return text.substr(at, numberLength(text.substr(at)));
        const std::size_t behind = behindSigns(text, at);
        at = behind > at ? behind : at + 1;
    }
    return text.substr(text.size());
}

bool hasWords(std::string_view text)
{
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t behind = behindSigns(text, at);
        if (behind == at && ((text[at] | 0x20) >= 'a' && (text[at] | 0x20) <= 'z'))
            return true;
        at = behind > at ? behind : at + 1;
    }
    return false;
}

// The line that speaks of a text, and the numbers that it gets.
struct Question
{
    explicit Question(std::string_view english)
    {
        std::size_t copied = 0;
        for (std::string_view number = nextNumber(english, 0); !number.empty();
             number = nextNumber(english, copied)) {
            const auto begin = std::size_t(number.data() - english.data());
            line.append(english.substr(copied, begin - copied)).append("%d");
            numbers.push_back(number);
            copied = begin + number.size();
        }
        line.append(english.substr(copied));
    }

    std::string line;
    std::vector<std::string_view> numbers;
};

// "%d" and "%2$d" become numbers, and "{day|days}" the form for the number before it. What waits for other
// values, such as "%s {day|days}", stays.
void appendFilled(std::string& out, std::string_view line, const std::vector<std::string_view>& numbers,
                  const LanguageStyle& style)
{
    std::size_t next = 0;
    std::string_view last; // number
    while (!line.empty()) {
        const std::size_t sign = std::min(line.find_first_of("%{"), line.size());
        out += line.substr(0, sign);
        line.remove_prefix(sign);
        const std::size_t behind = line.empty() ? 0 : behindSigns(line, 0);
        const std::size_t close = line.find('}');
        if (behind > 0 && line[behind - 1] == 'd') {
            const std::size_t place = behind > 2 ? std::size_t(line[1] - '1') : next++;
            const std::string_view number = place < numbers.size() ? numbers[place] : "";
            out += translatedNumber(number, style);
            last = number;
            line.remove_prefix(behind);
        } else if (behind > 0) {
            last = {};
            out += line.substr(0, behind);
            line.remove_prefix(behind);
        } else if (line.starts_with('{') && close != line.npos && !last.empty()) {
            out += formFor(readNumber(last, styleOf("en")), line.substr(1, close - 1), style);
            line.remove_prefix(close + 1);
        } else if (!line.empty()) {
            out += line.front();
            line.remove_prefix(1);
        }
    }
}

// "+1,200", "5%"
void appendNumbers(std::string& out, std::string_view english, const LanguageStyle& style)
{
    for (std::string_view number = nextNumber(english, 0); !number.empty(); number = nextNumber(english, 0)) {
        out += english.substr(0, std::size_t(number.data() - english.data()));
        english.remove_prefix(std::size_t(number.data() - english.data()) + number.size());
        const std::string written = translatedNumber(number, style);
        const bool isShare = english.starts_with('%');
        out += isShare ? inPercent(written, style) : written;
        english.remove_prefix(isShare ? 1 : 0);
    }
    out += english;
}

// A blank at an end is written "\s".
std::string_view withBlanks(char* begin, std::size_t length)
{
    constexpr std::string_view BLANK = "\\s";
    if (std::string_view(begin, length).ends_with(BLANK))
        begin[--length - 1] = ' ';
    if (std::string_view(begin, length).starts_with(BLANK)) {
        *++begin = ' ';
        --length;
    }
    return {begin, length};
}

} // namespace

TableWords::TableWords(std::string language, std::string file)
    : language_(std::move(language)), file_(std::move(file))
{
    constexpr std::string_view EQUALS = " = ";
    lines_.reserve(std::size_t(std::ranges::count(file_, '\n')));
    const auto part = [this](std::string_view text) {
        return withBlanks(file_.data() + (text.data() - file_.data()), text.size());
    };
    for (const std::string_view whole : split(file_, '\n')) {
        const std::string_view line = trim(whole);
        const std::size_t equals = line.find(EQUALS);
        if (line.empty() || line.starts_with('#'))
            continue;
        if (equals == line.npos)
            logWarning("text/", language_, "/tables.txt: neither a comment nor ENGLISH = TEXT: ", line);
        else
            lines_[part(line.substr(0, equals))] = part(line.substr(equals + EQUALS.size()));
    }
}

std::shared_ptr<const TableWords> TableWords::load(std::string_view language, const SearchPath& files)
{
    const std::string file = concat("text/", language, "/tables.txt");
    return std::make_shared<TableWords>(std::string(language),
                                        language == "en" ? "" : files.read(file).value_or(""));
}

std::string TableWords::translate(std::string_view text, char separator) const
{
    if (english())
        return std::string(text);
    std::string translated;
    while (separator != 0 && text.find(separator) != text.npos) {
        const std::size_t end = text.find(separator);
        appendPiece(translated, text.substr(0, end));
        translated += separator;
        text.remove_prefix(end + 1);
    }
    appendPiece(translated, text);
    return translated;
}

void TableWords::appendPiece(std::string& out, std::string_view english) const
{
    const bool numbered = std::ranges::any_of(english, isDigit);
    const Question question(numbered ? english : "");
    const auto line = lines_.find(numbered ? std::string_view(question.line) : english);
    if (line != lines_.end())
        appendFilled(out, line->second, question.numbers, styleOf(language_));
    else if (numbered && !hasWords(english))
        appendNumbers(out, english, styleOf(language_));
    else
        out += english;
}
