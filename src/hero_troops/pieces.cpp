#include "hero_troops/pieces.hpp"

#include "data/texts.hpp"
#include "game/march_pieces.hpp"
#include "game/open/heroes.hpp"
#include "kit/help.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "net/msg/heroes.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

std::int64_t reachedOf(const Json& progress, int condition)
{
    for (const Json& entry : progress)
        if (entry["tId"].toInt() == condition)
            return entry["tNum"].toInt();
    return 0;
}

} // namespace

const HeroTroopLineData* ownTroop()
{
    return playerHeroTroopData(mapOf(session(), MapKind::Home), session().user.lord.uid);
}

const PveTaskData* ownTask()
{
    const std::optional<PveTaskData>& task = session().user.get<HeroTasksPart>().curPveTaskData;
    return task && session().config.find(task->id) ? &*task : nullptr;
}

bool troopDoes(HeroTroopAction action)
{
    return ownTroop() && ownTroop()->status == action;
}

HeroSlots companyOf(Preferring preferring)
{
    std::vector<HeroId> heroes = ownTroop() ? ownTroop()->hero : freeHeroes();
    if (!ownTroop() && preferring == Preferring::Humblest)
        std::ranges::reverse(heroes);
    HeroSlots company{};
    std::copy_n(heroes.begin(), std::min(heroes.size(), company.size()), company.begin());
    return company;
}

std::int64_t powerOf(const HeroSlots& company)
{
    std::int64_t power = 0;
    for (const HeroId hero : company)
        power += powerOfHero(hero);
    return power;
}

// Troops of others are told with the code of its answer.
Request orderTo(std::string_view heroes, Tile tile, Tile from, HeroTroopAction action,
                std::optional<HeroTroopAction> onArrival, int digs)
{
    return msg::servantTroopsStateChange(heroes, tile, from, action, onArrival, digs)
        .answerNames("uid", session().user.lord.uid);
}

Request moveTo(Tile tile, std::optional<HeroTroopAction> onArrival)
{
    return orderTo(msg::heroSlots(companyOf()), tile, ownTroop()->tag, HERO_TROOP_ACTION_MOVE, onArrival);
}

Request returnHome(std::string_view heroes)
{
    return orderTo(heroes, majorCityCrood(), ownTroop()->tag, HERO_TROOP_ACTION_RETURN,
                   HERO_TROOP_ACTION_GOHOME);
}

void showGoals(Node& column, const HeroTaskRow& task, const Json* progress, Counting counting)
{
    column.removeChildren();
    for (const HeroTaskRow::Aim& aim : task.aims) {
        const Form line(column.add(loadLayout("heroTaskGoal")));
        const std::int64_t told = progress ? reachedOf(*progress, aim.condition) : 0;
        const std::int64_t reached = counting == Counting::AsTold ? told : std::min(told, aim.needed);
        line.setText("Text_goal", aim.words);
        line.setText("Text_reached",
                     progress ? concat('(', reached, '/', aim.needed, ')') : concat("× ", aim.needed));
        line.setPicture("Image_goal", progress && reached >= aim.needed ? "ui/tick" : "icon/quest");
    }
}

TroopScreen::TroopScreen(std::string_view layout, const ScreenSetup& setup, Preferring preferring)
    : Screen(layout, setup), company_(companyOf(preferring))
{
    onClick("Button_about", [] { showHelp(HELP_HEROES); });
    keepFresh([this] { showCompany(); });
}

void TroopScreen::showCompany()
{
    for (std::size_t slot = 0; slot < company_.size(); ++slot) {
        const Form place(the(numbered("Panel_slot", int(slot) + 1)));
        showHeroSlot(place.the("Panel_card"), company_[slot], !ownTroop());
        place.setShown("Button_cancel", company_[slot] && !ownTroop());
        place.onClick("Button_cancel", [this, slot] { setHeroItem(slot, {}); });
        place.onClick("Image_Border", [this, slot] { tapSlot(slot); });
    }
    setText("Text_power", powerOf(company_));
}

std::vector<HeroId> TroopScreen::candidates() const
{
    std::vector<HeroId> heroes = freeHeroes();
    std::erase_if(heroes, [this](HeroId hero) { return std::ranges::count(company_, hero) > 0; });
    return heroes;
}

void TroopScreen::tapSlot(std::size_t slot)
{
    if (ownTroop()) {
        if (company_[slot])
            openHero(company_[slot], HeroJump::NONE);
    } else if (candidates().empty()) {
        showTips(tr("SERVANTADVENTVIEW_NONORMALHERO"));
    } else {
        showSelectView(candidates(), [screen = Weak<TroopScreen>(this), slot](HeroId hero) {
            if (screen)
                screen->setHeroItem(slot, hero);
        });
    }
}

void TroopScreen::setHeroItem(std::size_t slot, HeroId hero)
{
    company_[slot] = hero;
    showCompany();
    companyChanged();
}

} // namespace hero_troops
