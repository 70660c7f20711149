#include "map_tools/bookmarks.hpp"

#include "data/config/cross.hpp"
#include "data/config/hero_tasks.hpp"
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "data/player/hero_tasks.hpp"
#include "data/settings_keys.hpp"
#include "data/stored_fields.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/sprite.hpp"
#include "game/cell_actions.hpp"
#include "game/coordinates.hpp"
#include "game/map_pictures.hpp"
#include "model/cross_war.hpp"
#include "model/strongholds.hpp"
#include "world/world_view.hpp"

namespace map_tools {
namespace {

// The maps, as the stored form numbers them.
constexpr int HOME_MAP = 4374;
constexpr int CROSS_MAP = 4385;
constexpr int STORY_MAP = 0;

int shownMap()
{
    return gameMapKind() == MapKind::Home    ? HOME_MAP
           : gameMapKind() == MapKind::Cross ? CROSS_MAP
                                             : STORY_MAP;
}

// Both lists are stored as entries of fields, which begin with x, y and the name.
using Fields = std::vector<std::string>;

int numberIn(const Fields& fields, std::size_t place, int otherwise)
{
    return place < fields.size() ? int(parseInt(fields[place]).value_or(0)) : otherwise;
}

Tile tileIn(const Fields& fields)
{
    return {numberIn(fields, 0, 0), numberIn(fields, 1, 0)};
}

struct Bookmark
{
    Tile tile;
    std::string name;
    int map = HOME_MAP;
    bool isRenamed = false;

    [[nodiscard]] bool isOnShownMap() const { return map == shownMap(); }

    [[nodiscard]] static Bookmark read(const Fields& fields)
    {
        return {tileIn(fields), fields[2], numberIn(fields, 3, HOME_MAP), numberIn(fields, 4, 0) == 1};
    }
    [[nodiscard]] Fields write() const
    {
        return {concat(tile.x), concat(tile.y),         name,
                concat(map),    concat(int(isRenamed)), concat(PLAIN_BOOKMARK)};
    }
};

struct GivenName // of a place that is no bookmark
{
    Tile tile;
    std::string name;
    int types = 0;

    [[nodiscard]] bool isOf(const MarkedPlace& place) const
    {
        return !place.isBookmark && tile == place.tile && types == place.types;
    }

    [[nodiscard]] static GivenName read(const Fields& fields)
    {
        return {tileIn(fields), fields[2], numberIn(fields, 3, 0)};
    }
    [[nodiscard]] Fields write() const { return {concat(tile.x), concat(tile.y), name, concat(types)}; }
};

template<class Entry>
std::vector<Entry> load(const keys::Text& key)
{
    const std::string text(session().device.settings.get(key));
    std::vector<Entry> list;
    for (const std::string_view entry : split(text, ';'))
        if (const Fields fields = splitFields(entry, ','); fields.size() >= 3)
            list.push_back(Entry::read(fields));
    return list;
}

template<class Entry>
void save(const keys::Text& key, const std::vector<Entry>& list)
{
    session().device.settings.set(
        key, joined(list, ";", [](const Entry& entry) { return joinFields(entry.write(), ','); }));
    session().device.settings.flush();
}

std::vector<Bookmark> bookmarksOfAllMaps()
{
    return load<Bookmark>(keys::MAPPOINTTABLE);
}

struct BookmarksChanged
{};

// Also where the lord hasn't looked yet.
const UnionCityRow* cityStateAt(Tile tile)
{
    for (const UnionCityRow& state : session().config.all<UnionCityRow>())
        if (const Tile off{state.x - tile.x, state.y - tile.y};
            gameMapKind() == MapKind::Home && (off.x == 0 || off.x == 1) && (off.y == 0 || off.y == 1))
            return &state;
    return nullptr;
}

MarkedPlace placeOf(const Bookmark& bookmark)
{
    const Config& config = session().config;
    const auto within = [&bookmark](const std::string& name, PointType type, std::string picture) {
        return MarkedPlace{bookmark.tile, bookmark.isRenamed ? bookmark.name : name, type,
                           std::move(picture)};
    };
    if (const UnionCityRow* const state = cityStateAt(bookmark.tile))
        return within(state->name, POINT_UNIONCITY, getCityStateIcon(*state));
    if (const FortRow* const fort = GFortData(config, isPointInFortArea(gameMap(), bookmark.tile)))
        return within(fort->name, POINT_FORT, getFortIcon(*fort));
    return {bookmark.tile, bookmark.name};
}

// A city-state that has given a task stands for the bookmarks on it.
void addHeroTasks(std::vector<MarkedPlace>& places)
{
    const Config& config = session().config;
    const HeroTasksPart& tasks = session().user.get<HeroTasksPart>();
    const std::optional<PveTaskData>& task = tasks.curPveTaskData;
    for (const TileId centre : tasks.unionCitysMark) {
        const UnionCityRow* const state = config.find(UnionCityId(centre.number()));
        if (!state)
            continue;
        const Tile tile{state->x, state->y};
        std::erase_if(places, [state](const MarkedPlace& place) { return cityStateAt(place.tile) == state; });
        places.push_back({tile, state->name, POINT_UNIONCITY, getCityStateIcon(*state)});
        if (task && task->cityState == tile)
            places.back().ep = task->state;
    }
    if (const HeroTaskRow* const row = task ? config.find(task->id) : nullptr) {
        const PveBuildRow& building = config[row->buildId];
        places.push_back(
            {task->place, building.name, POINT_HERO_TASK_SET, getHeroTaskIcon(building), task->state});
    }
}

std::string firstNameOf(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (cell && cell->stronghold)
        return cell->stronghold->strongHoldName;
    if (cell && cell->pointType == POINT_CITY)
        if (const OverLordData* const owner = getOwnerData(gameMap(), *cell))
            return owner->name;
    const LandRow& land = getMapConfigData(session().config, gameMap().get<MapFloor>(), tile);
    return land.name + coordinatesText(tile);
}

const CellActions
    buttons({{.button = CellButton::Sign, .run = [](Tile tile) { setMapPoint(tile, firstNameOf(tile)); }},
             {.button = CellButton::SignCancel, .run = removeMapPoint}});
const TellsOfCells marks([](Tile tile, CellNews& news) { news.marked = isMarked(tile); });

std::vector<Tile> markedTiles()
{
    std::vector<Tile> tiles;
    for (const Bookmark& bookmark : bookmarksOfAllMaps())
        if (bookmark.isOnShownMap())
            tiles.push_back(bookmark.tile);
    return tiles;
}

// A pin on every marked tile.
class CellSigns : public MapFeature
{
public:
    explicit CellSigns(WorldMapView& view) : MapFeature(view), signs_(view.skyLayer().make<Node>("cellSigns"))
    {
        initCellSign();
        on<BookmarksChanged>([this](const BookmarksChanged&) { initCellSign(); });
    }

private:
    void initCellSign()
    {
        constexpr Vec2 ASIDE{50, 0};
        signs_.removeChildren();
        for (const Tile tile : markedTiles()) {
            Sprite& sign = signs_.make<Sprite>("map/pin-star");
            sign.setAnchor({0.5f, 0});
            sign.setScale(0.6f);
            sign.setPosition(world().placeOf(tile) + ASIDE);
        }
    }

