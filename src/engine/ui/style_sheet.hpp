// `res/layout/style.xml`, read once. The loader of layouts also takes defaults and decorations from it.
#pragma once

#include "engine/ui/markup.hpp"
#include "engine/ui/style.hpp"

#include <map>

class StyleSheet
{
public:
    // What can't be used is logged and left out.
    explicit StyleSheet(std::string_view text);

    [[nodiscard]] const Style* style(std::string_view name) const;
    // What a layout's element of that style gets besides its own attributes and children.
    [[nodiscard]] const Element* element(std::string_view name) const;
    // `complete` becomes false if one of the words is unknown.
    [[nodiscard]] TextStyle text(std::string_view words, bool& complete) const;

private:
    struct Entry
    {
        Element element;
        Style style;
    };
    void addText(const Element& element);
    [[nodiscard]] std::optional<Colour> colour(const std::string* name) const;

    std::map<std::string, Entry, std::less<>> styles_;
    std::map<std::string, TextStyle, std::less<>> texts_;
    std::map<std::string, Colour, std::less<>> colours_;
};

[[nodiscard]] const StyleSheet& styleSheet();
void forgetStyleSheet();
