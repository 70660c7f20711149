#include "engine/ui/markup.hpp"

#include <algorithm>
#include <pugixml.hpp>

namespace {

class LineCounter
{
public:
    explicit LineCounter(std::string_view text) : text_(text) {}

    // Places must come in order.
    int lineAt(std::ptrdiff_t offset)
    {
        const auto end = std::min(std::size_t(std::max<std::ptrdiff_t>(offset, 0)), text_.size());
        if (end > counted_) {
            line_ += int(std::count(text_.begin() + std::ptrdiff_t(counted_),
                                    text_.begin() + std::ptrdiff_t(end), '\n'));
            counted_ = end;
        }
        return line_;
    }

private:
    std::string_view text_;
    std::size_t counted_ = 0;
    int line_ = 1;
};

Element read(const pugi::xml_node& node, LineCounter& lines)
{
    Element element;
    element.kind = node.name();
    element.line = lines.lineAt(node.offset_debug());
    for (const pugi::xml_attribute& attribute : node.attributes())
        element.attributes.emplace_back(attribute.name(), attribute.value());
    for (const pugi::xml_node& child : node.children())
        if (child.type() == pugi::node_element)
            element.children.push_back(read(child, lines));
    return element;
}

} // namespace

const std::string* Element::attribute(std::string_view name) const
{
    const auto found =
        std::ranges::find_if(attributes, [name](const auto& pair) { return pair.first == name; });
    return found == attributes.end() ? nullptr : &found->second;
}

std::optional<Element> parseMarkup(std::string_view text, MarkupProblem& problem)
{
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    LineCounter lines(text);
    if (!result || !document.document_element()) {
        problem = {lines.lineAt(result.offset), result ? "an element was expected" : result.description()};
        return std::nullopt;
    }
    return read(document.document_element(), lines);
}
