#include "data/texts.hpp"

#include "data/language_style.hpp"
#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <cmath>

namespace {

constexpr double WHOLE_NUMBER_LIMIT = 9e18;
constexpr std::string_view TABLES = "tables"; // whose words are read with them

// A placeholder such as "%d", "% d" or "%2$s".
struct Placeholder
{
    std::size_t length = 0;
    std::size_t place = 0; // from 1; 0 takes the next value
    bool blank = false;
    char kind = 0;
};

// `text` begins with a percent sign.
std::optional<Placeholder> readPlaceholder(std::string_view text)
{
    Placeholder found;
    std::size_t at = 1;
    if (text.size() > 2 && isDigit(text[1]) && text[2] == '$') {
        found.place = static_cast<std::size_t>(text[1] - '0');
        at = 3;
    }
    if (at < text.size() && text[at] == ' ') {
        found.blank = true;
        ++at;
    }
    if (at >= text.size() || (text[at] != 's' && text[at] != 'd'))
        return std::nullopt;
    found.kind = text[at];
    found.length = at + 1;
    return found;
}

void appendValue(std::string& out, const Placeholder& placeholder, const TextValue& value)
{
    if (placeholder.kind == 's') {
        value.appendAsText(out);
        return;
    }
    if (placeholder.blank && !value.isNegative())
        out += ' ';
    value.appendAsWholeNumber(out);
}

const LanguageStyle& style()
{
    return styleOf(texts().language());
}

// Words between placeholders, each "{day|days}" in the form that `number` asks for.
void appendWords(std::string& out, std::string_view words, std::string_view number)
{
    for (std::size_t open; (open = words.find('{')) != words.npos;) {
        const std::size_t close = words.find('}', open);
        if (close == words.npos)
            break;
        const std::string_view forms = words.substr(open + 1, close - open - 1);
        if (forms.find('|') == forms.npos)
            out += words.substr(0, close + 1);
        else
            out.append(words.substr(0, open)).append(formFor(readNumber(number, style()), forms, style()));
        words.remove_prefix(close + 1);
    }
    out += words;
}

// "{3}" is 3; 0 where no place begins.
std::size_t numberedPlace(std::string_view text)
{
    return text.size() > 2 && text[0] == '{' && isDigit(text[1]) && text[2] == '}'
               ? static_cast<std::size_t>(text[1] - '0')
               : 0;
}

// Replaces \n, \s and \\ where they stand; the text only gets shorter.
std::string_view unescape(char* begin, char* end)
{
    char* out = std::find(begin, end, '\\');
    for (const char* in = out; in < end; ++in) {
        if (*in == '\\' && in + 1 < end) {
            ++in;
            *out++ = *in == 'n' ? '\n' : *in == 's' ? ' ' : *in;
        } else {
            *out++ = *in;
        }
    }
    return {begin, static_cast<std::size_t>(out - begin)};
}

Texts& currentTexts()
{
    thread_local Texts current;
    return current;
}

} // namespace

void TextValue::appendAsText(std::string& out) const
{
    if (const auto* whole = std::get_if<std::int64_t>(&value_))
        out += writtenNumber(*whole, style());
    else if (const auto* text = std::get_if<std::string_view>(&value_))
        out += *text;
    else
        out += writtenNumber(std::get<double>(value_), style());
}

void TextValue::appendAsWholeNumber(std::string& out) const
{
    const auto wholePart = [](double number) -> std::optional<std::int64_t> {
        return std::abs(number) < WHOLE_NUMBER_LIMIT ? std::optional(std::int64_t(number)) : std::nullopt;
    };
    if (const auto* fraction = std::get_if<double>(&value_); fraction && wholePart(*fraction))
        out += writtenNumber(*wholePart(*fraction), style());
    else if (const auto* text = std::get_if<std::string_view>(&value_); text && parseNumber(*text))
        out += concat(wholePart(*parseNumber(*text)).value_or(0));
    else
        appendAsText(out);
}

bool TextValue::isNegative() const
{
    if (const auto* whole = std::get_if<std::int64_t>(&value_))
        return *whole < 0;
    if (const auto* number = std::get_if<double>(&value_))
        return *number < 0;
    return std::get<std::string_view>(value_).starts_with('-');
}