    Node& signs_;
};
const OnMap<CellSigns> cellSigns(ON_TILE_MAPS);

} // namespace

bool isMarked(Tile tile)
{
    return std::ranges::count(markedTiles(), tile) > 0;
}

void setMapPoint(Tile tile, std::string name)
{
    std::vector<Bookmark> bookmarks = bookmarksOfAllMaps();
    bookmarks.push_back({tile, std::move(name), shownMap()});
    save(keys::MAPPOINTTABLE, bookmarks);
    session().signals.raise(BookmarksChanged{});
}

void removeMapPoint(Tile tile)
{
    std::vector<Bookmark> bookmarks = bookmarksOfAllMaps();
    std::erase_if(bookmarks, [tile](const Bookmark& bookmark) {
        return bookmark.tile == tile && bookmark.isOnShownMap();
    });
    save(keys::MAPPOINTTABLE, bookmarks);
    session().signals.raise(BookmarksChanged{});
}

std::vector<MarkedPlace> markedPlaces()
{
    std::vector<MarkedPlace> places;
    for (const Bookmark& bookmark : bookmarksOfAllMaps())
        if (bookmark.isOnShownMap()) {
            places.push_back(placeOf(bookmark));
            places.back().isBookmark = true;
        }
    for (const auto& [id, hold] : strongholds())
        places.push_back({hold.pos, hold.name, POINT_STRONG_HOLD, "map/stronghold"});
    if (gameMapKind() == MapKind::Home)
        addHeroTasks(places);
    if (const auto& mark = session().user.get<CrossPlacePart>().markKingPos;
        mark && gameMapKind() == MapKind::Cross)
        places.push_back({mark->target, tr("MAPOPTMENULAYER_TEXT_SIGN_KING"), POINT_KING_MARK, "icon/king"});
    for (const GivenName& given : load<GivenName>(keys::MAPNAMETABLE))
        for (MarkedPlace& place : places)
            if (given.isOf(place))
                place.name = given.name;
    std::ranges::reverse(places);
    return places;
}

// A bookmark keeps its name itself, so that it goes with it.
bool renameMapPoint(const MarkedPlace& place, std::string_view name)
{
    std::vector<Bookmark> bookmarks = bookmarksOfAllMaps();
    if (std::ranges::count(bookmarks, name, &Bookmark::name) > 0)
        return false;
    std::vector<GivenName> names = load<GivenName>(keys::MAPNAMETABLE);
    std::erase_if(names, [&place](const GivenName& given) { return given.isOf(place); });
    if (!place.isBookmark)
        names.push_back({place.tile, std::string(name), place.types});
    for (Bookmark& bookmark : bookmarks)
        if (place.isBookmark && bookmark.tile == place.tile && bookmark.isOnShownMap())
            bookmark = {place.tile, std::string(name), shownMap(), true};
    save(keys::MAPPOINTTABLE, bookmarks);
    save(keys::MAPNAMETABLE, names);
    return true;
}

std::string cutString(std::string_view name)
{
    constexpr int ROOM = 8;
    constexpr char32_t FIRST_WIDE = 0x2E80; // the Chinese ones begin there
    std::size_t end = 0;
    for (int weight = 0; end < name.size() && weight < ROOM;)
        weight += nextCodePoint(name, end) < FIRST_WIDE ? 1 : 2;
    return std::string(name.substr(0, end));
}

} // namespace map_tools
