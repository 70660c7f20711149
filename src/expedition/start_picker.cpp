// Asks where a march leaves from: the city, or a stronghold that holds soldiers.
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/texts.hpp"
#include "expedition/panels.hpp"
#include "expedition/starts.hpp"
#include "game/exped_path.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "model/strongholds.hpp"
#include "net/msg/marches.hpp"
#include "world/map_effects.hpp"
#include "world/world_view.hpp"

#include <algorithm>

namespace expedition {
namespace {

// As it is shown.
std::int64_t tenthsTo(Tile target, const Start& start)
{
    return std::llround(10 * getMarchDis(start.ori, target));
}

// The city first, then the strongholds from the nearest on.
std::vector<Start> startsFor(const MarchPlan& plan)
{
    std::vector<Start> starts;
    for (const auto& [id, stronghold] : strongholds())
        if (stronghold.getArmyNum() > 0 && (stronghold.pos != plan.tag || plan.status == EXPED_STATE_STATION))
            starts.push_back(startAt(stronghold));
    std::ranges::stable_sort(starts, {}, [&plan](const Start& start) { return tenthsTo(plan.tag, start); });
    starts.insert(starts.begin(), cityStart());
    return starts;
}

// In a rally, or in an ally's city.
bool joinsOthers(int status)
{
    return status == TEAM_ARMY_JOIN || status == THRONE_TEAM_JOIN || status == TEAM_ARMY_DEFENS;
}

std::string_view buttonTitle(int status)
{
    if (joinsOthers(status))
        return "TID_MARCH"_key;
    switch (status) {
    case EXPED_STATE_PILLAGE:
        return "TID_EXPLORE"_key;
    case EXPED_STATE_OCC:
    case GODGENERAL_BATTLE_MASS:
        return "TID_EXPEDITION"_key;
    case EXPED_STATE_STATION:
        return "TID_GARRISSON"_key;
    case EXPED_STATE_ARCH:
        return "ARCH_ARCHAEOLOGY"_key;
    default:
        return "TID_MOBOLIZE"_key;
    }
}

class StrongholdList : public Screen
{
public:
    StrongholdList(MarchPlan plan, std::vector<Start> starts)
        : Screen(joinsOthers(plan.status) ? "rallyStart" : "strongholdtransfer", {.popIn = "Right_bg"}),
          plan_(std::move(plan)), starts_(std::move(starts)),
          map_(joinsOthers(plan_.status) ? nullptr : pWorldMap())
    {
        if (map_)
            map_->lookMapAt(plan_.tag);
        auto& list = the<TableView>("Right_stor_cell_Node");
        list.show(int(starts_.size()), [this](Node& row, int index) { showRow(row, index); });
        list.onTap([this](int index) { select(index); });
        setText("Button_mobilize", tr(buttonTitle(plan_.status)));
        onClick("Button_mobilize", [this] {
            leaveFrom(starts_[std::size_t(chosen_)], plan_);
            close();
        });
        if (plan_.status == GODGENERAL_BATTLE_MASS)
            onClick("Next_bg", [this] { close(); });
        const Start& city = starts_.front();
        select(starts_.size() == 1 ||
                       (!city.army.empty() && tenthsTo(plan_.tag, city) < tenthsTo(plan_.tag, starts_[1]))
                   ? 0
                   : 1);
    }

private:
    [[nodiscard]] std::string distanceFrom(const Start& start) const
    {
        return fixedText(getMarchDis(start.ori, plan_.tag), 1);
    }

    void showRow(Node& node, int index) const
    {
        const Form row(node);
        const Start& start = starts_[std::size_t(index)];
        static_cast<Panel&>(node).setLook(index == chosen_ ? "row-gold" : "row");
        row.setPicture("R_tronsfer_icon", start.stronghold ? "map/stronghold" : "icon/city");
        row.setText("R_tromnsfer_name", start.name);
        row.setText("R_tromnsfer_distance", distanceFrom(start));
        row.setText("R_tronsfer_num", sumOf(start.army));
    }

    void select(int index)
    {
        chosen_ = index;
        the<TableView>("Right_stor_cell_Node").refresh();
        if (joinsOthers(plan_.status))
            return;
        const Start& start = starts_[std::size_t(index)];
        setText("Strong_name", start.name);
        setText("strong_distance", distanceFrom(start));
        setText("Army_num", sumOf(start.army));
        setShown("not_army", start.army.empty());
        the<TableView>("Next_Node").show(int(start.army.size()), [&start](Node& node, int place) {
            const auto [kind, count] = *std::next(start.army.begin(), place);
            const Form cell(node);
            cell.setPicture("N_army_icon", soldierIcon(session().config[kind]));
            cell.setText("N_army_name", session().config[kind].name);
            cell.setText("N_army_num", count);
        });
        if (map_)
            path_ = keptOnMap(map_->groundLayer().make<ExpedPath>(
                std::vector{map_->placeOf(start.ori), map_->placeOf(plan_.tag)}, PathStyle{}));
    }

    const MarchPlan plan_;
    const std::vector<Start> starts_;
    WorldMapView* const map_; // none for a rally, which leaves the map alone
    int chosen_ = 0;
    Scoped path_;
};

const Provides forRallies(ConvergeStrong, [](Tile target, MarchStatus status, TeamType type,
                                             const RallyTerms& rally) {
    openStartPicker({.tag = target, .status = status, .teamType = type, .rally = rally});
});

const GalleryEntry picking("Expedition: start", [] {
    const SoldierCounts army{{SoldierId(103), 1800}, {SoldierId(203), 900}, {SoldierId(303), 3300}};
    open<StrongholdList>(MarchPlan{.tag = {12, 5}},
                         std::vector<Start>{{"Rowan", {0, 0}, army},
                                            {"Oakhold", {9, 4}, army, BastionData()},
                                            {"Fenwatch", {30, 11}, {{SoldierId(401), 40}}, BastionData()}});
});

} // namespace

Start cityStart()
{
    const SoldierCounts& all = session().user.get<ArmyPart>().soldierData;
    return {session().user.lord.name, majorCityCrood(), Selection(session().config, all, {}).available()};
}

Start startAt(const BastionData& stronghold)
{
    return {stronghold.name, stronghold.pos, {stronghold.army.begin(), stronghold.army.end()}, stronghold};
}

void leaveFrom(const Start& start, MarchPlan plan)
{
    plan.ori = start.ori;
    if (plan.status == EXPED_STATE_MOBILIZE) {
        plan.armyType = ARMYTYPEPVEANDPVP;
        plan.otherStronghold = start.stronghold;
    } else if (plan.status == GODGENERAL_BATTLE_MASS) {
        plan.armyType = ARMYTYPEPVP;
        plan.teamType = TEAM_TYPE_GOD_GENERAL;
        plan.fort = fortAt(plan.tag.x, plan.tag.y);
    } else if (!joinsOthers(plan.status)) {
        return askInScene(msg::worldMapPath(plan.ori, plan.tag, MarchStatus(plan.status)),
                          [plan](const Content& c) {
                              MarchPlan told = plan;
                              told.tag = {int(c["x"].toInt(plan.tag.x)), int(c["y"].toInt(plan.tag.y))};
                              told.armyType = int(c["armyType"].toInt());
                              told.npc = c["npc"].toInt();
                              showExpedLayer(told);
                          });
    }
    showExpedLayer(plan);
}

void openStartPicker(const MarchPlan& plan)
{
    open<StrongholdList>(plan, startsFor(plan));
}

} // namespace expedition
