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

void inherit(Element& heir, const Element& model)
{
    for (const auto& attribute : model.attributes)
        if (!heir.attribute(attribute.first))
            heir.attributes.push_back(attribute);
    if (heir.children.empty())
        heir.children = model.children;
}

std::unique_ptr<StyleSheet>& keptSheet()
{
    static thread_local std::unique_ptr<StyleSheet> sheet;
    return sheet;
}

} // namespace

StyleSheet::StyleSheet(const std::map<std::string, std::string>& files)
{
    const std::vector<Definition> all = read(files);
    for (const Definition& definition : all)
        if (definition.element.kind == "colour")
            addColour(definition);
    for (const Definition& definition : all) {
        if (definition.element.kind == "text")
            addText(definition);
        else if (definition.element.kind == "style")
            addStyle(definition, all);
        else if (definition.element.kind != "colour")
            complain(definition, "<colour>, <text> or <style> was expected");
    }
}

std::vector<StyleSheet::Definition> StyleSheet::read(const std::map<std::string, std::string>& files)
{
    std::vector<Definition> all;
    std::map<std::pair<bool, std::string>, std::string> fileOfName; // texts and colours share an attribute
    for (const auto& [file, text] : files) {
        MarkupProblem problem;
        std::optional<Element> sheet = parseMarkup(text, problem);
        if (!sheet) {
            problems_.push_back(concat(file, ":", problem.line, ": ", problem.message));
            continue;
        }
        for (Element& element : sheet->children) {
            Definition definition{file, textOf(element.attribute("name")), std::move(element)};
            const auto [first, isNew] =
                fileOfName.try_emplace({definition.element.kind == "style", definition.name}, file);
            if (definition.name.empty())
                complain(definition, "a name was expected");
            else if (!isNew)
                complain(definition,
                         concat("\"", definition.name, "\" is defined in ", first->second, " too"));
            else
                all.push_back(std::move(definition));
        }
    }
    return all;
}

void StyleSheet::complain(const Definition& definition, std::string_view message)
{
    problems_.push_back(concat(definition.file, ":", definition.element.line, ": ", message));
}

void StyleSheet::addColour(const Definition& definition)
{
    if (const auto value = parseColour(textOf(definition.element.attribute("value"))))
        colours_[definition.name] = *value;
    else
        complain(definition, "a colour such as #4F2F18 or #4F2F18FF was expected");
}

void StyleSheet::addStyle(const Definition& definition, const std::vector<Definition>& all)
{
    Element element = definition.element;
    std::size_t steps = 0;
    for (const std::string* like = definition.element.attribute("like"); like;) {
        const auto model = std::ranges::find_if(all, [like](const Definition& other) {
            return other.element.kind == "style" && other.name == *like;
        });
        if (model == all.end() || ++steps > all.size())
            return complain(definition, concat("like=\"", *like, "\": another style was expected"));
        inherit(element, model->element);
        like = model->element.attribute("like");
    }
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
    styles_.emplace(definition.name, Entry{std::move(element), std::move(style)});
}

std::optional<Colour> StyleSheet::colour(const std::string* name) const
{
    const auto found = name ? colours_.find(*name) : colours_.end();
    return found == colours_.end() ? std::nullopt : std::optional(found->second);
}

void StyleSheet::addText(const Definition& definition)
{
    const Element& element = definition.element;
    static constexpr std::array FONTS{std::pair{"text", Font::Text}, std::pair{"number", Font::Number},
                                      std::pair{"title", Font::Title}};
    TextStyle style;
    const std::string font = textOf(element.attribute("font"));
    const auto found = std::ranges::find_if(FONTS, [&](const auto& pair) { return font == pair.first; });
    if (found == FONTS.end())
        complain(definition, "font=\"text\", \"number\" or \"title\" was expected");
    else
        style.font = found->second;
    style.size = number(element.attribute("size"), style.size);
    style.outline = number(element.attribute("outline"), 0);
    if (const auto value = colour(element.attribute("colour")))
        style.colour = *value;
    else
        complain(definition, "the name of a colour was expected");
    if (const auto value = colour(element.attribute("outline-colour")))
        style.outlineColour = *value;
    texts_[definition.name] = style;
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
        std::map<std::string, std::string> files;
        for (const std::string& file : resources().listBelow("layout/styles", ".xml"))
            files[file] = resources().read(file).value_or("");
        sheet = std::make_unique<StyleSheet>(files);
        for (const std::string& problem : sheet->problems())
            logError(problem);
    }
    return *sheet;
}

void forgetStyleSheet()
{
    keptSheet().reset();
}
