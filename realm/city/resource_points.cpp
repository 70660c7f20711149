#include "realm/city/resource_points.hpp"

#include "net/codes.hpp"
#include "realm/city/workers.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr std::int64_t GROUND = 20009; // where they lie, and how many such places a city has
constexpr int PLACES = 6;
constexpr int AT_ONCE = 2;
constexpr Millis NEXT_COMES_AFTER = 30min;
constexpr std::string_view EXHAUSTED_TIMER = "resource point exhausted", GROWS_TIMER = "resource point grows";

enum PointState
{
    IDLE = 1,
    GATHERED = 2,
    EXHAUSTED = 3
};

struct Point
{
    std::int64_t place = 0;
    const CityResourceRow* row = nullptr;
    Millis begun{0}; // 0 while nobody gathers
    std::int64_t collected = 0;

    [[nodiscard]] PointState state(Millis now) const
    {
        if (begun == Millis(0))
            return IDLE;
        return now - begun < row->time ? GATHERED : EXHAUSTED;
    }
    [[nodiscard]] std::int64_t gathered(Millis now) const
    {
        if (state(now) != GATHERED)
            return state(now) == IDLE ? 0 : row->out;
        return row->out * (now - begun).count() / Millis(row->time).count();
    }
    // All is collected. It keeps its place until its timer lets another one grow: no place has two timers.
    [[nodiscard]] bool isEmpty() const { return collected >= row->out; }
};

std::vector<Point> pointsOf(const Player& player)
{
    std::vector<Point> points;
    for (const DbRow& row : player.db().query(
             "SELECT place, def, begun, collected FROM resource_point WHERE player = ? ORDER BY place",
             player.id()))
        points.push_back({.place = row.integer(0),
                          .row = &player.config()[CityResourceId(row.integer(1))],
                          .begun = Millis(row.integer(2)),
                          .collected = row.integer(3)});
    return points;
}

Point pointAt(const Player& player, std::int64_t place)
{
    for (const Point& point : pointsOf(player))
        if (point.place == place && !point.isEmpty())
            return point;
    throw Refusal{"RANDRESOURCE_NOT_FOUND"};
}

void keep(const Player& player, const Point& point)
{
    player.db().run("INSERT OR REPLACE INTO resource_point VALUES (?, ?, ?, ?, ?)", player.id(), point.place,
                    point.row->id.number(), point.begun.count(), point.collected);
}

void tellPoints(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Point& point : pointsOf(player)) {
        if (point.isEmpty())
            continue;
        const std::int64_t gathered = point.gathered(player.now());
        list.push_back(JsonWriter()
                           .member("defId", point.row->id.number())
                           .member("place", point.place)
                           .member("value", gathered)
                           .member("work", int(point.state(player.now())))
                           .member("outValue", gathered - point.collected));
    }
    player.send(MsgCode::CITY_RAND_RESOURCE_UPDATE, JsonWriter().member("list", list));
}

void grow(Player& player)
{
    const std::vector<Point> points = pointsOf(player);
    const auto& kinds = player.config().all<CityResourceRow>();
    std::int64_t place = 0;
    do
        place = GROUND * 1000 + 1 + player.world().random(PLACES);
    while (std::any_of(points.begin(), points.end(), [&](const Point& p) { return p.place == place; }));
    keep(player, {.place = place, .row = &*(kinds.begin() + player.world().random(int(kinds.size())))});
}

void replace(Player& player, std::int64_t place)
{
    player.db().run("DELETE FROM resource_point WHERE player = ? AND place = ?", player.id(), place);
    grow(player);
    tellPoints(player);
}

void foundPoints(Player& player)
{
    for (int i = 0; i < AT_ONCE; ++i)
        grow(player);
}

void gather(Player& player, const Json& content)
{
    Point point = pointAt(player, content["place"].toInt());
    if (point.state(player.now()) != IDLE)
        throw Refusal{"RANDRESOURCE_WORKED"};
    requireIdle(player, point.row->worker);
    point.begun = player.now();
    keep(player, point);
    player.setTimer(EXHAUSTED_TIMER, point.place, point.begun + point.row->time);
    tellPoints(player);
    tellCity(player);
}

void exhaust(Player& player, std::int64_t)
{
    tellPoints(player);
    tellCity(player); // the workers are free again
}

void collect(Player& player, const Json& content)
{
    Point point = pointAt(player, content["place"].toInt());
    const std::int64_t ready = point.gathered(player.now()) - point.collected;
    if (ready <= 0)
        return tellPoints(player);
    point.collected += ready;
    keep(player, point);
    if (point.isEmpty())
        player.setTimer(GROWS_TIMER, point.place, player.now() + NEXT_COMES_AFTER);
    did(player, "collect");
    give(player, {{point.row->isFood() ? FOOD_GET : GOLD_GET, ready}}, Process::GatheredInCity);
    tellPoints(player);
}

const Feature resourcePoints({
    .name = "resource points",
    .tables = {"CREATE TABLE IF NOT EXISTS resource_point (player INTEGER, place INTEGER, def INTEGER,"
               " begun INTEGER, collected INTEGER, PRIMARY KEY (player, place)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_RAND_RESOURCE, gather}, {MsgCode::CITY_RAND_RESOURCE_GET, collect}},
    .timers = {{EXHAUSTED_TIMER, exhaust}, {GROWS_TIMER, replace}},
    .found = foundPoints,
    .tell = tellPoints,
});

} // namespace

int gatherers(const Player& player)
{
    int workers = 0;
    for (const Point& point : pointsOf(player))
        if (point.state(player.now()) == GATHERED)
            workers += point.row->worker;
    return workers;
}

} // namespace realm
