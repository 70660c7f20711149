// The whole world on one chart: who holds its forts and its land. A place is chosen by a finger, by its
// coordinates or in the list of forts, and the map goes there. It shows the moment at which it was opened.
#include "data/config/god_generals.hpp"
#include "data/config/map.hpp"
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "engine/ui/text_input.hpp"
#include "forts/chart.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/map_pictures.hpp"
#include "game/open/profile_ways.hpp"
#include "game/open/tasks.hpp"
#include "game/row_names.hpp"
#include "kit/colours.hpp"
#include "kit/screen.hpp"
#include "kit/typing.hpp"
#include "model/alliance.hpp"
#include "model/domain.hpp"
#include "model/fort_overview.hpp"
#include "net/msg/forts.hpp"
#include "world/world_view.hpp"

namespace forts {
namespace {

constexpr Millis FRESH_FOR = 20s;
constexpr int SLOTS = 4; // in a row of the list
constexpr float FORT_SIDE = 26, BADGE_SIDE = 22, BADGE_LIFT = 18, CITY_SIDE = 14, LEADER_SIDE = 22,
                LAND_SIDE = 7;

FortOverviewPart& known()
{
    return overviewOf(session(), gameMapKind());
}

std::vector<Vec2> pointsOf(const std::vector<Tile>& tiles)
{
    std::vector<Vec2> points(tiles.size());
    std::ranges::transform(tiles, points.begin(), getMapPoint);
    return points;
}

// On the chart the pure ones would glare.
Colour colourOf(int fortColour)
{
    const Colour pure = returnColor(fortColour);
    const auto soften = [](std::uint8_t channel) { return std::uint8_t(45 + channel * 3 / 4); };
    return pure == WHITE ? WHITE : Colour{soften(pure.r), soften(pure.g), soften(pure.b)};
}

// Half way to white, so that the dark ones can be read there.
Colour onGlass(Colour colour)
{
    const auto lift = [](std::uint8_t channel) { return std::uint8_t((channel + 255) / 2); };
    return {lift(colour.r), lift(colour.g), lift(colour.b)};
}

// Tells where a finger is, and keeps it from nobody.
class TouchPanel : public Node
{
public:
    TouchPanel(Size size, std::function<void(Vec2, bool began)> touched) : touched_(std::move(touched))
    {
        setSize(size);
        setTouchable(true);
    }

    Answer touch(Touch& finger) override
    {
        if (finger.phase == Phase::Began || finger.phase == Phase::Moved)
            touched_(fromStage(finger.position), finger.phase == Phase::Began);
        return Answer::Pass;
    }

private:
    const std::function<void(Vec2, bool)> touched_;
};

class FortWorld : public Screen
{
public:
    FortWorld() : Screen("fortWorld", {.popIn = "fixLayout"})
    {
        putOnChart("fort_road_current", majorCityCrood());
        select(pWorldMap() ? pWorldMap()->centre() : majorCityCrood());
        setFortName(session().user.lord.name);

        Panel& chart = the("Panel_Touch");
        chart.make<TouchPanel>(chart.size(), [this](Vec2 point, bool began) { touchChart(point, began); })
            .setZOrder(-1);
        const auto showChosen = [this] { putOnChart("fort_current", selected_); };
        editCoordinate(the<TextInput>("Image_10"), selected_.x, showChosen);
        editCoordinate(the<TextInput>("Image_11"), selected_.y, showChosen);
        gameMapKind() == MapKind::Cross ? showCrossMap() : showHomeWorld();
        leadsTo("landInfoBtn", openLandInfoView);
        onClick("fort_Button_skip", [this] { jumpTo(selected_); });
        sendOnReturn(*this, {"Image_10", "Image_11"}, "fort_Button_skip");
    }

private:
    void showHomeWorld()
    {
        setFortMap();
        drawHoldings();
        drawAllianceMove();
        showGodGeneralRoute(*this, [this](Tile tile) { jumpTo(tile); });
        showList();
        showRings();
        addSwitch("Button_narmal", "Button_press", "map_bg");
        addSwitch("Button_Fort_open", "Button_Fort_close", "Node_Fort_Swich");
        addSwitch("Button_AllianceShow_open", "Button_AllianceShow_close", "Node_Fort_FightFort");
        setActive("Button_AllianceShow_open", known().allianceplot.has_value());
        setText("landNum", landCountText());
        onClick("Button_throne", [this] { selectThrone(); });
    }

