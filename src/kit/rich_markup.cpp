#include "kit/rich_markup.hpp"

#include "engine/io/files.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/form.hpp"
#include "kit/pieces.hpp"
#include "model/session.hpp"

#include <algorithm>

namespace {

constexpr std::size_t KIND = 3; // the letters of a kind; two fields of two digits follow
constexpr std::size_t HEAD = KIND + 4;
constexpr char32_t FIRST_VALUE = 0xE000; // stands for a value until the markup is read
constexpr std::size_t MOST_VALUES = 64;
constexpr float ITEM_CELL = 128; // at a scale of 1; texts show them at about half of it

std::optional<std::uint32_t> hexNumber(std::string_view digits)
{
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    return error == std::errc() && end == digits.data() + digits.size() ? std::optional(number)
                                                                        : std::nullopt;
}

// One element as it is written: <txt0118,ff0000>contents&
struct Element
{
    std::string_view kind;
    std::optional<std::uint32_t> first;
    std::optional<std::uint32_t> second;
    std::uint32_t colour; // its last six digits; or an item's number
    std::string_view contents;
    std::size_t end; // behind it
};

std::optional<Element> readElement(std::string_view text, std::size_t begin)
{
    const std::size_t comma = text.find(',', begin);
    const std::size_t close = text.find('>', begin);
    const std::size_t end = text.find('&', close == text.npos ? begin : close);
    if (comma > close || close == text.npos || end == text.npos)
        return std::nullopt;
    const std::string_view head = text.substr(begin + 1, comma - begin - 1);
    const auto colour = hexNumber(text.substr(comma + 1, close - comma - 1));
    const auto isPart = [](unsigned char c) { return std::isalnum(c) != 0; };
    if (!colour || head.empty() || !std::ranges::all_of(head, isPart))
        return std::nullopt;
    const std::string_view fields = head.size() < HEAD ? "" : head.substr(head.size() - HEAD);
    return Element{.kind = fields.substr(0, std::min(KIND, fields.size())),
                   .first = fields.empty() ? std::nullopt : hexNumber(fields.substr(KIND, 2)),
                   .second = fields.empty() ? std::nullopt : hexNumber(fields.substr(KIND + 2)),
                   .colour = *colour,
                   .contents = text.substr(close + 1, end - close - 1),
                   .end = end + 1};
}

// The first element at or after `from`.
std::optional<Element> findElement(std::string_view text, std::size_t from)
{
    for (std::size_t begin = text.find('<', from); begin != text.npos; begin = text.find('<', begin + 1))
        if (const auto element = readElement(text, begin))
            return element;
    return std::nullopt;
}

struct WrittenPlace
{
    Tile place;
    std::size_t begin = 0;
    std::size_t end = 0;
};

std::optional<int> readCoordinate(std::string_view digits)
{
    const auto number = parseInt(digits);
    const bool isPadded = digits.size() > 1 && digits.front() == '0';
    return number && !isPadded && std::in_range<int>(*number) ? std::optional(int(*number)) : std::nullopt;
}

// But "1,000" and "1,200,345" are amounts.
std::vector<WrittenPlace> placesIn(std::string_view text, std::string_view comma)
{
    std::vector<WrittenPlace> places;
    std::size_t endOfLast = 0;
    for (std::size_t at = text.find(comma); at != text.npos; at = text.find(comma, at + 1)) {
        const std::size_t behind = at + comma.size();
        std::size_t begin = at;
        std::size_t end = behind;
        while (begin > 0 && isDigit(text[begin - 1]))
            --begin;
        while (end < text.size() && isDigit(text[end]))
            ++end;
        const auto x = readCoordinate(text.substr(begin, at - begin));
        const auto y = readCoordinate(text.substr(behind, end - behind));
        if (!x || !y)
            continue;
        const std::string_view rest = text.substr(end);
        const bool goesOn =
            rest.starts_with(comma) && rest.size() > comma.size() && isDigit(rest[comma.size()]);
        if (begin >= std::exchange(endOfLast, end) && !goesOn)
            places.push_back({{*x, *y}, begin, end});
    }
    return places;
}

// "(12,34)" anywhere in a text, else "12,34", else "12，34".
std::optional<WrittenPlace> findPlace(std::string_view text)
{
    std::vector<WrittenPlace> places = placesIn(text, ",");
    for (const auto& [place, begin, end] : places)
        if (text.substr(0, begin).ends_with('(') && text.substr(end).starts_with(')'))
            return WrittenPlace{place, begin - 1, end + 1}; // no line may end between the brackets
    if (places.empty())
        places = placesIn(text, "，");
    return places.empty() ? std::nullopt : std::optional(places.front());
}

std::optional<Tile> placeOf(const MarkupRun& run)
{
    const std::optional<WrittenPlace> written = run.link ? findPlace(run.text) : std::nullopt;
    return written ? std::optional(written->place) : std::nullopt;
}

// Pictures keep their size where a field is zero.
Vec2 scaleOf(const Element& element)
{
    const auto axis = [](std::optional<std::uint32_t> field) {
        return field.value_or(0) > 0 ? float(*field) / 100 : 1;
    };
    return {axis(element.first), axis(element.second)};
}

std::optional<MarkupRun> makeRun(const Element& element)
{
    MarkupRun run;
    run.colour = Colour::hex(element.colour);
    run.text = element.contents;
    if (element.kind == "txt") {
        run.text = replaced(std::move(run.text), "#n", "\n");
        run.size = float(element.second.value_or(20));
        run.link = element.first.value_or(0) != 0;
        return run;
    }
    run.scale = scaleOf(element);
    if (element.kind == "img") {
        run.kind = MarkupRun::Kind::Picture;
    } else if (element.kind == "cus") {
        run.kind = MarkupRun::Kind::Picture;
        run.scale = Vec2{1, 1} * (float(element.second.value_or(0)) / 100);
    } else if (element.kind == "pet") {
        run.kind = MarkupRun::Kind::Item;
        run.item = ItemId(element.colour);
    } else if (element.kind == "ani") {
        run.kind = MarkupRun::Kind::Armature;
    } else {
        return std::nullopt;
    }
    return run;
}

NodePtr makeItemCell(const MarkupRun& run)
{
    std::unique_ptr<Panel> cell = loadLayout("itemCell");
    cell->setPlacement(nullptr); // the text places it
    cell->setSize({ITEM_CELL * run.scale.x, ITEM_CELL * run.scale.y});
    showItem(*cell, run.item, run.count, ItemTap::Name);
    const Form form(*cell);
    form.setShown("Text_count", run.count.has_value());
    if (run.count || run.scale.x < 0.5f) // no room for both, or at all
        form.setShown("Text_worth", false);
    if (staysInside(run.text) && textures().has(run.text))
        form.setPicture("Image_icon", run.text);
    return cell;
}

NodePtr makeNode(const MarkupRun& run)
{
    if (run.kind == MarkupRun::Kind::Item)
        return makeItemCell(run);
    if (!staysInside(run.text))
        return nullptr; // the name comes from outside
    if (run.kind == MarkupRun::Kind::Armature) {
        if (!Armature::exists(run.text))
            return nullptr;
        auto armature = std::make_unique<WidgetOf<Armature>>(run.text);
        armature->play("hq");
        return armature;
    }
    if (!textures().has(run.text))
        return nullptr;
    auto image = std::make_unique<Image>(run.text);
    image->setFit(Fit::Stretch);
    image->setSize({image->size().width * run.scale.x, image->size().height * run.scale.y});
    return image;
}

} // namespace

