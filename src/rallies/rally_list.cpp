// The alliance's rallies, and those against its members.
#include "data/config/map.hpp"
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/time_text.hpp"
#include "net/msg/marches.hpp"
#include "rallies/rallies.hpp"

namespace rallies {
namespace {

constexpr Seconds SERVERS_DELAY = 1s; // until it has moved on from what has ended

// One side, in the upper or the lower half of the row.
struct Line
{
    std::string leader;
    std::string others{};
    std::string count{};
};

Line attackersOf(const allianceConverge& rally)
{
    const aConvergeBattle& side = rally.attacker;
    return {taggedName(side.family, side.leader), joined(side.playerlist, tr("LIST_SEPARATOR")),
            fraction(side.playernum, side.playmaxNum)};
}

Line defendersOf(const allianceConverge& rally)
{
    const Config& config = session().config;
    switch (rally.target.ConergeType) {
    case RallyKind::Throne:
        return {tr("CELL_THRONE")};
    case RallyKind::RoamingLegion:
    case RallyKind::GodGeneral:
        return {config[BossId(rally.target.centerId)].name};
    case RallyKind::Fort:
        return {fortOf(rally.target).name};
    default:
        const aConvergeBattle side = rally.defener.value_or(aConvergeBattle());
        return {taggedName(side.family, side.leader), joined(side.playerlist, tr("LIST_SEPARATOR")),
                rally.defener ? concat(side.playernum) : ""};
    }
}

void showSides(const Form& row, const allianceConverge& rally)
{
    const Line ours = rally.attacks ? attackersOf(rally) : defendersOf(rally);
    const Line theirs = rally.attacks ? defendersOf(rally) : attackersOf(rally);
    row.setText("Text_ours", ours.leader);
    row.setText("Text_ourNames", ours.others);
    row.setText("con_peib_num", ours.count);
    row.setText("Text_theirs", theirs.leader);
    row.setText("Text_theirNames", theirs.others);
    row.setText("con_hostility_num", theirs.count);
    row.setShown("Panel_hostility", !theirs.count.empty());
    row.setPicture("Image_ours", rally.attacks ? "icon/attack" : "icon/defend");
    row.setPicture("Image_theirs", rally.attacks ? "icon/defend" : "icon/attack");
}

std::string stateOf(const allianceConverge& rally)
{
    if (isMarching(rally.status))
        return tr(rally.attacks ? "TCN1_HRMOVE"_key : "TCN1_HRCOMEINGTYH"_key);
    if (rally.status == TEAM_WAIT || rally.status == THRONE_TEAM_WAIT)
        return tr(rally.attacks ? "TID_ASSEMBLE"_key : "TCN1_HDEERAWDGTRET"_key);
    return "";
}

void showRally(const Form& row, const allianceConverge& rally)
{
    row.setPicture("Image_stage", rally.attacks ? "panorama/attack" : "panorama/defence");
    row.setPicture("con_city_icon", pictureOf(rally.target));
    row.the("Panel_type").setLook(rally.attacks ? "tag-red" : "tag-blue");
    row.setText("con_fight_type", tr(rally.attacks ? "TCN1_EAHREEWARH"_key : "MAIL_FIGHT_DEFEND_"_key));
    row.setText("con_name", nameOf(rally.target));
    showCoordinates(row.the("con_point"), {rally.target.place, gameMapKind()});
    showSides(row, rally);
    row.setText("Text_state", rally.end.over(session().device.clock) ? "" : stateOf(rally));
    row.the<Text>("Text_state").setColourName(rally.attacks ? "soft" : "bad");
    Text& time = row.the<Text>("con_count_time");
    time.setColourName(rally.attacks ? "ink" : "bad");
    countDown(time, {.end = rally.end, .format = [](Millis left) {
                         return left > 0ms ? formartSecTime(left) : tr("TID_ASSEMBLED");
                     }});
}

} // namespace

RallyList::RallyList() : Screen("allianceconverge")
{
    onClick("Button_record",
            [this] { ask(msg::worldTeamHistory(), [](const Content&) { showRallyRecords(); }); });
    the<TableView>("Table_rallies").onTap([this](int index) {
        const allianceConverge& rally = rallies_[std::size_t(index)];
        const std::int64_t attackId = rally.attacks ? 0 : rally.attacker.attackId;
        ask(msg::worldTeamArmyInfo(rally.teamId, attackId),
            [attacks = rally.attacks, attackId](const Content&) { showRallyDetail(attacks, attackId); });
    });
    on(MsgCode::WORLD_TEAM_INFO, [this](const Content&) { setData(); });
    for (const MsgCode change : {MsgCode::WORLD_TEAM_CREATE, MsgCode::WORLD_TEAM_ADD,
                                 MsgCode::WORLD_TEAM_ARMY_WAIT, MsgCode::WORLD_TEAM_RELEASE})
        on(change, [](const Content&) { session().send(msg::worldTeamInfo()); });
    setData();
}

void RallyList::setData()
{
    rallies_.clear();
    std::optional<Millis> soonest;
    for (const auto& [id, rally] : records().teamArmyData) {
        rallies_.push_back(rally);
        if (const Millis left = rally.end.left(session().device.clock); left > 0ms)
            soonest = std::min(left, soonest.value_or(left));
    }
    // The later ends are awaited too, even if this one isn't answered.
    nextEnd_ = soonest ? after(*soonest + SERVERS_DELAY,
                               [this] {
                                   session().send(msg::worldTeamInfo());
                                   setData();
                               })
                       : Started();
    setShown("converge_hint", rallies_.empty());
    showEach(the<TableView>("Table_rallies"), rallies_, showRally);
}

} // namespace rallies
