#include "expedition/company.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "game/hero_card.hpp"
#include "game/march_pieces.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "model/session.hpp"
#include "rules/hero_growth.hpp"

#include <algorithm>

namespace expedition {
namespace {

Settings& settings()
{
    return session().device.settings;
}

const ServantData* guestOf(const Expedition& march)
{
    const auto& rehearsal = march.plan.rehearsal;
    return rehearsal && rehearsal->hero ? &*rehearsal->hero : nullptr;
}

} // namespace

Company::Company(Node& screen, Expedition& march, std::function<void(bool heroes)> changed)
    : Form(screen), march_(march), changed_(std::move(changed)),
      heroes_(guestOf(march) ? std::vector<HeroId>() : ownHeroes()), pets_(ownPets())
{
    std::ranges::stable_partition(heroes_, isHeroFree);
    bindSlots();
    bindBoxes();
    if (!march.isDig()) {
        if (!march.plan.voyage && settings().get(keys::isPet))
            march.pet = usualPet();
        initHeros(settings().get(keys::isCarryHero) ? heroes_ : std::vector<HeroId>());
    }
    showSlots();
}

// The one that went along last, or else any.
ItemId Company::usualPet() const
{
    const ItemId last(settings().get(keys::dressPetId));
    if (std::ranges::count(pets_, last, &ItemAmounts::value_type::first) > 0)
        return last;
    return pets_.empty() ? ItemId() : pets_.front().first;
}

void Company::bindSlots()
{
    for (int slot = 1; slot <= int(HEROES_IN_A_MARCH); ++slot)
        onClick(numbered("Panel_Icon", slot), [this] { initHeroList(); });
    onClick("Panel_Icon5", [this] { initAnimalsList(); });
    for (const std::string_view way : {"Panel_HeroList", "Button_listDone"})
        onClick(way, [this] { setShown("Panel_HeroList", false); });
}

void Company::bindBoxes()
{
    auto& heroBox = the<CheckBox>("heroCheckBox");
    heroBox.setChecked(settings().get(keys::isCarryHero));
    heroBox.onChange([this](bool goAlong) {
        settings().set(keys::isCarryHero, goAlong);
        initHeros(goAlong ? heroes_ : std::vector<HeroId>());
        change();
    });
    auto& petBox = the<CheckBox>("animalCheckBox");
    petBox.setActive(!pets_.empty() && !march_.plan.voyage);
    petBox.onChange([this](bool goesAlong) { animalClick(goesAlong ? usualPet() : ItemId()); });
}

void Company::takePreset(const std::map<int, HeroId>& preset)
{
    if (march_.isDig())
        return;
    std::vector<HeroId> wanted;
    for (const auto& [slot, hero] : preset)
        if (ownHero(hero))
            wanted.push_back(hero);
    initHeros(wanted);
    change();
}

void Company::initHeros(const std::vector<HeroId>& wanted)
{
    for (std::size_t slot = 0; slot < HEROES_IN_A_MARCH; ++slot)
        march_.heroes[slot] = slot < wanted.size() && isHeroFree(wanted[slot]) ? wanted[slot] : HeroId();
}

void Company::showSlots() const
{
    const bool canSelect = std::ranges::any_of(heroes_, [this](HeroId hero) {
        return isHeroFree(hero) && std::ranges::count(march_.heroes, hero) == 0;
    });
    for (std::size_t slot = 0; slot < HEROES_IN_A_MARCH; ++slot)
        showHeroSlot(the(numbered("Panel_Icon", int(slot) + 1)), march_.heroes[slot], canSelect);
    const ServantData* const guest = guestOf(march_);
    if (guest) {
        const Form first(the("Panel_Icon1"));
        first.setShown("Image_Add1", false);
        first.setShown("Panel_hero", true);
        showHeroCard(first.the("Panel_hero"), *guest, {.state = false, .hint = false});
    }
    setText("Text_ATKNum", guest ? getPower(session().config, *guest) : getHerosAttack(march_.heroes));

    the<CheckBox>("animalCheckBox").setChecked(bool(march_.pet));
    setShown("Image_addPet", !march_.pet && !pets_.empty());
    setShown("Panel_pet", bool(march_.pet));
    if (march_.pet)
        showItem(the("Panel_pet"), march_.pet, {}, ItemTap::Nothing);
}

void Company::change(bool heroes)
{
    showSlots();
    the<TableView>("heroScroll").refresh();
    the<TableView>("animalScroll").refresh();
    changed_(heroes);
}

// --- The lists ---

void Company::initHeroList()
{
    auto& table = the<TableView>("heroScroll");
    table.show(int(heroes_.size()), [this](Node& card, int index) {
        const HeroId hero = heroes_[std::size_t(index)];
        showHeroCard(card, heroAsShown(hero),
                     {.isActived = isHeroFree(hero),
                      .state = !isHeroFree(hero),
                      .hint = false,
                      .selected = std::ranges::count(march_.heroes, hero) > 0});
    });
    table.onTap([this](int index) { heroClick(heroes_[std::size_t(index)]); });
    setShown("Panel_HeroList", true);
    setShown("heroScroll", true);
    setShown("animalScroll", false);
    setText("Text_listHint", tr(heroes_.empty() ? "QUICKTROOPS_NO_HEROES"_key : "EXPEDITION_HERO_HINT"_key));
}

void Company::heroClick(HeroId hero)
{
    const auto own = std::ranges::find(march_.heroes, hero);
    const auto empty = std::ranges::find(march_.heroes, HeroId());
    if (own != march_.heroes.end())
        *own = HeroId();
    else if (!isHeroFree(hero))
        return showTips(tr("CN2_10310"), Tip::Red);
    else if (empty == march_.heroes.end())
        return showTips(tr("CN2_10311"), Tip::Red);
    else
        *empty = hero;
    change();
}

void Company::initAnimalsList()
{
    if (march_.plan.voyage)
        return showTips(tr("EXPEDITION_NO_PETS_AT_SEA"), Tip::Red);
    auto& table = the<TableView>("animalScroll");
    showEach(table, pets_, [this](const Form& card, const auto& held) {
        const auto [pet, count] = held;
        showItem(card.the("petIcon"), pet, count, ItemTap::Nothing);
        card.setText("petName", session().config[pet].name);
        card.setText("petDescription", session().config[pet].describe);
        card.setShown("petSelectImg", pet == march_.pet);
    });
    table.onTap([this](int index) {
        const ItemId pet = pets_[std::size_t(index)].first;
        animalClick(pet == march_.pet ? ItemId() : pet);
    });
    setShown("Panel_HeroList", true);
    setShown("heroScroll", false);
    setShown("animalScroll", true);
    setText("Text_listHint", tr(pets_.empty() ? "EXPEDITION_NO_PETS"_key : "EXPEDITIONLAYER_PET_INFO"_key));
}

void Company::animalClick(ItemId pet)
{
    march_.pet = pet;
    settings().set(keys::isPet, bool(pet));
    change(false);
}

} // namespace expedition