std::vector<MarkupRun> parseRichText(std::string_view text, std::size_t longest)
{
    text = text.substr(0, longest);
    std::vector<MarkupRun> runs;
    bool marked = false;
    std::size_t position = 0;
    while (const auto element = findElement(text, position)) {
        marked = true;
        position = element->end;
        if (auto run = makeRun(*element)) {
            run->place = placeOf(*run);
            runs.push_back(std::move(*run));
        }
    }
    if (!marked && !text.empty())
        runs.push_back(plainRun(replaced(std::string(text), "#n", "\n")));
    return runs;
}

std::vector<MarkupRun> fillRichText(std::span<const std::string> pieces, std::span<const std::string> values)
{
    std::u32string markup;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        markup += fromUtf8(pieces[i]);
        if (i < std::min(values.size(), MOST_VALUES) && i + 1 < pieces.size())
            markup += char32_t(FIRST_VALUE + i);
    }
    std::vector<MarkupRun> runs = parseRichText(toUtf8(markup));
    for (MarkupRun& run : runs) {
        std::string filled;
        for (const char32_t character : fromUtf8(run.text)) {
            const std::size_t value = character - FIRST_VALUE;
            if (character >= FIRST_VALUE && value < std::min(values.size(), MOST_VALUES))
                filled += std::string_view(values[value]).substr(0, LONGEST_MARKUP);
            else
                appendUtf8(filled, character);
        }
        run.text = std::move(filled);
        run.place = placeOf(run);
    }
    return runs;
}

