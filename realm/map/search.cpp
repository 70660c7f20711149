// Finds what a lord asks for, as near to his city as there is one.
#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/map/wilds.hpp"
#include "rules/march_time.hpp"

namespace realm {
namespace {

constexpr ConstKey CK_FREE_SEARCHES{2101};
constexpr ConstKey CK_SEARCH_PRICE{2102};
constexpr std::string_view SEARCHED = "worldSearch";
constexpr int TOP_LEVEL = 10;
constexpr Millis SEARCHES_APART = 200ms; // no finger is faster
constexpr int FIRST_REACH = 16, LAST_REACH = 256;
constexpr std::size_t CHOICE = 5; // who searches again is shown the next of so many

const std::vector<int> KINDS{EVENTSKIPLAYER_LIUKOU,         EVENTSKIPLAYER_LIANGSHI, EVENTSKIPLAYER_MUCAI,
                             EVENTSKIPLAYER_SHITOU,         EVENTSKIPLAYER_JINBI,    EVENTSKIPLAYER_BAOPXIANG,
                             EVENTSKIPLAYER_LIULANGQUNTUAN, EVENTSKIPLAYER_CHENGBANG};
// Of one level each.
const std::vector<int> KINDS_OF_THE_FESTIVAL{EVENTSKIPLAYER_NIANSHOU, EVENTSKIPLAYER_JIERIMACHE};

std::vector<int> kindsFor(const Player& player)
{
    std::vector<int> kinds = KINDS;
    if (calendar::runOf(player, ACTIVITY_ID_FESTIVAL).isOpen())
        kinds.insert(kinds.end(), KINDS_OF_THE_FESTIVAL.begin(), KINDS_OF_THE_FESTIVAL.end());
    return kinds;
}

bool isOfTheFestival(std::int64_t kind)
{
    return std::ranges::count(KINDS_OF_THE_FESTIVAL, kind) > 0;
}

std::int64_t freeSearches(const Player& player)
{
    const auto each = std::int64_t(constant(player.config(), CK_FREE_SEARCHES));
    return std::max<std::int64_t>(0, each - tally(player, SEARCHED, ANY_SUBJECT, today(player)));
}

std::int64_t searchPrice(const Player& player)
{
    return std::int64_t(constant(player.config(), CK_SEARCH_PRICE));
}

bool isWanted(const Event& event, std::int64_t kind, std::int64_t level)
{
    if (kind == EVENTSKIPLAYER_NIANSHOU)
        return event.boss && event.boss->id == BEAST_OF_THE_YEAR;
    if (event.boss)
        return kind == EVENTSKIPLAYER_LIULANGQUNTUAN && event.boss->type == 0 && event.boss->level == level;
    return event.row && event.row->type == kind && (event.row->level == level || isOfTheFestival(kind));
}

// Where the dice have put it, or the festival: the cells know whether it is still there, or something else.
std::vector<Tile> placesIn(const World& world, Area area, std::int64_t kind, std::int64_t level)
{
    std::vector<Tile> places;
    if (kind == EVENTSKIPLAYER_CHENGBANG) {
        for (const UnionCityRow& state : world.config().all<UnionCityRow>())
            if (area.contains({state.x, state.y}))
                places.push_back({state.x, state.y});
        return places;
    }
    for (const auto& [tile, event] :
         isOfTheFestival(kind) ? keptEventsIn(world, area) : wildEventsIn(world, area))
        if (isWanted(event, kind, level))
            places.push_back(tile);
    return places;
}

// What stands on another lord's land is his.
bool isThere(const Player& player, Tile tile, std::int64_t kind, std::int64_t level)
{
    const Cell cell = cellAt(player.world(), {tile});
    const bool isIt = cell.event ? isWanted(*cell.event, kind, level) : cell.type == POINT_UNIONCITY;
    return isIt && (cell.lord == 0 || cell.lord == player.id());
}

bool isOffered(const Player& player, std::int64_t kind, std::int64_t level)
{
    return std::ranges::count(kindsFor(player), kind) > 0 &&
           (kind == EVENTSKIPLAYER_CHENGBANG || (level >= 1 && level <= TOP_LEVEL));
}

// The nearest first.
std::vector<Tile> findNearest(const Player& player, std::int64_t kind, std::int64_t level)
{
    const Tile home = homeOf(player);
    std::vector<Tile> found;
    for (int reach = FIRST_REACH; reach <= LAST_REACH && found.size() < CHOICE; reach *= 2) {
        std::vector<Tile> places = placesIn(player.world(), {{home}, reach}, kind, level);
        std::ranges::stable_sort(places, {}, [home](Tile tile) { return getMarchDis(home, tile); });
        found.clear();
        for (const Tile place : places)
            if (found.size() < CHOICE && isThere(player, place, kind, level))
                found.push_back(place);
    }
    return found;
}

void tellSearch(Player& player, const Json&)
{
    player.send(MsgCode::WORLD_USER_SEARCH_INFO, JsonWriter()
                                                     .member("eventType", kindsFor(player))
                                                     .member("free", freeSearches(player))
                                                     .member("min", 1)
                                                     .member("max", TOP_LEVEL)
                                                     .member("useGem", searchPrice(player)));
}

void search(Player& player, const Json& content)
{
    const std::int64_t kind = content["type"].toInt();
    const std::int64_t level = content["lv"].toInt();
    if (!isOffered(player, kind, level))
        throw Refusal{"WORLD_NOT_FIND_NEED"};
    if (freeSearches(player) == 0) { // the land is read only for who may search
        if (content["useGem"].toInt() == 0)
            throw Refusal{"NO_FREE_SEARCH_LEFT"};
        payDiamonds(player, searchPrice(player));
    }
    const std::vector<Tile> found = findNearest(player, kind, level);
    if (found.empty())
        throw Refusal{"WORLD_NOT_FIND_NEED"};
    did(player, SEARCHED, 1, kind);

    const std::optional<Area> view = viewOf(player);
    const auto shown = view ? std::ranges::find(found, view->middle.tile) : found.end();
    const Tile next = shown == found.end() || shown + 1 == found.end() ? found.front() : *(shown + 1);
    player.send(MsgCode::WORLD_USER_SEARCH, entryAt(next));
}

const Feature feature({
    .name = "search",
    .requests = {{MsgCode::WORLD_USER_SEARCH_INFO, tellSearch},
                 {MsgCode::WORLD_USER_SEARCH, search, {SEARCHES_APART}}},
});

} // namespace
} // namespace realm
