// The allies' armies in the lord's city, who has sent any, and his own in an ally's.
#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/cell_actions.hpp"
#include "game/map_pictures.hpp"
#include "kit/fraction.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/time_text.hpp"
#include "kit/unfolding_list.hpp"
#include "net/msg/marches.hpp"
#include "rallies/rallies.hpp"

namespace rallies {
namespace {

class RepatriateRecord : public Screen
{
public:
    RepatriateRecord() : Screen("convergeReliefRecord", {.popIn = "bg"})
    {
        const std::vector<DefensHistoryData>& visits = records().defensHistoryList;
        setShown("Panel_nobody", visits.empty());
        showEach(the<TableView>("Panel_table"), visits, [](const Form& row, const DefensHistoryData& visit) {
            row.setText("relief_name", visit.name);
            row.setText("relief_army_num", visit.num);
            row.setText("relief_time", GetSecTime(visit.time));
        });
    }
};

void showGuest(const Form& row, const TeamArmyData& army)
{
    row.setPicture("relief_city_icon", getCityIcon(session().config[BuildingId(army.city)]));
    row.setText("relief_name", army.name);
    row.setText("relief_army_num", tr("LABEL_AND_VALUE", tr("TID_TROOPS"), numberText(soldiersIn(army))));
    row.setText("relief_fighting", tr("LABEL_AND_VALUE", tr("TID_ATTACK"), numberText(army.fightPower)));
    showArrival(row, "Text_5", "relief_time", army);
}

class ConvergeAidRecord : public Screen
{
public:
    explicit ConvergeAidRecord(const ArmyAidData& aid) : Screen("convergeAidRecord", {.popIn = "bg"})
    {
        setText("aid_name", aid.name);
        setText("army_num", tr("TID_SOLDIER_AMOUNT") + numberText(soldiersIn(aid)));
        showArrival(*this, "Text_state", "aid_time", aid);
        the<TableView>("Node_tab").show(int(aid.army.size()), [army = aid.army](Node& cell, int index) {
            showSoldier(cell, army[std::size_t(index)].first, army[std::size_t(index)].second);
        });
        onClick("Button_aid", [this, id = aid.armyId] {
            session().send(msg::callbackArmy(id));
            close();
        });
    }
};

// The lord's reinforcement of the city that covers the tile.
const TroopLineData* getArmyAid(Tile tile)
{
    for (const TroopLineData* const line : linesOf(gameMap(), session().user.lord.uid))
        if ((line->status == TEAM_ARMY_DEFENS || line->status == TEAM_ARMY_DEFENS_WAIT) &&
            line->tag == buildingTileOf(gameMap(), tile))
            return line;
    return nullptr;
}

void viewAid(Tile tile)
{
    if (const TroopLineData* const line = getArmyAid(tile))
        askInScene(msg::worldTeamArmyDetail(line->id),
                   [](const Content&) { open<ConvergeAidRecord>(*records().ConvergeAid); });
}

const TellsOfCells aid([](Tile tile, CellNews& news) { news.reinforced = getArmyAid(tile) != nullptr; });
const CellActions actions({{.button = CellButton::ArchInfo, .run = viewAid}});

} // namespace

CityReinforcements::CityReinforcements() : Screen("convergeRelief")
{
    onClick("Button_help_recold", [this] {
        ask(msg::worldTeamDefensHistory(), [this](const Content&) { openChild<RepatriateRecord>(); });
    });
    on(MsgCode::WORLD_TEAM_CITY_ARMY, [this](const Content&) { setHaveAid(); });
    for (const MsgCode change : {MsgCode::WORLD_TEAM_REJECT_ARMY, MsgCode::WORLD_TEAM_CITY_ARMY_WAIT})
        on(change, [](const Content&) { session().send(msg::worldTeamCityArmy()); });
    setHaveAid();
}

void CityReinforcements::setHaveAid()
{
    const RalliesPart& city = records();
    std::vector<TeamArmyData> guests;
    if (city.CityteamArmysoliderNum > 0)
        for (const auto& [id, army] : city.teamCityArmyInfoData)
            guests.push_back(army);
    setShown("Image_2", city.CityteamArmysoliderNum <= 0);
    setText("Text_total", tr("LABEL_AND_VALUE", tr("TID_REINFORCEMENT_AMOUNT"),
                             fraction(city.CityteamArmysoliderNum, city.CityteamArmyMaxSoliderNum)));
    the<Bar>("LoadingBar_total")
        .setPercent(percentOf(city.CityteamArmysoliderNum, city.CityteamArmyMaxSoliderNum));
    const auto showSoldiersOf = [this, guests](Node& node, int index) {
        const TeamArmyData& army = guests[std::size_t(index)];
        const Form details(node);
        showSoldiers(details.the("Panel_army"), army.army);
        details.onClick("Button_repatriate", [this, id = army.armyId] {
            send(msg::worldTeamArmyReject(records().CityteamArmyteamId, id));
        });
    };
    auto& list = the<ListView>("List_armies");
    list.clear();
    showUnfolding(
        list, {.count = int(guests.size()),
               .fill = [guests](const Form& row, int index) { showGuest(row, guests[std::size_t(index)]); },
               .fillDetails = showSoldiersOf});
}

} // namespace rallies
