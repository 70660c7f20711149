#include "land/land_list.hpp"

#include "data/config/lord.hpp"
#include "data/income_kinds.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/controls.hpp"
#include "engine/ui/lists.hpp"
#include "game/building_options.hpp"
#include "game/coordinates.hpp"
#include "game/open/profile_ways.hpp"
#include "kit/income_tips.hpp"
#include "kit/screen.hpp"
#include "land/help.hpp"
#include "land/strongholds.hpp"
#include "model/map.hpp"
#include "net/msg/city.hpp"
#include "net/msg/world.hpp"

#include <algorithm>
#include <set>

namespace land {
namespace {

constexpr int STRONGHOLDS = -1; // their group; that of a land is its level

// By LandEventType.
constexpr std::string_view LANDINFOTYPE[]{"", "map/stronghold", "map/caravan-food", "map/bandits-1",
                                          "map/chest"};

struct Row
{
    Tile tile;
    std::string name;
    int level = 0;
    const LandRow* land = nullptr; // none for a stronghold
    std::string_view picture{};
};

Row rowOf(const Json& record)
{
    const Tile tile = readTile(record);
    const LandRow& land = landAt(tile);
    std::string name = land.name;
    for (constexpr std::string_view STAR = "★"; name.find(STAR) != name.npos;)
        name.erase(name.find(STAR), STAR.size());
    const auto type = std::size_t(record["type"].toInt());
    return {tile, name, land.landlv, &land, type < std::size(LANDINFOTYPE) ? LANDINFOTYPE[type] : ""};
}

class LandInfoView : public Screen
{
public:
    LandInfoView() : Screen("landInfoView", {.popIn = "bg_frame"})
    {
        onClick("Button_about", openLandListHelp);
        onClick("selectAllBtn", [this] { showAll(true); });
        onClick("cancelAllBtn", [this] { showAll(false); });
        the<CheckBox>("CheckBox_coach").onChange([this](bool shares) { markListed(shares); });
        // Land may be won or lost while the list is open.
        for (const MsgCode code : {MsgCode::ROLE_LANDSIZE_UPDATE, MsgCode::WORLD_STRONG_HOLD_REMOVE})
            on(code, [this](const Content&) { askForLands(); });
        keepFresh([this] { addLandText(); });
        askForLands();
    }

protected:
    // Leaving a map may have ended its server's connection, and the marks of its lands are for no other.
    void onExit() override
    {
        if (!marks_.empty() && (gameMapKind() == MapKind::Cross) == isCross_)
            session().send(shareMessage(marks_, sharesChests_));
        Screen::onExit();
    }

private:
    void askForLands()
    {
        ask(msg::roleLandInfo(), [this](const Content& c) { initWithData(c); });
    }

    // What the player has chosen outlasts a later list.
    void initWithData(const Json& reply)
    {
        if (!std::exchange(isFilled_, true))
            initToggles(reply);
        groups_.clear();
        for (const Json& record : reply["list"]) {
            const Row row = rowOf(record);
            groups_[row.level].push_back(row);
            if (std::ranges::count(marks_, row.tile, &ShareMark::tile) == 0)
                marks_.push_back({row.tile, record["state"].toInt() != 0});
        }
        for (const auto& [id, hold] : strongholds())
            groups_[STRONGHOLDS].push_back(
                {hold.pos, hold.name, hold.lv, nullptr, LANDINFOTYPE[LAND_EVENT_TYPE_FORT]});
        initTotalTable();
        initMyLandTable();
    }

    void initToggles(const Json& reply)
    {
        sharesChests_ = reply["boxState"].toInt() == 1;
        the<CheckBox>("CheckBox_coach").setChecked(reply["allState"].toInt() == 1);
        the<CheckBox>("CheckBox_chest").setChecked(sharesChests_);
        the<CheckBox>("CheckBox_chest").onChange([this](bool shares) { sharesChests_ = shares; });
    }

    void addLandText() const
    {
        std::map<ItemId, double> hourly = hourlyYield(session().user.lord.propertyValue);
        for (const Resource& resource : RESOURCES)
            setText(concat("Text_", resource.key),
                    concat(decimalText(hourly[resource.item]), '/', tr("LANDINFO_ADD")));
    }

