#include "data/stored_fields.hpp"

#include "engine/base/text.hpp"

namespace {

// Nobody can type it, so what was stored before there were escapes reads as ever, backslashes and all.
constexpr char ESCAPE = '\x1B';
constexpr std::string_view ESCAPED = "|,;\x1B"; // each as ESCAPE and its place here

std::string escaped(std::string_view field)
{
    std::string text;
    for (const char letter : field) {
        const std::size_t place = ESCAPED.find(letter);
        text += place == ESCAPED.npos ? concat(letter) : concat(ESCAPE, place);
    }
    return text;
}

std::string unescaped(std::string_view text)
{
    std::string field;
    while (!text.empty()) {
        const std::size_t place =
            text.size() > 1 && text[0] == ESCAPE ? std::size_t(text[1] - '0') : ESCAPED.npos;
        const bool isEscape = place < ESCAPED.size();
        field += isEscape ? ESCAPED[place] : text[0];
        text.remove_prefix(isEscape ? 2 : 1);
    }
    return field;
}

} // namespace

std::string joinFields(const std::vector<std::string>& fields, char separator)
{
    return joined(fields, {&separator, 1}, escaped);
}

std::vector<std::string> splitFields(std::string_view entry, char separator)
{
    std::vector<std::string> fields;
    for (const std::string_view field : split(entry, separator))
        fields.push_back(unescaped(field));
    return fields;
}