    void showCrossMap()
    {
        for (const std::string_view ofHome :
             {"Table_Node", "Image_throne", "Panel_legend", "Button_narmal", "Button_Fort_open",
              "Button_AllianceShow_open", "Button_throne"})
            setShown(ofHome, false);
        unmarkFort_ = showCrossOverview(*this, [this](const FortRow& fort) {
            setFortName(fort.name);
            select({fort.x, fort.y});
        });
    }

    // --- The chart ---

    void putOnChart(std::string_view pin, Tile tile)
    {
        Image& image = the<Image>(pin);
        image.setPlacement(nullptr);
        image.setCorner(getMapPoint(tile) - Vec2{image.size().width / 2, 0});
    }

    void setFortMap()
    {
        Node& layer = the("Node_Fort_Swich");
        for (const FortRow& row : session().config.all<FortRow>()) {
            const FortWorldData& holder = known().holderOf(row.id);
            const Vec2 point = getMapPoint({row.x, row.y});
            addMark(layer, "chart/fort", FORT_SIDE, point).setTint(colourOf(holder.familyColor));
            if (holder.competition || holder.start)
                addMark(layer, holder.competition ? "icon/attack" : "icon/trial", BADGE_SIDE,
                        point + Vec2{0, BADGE_LIFT})
                    .setZOrder(1);
        }
    }

    void drawHoldings()
    {
        Node& lands = the("Node_Fort_FightFort");
        for (const AllianceLands& each : known().AlloccFortData)
            lands.make<Dots>("chart/dot", LAND_SIDE, colourOf(each.fmcolor), pointsOf(each.fmpoint));
        lands.make<Dots>("chart/dot", 2 * CITY_SIDE, COLOR_YELLOW, pointsOf(known().captiveplot));
        for (const AllianceCity& city : known().allianceplot.value_or(std::vector<AllianceCity>()))
            addMark(the("Node_AllianceShow_Swich"), city.isLeader ? "icon/crown" : "icon/home",
                    city.isLeader ? LEADER_SIDE : CITY_SIDE, getMapPoint(city.place))
                .setZOrder(int(city.isLeader));
    }

    void drawAllianceMove()
    {
        constexpr float FAINT = 0.2f;
        const AllianceMoveData& move = ownAlliance().allianceMoveData;
        setShown("Image_allianceMove", !move.tm.over(session().device.clock));
        putOnChart("Image_allianceMove", move.centre);
        the<Node>("Image_allianceMove")
            .run(act::forever(act::sequence(act::fadeTo(2s, 1), act::fadeTo(2s, FAINT))));
        onClick("Image_allianceMove", [this, place = move.centre] { jumpTo(place); });
    }

    // From the outermost on: half of the plots of a ring have these levels.
    void showRings()
    {
        constexpr std::pair<int, int> LEVELS[]{{3, 5}, {4, 6}, {5, 7}, {6, 8}, {6, 9}};
        int ring = 0;
        for (const auto& [lowest, highest] : LEVELS)
            setText(concat("Text_map_ring_hint_", ++ring), tr("FORTWORLD_RESOURCE_LEVEL", lowest, highest));
    }

    void addSwitch(std::string_view hides, std::string_view shows, std::string_view layer)
    {
        for (const bool shown : {false, true})
            onClick(shown ? shows : hides, [this, hides, shows, layer, shown] {
                setShown(layer, shown);
                setShown(hides, shown);
                setShown(shows, !shown);
                setShown("Node_map_infor", !the<Node>("map_bg").visible());
                setShown("eventInfo", false);
            });
    }

    // --- Choosing a place ---

    void select(Tile tile)
    {
        selected_ = tile;
        setText("Image_10", concat(tile.x));
        setText("Image_11", concat(tile.y));
        putOnChart("fort_current", tile);
    }

    void selectThrone()
    {
        setFortName(rowName(CfgType::THRONE_DEF, "1").value_or(tr("FORTWORLD_THRONE")));
        select(THRONE_POINT);
    }

    void touchChart(Vec2 point, bool began)
    {
        if (began)
            setShown("eventInfo", false);
        const std::optional<Tile> tile = getfortPoint(point);
        if (!tile)
            return;
        select(*tile);
        if (unmarkFort_)
            unmarkFort_();
    }

    void jumpTo(Tile tile)
    {
        if (WorldMapView* const map = pWorldMap())
            map->lookMapAt({std::max(1, tile.x), std::max(1, tile.y)});
        close();
    }

    // --- The list: a row for each god-general, and the throne ---

