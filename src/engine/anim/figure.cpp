/*
 * Turns a figure's JSON file into parts, movements and keys, and holds the maths that poses them.
 * loadFigure() looks in a library first; if the name is new, readFigure() reads the parts, then
 * the movements, which name parts, and last the reach, which needs both. A damaged movement is
 * logged and left out, and a file that can't be read gives an empty figure, kept like any other.
 */
#include "engine/anim/figure.hpp"

#include "engine/base/json.hpp"
#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <map>
#include <numbers>

namespace {

constexpr std::string_view NAMES_FILE = "figure-names";

struct Library
{
    std::map<std::string, std::shared_ptr<const Figure>, std::less<>> figures;
    Json names; // what the game calls a figure that was drawn under another name
};

Library& library()
{
    // Each thread has a library of its own, so there is no lock, and a figure used by two threads
    // is read by both.
    static thread_local Library library = [] {
        Library made;
        if (const auto text = resources().read(concat("art/", NAMES_FILE, ".json")))
            made.names = Json::parse(*text).value_or(Json());
        return made;
    }();
    return library;
}

std::string drawnName(std::string_view name)
{
    return library().names[name].toText(name);
}

std::string fileOf(std::string_view name)
{
    return concat("art/", drawnName(name), ".json");
}

Figure::Part readPart(std::string_view name, const Json& json, const Picture& sheet)
{
    Figure::Part part;
    part.name = name;
    if (json.isText()) {
        const Picture& picture = textures().picture(json.toText());
        const Rect& drawn = picture.drawn;
        part.picture = &picture;
        // Puts the origin in the middle of the full picture, not of the drawn part: in a picture
        // of 100 by 60, a part drawn at 10, 5 starts at -40, -25.
        part.where = {drawn.x - picture.size.width / 2, drawn.y - picture.size.height / 2, drawn.width,
                      drawn.height};
        part.uv = picture.uv;
        return part;
    }
    const auto at = [&](std::size_t i) { return float(json.at(i).toNumber()); };
    const Rect inSheet{at(0), at(1), at(2), at(3)};
    part.picture = &sheet;
    // The file's y runs down, this one up: height 30 and an origin 10 below the top give y from
    // -20 to 10.
    part.where = {-at(4), at(5) - inSheet.height, inSheet.width, inSheet.height};
    const float across = sheet.uv.width / sheet.size.width;
    const float down = sheet.uv.height / sheet.size.height;
    // Counted down from the top of the sheet: y 10 and height 30 in a sheet 100 high take 0.6 to
    // 0.9 of its height.
    part.uv = {sheet.uv.x + inSheet.x * across, sheet.uv.top() - (inSheet.y + inSheet.height) * down,
               inSheet.width * across, inSheet.height * down};
    return part;
}

Figure::Key readKey(const Json& json)
{
    Figure::Key key;
    std::size_t index = 0;
    // The order here is the order in the file. A missing number keeps its default, so [5, 2] moves
    // the part and leaves its size at 1.
    for (float* const value :
         {&key.x, &key.y, &key.turn, &key.width, &key.height, &key.skew, &key.clearness}) {
        *value = float(json.at(index).toNumber(*value));
        ++index;
    }
    return key;
}

// A movement whose slots don't have one key or as many as there are times can't be played.
std::optional<Figure::Movement> readMovement(std::string_view name, const Json& json, const Figure& figure)
{
    Figure::Movement movement;
    movement.name = name;
    movement.once = json["once"].toBool();
    for (const Json time : json["at"])
        movement.times.push_back(float(time.toNumber()) / 1000);
    // moment() needs at least two times in order, and Armature divides by the length, so it has to
    // be above 0.
    if (movement.times.size() < 2 || !std::ranges::is_sorted(movement.times) || movement.length() <= 0)
        return std::nullopt;
    for (const Json entry : json["slots"]) {
        Figure::Slot slot;
        const auto part = figure.partIndex(entry.at(0).textView());
        for (std::size_t i = 1; i < entry.size(); ++i)
            slot.keys.push_back(readKey(entry.at(i)));
        // A slot without keys is turned away here too, so front() below has one to give.
        if (!part || (slot.keys.size() != 1 && slot.keys.size() != movement.times.size()))
            return std::nullopt;
        slot.part = *part;
        slot.still = slot.keys.front().transform();
        movement.slots.push_back(std::move(slot));
    }
    return movement;
}

// Measured from the origin to the farthest edge at the keys: bounds from -30 to 10 across and -5
// to 20 up give 30.
float reachOf(const Figure& figure)
{
    float reach = 0;
    for (const Figure::Movement& movement : figure.movements)
        for (const Figure::Slot& slot : movement.slots)
            for (const Figure::Key& key : slot.keys) {
                const Rect bounds = key.transform().bounds(figure.parts[slot.part].where);
                for (const float edge : {-bounds.x, -bounds.y, bounds.right(), bounds.top()})
                    reach = std::max(reach, edge);
            }
    return reach;
}

std::shared_ptr<const Figure> readFigure(std::string_view name)
{
    auto figure = std::make_shared<Figure>();
    const std::string file = fileOf(name);
    std::string problem;
    const auto text = resources().read(file, &problem);
    const auto json = text ? Json::parse(*text, &problem) : std::nullopt;
    if (!json) {
        logError(file, ": ", problem);
        return figure;
    }
    const std::string sheetName = concat("figure/", drawnName(name));
    // Effects can do without a sheet of their own.
    static const Picture none; // parts keep pointing at it
    const Picture& sheet = textures().has(sheetName) ? textures().picture(sheetName) : none;
    for (const auto& [part, entry] : (*json)["parts"].members())
        figure->parts.push_back(readPart(part, entry, sheet));
    for (const auto& [movement, entry] : (*json)["moves"].members()) {
        if (auto read = readMovement(movement, entry, *figure))
            figure->movements.push_back(std::move(*read));
        else
            logError(file, ": the movement ", movement, " is damaged");
    }
    figure->reach = reachOf(*figure);
    return figure;
}

} // namespace

