// Finds what a lord asks for, as near to his city as there is one.
#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "rules/march_time.hpp"

namespace realm {
namespace {

constexpr ConstKey CK_FREE_SEARCHES{2101};
constexpr ConstKey CK_SEARCH_PRICE{2102};
constexpr std::string_view SEARCHED = "worldSearch";
constexpr int TOP_LEVEL = 10;
constexpr int FIRST_REACH = 16, LAST_REACH = 256;
constexpr std::size_t CHOICE = 5; // who searches again is shown the next of so many

const std::vector<int> KINDS{EVENTSKIPLAYER_LIUKOU,         EVENTSKIPLAYER_LIANGSHI, EVENTSKIPLAYER_MUCAI,
                             EVENTSKIPLAYER_SHITOU,         EVENTSKIPLAYER_JINBI,    EVENTSKIPLAYER_BAOPXIANG,
                             EVENTSKIPLAYER_LIULANGQUNTUAN, EVENTSKIPLAYER_CHENGBANG};

std::int64_t freeSearches(const Player& player)
{
    const auto each = std::int64_t(constant(player.config(), CK_FREE_SEARCHES));
    return std::max<std::int64_t>(0, each - tally(player, SEARCHED, ANY_SUBJECT, today(player)));
}

std::int64_t searchPrice(const Player& player)
{
    return std::int64_t(constant(player.config(), CK_SEARCH_PRICE));
}

bool isWanted(const Cell& cell, std::int64_t kind, std::int64_t level)
{
    if (kind == EVENTSKIPLAYER_CHENGBANG)
        return cell.type == POINT_UNIONCITY;
    if (!cell.event)
        return false;
    if (const BossRow* const boss = cell.event->boss)
        return kind == EVENTSKIPLAYER_LIULANGQUNTUAN && boss->type == 0 && boss->level == level;
    return cell.event->row->type == kind && cell.event->row->level == level;
}

// The nearest first. What stands on another lord's land is his.
std::vector<Tile> findNearest(const Player& player, std::int64_t kind, std::int64_t level)
{
    const Tile home = homeOf(player);
    std::vector<Tile> found;
    for (int reach = FIRST_REACH; reach <= LAST_REACH && found.size() < CHOICE; reach *= 2) {
        found.clear();
        for (const Cell& cell : cellsIn(player.world(), {{home}, reach}))
            if (isWanted(cell, kind, level) && (cell.lord == 0 || cell.lord == player.id()))
                found.push_back(cell.place.tile);
    }
    std::ranges::stable_sort(found, {}, [home](Tile tile) { return getMarchDis(home, tile); });
    found.resize(std::min(found.size(), CHOICE));
    return found;
}

void tellSearch(Player& player, const Json&)
{
    player.send(MsgCode::WORLD_USER_SEARCH_INFO, JsonWriter()
                                                     .member("eventType", KINDS)
                                                     .member("free", freeSearches(player))
                                                     .member("min", 1)
                                                     .member("max", TOP_LEVEL)
                                                     .member("useGem", searchPrice(player)));
}

void search(Player& player, const Json& content)
{
    const std::int64_t kind = content["type"].toInt();
    const std::vector<Tile> found = findNearest(player, kind, content["lv"].toInt());
    if (found.empty())
        throw Refusal{"WORLD_NOT_FIND_NEED"};
    if (freeSearches(player) == 0) {
        if (content["useGem"].toInt() == 0)
            throw Refusal{"NO_FREE_SEARCH_LEFT"};
        payDiamonds(player, searchPrice(player));
    }
    did(player, SEARCHED, 1, kind);

    const std::optional<Area> view = viewOf(player);
    const auto shown = view ? std::ranges::find(found, view->middle.tile) : found.end();
    const Tile next = shown == found.end() || shown + 1 == found.end() ? found.front() : *(shown + 1);
    player.send(MsgCode::WORLD_USER_SEARCH, JsonWriter().member("x", next.x).member("y", next.y));
}

const Feature feature({
    .name = "search",
    .requests = {{MsgCode::WORLD_USER_SEARCH_INFO, tellSearch}, {MsgCode::WORLD_USER_SEARCH, search}},
});

} // namespace
} // namespace realm
