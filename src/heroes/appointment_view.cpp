// Heroes are appointed to the city's buildings: the screen, and the picker for one slot.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/building_states.hpp"
#include "game/hero_card.hpp"
#include "heroes/hall.hpp"
#include "heroes/offices.hpp"
#include "heroes/pieces.hpp"
#include "kit/copies.hpp"
#include "kit/icons.hpp"
#include "kit/selection_grid.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "rules/hero_growth.hpp"
#include "rules/hero_offices.hpp"

#include <cmath>

namespace heroes {
namespace {

class HeroEnterSelectView : public Hall
{
public:
    HeroEnterSelectView(Offices& offices, Office& office, std::size_t slot, std::function<void()> changed)
        : offices_(offices), office_(office), slot_(slot), changed_(std::move(changed))
    {
        for (const std::string_view name : {"Button_from", "Panel_attributes", "Panel_skillColumn"})
            setShown(name, false);
        setShown("Panel_bonus", true);
        setShown("Button_forge", true);
        onClick("Button_forge", [this] { act(); });
        showCards(listed());
    }

private:
    // Those who serve here, the free ones, all others.
    [[nodiscard]] std::vector<HeroId> listed() const
    {
        std::vector<HeroId> heroes = office_.heros;
        std::erase(heroes, HeroId());
        for (const HeroId hero : offices_.freeHeroes())
            heroes.push_back(hero);
        for (const HeroId hero : ownHeroes())
            if (std::ranges::count(heroes, hero) == 0)
                heroes.push_back(hero);
        return heroes;
    }

    void fillCard(Node& card, HeroId id) override
    {
        const Office* const post = offices_.officeOf(id);
        ServantData hero = heroAsShown(id);
        hero.state = post ? ServantState::SERVANT_STATE_WORKING : ServantState::SERVANT_STATE_FREE;
        showHeroCard(card, hero, {.isActived = !post || !post->isBusy()});
    }

    void showActions(HeroId hero) override
    {
        const Office* const post = offices_.officeOf(hero);
        setText("Button_forge", !post              ? tr("HEROENTERVIEW_TITLE")
                                : post == &office_ ? tr("HEROENTERSELECTVIEW_DOWN")
                                                   : tr("HEROENTERSELECTVIEW_CHANGE"));
        const int level = heroAsShown(hero).lv;
        showBonus("Text_nowAdd", tr("HEROENTERSELECTVIEW_NOWADD"), level);
        showBonus("Text_nextAdd", tr("HEROENTERSELECTVIEW_NEXTADD"), level + 1);
        setShown("Text_nextAdd", level < maxHeroLevel(session().config));
    }

    void showBonus(std::string_view name, std::string_view heading, int level)
    {
        std::vector<RichRun> text{rich::text(heading, "small")};
        for (const OfficeBonus& bonus :
             bonusesInOffice(session().config[selected()], level, office_.def->type))
            addBonusLine(text, bonus.property,
                         isPercent(bonus.property) ? percentText(shownPercent(bonus.value), 2)
                                                   : decimalText(bonus.value),
                         "small");
        the<RichText>(name).show(std::move(text));
    }

    void act()
    {
        const Office* const post = offices_.officeOf(selected());
        if (post && post->isBusy())
            return showTips(tr("HEROENTERSELECTVIEW_HERONOTCHANGE"));
        if (post == &office_)
            offices_.dismiss(selected());
        else
            offices_.appoint(selected(), office_, slot_);
        changed_();
        close();
    }