    void initTotalTable()
    {
        the<TableView>("bg_right").show(int(groups_.size()), [this](Node& node, int index) {
            const auto group = std::next(groups_.begin(), index);
            const int key = group->first;
            const Form cell(node);
            node.setName(concat("totalCell_", key));
            cell.setText("totalName",
                         key == STRONGHOLDS ? tr("WORLD_STRONGHOLD") : tr("WORLD_LAND_LEVEL", key));
            cell.setText("num", group->second.size());
            auto& box = cell.the<CheckBox>("checkBox");
            box.setChecked(!hidden_.contains(key));
            box.onChange([this, key](bool shows) {
                if (shows)
                    hidden_.erase(key);
                else
                    hidden_.insert(key);
                initMyLandTable();
            });
        });
    }

    void initMyLandTable()
    {
        listed_.clear();
        for (const auto& [key, rows] : groups_)
            if (!hidden_.contains(key))
                listed_.insert(listed_.end(), rows.begin(), rows.end());
        showEach(the<TableView>("Node_lands"), listed_,
                 [this](const Form& cell, const Row& row) { setCellData(cell, row); });
        setShown("Panel_none", listed_.empty());
        setText("Text_none", tr(groups_.empty() ? "LANDINFOVIEW_NONE"_key : "LANDINFOVIEW_NONE_CHOSEN"_key));
    }

    void setCellData(const Form& cell, const Row& row)
    {
        const Tile tile = row.tile;
        cell.setText("landName", row.name);
        cell.setText("landLv", tr("USE_LEVEL", row.level));
        cell.setText("landType", row.land ? bonusText(row.land->ext) : "");
        showCoordinates(cell.the<Node>("Button_Point"), {tile, gameMapKind()});
        cell.setShown("Button_event", !row.picture.empty());
        if (!row.picture.empty())
            cell.setPicture("Image_25", row.picture);
        cell.onClick("Button_event", [tile] { jumpToPlace({tile, gameMapKind()}); });
        auto& box = cell.the<CheckBox>("CheckBox_share");
        box.setVisible(row.land != nullptr);
        box.setChecked(row.land && markOf(tile));
        box.onChange([this, tile](bool shares) { markOf(tile) = shares; });
    }

    bool& markOf(Tile tile)
    {
        const auto found = std::ranges::find(marks_, tile, &ShareMark::tile);
        return found != marks_.end() ? found->isShared : marks_.emplace_back(ShareMark{tile}).isShared;
    }

    void markListed(bool shares)
    {
        for (const Row& row : listed_)
            markOf(row.tile) = shares;
        the<TableView>("Node_lands").refresh();
    }

    void showAll(bool shows)
    {
        if (!isFilled_)
            return;
        hidden_.clear();
        if (!shows)
            for (const auto& [key, rows] : groups_)
                hidden_.insert(key);
        setShown("cancelAllBtn", shows);
        setShown("selectAllBtn", !shows);
        initTotalTable();
        initMyLandTable();
    }

    const bool isCross_ = gameMapKind() == MapKind::Cross;
    bool isFilled_ = false;
    std::map<int, std::vector<Row>> groups_;
    std::set<int> hidden_;
    std::vector<Row> listed_;
    std::vector<ShareMark> marks_;
    bool sharesChests_ = false;
};

const Provides list(openLandInfoView, [] { open<LandInfoView>(); });
const BuildingOptions option({{.id = BTN_DETAILS,
                               .icon = "icon/flag",
                               .caption = "LANDINFOVIEW_LAND_INFO"_key,
                               .open = [](PlotId) { openLandInfoView(); }}});

} // namespace

std::string bonusText(const Bonuses& ext)
{
    return joined(initIncomeTipsData(ext), tr("LIST_SEPARATOR"),
                  [](const IncomeEntry& entry) { return concat(entry.name, " +", entry.rate()); });
}

Request shareMessage(const std::vector<ShareMark>& marks, bool sharesChests)
{
    const auto shared = std::ranges::count(marks, true, &ShareMark::isShared);
    const bool namesShared = 2 * shared <= std::ssize(marks);
    std::vector<Tile> named;
    for (const ShareMark& mark : marks)
        if (mark.isShared == namesShared)
            named.push_back(mark.tile);
    return msg::coachturnoff(named, int(sharesChests), namesShared);
}

} // namespace land
