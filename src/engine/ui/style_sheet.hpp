// The files of `res/layout/styles/`, read once. The loader of layouts also takes defaults and decorations
// from it.
#pragma once

#include "engine/ui/markup.hpp"
#include "engine/ui/style.hpp"

#include <map>

class StyleSheet
{
public:
    // Texts by the names of their files, which may use each other's colours and styles. What can't be used,
    // such as a name that is taken, is left out and stands in `problems`.
    explicit StyleSheet(const std::map<std::string, std::string>& files);

    [[nodiscard]] const std::vector<std::string>& problems() const { return problems_; }

    [[nodiscard]] const Style* style(std::string_view name) const;
    // What a layout's element of that style gets besides its own attributes and children.
    [[nodiscard]] const Element* element(std::string_view name) const;
    // `complete` becomes false if one of the words is unknown.
    [[nodiscard]] TextStyle text(std::string_view words, bool& complete) const;
    [[nodiscard]] std::optional<Colour> colour(const std::string* name) const;

private:
    struct Entry
    {
        Element element;
        Style style;
    };
    struct Definition
    {
        std::string file, name;
        Element element;
    };
    [[nodiscard]] std::vector<Definition> read(const std::map<std::string, std::string>& files);
    void addColour(const Definition& definition);
    void addText(const Definition& definition);
    void addStyle(const Definition& definition, const std::vector<Definition>& all);
    void complain(const Definition& definition, std::string_view message);

    std::map<std::string, Entry, std::less<>> styles_;
    std::map<std::string, TextStyle, std::less<>> texts_;
    std::map<std::string, Colour, std::less<>> colours_;
    std::vector<std::string> problems_;
};

[[nodiscard]] const StyleSheet& styleSheet();
void forgetStyleSheet();