    Offices& offices_;
    Office& office_;
    const std::size_t slot_;
    const std::function<void()> changed_;
};

std::ptrdiff_t filledSlots(const Office& office)
{
    return std::ssize(office.heros) - std::ranges::count(office.heros, HeroId());
}

void showOffice(Node& node, Office* office)
{
    const Form cell(node);
    node.setName("Office_" + office->def->type);
    cell.setText("Text_name", office->def->name);
    cell.setPicture("Image_building", buildIcon(*office->def));
    cell.setText("Text_filled", concat(filledSlots(*office), '/', office->heros.size()));
    cell.setShown("Panel_busy", office->isBusy());
    cell.setText("Text_state", tr(nameOf(office->state, office->def->type)));
}

// What its heroes bring together; shares are added as the picker shows them.
std::vector<RichRun> bonusText(const Office& office)
{
    std::map<std::string, double> sums;
    for (const HeroId id : office.heros)
        if (const ServantData* const hero = ownHero(id))
            for (const OfficeBonus& bonus : bonusesInOffice(session().config[id], hero->lv, office.def->type))
                sums[bonus.property] += isPercent(bonus.property) ? shownPercent(bonus.value) : bonus.value;
    std::vector<RichRun> text;
    if (office.def->type == BUILDING_TYPE_DOOR && filledSlots(office) > 0)
        text.push_back(rich::text(tr("HEROENTERVIEW_DOORINFO"), "small"));
    for (const auto& [property, sum] : sums)
        addBonusLine(text, property, isPercent(property) ? percentText(sum) : decimalText(std::floor(sum)),
                     "num");
    return text;
}

class HeroEnterView : public TabbedScreen
{
public:
    explicit HeroEnterView(const Content& reply)
        : TabbedScreen("HeroEnterView", {.popIn = "bg"}), offices_(readAppointments(reply["list"])),
          saved_(offices_.sendList())
    {
        onClick("Button_quick", [this] { setShown("Panel_quick", true); });
        onClick("Panel_quick", [this] { setShown("Panel_quick", false); });
        onClick("Button_dismissAll", [this] {
            offices_.dismissAll();
            selectHero();
        });
        onClick("Button_appointAll", [this] { appointAll(); });
        setTabs({{.button = "Button_affairs", .chosen = [this] { showTab(MILITARY); }},
                 {.button = "Button_interior", .chosen = [this] { showTab(INTER); }}});
    }

private:
    void onExit() override
    {
        if (offices_.sendList() != saved_)
            saveAppointments(offices_.sendList());
        TabbedScreen::onExit();
    }

    void showTab(int tab)
    {
        tab_ = tab;
        buildings_.showAnew(offices_.ofTab(tab));
    }

    // After every change.
    void selectHero()
    {
        setShown("Panel_quick", false);
        buildings_.show(offices_.ofTab(tab_));
    }

    void showSlots(Office* office)
    {
        showCopies(the("Panel_slotRow"), "officeSlot", office ? office->heros.size() : 0,
                   [this, office](Node& place, std::size_t slot) { showSlot(Form(place), *office, slot); });
        const std::vector<RichRun> bonus = office ? bonusText(*office) : std::vector<RichRun>();
        the<RichText>("Text_bonus").show(bonus);
        setShown("Panel_bonus", !bonus.empty());
    }

    void showSlot(const Form& place, Office& office, std::size_t slot)
    {
        const ServantData* const hero = ownHero(office.heros[slot]);
        place.setShown("Panel_card", hero);
        if (hero)
            showHeroCard(place.the("Panel_card"), *hero,
                         {.isActived = !office.isBusy(), .state = false, .hint = false});
        place.setShown("Image_add", !office.isBusy() && !offices_.freeHeroes().empty());
        place.setShown("Button_dismiss", hero && !office.isBusy());
        place.onClick("Button_slot", [this, &office, slot] {
            if (office.isBusy())
                return showTips(tr("HEROENTERVIEW_THISNOTCHANGE"));
            openChild<HeroEnterSelectView>(offices_, office, slot, [this] { selectHero(); });
        });
        place.onClick("Button_dismiss", [this, &office, slot] {
            offices_.dismiss(office.heros[slot]);
            selectHero();
        });
    }

    void appointAll()
    {
        if (offices_.freeHeroes().empty())
            return showTips(tr("HEROENTERVIEW_THISNOHERO"));
        offices_.appointAll(buildings_.selection().value_or(nullptr), tab_);
        selectHero();
    }

    Offices offices_;
    const Appointments saved_;
    int tab_ = MILITARY;
    SelectionGrid<Office*> buildings_{the<TableView>("Table_buildings"),
                                      {.fill = showOffice, .selected = [this](std::optional<Office*> office) {
                                           showSlots(office.value_or(nullptr));
                                       }}};
};

const BuildingOptions
    option({{.id = BTN_HEROENTER,
             .icon = "icon/option-hero",
             .caption = "HEROENTERVIEW_TITLE"_key,
             .open = [](PlotId) { askThenOpen<HeroEnterView>(msg::heroenterinitdata()); }}});

} // namespace
} // namespace heroes
