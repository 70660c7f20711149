// XML as the layout and style files use it: elements with attributes, each with its line.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct Element
{
    std::string kind;
    int line = 0;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<Element> children;

    [[nodiscard]] const std::string* attribute(std::string_view name) const;
};

struct MarkupProblem
{
    int line = 0;
    std::string message;
};
// The file's outermost element.
[[nodiscard]] std::optional<Element> parseMarkup(std::string_view text, MarkupProblem& problem);
