#include "game/march_pieces.hpp"

#include "data/number_text.hpp"
#include "game/hero_card.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/heroes.hpp"
#include "model/session.hpp"

void showHeroSlot(Node& slot, HeroId hero, bool canFill)
{
    const Form place(slot);
    const ServantData* const own = ownHero(hero);
    place.setShown("Image_Add1", !own);
    place.setShown("Image_Add", canFill);
    place.setShown("Panel_hero", own);
    if (own)
        showHeroCard(place.the("Panel_hero"), *own, {.state = false, .hint = false});
}

void showParade(Node& parade, const SoldierCounts& soldiers)
{
    using enum SoldierKind;
    for (const SoldierKind line : {Infantry, Cavalry, Archers, Siege}) {
        const SoldierRow* best = nullptr;
        for (const auto& [kind, count] : soldiers)
            if (const SoldierRow& row = session().config[kind];
                count > 0 && row.bigType == line && (!best || row.level > best->level))
                best = &row;
        const std::string place = numbered("Image_troop", int(line));
        Form(parade).setShown(place, best);
        if (best)
            Form(parade).setPicture(place, soldierIcon(*best));
    }
}

std::string attackFigure(const SoldierCounts& soldiers, std::span<const HeroId> heroes)
{
    constexpr std::int64_t SHOWN_AS_ONE = 10;
    std::int64_t attack = getHerosAttack(heroes);
    for (const auto& [kind, count] : soldiers)
        attack += count * session().config[kind].attack;
    return shortNumber(attack / SHOWN_AS_ONE);
}

std::int64_t getHerosAttack(std::span<const HeroId> heroes)
{
    std::int64_t power = 0;
    for (const HeroId hero : heroes)
        power += powerOfHero(hero);
    return power;
}

Properties skillsOf(std::span<const HeroId> heroes, ItemId pet)
{
    std::vector<ServantData> leaders;
    for (const HeroId id : heroes)
        if (const ServantData* const hero = ownHero(id))
            leaders.push_back(*hero);
    return skillsOf(session().config, leaders, pet);
}
