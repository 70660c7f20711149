#include "game/hero_card.hpp"

#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/heroes.hpp"
#include "model/session.hpp"

namespace {

std::string stateText(ServantState state)
{
    switch (state) {
    case ServantState::SERVANT_STATE_FREE:
        return tr("SERVANT_TEXT_FREE");
    case ServantState::SERVANT_STATE_MOVE:
        return tr("SERVANT_TEXT_MOVE");
    case ServantState::SERVANT_STATE_WAIT:
        return tr("SERVANT_TEXT_WAIT");
    case ServantState::SERVANT_STATE_SEARCH:
        return tr("SERVANT_TEXT_SEARCH");
    case ServantState::SERVANT_STATE_ARCH:
        return tr("SERVANT_TEXT_ARCH");
    case ServantState::SERVANT_STATE_EXPED:
        return tr("SERVANT_TEXT_EXPED");
    case ServantState::SERVANT_STATE_WORKING:
        return tr("HEROENTERSELECTVIEW_ISWORKING");
    }
    return "";
}

void showState(const Form& card, ServantState state)
{
    const std::string text = stateText(state);
    card.setShown("Panel_state", !text.empty());
    card.setText("Text_state", text);
    card.the<Text>("Text_state")
        .setColourName(state == ServantState::SERVANT_STATE_FREE ? "light-green" : "bright");
}

} // namespace

void showHeroPortrait(Node& card, HeroId hero)
{
    const Form form(card);
    form.setPicture("Image_icon", getServantImage(hero));
    form.the<Image>("Image_icon").setGrey(false);
    form.the("Image_bg").setLook(inColourOf(getHeroQuality(session().config[hero].quality), "rim"));
    for (const std::string_view part :
         {"Panel_level", "Image_starBg", "Panel_state", "Panel_fragments", "Image_hint", "Image_Select"})
        form.setShown(part, false);
}

void showHeroCard(Node& card, const ServantData& hero, const HeroCardLook& look)
{
    const Form form(card);
    showHeroPortrait(card, hero.id);
    form.the<Image>("Image_icon").setGrey(!look.isActived);
    form.setShown("Panel_level", true);
    form.setText("Text_level", hero.lv);
    showStars(form.the("Image_starBg"), hero.step);
    if (look.state)
        showState(form, hero.state);
    form.setShown("Image_hint", look.hint && !look.selected && canUpStep(hero));
    form.setShown("Image_Select", look.selected);
}

void showHeroCard(Node& card, HeroId hero)
{
    if (const ServantData* const own = ownHero(hero))
        return showHeroCard(card, *own);
    const Form form(card);
    const auto& [fragment, needed] = session().config[hero].materials;
    showHeroPortrait(card, hero);
    form.the<Image>("Image_icon").setGrey(true);
    form.setShown("Panel_fragments", true);
    form.setText("Text_Num", concat(heroMaterialsHeld(fragment), "/", needed));
    form.the<Text>("Text_Num").setColourName(hasFragmentsFor(hero) ? "light-green" : "bright");
    form.setShown("Image_hint", hasFragmentsFor(hero));
}

std::string inColourOf(std::string_view frame, std::string_view family)
{
    return concat(family, frame.substr(frame.find('-')));
}

std::string heroNameColour(HeroId hero)
{
    return inColourOf(getHeroQuality(session().config[hero].quality), "light");
}

void showStars(Node& row, int stage)
{
    row.setVisible(stage > 1);
    int star = 0;
    for (const NodePtr& picture : row.children())
        picture->setVisible(++star < stage);
}
