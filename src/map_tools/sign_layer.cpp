// The places that the lord has marked or owns, to jump to, rename or forget, and a way to any coordinates.
#include "data/player/hero_tasks.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "game/coordinates.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "map_tools/bookmarks.hpp"
#include "map_tools/sliding_panel.hpp"
#include "world/world_view.hpp"

namespace map_tools {
namespace {

constexpr Seconds DELETE_REST = 0.5s; // the next row moves under the finger
constexpr Vec2 AWAY{460, 0};

class MapSignLayer : public SlidingPanel
{
public:
    MapSignLayer() : SlidingPanel("mapSignLayer", AWAY), goal_(pWorldMap()->centre())
    {
        setText("Text_mName", session().user.lord.name);
        setText("Text_mCrood", coordinatesText(majorCityCrood()));
        onClick("majorCity", [] { pWorldMap()->lookMapAt(majorCityCrood()); });
        editCoordinate(the<TextInput>("Image_croodX"), goal_.x);
        editCoordinate(the<TextInput>("Image_croodY"), goal_.y);
        onClick("Button_skip", [this] { jump({goal_, ""}); });
        sendOnReturn(*this, {"Image_croodX", "Image_croodY"}, "Button_skip");
        the<TableView>("Panel_List").onTap([this](int index) { jump(places_[std::size_t(index)]); });
        initList();
    }

private:
    void initList()
    {
        places_ = markedPlaces();
        setShown("Text_none", places_.empty());
        showEach(the<TableView>("Panel_List"), places_,
                 [this](const Form& row, const MarkedPlace& place) { fill(row, place); });
    }

    void fill(const Form& row, const MarkedPlace& place)
    {
        row.setPicture("Image_icon", place.picture);
        row.setText("Text_sName", place.name);
        row.setText("Text_sCrood", coordinatesText(place.tile));
        row.setShown("Button_delete",
                     place.types != POINT_STRONG_HOLD && place.types != POINT_KING_MARK && !place.ep);
        row.setShown("Image_task", place.ep.has_value());
        row.setPicture("Image_task", place.ep == true ? "ui/tick" : "icon/quest");
        row.onClick("Button_delete", [this, tile = place.tile] { removetab(tile); });
        TextInput& input = row.the<TextInput>("Input_name");
        input.setVisible(false);
        row.onClick("Button_rename", [&input] {
            input.setText("");
            input.setVisible(true);
            input.begin();
        });
        input.onEvent([this, &input, place](TextInput::Event event) {
            if (event == TextInput::Event::Ended && input.visible()) {
                input.setVisible(false);
                rename(place, cutString(trim(input.text())));
            }
        });
    }

    void rename(const MarkedPlace& place, const std::string& name)
    {
        if (name.empty())
            return;
        if (!renameMapPoint(place, name))
            return showTips(tr("TABPOINT_ECHO"));
        after(0s, [this] { initList(); }); // not from within the row's own input
    }

    void removetab(Tile tile)
    {
        if (std::exchange(deleting_, true))
            return;
        after(DELETE_REST, [this] { deleting_ = false; });
        removeMapPoint(tile);
        if (gameMapKind() == MapKind::Home)
            session().user.get<HeroTasksPart>().unionCitysMark.erase(gameMap().grid.tile(tile));
        initList();
    }

    void jump(const MarkedPlace& place)
    {
        WorldMapView& map = *pWorldMap();
        const bool opensMenu = place.types == POINT_UNIONCITY || place.types == POINT_HERO_TASK_SET;
        map.lookMapAt(place.tile, opensMenu ? 0.25s : 0s, [&map, opensMenu, tile = place.tile] {
            if (opensMenu)
                map.after(1s, [&map, tile] { map.doClickEvent(tile); }); // by then its block has come
        });
        map.setLinkWithPos(place.tile);
        MoveOut();
    }

    std::vector<MarkedPlace> places_;
    Tile goal_;
    bool deleting_ = false;
};

// The same frame with nothing in it, for the troops on a tile. Its buttons only send it away.
class PointTroopsLayer : public SlidingPanel
{
public:
    PointTroopsLayer() : SlidingPanel("mapSignLayer", AWAY)
    {
        for (const std::string_view way : {"majorCity", "Button_skip"})
            onClick(way, [this] { MoveOut(); });
    }
};
const GalleryEntry pointTroops("Troops on a tile", [] { open<PointTroopsLayer>(); });

} // namespace

void showSignLayer()
{
    open<MapSignLayer>();
}

} // namespace map_tools
