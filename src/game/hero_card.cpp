#include "game/hero_card.hpp"

#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"
#include "rules/heroes.hpp"

#include <algorithm>

namespace {

constexpr int MOST_STARS = 6;

std::int64_t held(ItemId item)
{
    return session().user.get<ItemsPart>().countOf(item);
}

std::string stateText(ServantState state)
{
    switch (state) {
    case ServantState::SERVANT_STATE_MOVE:
        return std::string(tr("SERVANT_TEXT_MOVE"));
    case ServantState::SERVANT_STATE_WAIT:
        return std::string(tr("SERVANT_TEXT_WAIT"));
    case ServantState::SERVANT_STATE_SEARCH:
        return std::string(tr("SERVANT_TEXT_SEARCH"));
    case ServantState::SERVANT_STATE_ARCH:
        return std::string(tr("SERVANT_TEXT_ARCH"));
    case ServantState::SERVANT_STATE_EXPED:
        return std::string(tr("SERVANT_TEXT_EXPED"));
    default:
        return "";
    }
}

void showPortrait(const Form& card, HeroId hero, bool owned)
{
    constexpr std::string_view RIMS[] = {"rim-green", "rim-blue", "rim-purple", "rim-orange"};
    card.setPicture("Image_icon", getServantImage(hero));
    card.the<Image>("Image_icon").setGrey(!owned);
    card.the("Image_bg").setLook(RIMS[std::clamp(session().config[hero].quality, 1, 4) - 1]);
    card.setShown("Panel_level", owned);
    card.setShown("Image_starBg", owned);
    card.setShown("Panel_fragments", !owned);
    card.setShown("Panel_state", false);
}

} // namespace

bool hasFragmentsFor(HeroId hero)
{
    const auto& [fragment, needed] = session().config[hero].materials;
    return held(fragment) >= needed;
}

bool canUpStep(const ServantData& hero)
{
    const HeroStageRow* const next = getStageAttribute(session().config, hero.id, hero.step + 1);
    return next && std::ranges::all_of(next->materials,
                                       [](const auto& need) { return held(need.first) >= need.second; });
}

void showHeroCard(Node& card, const ServantData& hero)
{
    const Form form(card);
    showPortrait(form, hero.id, true);
    form.setText("Text_level", hero.lv);
    for (int star = 1; star <= MOST_STARS; ++star)
        form.setShown(concat("Image_star", star), star < hero.step);
    const std::string state = stateText(hero.state);
    form.setShown("Panel_state", !state.empty());
    form.setText("Text_state", state);
    form.setShown("Image_hint", canUpStep(hero));
}

void showHeroCard(Node& card, HeroId hero)
{
    if (const ServantData* const own = session().user.get<HeroesPart>().find(hero))
        return showHeroCard(card, *own);
    const Form form(card);
    const auto& [fragment, needed] = session().config[hero].materials;
    showPortrait(form, hero, false);
    form.setText("Text_Num", concat(held(fragment), "/", needed));
    form.the<Text>("Text_Num").setColourName(hasFragmentsFor(hero) ? "light-green" : "bright");
    form.setShown("Image_hint", hasFragmentsFor(hero));
}
