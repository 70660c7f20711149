// What an element of a layout file says of itself, as text, numbers, lengths and choices. What makes no sense
// becomes a problem of its file, and gives the usual value.
#pragma once

#include "engine/base/text.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/markup.hpp"
#include "engine/ui/scroll_view.hpp"

#include <array>

struct LayoutFile
{
    std::string name;
    std::vector<LayoutProblem>& problems;
};

// The attributes of one element: its own, and behind them those of its style. "$name" in a value stands for
// an attribute of whoever uses the layout or the style, "$name:other" for `other` where that has none.
class Attributes
{
public:
    Attributes(const Element& own, const Attributes* user, LayoutFile& file)
        : own_(own), user_(user), file_(file)
    {}

    void addDefaults(const Element* style) { style_ = style; }
    [[nodiscard]] const Element& element() const { return own_; }

    // Whose attributes its children mean with "$name".
    [[nodiscard]] const Attributes* user() const { return user_; }

    [[nodiscard]] std::optional<std::string> get(std::string_view name) const;
    [[nodiscard]] std::optional<std::string> getDefault(std::string_view name) const;
    // Marks the attribute as known.
    [[nodiscard]] std::optional<std::string> getOwn(std::string_view name) const;
    [[nodiscard]] std::vector<std::string_view> unknown() const;

    [[nodiscard]] std::string text(std::string_view name) const;
    // A text key's text, a symbol, or the sample.
    [[nodiscard]] std::string words(std::string_view key) const;
    [[nodiscard]] float number(std::string_view name, float otherwise) const;
    [[nodiscard]] std::vector<float> numbers(std::string_view name, std::size_t least,
                                             std::size_t most) const;
    [[nodiscard]] bool flag(std::string_view name, bool otherwise) const;
    // "24", "50%", "50%-8"
    [[nodiscard]] std::optional<Length> length(std::string_view name, std::string_view text) const;
    [[nodiscard]] Edges pad() const;
    [[nodiscard]] Vec2 gap() const;
    [[nodiscard]] Direction direction() const;

    template<class Value, std::size_t N>
    [[nodiscard]] Value choice(std::string_view name,
                               const std::array<std::pair<std::string_view, Value>, N>& choices,
                               Value otherwise) const
    {
        const auto value = get(name);
        if (!value || value->empty())
            return otherwise;
        for (const auto& [word, meaning] : choices)
            if (*value == word)
                return meaning;
        complain(concat(name, "=\"", *value, "\": one of these was expected: ",
                        joined(choices, ", ", [](const auto& one) { return one.first; })));
        return otherwise;
    }

    void complain(std::string message) const;

private:
    [[nodiscard]] std::string fillIn(const std::string& text) const;

    const Element& own_;
    const Element* style_ = nullptr;
    const Attributes* user_;
    LayoutFile& file_;
    mutable std::uint64_t known_ = 0;
};
