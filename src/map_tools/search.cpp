// The search: the server finds the nearest carriage, camp or beast of a level, some times a day for nothing.
#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "game/map_pictures.hpp"
#include "kit/pointer.hpp"
#include "kit/selection_grid.hpp"
#include "map_tools/sliding_panel.hpp"
#include "net/msg/world.hpp"
#include "world/world_view.hpp"

namespace map_tools {
namespace {

struct Sought
{
    MapEventType kind;
    std::string_view picture;
    std::string_view name; // a key; a boss has picture and name in its row
    std::string_view badge{};
    BossId boss{};
};
constexpr Sought SOUGHT[]{
    {EVENTSKIPLAYER_LIANGSHI, "map/caravan-food", "EVENT_COCH_FOOD"_key, "icon/food"},
    {EVENTSKIPLAYER_MUCAI, "map/caravan-wood", "EVENT_COCH_WOOD"_key, "icon/wood"},
    {EVENTSKIPLAYER_SHITOU, "map/caravan-stone", "EVENT_COCH_STONE"_key, "icon/stone"},
    {EVENTSKIPLAYER_JINBI, "map/caravan-gold", "EVENT_COCH_GOLD"_key, "icon/gold"},
    {EVENTSKIPLAYER_LIUKOU, "map/bandits-1", "EVENT_ROVING_BANDIT"_key},
    {EVENTSKIPLAYER_BAOPXIANG, "map/chest", "EVENT_BOX"_key},
    {EVENTSKIPLAYER_JIERIMACHE, "map/lair-pumpkin", "EVENT_GHOST_PUMPKIN"_key},
    {EVENTSKIPLAYER_CHENGBANG, "event_building_1", "MAPOPTMENU_TEXT_CITYSTATE"_key},
    {EVENTSKIPLAYER_LIULANGQUNTUAN, "", "", "", ROAMING_LEGION},
    {EVENTSKIPLAYER_NIANSHOU, "", "", "", BEAST_OF_THE_YEAR},
};

const Sought* findSought(std::int64_t kind)
{
    const auto* const found =
        std::ranges::find(SOUGHT, kind, [](const Sought& s) { return std::int64_t(s.kind); });
    return found == std::end(SOUGHT) ? nullptr : found;
}

void showSought(Node& cell, const Sought* sought)
{
    const Form form(cell);
    const BossRow& boss = session().config[sought->boss];
    form.setPicture("event_Img", sought->boss ? getBossIcon(boss) : std::string(sought->picture));
    form.setShown("event_Img2", !sought->badge.empty());
    if (!sought->badge.empty())
        form.setPicture("event_Img2", sought->badge);
    form.setText("Text_Name", sought->boss ? boss.name : tr(sought->name));
}

class EventSkipLayer : public SlidingPanel
{
public:
    EventSkipLayer(const Json& info, std::optional<int> wanted) : SlidingPanel("EventSkipLayer", {0, -340})
    {
        std::vector<const Sought*> offered;
        for (const Json& kind : info["eventType"])
            if (const Sought* const sought = findSought(kind.toInt()))
                offered.push_back(sought);
        kinds_.show(offered);
        if (const Sought* const sought = findSought(wanted.value_or(0));
            std::ranges::count(offered, sought) > 0) {
            kinds_.select(sought);
            pointAt(the<Node>("Btn_Skip"));
        }
        bindArrows(int(offered.size()));
        const int highest = std::max(1, int(info["max"].toInt()));
        level_ = std::clamp(int(info["min"].toInt()), 1, highest);
        showCountPicker(the<Node>("level"), {.highest = highest, .value = level_},
                        [this](int level) { level_ = level; });
        showPrice(info);
        onNewDay([this] { ask(msg::worldSearchInfo(), [this](const Content& today) { showPrice(today); }); });
        setActive("Btn_Skip", !offered.empty());
        onClick("Btn_Skip", [this] { confirmDiamonds(price_, [this] { search(); }); });
        on(MsgCode::WORLD_USER_SEARCH, [this](const Content&) { MoveOut(); });
    }

private:
    void showPrice(const Json& info)
    {
        free_ = info["free"].toInt();
        price_ = free_ > 0 ? 0 : info["useGem"].toInt();
        setShown("Text_less", free_ > 0);
        setText("Text_less", concat(tr("EVENT_FREENUM"), free_));
        setShown("Panel_price", free_ <= 0);
        setText("diamond", concat('x', numberText(price_)));
    }

    // They come only with more kinds than fit.
    void bindArrows(int kinds)
    {
        constexpr int IN_SIGHT = 8;
        TableView& strip = the<TableView>("tableView");
        const auto showEnds = [this, &strip](Vec2 offset) {
            setActive("Button_left", offset.x > 1);
            setActive("Button_right", offset.x <= 1 || offset.x < strip.furthest().x - 1);
        };
        for (const auto& [arrow, way] : {std::pair{"Button_left", -1.f}, {"Button_right", 1.f}}) {
            setShown(arrow, kinds > IN_SIGHT);
            onClick(arrow, [&strip, cells = way] {
                const float step = strip.placeOf(1).x - strip.placeOf(0).x;
                strip.scrollTo(strip.offset() + Vec2{cells * step, 0}, 0.15s);
            });
        }
        strip.onScroll(showEnds);
        showEnds(strip.offset());
    }

    // The player stays on the map until he sees what he may have paid for.
    void search() { askInScene(msg::worldSearchList((*kinds_.selection())->kind, level_, free_ <= 0), {}); }

    std::int64_t free_ = 0;
    std::int64_t price_ = 0;
    int level_ = 1;
    SelectionGrid<const Sought*> kinds_{the<TableView>("tableView"), {.fill = showSought}};
};

// What was paid for is shown, even if the panel has gone meanwhile.
class Findings : public MapFeature
{
public:
    explicit Findings(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::WORLD_USER_SEARCH, [this](const Content& c) {
            const Tile found = readTile(c);
            world().lookMapAt(found, 0.25s);
            world().showPositionMark(found);
        });
    }
};
const OnMap<Findings> findings(ON_WORLD_MAP);

const Provides search(openSearch, [](std::optional<int> kind) {
    askThenOpen<EventSkipLayer>(msg::worldSearchInfo(), kind);
});

const DisplayButtons button({{.name = "Search_Btn",
                              .place = DisplayPlace::Tools,
                              .order = 20,
                              .scenes = ON_WORLD_MAP,
                              .icon = "search",
                              .caption = "IMG_CITY_SEARCH"_key,
                              .open = [] { openSearch(std::nullopt); }}});

} // namespace
} // namespace map_tools
