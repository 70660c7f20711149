// The client's own texts in the player's language, read by key: tr("TID_COMMON_SURE"), tr("USE_LEVEL", 5).
// They lie in res/text; tools/textcheck compares the keys in sources and layouts with them in every build.
#pragma once

#include <concepts>
#include <cstdint>
#include <deque>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// A number or a text that fills a placeholder.
class TextValue
{
public:
    template<std::integral Number>
    TextValue(Number number) : value_(static_cast<std::int64_t>(number))
    {}
    TextValue(double number) : value_(number) {}
    TextValue(std::string_view text) : value_(text) {}
    TextValue(const std::string& text) : value_(std::string_view(text)) {}
    TextValue(const char* text) : value_(std::string_view(text)) {}

    void appendAsText(std::string& out) const;
    void appendAsWholeNumber(std::string& out) const;
    [[nodiscard]] bool isNegative() const;

private:
    std::variant<std::int64_t, double, std::string_view> value_;
};

// Fills the placeholders with the values in their order. %s writes a value in full, %d its whole part,
// "% d" a blank where a minus sign would stand, %% a percent sign; %2$s takes the second value, for languages
// with another order. Numbers get the signs of the language ("12,500"), but a number that comes as a text,
// such as a coordinate, stays as it is. What has no value, and everything in a text without values, stays as
// written: texts from configuration and server pass through here too.
[[nodiscard]] std::string formatText(std::string_view text, std::initializer_list<TextValue> values);

// Fills the numbered places of a server's refusal: "Needs {1} food". Nothing comes back when the text has
// not as many places as there are values.
[[nodiscard]] std::optional<std::string> fitAlertMsg(std::string_view text,
                                                     std::span<const std::string> values);

class Texts
{
public:
    Texts() = default;
    // The contents of the files of a language and of English, which fills the gaps.
    Texts(std::string language, std::string ownFile, std::string englishFile);
    [[nodiscard]] static Texts load(std::string language);

    Texts(Texts&&) = default;
    Texts& operator=(Texts&&) = default;

    // Lines as in the files. They hold from now on.
    void add(std::string lines);

    [[nodiscard]] const std::string& language() const { return language_; }
    // One blank when there is no such text, so that a label stays a label.
    [[nodiscard]] std::string_view find(std::string_view key) const;
    // The text of a refusal by the name that the server sends.
    [[nodiscard]] std::optional<std::string_view> findError(std::string_view name) const;

private:
    void read(std::string& file, std::string_view language);

    std::string language_;
    std::deque<std::string> files_; // what all views below look into
    std::unordered_map<std::string_view, std::string_view> texts_;
    std::unordered_map<std::string_view, std::string_view> errors_;
};

// The texts in force on this thread. A restart in another language replaces them as a whole.
[[nodiscard]] const Texts& texts();
void setTexts(Texts texts);
void addTexts(std::string lines);

template<class... Values>
[[nodiscard]] std::string tr(std::string_view key, const Values&... values)
{
    return formatText(texts().find(key), {TextValue(values)...});
}

[[nodiscard]] inline std::optional<std::string_view> errorText(std::string_view name)
{
    return texts().findError(name);
}

// Marks keys that stand in tables and are looked up later, so that the build checks them as well.
constexpr std::string_view operator""_key(const char* key, std::size_t length)
{
    return {key, length};
}

// How servers number the languages; not all of them have a number.
[[nodiscard]] std::optional<int> languageCode(std::string_view language);
