// The lessons that tasks begin in the city: barracks, a speed-up, healing, trade, and the first hero.
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "data/player/army.hpp"
#include "data/texts.hpp"
#include "guide/steps.hpp"
#include "kit/costs.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "model/heroes.hpp"
#include "model/items.hpp"
#include "model/map.hpp"
#include "rules/trade.hpp"

namespace guide {
namespace {

bool isIdle(std::string_view type)
{
    return buildingAt(siteOf(type)) && workAt(siteOf(type)).state == BuildingState::BUILDINGSTATE_NORMAL;
}

// A hand that points at what can't be done would hold the player there.
bool canBuild(const BuildingRow* row)
{
    return row && getFreeBuildingQueue() && isEnough(row->cost) &&
           areNeedsMet(session().config, standingBuildings(), *row);
}

bool canBuildBarracks()
{
    const Config& config = session().config;
    return std::ranges::any_of(config.all<BuildingShopRow>(), [&](const BuildingShopRow& offer) {
        const BuildingRow& row = config[offer.buildingId];
        return offer.countryId == session().user.lord.countryId && row.type == BUILDING_TYPE_BARRACK &&
               isUnlocked(config, standingBuildings(), row) && canBuild(&row);
    });
}

Chain buildBarrack()
{
    return {.base = guideBuildBarrack,
            .ready = canBuildBarracks,
            .steps = joined({{talk("Talk_1", 8, isDone(guideBuildBarrack_TaskID))},
                             construction("OpenBuildingShop", "Barrack", BUILDING_TYPE_BARRACK,
                                          guideBuildBarrack_TaskID)})};
}

bool canRaiseCentre()
{
    return isIdle(BUILDING_TYPE_CENTER) &&
           canBuild(session().config.find(buildingAt(siteOf(BUILDING_TYPE_CENTER))->nextlvid));
}

// Whoever is idle can help to build, and that costs nothing.
Chain moreBuilders()
{
    const Condition helped = [] {
        const auto crew = session().user.city.buildingQueue.find(BQ_BUILDING_QUEUE_FIRST);
        return crew == session().user.city.buildingQueue.end() || session().user.wealth.idlefarmer() <= 0 ||
               crew->second.curFamer > session().config[crew->second.defid].initMinFamer;
    };
    return {
        .base = guideMoreBuilders,
        .ready = [helped] { return !helped(); },
        .steps = {talk("Talk_1", 29, helped),
                  {.name = "OpenWorkers",
                   .target = named("allotBtn"),
                   .passed = either(helped, [] { return onScene("allotLayer") != nullptr; })},
                  {.name = "ChooseBuilders",
                   .target = named("allotLayer/place_1"),
                   .until = GuideEvent::BuildersOpened,
                   .passed = helped},
                  {.name = "AddBuilder", .target = inHanded("btn_add"), .passed = helped, .untilTap = true},
                  {.name = "ConfirmBuilders", .target = named("allotPopover/btn_ok"), .passed = helped}}};
}

Chain centerLevelUp()
{
    const TaskId task = guideCenterLevelUp_TaskID;
    const Condition nearlyOver =
        either(isDone(task), [] { return canFree(workAt(siteOf(BUILDING_TYPE_CENTER))); });
    return {.base = guideCenterLevelUp,
            .ready = [] { return canRaiseCentre() && hasSpeedUpFor(USETYPE_LEVELUP); },
            .steps = joined(
                {{talk("Talk_1", 26, isDone(task))},
                 centreUpgrade(task),
                 {saved(clickBuilding("ClickCenter_2", BUILDING_TYPE_CENTER, nearlyOver)),
                  clickOption("ClickFasterOpt", BTN_FASTER_ITEM, GuideEvent::SpeedUpOpened, nearlyOver),
                  {.name = "ClickFasterSureButton", .target = handedAndConfirmed, .passed = nearlyOver},
                  freeFinish("FreeCenter", BUILDING_TYPE_CENTER, task)}})};
}

bool canHeal()
{
    return isIdle(BUILDING_TYPE_ABBEY) && session().user.get<ArmyPart>().isDesableSolider;
}

Chain treat()
{
    const Condition heals = either(isDone(guideTreat_TaskID), [] { return !isIdle(BUILDING_TYPE_ABBEY); });
    return {.base = guideTreat,
            .ready = canHeal,
            .steps = {talk("Talk_1", 23),
                      clickBuilding("ClickAbbey", BUILDING_TYPE_ABBEY),
                      clickOption("ClickTreatOpt", BTN_TREAT, GuideEvent::HealingOpened),
                      {.name = "ChooseAllButton", .target = handed, .until = GuideEvent::AllWoundedChosen},
                      {.name = "ChooseTreatButton", .target = handed, .passed = heals}}};
}

// One caravan at a time.
bool canTrade()
{
    const BuildingRow* const market = buildingAt(siteOf(BUILDING_TYPE_MARKET));
    return isIdle(BUILDING_TYPE_MARKET) && !ownCaravan() && isEnough({.food = tradeLoad(*market, FOOD_GET)});
}

Chain unionCityTrade()
{
    const Condition trades = either(isDone(guideUnionCityTrade_TaskID), ownCaravan);
    Step option = clickOption("ClickTradeOpt", BTN_GOLDTRADE, GuideEvent::TradeBoardFilled, trades);
    option.tip = "UPDATELAYER_TIPS_P1"_key;
    return {.base = guideUnionCityTrade,
            .ready = canTrade,
            .steps = {talk("Talk_1", 12, trades),
                      clickBuilding("ClickMarket", BUILDING_TYPE_MARKET, trades),
                      option,
                      {.name = "ClickBeginTrade", .target = inHanded("Button_trade"), .passed = trades},
                      {.name = "CloseUnionCityTradeView",
                       .target = named("unionCityTradeView/Button_close"),
                       .passed = isGone("unionCityTradeView"),
                       .saved = true},
                      talk("Talk_2", 13)}};
}

bool hasHero()
{
    return !ownHeroes().empty();
}

bool hasDrawn()
{
    return hasHero() || getServantWhoCanSummon();
}

std::vector<Step> firstDraw()
{
    return {talk("Talk_1", 27, hasHero),
            clickBuilding("ClickCastle", BUILDING_TYPE_CASTLE, hasDrawn),
            clickOption("ClickDrawCardOpt", BTN_DRAWCARD, GuideEvent::CardDrawShown, hasDrawn),
            {.name = "ChooseDrawOnceButton",
             .target = handed,
             .until = GuideEvent::CardDrawTapped,
             .passed = hasDrawn},
            {.name = "ChooseDrawWaitDrawResult",
             .until = GuideEvent::CardDrawResult,
             .passed = [] { return hasDrawn() && isGone("DrawCardLayer")(); }},
            {.name = "ChooseDrawOkButton",
             .target = handed,
             .passed = isGone("summonRewards"),
             .savesAhead = true}};
}

std::vector<Step> firstHero()
{
    const auto card = [](Node*) {
        return onScene(concat("servant_cell_", getServantWhoCanSummon().number()));
    };
    return {{.name = "ClickStatus",
             .begins = true,
             .target = named("Button_servant"),
             .reveal = [] { mainCity()->lookAt(cityMap().point("Button_servant")); },
             .until = GuideEvent::HeroesOpened,
             .passed = hasHero,
             .saved = true},
            {.name = "ChooseHero", .target = card, .passed = hasHero, .untilTap = true},
            {.name = "ClickForgeButton", .target = named("Button_forge"), .passed = hasHero},
            {.name = "WaitForgeAniFinished",
             .until = GuideEvent::HeroSummonShown,
             .passed = [] { return openScreens().empty(); }},
            {.name = "CloseServantView",
             .target = [](Node*) { return openScreens().front()->find("Button_close"); },
             .passed = [] { return openScreens().empty(); },
             .saved = true}};
}

Chain drawCard()
{
    const auto ready = [] {
        return hasDrawn() ||
               (isIdle(BUILDING_TYPE_CASTLE) && session().user.get<HeroesPart>().drawCardData.isFree);
    };
    return {.base = guideDrawCard,
            .ready = ready,
            .steps = joined({firstDraw(), firstHero()}),
            .endsTutorial = true};
}

const Chains chains{buildBarrack, moreBuilders, centerLevelUp, treat, unionCityTrade, drawCard};

} // namespace
} // namespace guide
