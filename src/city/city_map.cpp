#include "city/city_map.hpp"

#include "engine/base/json.hpp"
#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

#include <algorithm>

namespace {

constexpr std::string_view WAY_POINT = "paht_p";
constexpr Vec2 BEFORE_THE_FIRE{-45, -45}; // where people pass it

bool leadsThrough(Vec2 from, Vec2 to, Vec2 place)
{
    constexpr float NO_DETOUR = 5;
    return distance(from, place) + distance(place, to) < distance(from, to) + NO_DETOUR;
}

// [x, y], or an object that has them.
Vec2 pointOf(const Json& json)
{
    const auto [x, y] = json.isArray() ? std::pair(json.at(0), json.at(1)) : std::pair(json["x"], json["y"]);
    return {float(x.toNumber()), float(y.toNumber())};
}

Json readPlaces()
{
    std::string problem;
    const auto text = resources().read("map/city.json", &problem);
    const auto json = text ? Json::parse(*text, &problem) : std::nullopt;
    if (!json)
        logError("map/city.json: ", problem);
    return json.value_or(Json());
}

CityPlot readPlot(const Json& json)
{
    constexpr std::string_view STEM = "bPace";
    CityPlot plot;
    plot.name = json["name"].toText();
    plot.kind = json["kind"].toText();
    plot.fields = int(json["fields"].toInt(1));
    plot.corner = pointOf(json);
    if (plot.kind == "resource") // these are told by their other corner
        plot.corner.x += plot.size().width;
    const auto parts =
        split(std::string_view(plot.name).substr(std::min(STEM.size(), plot.name.size())), '_');
    if (parts.size() == 2) {
        plot.range = int(parseInt(parts[0]).value_or(0));
        plot.index = PlotId(plot.range * 1000LL + parseInt(parts[1]).value_or(0));
    }
    return plot;
}

} // namespace

CityMap::CityMap()
{
    const Json places = readPlaces();
    for (const auto& [name, place] : places["path"].members())
        if (name.starts_with(WAY_POINT))
            wayPoints_[int(parseInt(name.substr(WAY_POINT.size())).value_or(0))] = pointOf(place);
        else
            points_.emplace(name, pointOf(place));
    for (const std::string_view group : {"points", "buttons", "woodPath", "fields"})
        for (const auto& [name, place] : places[group].members())
            points_.emplace(name, pointOf(place));
    for (const Json entry : places["plots"]) {
        CityPlot plot = readPlot(entry);
        std::vector<int> route;
        for (const std::string_view number : split(places["routes"][plot.name].textView(), ','))
            route.push_back(int(parseInt(number).value_or(0)));
        plot.way = path(route);
        // Every way begins beside the fire, also one whose route would only come by there.
        const Vec2 start = point("crowds") + BEFORE_THE_FIRE;
        if (const auto passed = std::ranges::find(plot.way, start); passed != plot.way.end())
            plot.way.erase(plot.way.begin(), passed);
        else
            plot.way.push_front(start);
        plots_.push_back(std::move(plot));
    }
}

const CityPlot* CityMap::plot(PlotId index) const
{
    const auto found = std::ranges::find(plots_, index, &CityPlot::index);
    return found == plots_.end() ? nullptr : &*found;
}

Vec2 CityMap::center() const
{
    const auto found = std::ranges::find(plots_, "center", &CityPlot::kind);
    return found == plots_.end() ? Vec2{CITY_LAND.width / 2, CITY_LAND.height / 2} : found->middle();
}

Vec2 CityMap::point(std::string_view name) const
{
    const auto found = points_.find(name);
    return found == points_.end() ? Vec2{} : found->second;
}

std::deque<Vec2> CityMap::path(const std::vector<int>& wayPoints) const
{
    std::deque<Vec2> path;
    const Vec2 fire = point("crowds");
    for (const int number : wayPoints) {
        const auto found = wayPoints_.find(number);
        if (found == wayPoints_.end())
            continue;
        if (!path.empty() && leadsThrough(path.back(), found->second, fire))
            path.push_back(fire + BEFORE_THE_FIRE);
        path.push_back(found->second);
    }
    return path;
}

const CityMap& cityMap()
{
    static const CityMap map;
    return map;
}
