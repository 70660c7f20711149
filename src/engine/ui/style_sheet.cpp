#include "engine/ui/style_sheet.hpp"

#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <array>
#include <charconv>

namespace {

std::optional<Colour> parseColour(std::string_view text)
{
    std::uint32_t value = 0;
    if (text.size() != 7 && text.size() != 9)
        return std::nullopt;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (text[0] != '#' || error != std::errc{} || end != text.data() + text.size())
        return std::nullopt;
    return text.size() == 7 ? Colour::hex(value) : Colour::hex(value >> 8).withAlpha(std::uint8_t(value));
}

float number(const std::string* text, float otherwise)
{
    return text ? float(parseNumber(*text).value_or(otherwise)) : otherwise;
}

std::string textOf(const std::string* text)
{
    return text ? *text : std::string();
}

void complain(const Element& element, std::string_view message)
{
    logError("layout/style.xml:", element.line, ": ", message);
}

std::unique_ptr<StyleSheet>& keptSheet()
{
    static thread_local std::unique_ptr<StyleSheet> sheet;
    return sheet;
}

} // namespace

StyleSheet::StyleSheet(std::string_view text)
{
    MarkupProblem problem;
    const std::optional<Element> sheet = parseMarkup(text, problem);
    if (!sheet) {
        logError("layout/style.xml:", problem.line, ": ", problem.message);
        return;
    }
    for (const Element& element : sheet->children) {
        const std::string* const name = element.attribute("name");
        if (!name) {
            complain(element, "a name was expected");
        } else if (element.kind == "colour") {
            if (const auto value = parseColour(textOf(element.attribute("value"))))
                colours_[*name] = *value;
            else
                complain(element, "a colour such as #4F2F18 or #4F2F18FF was expected");
        } else if (element.kind == "text") {
            addText(element);
        } else if (element.kind == "style") {
            Style style{
                .picture = textOf(element.attribute("picture")),
                .pressed = textOf(element.attribute("picture-pressed")),
                .dimmed = textOf(element.attribute("picture-dimmed")),
                .chosen = textOf(element.attribute("picture-chosen")),
                .even = textOf(element.attribute("picture-even")),
                .filling = textOf(element.attribute("filling")),
                .margin = number(element.attribute("margin"), 0),
                .least = number(element.attribute("least"), 0),
                .pressDepth = number(element.attribute("press"), 0),
                .text = textOf(element.attribute("caption-style")),
                .dimmedText = textOf(element.attribute("dimmed-caption-style")),
                .textDrop = number(element.attribute("caption-drop"), 0),
            };
            if (const auto plain = colour(element.attribute("colour")))
                style.colour = *plain;
            styles_.emplace(*name, Entry{element, std::move(style)});
        } else {
            complain(element, "<colour>, <text> or <style> was expected");
        }
    }
}

std::optional<Colour> StyleSheet::colour(const std::string* name) const
{
    const auto found = name ? colours_.find(*name) : colours_.end();
    return found == colours_.end() ? std::nullopt : std::optional(found->second);
}

void StyleSheet::addText(const Element& element)
{
    static constexpr std::array FONTS{std::pair{"text", Font::Text}, std::pair{"number", Font::Number},
                                      std::pair{"title", Font::Title}};
    TextStyle style;
    const std::string font = textOf(element.attribute("font"));
    const auto found = std::ranges::find_if(FONTS, [&](const auto& pair) { return font == pair.first; });
    if (found == FONTS.end())
        complain(element, "font=\"text\", \"number\" or \"title\" was expected");
    else
        style.font = found->second;
    style.size = number(element.attribute("size"), style.size);
    style.outline = number(element.attribute("outline"), 0);
    if (const auto value = colour(element.attribute("colour")))
        style.colour = *value;
    else
        complain(element, "the name of a colour was expected");
    if (const auto value = colour(element.attribute("outline-colour")))
        style.outlineColour = *value;
    texts_[*element.attribute("name")] = style;
}

const Style* StyleSheet::style(std::string_view name) const
{
    const auto found = styles_.find(name);
    return found == styles_.end() ? nullptr : &found->second.style;
}

const Element* StyleSheet::element(std::string_view name) const
{
    const auto found = styles_.find(name);
    return found == styles_.end() ? nullptr : &found->second.element;
}

TextStyle StyleSheet::text(std::string_view words, bool& complete) const
{
    const auto base = texts_.find("text");
    TextStyle style = base == texts_.end() ? TextStyle{} : base->second;
    for (const std::string_view word : split(words, ' ')) {
        if (const auto kind = texts_.find(word); kind != texts_.end())
            style = kind->second;
        else if (const auto paint = colours_.find(word); paint != colours_.end())
            style.colour = paint->second;
        else
            complete = false;
    }
    return style;
}

const StyleSheet& styleSheet()
{
    std::unique_ptr<StyleSheet>& sheet = keptSheet();
    if (!sheet) {
        std::string problem;
        const auto text = resources().read("layout/style.xml", &problem);
        if (!text)
            logError("layout/style.xml: ", problem);
        sheet = std::make_unique<StyleSheet>(text.value_or("<styles/>"));
    }
    return *sheet;
}

void forgetStyleSheet()
{
    keptSheet().reset();
}
