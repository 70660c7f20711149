// The tower's research: room in rallies, room for reinforcements, the rallies' speed. It takes horns.
#include "data/texts.hpp"
#include "game/item_offers.hpp"
#include "game/open/backpack.hpp"
#include "game/scenes.hpp"
#include "game/tech_needs.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "kit/unfolding_list.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "model/items.hpp"
#include "model/plots.hpp"
#include "model/research.hpp"
#include "net/msg/troops.hpp"
#include "rallies/rallies.hpp"

namespace rallies {
namespace {

constexpr ItemId HORN{73};
constexpr FlagTech FLAGS[]{RALLY_FLAG, AID_FLAG, MARCH_FLAG};

class HornShopView : public Screen
{
public:
    HornShopView() : Screen("hornShopView", {.popIn = "bg"})
    {
        std::vector<ItemOffer> goods = getShopResourceData(HORN_SHOP_TYPE);
        for (ItemOffer& offer : goods)
            std::get<WareOffer>(offer).shop = GETMORESHOP_TYPE; // servers sell them under that number
        showItemOffers(the<TableView>("Image_tableView"), std::move(goods), [this] { close(); });
        keepFresh([this] { setText("Text_hornNum", session().user.get<ItemsPart>().countOf(HORN)); });
    }
};

bool isOfSpeed(const TechRow& tech)
{
    return tech.techid == getFlagTechIdByCountryID(MARCH_FLAG, tech.countryId);
}

void showTech(const Form& row, const TechData& tech)
{
    const TechRow& shown = tech.next ? *tech.next : *tech.reached;
    row.setPicture("Image_9", techIcon(shown));
    row.setText("Text_title", concat(shown.name, ' ', tr("USE_LEVEL", tech.level())));
    row.setText("Text_curLv",
                tr("LABEL", tr(isOfSpeed(shown) ? "FLAGSUBCELL_FIREMARCH"_key : "FLAGSUBCELL_CAPACITY"_key)));
    row.setText("Text_curLv_num", tech.next ? shown.beforetxt : shown.successtxt);
    row.setText("Text_nextLv_num", shown.successtxt);
    row.setShown("Panel_next", tech.next);
    row.setText("Text_desc", shown.desc);
    row.setShown("Text_desc", !tech.teching);
    row.setShown("Panel_process", tech.teching.has_value());
    if (!tech.teching)
        return;
    row.countDown("LoadingBar_time", tech.teching->end);
    row.countDown("Text_precent", tech.teching->end);
}

void goToBuildingFromCity(const BuildingRow& needed)
{
    if (currentGameState() == GameState::GAME_STATE_CITY)
        goToNeeded(needed);
    else
        showTips(tr("TCN1_LHFGRHSH"));
}

void showNeeds(const Form& panel, const TechRow* next, PlotId tower)
{
    panel.setShown("Panel_complete", !next);
    panel.setShown("Panel_conditions", next);
    panel.setShown("Panel_costs", next);
    const TechWays ways{.toBuilding = goToBuildingFromCity, .toItems = [] { open<HornShopView>(); }};
    const bool isAllowed = next && showTechConditions(panel.the("Panel_conditions"), *next, ways);
    panel.setActive("optBtn_lvup_imm", isAllowed);
    panel.setActive("optBtn_lvup", isAllowed && isEnough(next->cost));
    setPrice(panel.the<Node>("optBtn_lvup_imm"),
             next ? std::optional(priceOfResearchAtOnce(*next, tower)) : std::nullopt);
    setTime(panel.the<Node>("optBtn_lvup"),
            next ? std::chrono::round<Millis>(getTechUpgradeTime(*next, tower)) : 0ms);
    if (next)
        showCosts(panel.the("Panel_costs"), next->cost, "techNeed");
}

void showSpeedUps(const Form& panel, PlotId tower)
{
    const BuildingWork work = workAt(tower);
    setPrice(panel.the<Node>("optBtn_lvup_imm"), getImmeCost(work));
    Form(panel.the("optBtn_lvup")).countDown("Text_detail", work.end);
}

} // namespace

TowerTechs::TowerTechs() : Screen("flagSubcell"), tower_(plotOf(BUILDING_TYPE_TOWER))
{
    const CountryId country = session().user.lord.countryId;
    for (const FlagTech flag : FLAGS)
        if (const TechRow* const first =
                findTech(session().config, getFlagTechIdByCountryID(flag, country), 1, country);
            first && tower_)
            techs_.push_back(first);
    setShown("Panel_nobody", techs_.empty());
    for (const MsgCode change : {MsgCode::CITY_TECH_INIT, MsgCode::CITY_TECH_UPLEVEL,
                                 MsgCode::CITY_TECH_FINISH, MsgCode::CITY_BUILDING_FARMERCHANGE})
        on(change, [this](const Content&) { showRows(); });
    showRows();
    keepFresh([this] { showDetails(); });
    every(1s, [this] { showDetails(); });
}

// All are folded.
void TowerTechs::showRows()
{
    auto& list = the<ListView>("ScrollView_item");
    list.clear();
    details_ = {};
    showUnfolding(
        list, {.count = int(techs_.size()),
               .fill = [this](const Form& row, int i) { showTech(row, techDataOf(*techs_[std::size_t(i)])); },
               .fillDetails =
                   [this](Node& details, int i) {
                       details_ = &details;
                       unfolded_ = techs_[std::size_t(i)];
                       bindDetails(Form(details));
                       showDetails();
                   }});
}

void TowerTechs::bindDetails(const Form& details)
{
    const Form upgrade(details.the("Panel_converge_upgrade")), running(details.the("Panel_converge_imm"));
    const TechRow* const next = techDataOf(*unfolded_).next;
    const auto study = [this, next](bool atOnce) {
        send(msg::techUpLevel(TechnologyId(next->techid), next->level, tower_, atOnce));
    };
    upgrade.onClick("optBtn_lvup", [study] { study(false); });
    upgrade.onClick("optBtn_lvup_imm", [this, next, study] {
        confirmPrice([this, next] { return priceOfResearchAtOnce(*next, tower_); }, [study] { study(true); });
    });
    running.onClick("optBtn_lvup", [this] {
        if (hasSpeedUpFor(USETYPE_STUDY))
            openSpeedUp(tower_);
        else
            showTips(tr("USE_PROP_NOT_NUMBER"));
    });
    running.onClick("optBtn_lvup_imm", [this] { finishForDiamonds(tower_); });
}

void TowerTechs::showDetails()
{
    if (!details_)
        return;
    const Form details(*details_.get());
    const TechData tech = techDataOf(*unfolded_);
    details.setShown("Panel_converge_imm", tech.teching.has_value());
    details.setShown("Panel_converge_upgrade", !tech.teching);
    if (tech.teching)
        showSpeedUps(Form(details.the("Panel_converge_imm")), tower_);
    else
        showNeeds(Form(details.the("Panel_converge_upgrade")), tech.next, tower_);
}

} // namespace rallies