std::string formatText(std::string_view text, std::initializer_list<TextValue> values)
{
    if (values.size() == 0)
        return std::string(text);
    std::string out;
    std::string lastValue;
    std::size_t next = 0;
    for (std::size_t percent; (percent = text.find('%')) != std::string_view::npos;) {
        appendWords(out, text.substr(0, percent), lastValue);
        text.remove_prefix(percent);
        const std::optional<Placeholder> placeholder = readPlaceholder(text);
        const std::size_t place = !placeholder ? 0 : placeholder->place ? placeholder->place : ++next;
        if (place > 0 && place <= values.size()) {
            lastValue.clear();
            appendValue(lastValue, *placeholder, values.begin()[place - 1]);
            out += lastValue;
            text.remove_prefix(placeholder->length);
        } else {
            out += '%';
            text.remove_prefix(text.starts_with("%%") ? 2 : 1);
        }
    }
    appendWords(out, text, lastValue);
    return out;
}

std::optional<std::string> fitAlertMsg(std::string_view text, std::span<const std::string> values)
{
    std::size_t places = 0;
    for (std::size_t at = 0; at < text.size(); ++at)
        places += numberedPlace(text.substr(at)) > 0;
    if (places != values.size())
        return std::nullopt;

    std::string out;
    while (!text.empty()) {
        const std::size_t place = numberedPlace(text);
        if (place > values.size())
            return out.append(text);
        if (place > 0)
            out += values[place - 1];
        else
            out += text.front();
        text.remove_prefix(place > 0 ? 3 : 1);
    }
    return out;
}

Texts::Texts(std::string language, std::string ownFile, std::string englishFile)
    : language_(std::move(language))
{
    files_.push_back(std::move(englishFile));
    files_.push_back(std::move(ownFile));
    read(files_[0], "en");
    read(files_[1], language_);
}

Texts Texts::load(std::string language)
{
    Texts loaded(std::move(language), "", "");
    const auto readFileOf = [&](std::string_view name) {
        std::string problem;
        std::optional<std::string> content = resources().read(concat("text/", name, ".txt"), &problem);
        if (content)
            loaded.read(loaded.files_.emplace_back(std::move(*content)), name);
        else
            logError("No texts for ", name, ": ", problem);
    };
    const auto readAllOf = [&](std::string_view name) {
        readFileOf(name);
        for (const std::string& feature : resources().list(concat("text/", name), ".txt"))
            if (feature != TABLES)
                readFileOf(concat(name, '/', feature));
    };
    readAllOf("en");
    if (loaded.language_ != "en")
        readAllOf(loaded.language_);
    return loaded;
}

void Texts::add(std::string lines)
{
    files_.push_back(std::move(lines));
    read(files_.back(), "added");
}

// A line is empty, a comment, "KEY = text" or, for a refusal of the server, "KEY NAME = text".
void Texts::read(std::string& file, std::string_view language)
{
    int number = 0;
    for (char *line = file.data(), *end = line + file.size(); line < end;) {
        char* const lineEnd = std::find(line, end, '\n');
        const std::string_view whole = trim({line, static_cast<std::size_t>(lineEnd - line)});
        line = lineEnd + 1;
        ++number;
        if (whole.empty() || whole.front() == '#')
            continue;
        const std::size_t equals = whole.find('=');
        const std::string_view names = trim(whole.substr(0, equals));
        if (equals == std::string_view::npos || names.empty()) {
            logWarning("text/", language, ".txt:", number, ": neither a comment nor KEY = text");
            continue;
        }
        const std::string_view written = trim(whole.substr(equals + 1));
        char* const begin = file.data() + (written.data() - file.data());
        const std::string_view text = unescape(begin, begin + written.size());
        const std::size_t blank = names.find(' ');
        texts_[names.substr(0, blank)] = text;
        if (blank != std::string_view::npos)
            errors_[names.substr(blank + 1)] = text;
    }
}

std::string_view Texts::find(std::string_view key) const
{
    const auto found = texts_.find(key);
    return found == texts_.end() ? " " : found->second;
}

std::optional<std::string_view> Texts::findError(std::string_view name) const
{
    const auto found = errors_.find(name);
    return found == errors_.end() ? std::nullopt : std::optional(found->second);
}

const Texts& texts()
{
    return currentTexts();
}
void setTexts(Texts texts)
{
    currentTexts() = std::move(texts);
}
void addTexts(std::string lines)
{
    currentTexts().add(std::move(lines));
}

std::optional<int> languageCode(std::string_view language)
{
    const auto* const found = std::ranges::find(NUMBERED_LANGUAGES, language);
    return found == std::end(NUMBERED_LANGUAGES) ? std::nullopt
                                                 : std::optional(int(found - NUMBERED_LANGUAGES));
}
