#include "heroes/hall.hpp"

#include "data/texts.hpp"
#include "game/hero_card.hpp"
#include "game/hero_details.hpp"
#include "heroes/pieces.hpp"
#include "kit/copies.hpp"
#include "kit/hold.hpp"
#include "kit/icons.hpp"
#include "model/heroes.hpp"
#include "rules/hero_growth.hpp"

namespace heroes {
namespace {

class Story : public Screen
{
public:
    explicit Story(HeroId hero) : Screen("heroStory", {.popIn = "Panel_story"})
    {
        const HeroRow& book = session().config[hero];
        setPicture("skill_icon", getServantHeadIcon(hero));
        the("Image_heroQuilty").setLook(inColourOf(getHeroQuality(book.quality), "rim"));
        setText("skill_title", book.name);
        the<Text>("skill_title").setColourName(heroNameColour(hero));
        setText("skill_Desc", book.desc);
        onClick("Panel_story", [this] { close(); });
    }
};

void showSkill(const Form& cell, HeroSkillId skill, int opensAt, int stage)
{
    const bool locked = stage < opensAt;
    cell.setPicture("Image_cellIcon", getHeroSkillIcon(session().config[skill]));
    cell.the<Image>("Image_cellIcon").setGrey(locked);
    cell.setShown("Image_cellLocked", locked);
    showWhileHeld(cell.widget("Image_cellBg"), "Layer_HeroSkillDetail",
                  [skill, opensAt, locked](Node& detail) {
                      showHeroSkillDetail(detail, skill, !locked,
                                          locked ? tr("SERVANT_STAGEUP_HINT", opensAt - 1) : "");
                  });
}

// The selected card has a frame, and its portrait breathes.
void markCard(const Form& card, bool selected)
{
    card.setShown("Image_frame", selected);
    Node& portrait = card.the<Image>("Image_icon");
    if (selected == portrait.acting())
        return;
    portrait.stopActions();
    dynamic_cast<Panel&>(*portrait.parent()).arrange();
    const Vec2 rest = portrait.position();
    if (selected)
        portrait.run(act::forever(
            act::sequence(act::moveTo(2s, rest + Vec2{0, 2}), act::moveTo(2s, rest - Vec2{0, 2}))));
}

} // namespace

Hall::Hall() : Screen("servantInfoView", {.popIn = "bg", .backdropCloses = false})
{
    onClick("Button_from", [this] { openChild<Story>(selected_); });
}

void Hall::showCards(std::vector<HeroId> first, std::optional<std::vector<HeroId>> others)
{
    setShown("Panel_ownTitle", others && !first.empty());
    setShown("Panel_othersTitle", others && !others->empty());
    const std::vector<HeroId> second = std::move(others).value_or(std::vector<HeroId>());
    cards_.clear();
    showGroup("Panel_own", first);
    showGroup("Panel_others", second);
    first.insert(first.end(), second.begin(), second.end());
    onSelectCell(cardOf(selected_) ? selected_ : first.empty() ? HeroId() : first.front());
}

void Hall::showGroup(std::string_view name, const std::vector<HeroId>& heroes)
{
    setShown(name, !heroes.empty());
    showCopies(the(name), "ServantCell", heroes.size(), [&](Node& card, std::size_t index) {
        const HeroId hero = heroes[index];
        cards_[hero] = &card;
        card.setName(concat("servant_cell_", hero.number()));
        fillCard(card, hero);
        dynamic_cast<Widget&>(card).onClick([this, hero] { onSelectCell(hero); });
    });
}

void Hall::fillCard(Node& card, HeroId hero)
{
    showHeroCard(card, hero);
}

Node* Hall::cardOf(HeroId hero) const
{
    const auto found = cards_.find(hero);
    return found == cards_.end() ? nullptr : found->second;
}

void Hall::setAppoint(HeroId hero)
{
    const Node* const card = cardOf(hero);
    if (!card)
        return;
    auto& view = the<ScrollView>("Panel_tableView");
    const float middle = card->convertTo(view.content(), card->bounds().centre()).y;
    view.scrollTo({0, view.content().size().height - middle - view.size().height / 2});
    onSelectCell(hero);
}

void Hall::onSelectCell(HeroId hero)
{
    selected_ = hero;
    for (const auto& [id, card] : cards_)
        markCard(Form(*card), id == hero);
    setShown("Panel_hero", bool(hero));
    if (hero)
        setHeroInfoPanel();
}

void Hall::setHeroInfoPanel()
{
    const ServantData hero = heroAsShown(selected_);
    const HeroRow& book = session().config[hero.id];
    setPicture("Image_head", "bust/" + book.icon);
    showFigures(*this, hero);
    setText("Text_Attack", getPower(session().config, hero));
    showStars(the("Panel_stars"), hero.step);
    showCopies(the("Panel_skills"), "heroSkill", book.skills.size(), [&](Node& cell, std::size_t index) {
        showSkill(Form(cell), book.skills[index].second, book.skills[index].first, hero.step);
    });
    showActions(hero.id);
}

} // namespace heroes