// Clockwise turns and y running down become a transform with y up: turn 90 sends the x axis
// straight down. Skew turns only the upright axis further.
Transform Figure::Key::transform() const
{
    constexpr float RADIANS = std::numbers::pi_v<float> / 180;
    const float sine = std::sin(turn * RADIANS);
    const float cosine = std::cos(turn * RADIANS);
    const float sine2 = skew == 0 ? sine : std::sin((turn + skew) * RADIANS);
    const float cosine2 = skew == 0 ? cosine : std::cos((turn + skew) * RADIANS);
    return {width * cosine, -width * sine, height * sine2, height * cosine2, x, -y};
}

// Degrees are mixed as plain numbers: halfway from 350 to 10 is 180, so a short turn past the full
// circle is written 350 to 370.
Figure::Key Figure::Key::between(const Key& a, const Key& b, float share)
{
    const auto mixed = [share](float from, float to) { return from + (to - from) * share; };
    return {mixed(a.x, b.x),
            mixed(a.y, b.y),
            mixed(a.turn, b.turn),
            mixed(a.width, b.width),
            mixed(a.height, b.height),
            mixed(a.skew, b.skew),
            mixed(a.clearness, b.clearness)};
}

std::pair<std::size_t, float> Figure::Movement::moment(float time) const
{
    // The first and last times are left out of the search, so key + 1 exists. With times 0, 0.4
    // and 0.8, the moment 0.5 gives key 1 and share 0.25, and 0.8 gives key 1 and share 1.
    const auto next = std::upper_bound(times.begin() + 1, times.end() - 1, time);
    const std::size_t key = std::size_t(next - times.begin()) - 1;
    const float span = times[key + 1] - times[key];
    return {key, span > 0 ? std::clamp((time - times[key]) / span, 0.f, 1.f) : 1.f};
}

const Figure::Movement* Figure::find(std::string_view movement) const
{
    const auto found = std::ranges::find(movements, movement, &Movement::name);
    return found == movements.end() ? nullptr : &*found;
}

std::optional<std::size_t> Figure::partIndex(std::string_view part) const
{
    const auto found = std::ranges::find(parts, part, &Part::name);
    return found == parts.end() ? std::nullopt : std::optional(std::size_t(found - parts.begin()));
}

std::shared_ptr<const Figure> loadFigure(std::string_view name)
{
    auto& figures = library().figures;
    const auto known = figures.find(name);
    return known != figures.end() ? known->second : figures.emplace(name, readFigure(name)).first->second;
}

// Asks only whether the file is there; it may still turn out to be damaged.
bool hasFigure(std::string_view name)
{
    return resources().find(fileOf(name)).has_value();
}

std::vector<std::string> figureNames()
{
    std::vector<std::string> names = resources().list("art", ".json");
    // It lies among the figures but isn't one.
    std::erase(names, NAMES_FILE);
    return names;
}

void dropUnusedFigures()
{
    // A count of 1 means that only the library holds the figure; an armature's figure_ makes it
    // more.
    std::erase_if(library().figures, [](const auto& entry) { return entry.second.use_count() == 1; });
}