    void showList()
    {
        std::array<std::vector<const FortRow*>, GOD_GENERAL_TYPES + 1> groups; // nullptr is the throne
        for (const FortRow& row : session().config.all<FortRow>())
            if (row.herotype >= 1 && row.herotype <= GOD_GENERAL_TYPES)
                groups[std::size_t(row.herotype - 1)].push_back(&row);
        for (auto& group : groups)
            std::ranges::stable_sort(group, {}, &FortRow::huan);
        groups.back() = {nullptr};
        showEach(the<TableView>("Table_Node"), groups, [this](const Form& row, const auto& group) {
            for (std::size_t slot = 0; slot < SLOTS; ++slot) {
                const std::string name = concat("fort_cell_color_", slot + 1);
                row.setShown(name, slot < group.size());
                if (slot < group.size())
                    showSlot(Form(row.the<Node>(name)), group[slot]);
            }
        });
    }

    void showSlot(const Form& slot, const FortRow* fort)
    {
        const FortWorldData& holder = known().holderOf(fort ? fort->id : FortId());
        slot.the<Node>("Image_ground").setTint(colourOf(holder.familyColor));
        slot.setPicture("Image_35", fort ? getFortIcon(*fort) : "map/throne");
        showFlag(slot, "fort_cell_flag", holder.familyFlag);
        slot.setShown("Panel_halo", halo_ == fort);
        slot.onClick("Button_slot", [this, fort] {
            halo_ = fort;
            the<TableView>("Table_Node").refresh();
            fort ? selectFort(*fort) : selectThrone();
        });
    }

    void setFortName(std::string_view words)
    {
        setText("fortress_name", words);
        the<Node>("fortress_name").setTint(WHITE);
        setShown("eventInfo", false);
    }

    void selectFort(const FortRow& fort)
    {
        const FortWorldData& holder = known().holderOf(fort.id);
        const bool isHeld = holder.mine >= 0;
        setFortName(isHeld ? taggedName(holder.shortName, fort.name) : fort.name);
        if (isHeld)
            the<Node>("fortress_name").setTint(onGlass(colourOf(holder.familyColor)));
        select({fort.x, fort.y});
        setFortInfo(fort, holder);
    }

    void setFortInfo(const FortRow& fort, const FortWorldData& holder)
    {
        const GodGeneralRow* const god = godGeneralOf(session().config, fort.herotype);
        setText("Text_EventName", fort.name);
        setPicture("img_Fort", getFortIcon(fort));
        setPicture("Image_godGeneral", concat("shengjiang_tou_", fort.herotype));
        setText("Text_godGeneral_name", god ? god->name : "");
        showFlag(*this, "fort_chengzhu_flag", holder.familyFlag);
        setText("Text_chengzhuInfo", holder.familyFlag.number() > 0 ? holder.name : fort.nomasterDesc);
        setShown("Text_OwerName", holder.mine >= 0);
        setText("Text_OwerName", holder.appointName.empty()
                                     ? tr("THRONEOPEN_OCCUPY_ALLIANCE_NAME_NOTCHENGZHU")
                                     : tr("LABEL_AND_VALUE", tr("FORTWORLD_CASTELLAN"), holder.appointName));
        setText("Text_bonus", tr("WITH_NOTE", tr("USE_ALLIANCE_ADD"), tr("USE_ALLIANCE_ADD_NOTE")));
        setText("Text_Fort_Info", joined(fort.desc, "\n", [](const FortRow::Bonus& bonus) {
                    return tr("LABEL_AND_VALUE", bonus.label, bonus.value);
                }));

        // It keeps to the half of the chart in which the fort isn't.
        setShown("eventInfo", true);
        the("Panel_info").setPlacement(nullptr);
        the("Panel_info")
            .setPosition(the(fort.x <= fort.y ? "Panel_infoRight" : "Panel_infoLeft").position());
    }

    Tile selected_;
    std::function<void()> unmarkFort_; // in the list of the cross-server map
    std::optional<const FortRow*> halo_;
};

// What has just been told isn't asked for again.
void showOverview()
{
    if (!known().freshUntil.over(session().device.clock)) {
        open<FortWorld>();
        return;
    }
    askInScene(msg::fortressInit(), [](const Content&) {
        known().freshUntil = EndTime(session().device.clock, FRESH_FOR);
        open<FortWorld>();
    });
}

const Provides overview(openFortWorld, [] { showOverview(); });

const DisplayButtons button({{.name = "fortBtn",
                              .place = DisplayPlace::Tools,
                              .order = 30,
                              .scenes = ON_SERVED_MAPS,
                              .icon = "fort",
                              .caption = "RANKVIEW_SET"_key,
                              .open = showOverview}});

} // namespace
} // namespace forts