std::vector<MarkupRun> parsePosition(std::vector<MarkupRun> runs, Colour link)
{
    for (auto run = runs.begin(); run != runs.end(); ++run) {
        const auto written = run->kind == MarkupRun::Kind::Text ? findPlace(run->text) : std::nullopt;
        if (!written)
            continue;
        const auto& [place, begin, end] = *written;
        std::vector<MarkupRun> parts{plainRun(run->text.substr(0, begin), run->colour, run->size),
                                     plainRun(run->text.substr(begin, end - begin), link, run->size),
                                     plainRun(run->text.substr(end), run->colour, run->size)};
        parts[1].link = true;
        parts[1].place = place;
        std::erase_if(parts, [](const MarkupRun& part) { return part.text.empty(); });
        runs.insert(runs.erase(run), parts.begin(), parts.end());
        break;
    }
    return runs;
}

std::string asName(std::string name)
{
    for (const std::string_view comma : {",", "，"})
        for (std::size_t at = 0; (at = name.find(comma, at)) != name.npos; at += comma.size())
            name.insert(at + comma.size(), "\u2060");
    return name;
}

void giveCounts(std::span<MarkupRun> runs, const ItemAmounts& counts)
{
    auto next = counts.begin();
    for (MarkupRun& run : runs)
        if (run.kind == MarkupRun::Kind::Item && next != counts.end())
            run.count = next++->second;
}

MarkupRun plainRun(std::string_view text, Colour colour, float size)
{
    return {.text = std::string(text), .size = size, .colour = colour};
}

std::string plainText(std::span<const MarkupRun> runs)
{
    std::string text;
    for (const MarkupRun& run : runs)
        if (run.kind == MarkupRun::Kind::Text)
            text += run.text;
    return text;
}

std::vector<RichRun> richRuns(std::span<const MarkupRun> runs, const LinkTap& tap)
{
    std::vector<RichRun> shown;
    for (const MarkupRun& run : runs) {
        if (run.kind != MarkupRun::Kind::Text) {
            if (NodePtr node = makeNode(run))
                shown.push_back(rich::node(std::move(node)));
            continue;
        }
        RichRun text = rich::text(run.text, TextStyle{.size = run.size, .colour = run.colour});
        if (run.link && tap)
            text = rich::link(std::move(text), [tap, place = run.place] { tap(place); });
        shown.push_back(std::move(text));
    }
    return shown;
}

Colour parseMaillExtParam(std::string_view style)
{
    Colour colour = WHITE;
    for (const std::string_view piece : split(style, '|')) {
        const std::vector<std::string_view> pair = split(piece, ':');
        const std::vector<std::string_view> channels = pair.size() == 2 ? split(pair[1], ',') : pair;
        if (pair.size() != 2 || pair[0] != "color" || channels.size() != 3)
            continue;
        const auto channel = [&](std::size_t i) {
            return std::uint8_t(std::clamp<std::int64_t>(parseInt(channels[i]).value_or(255), 0, 255));
        };
        colour = {channel(0), channel(1), channel(2)};
    }
    return colour;
}
