// All heroes at the left, the lord's own first; the chosen one stands in the hall at the right.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/hero_card.hpp"
#include "game/open/heroes.hpp"
#include "heroes/level_up.hpp"
#include "kit/help.hpp"
#include "kit/hold.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"
#include "net/msg/heroes.hpp"
#include "rules/heroes.hpp"

#include <tuple>

namespace heroes {
namespace {

constexpr int SKILL_CELLS = 3;

const ServantData* ownHero(HeroId id)
{
    return session().user.get<HeroesPart>().find(id);
}

// The higher, the earlier in the list.
auto rankOf(HeroId id)
{
    const ServantData* const own = ownHero(id);
    const bool ready = own ? own->state == ServantState::SERVANT_STATE_FREE : hasFragmentsFor(id);
    return std::tuple(own != nullptr, ready, session().config[id].quality,
                      own ? getPower(getAttribute(session().config, id, own->lv, own->step)) : 0);
}

std::vector<HeroId> formatViewDatas()
{
    std::vector<HeroId> listed;
    for (const HeroRow& book : session().config.all<HeroRow>())
        if (ownHero(book.id) || !book.featureHero || book.featureHero == session().user.lord.countryId)
            listed.push_back(book.id);
    std::ranges::stable_sort(listed, std::greater(), rankOf);
    return listed;
}

void showSkill(const Form& cell, const HeroSkillRow& skill, int opensAt, int stage)
{
    const bool locked = stage < opensAt;
    cell.setPicture("Image_skill", getHeroSkillIcon(skill));
    cell.the<Image>("Image_skill").setGrey(locked);
    cell.setShown("Image_lock", locked);
    showWhileHeld(cell.widget("Button_skill"), "heroSkillDetail", [&skill, opensAt, locked](Node& node) {
        const Form detail(node);
        detail.setText("Text_name", skill.skillname);
        detail.setText("Text_desc", skill.skilldesc);
        detail.setText("Text_locked", tr("SERVANT_STAGEUP_HINT", opensAt - 1));
        detail.setShown("Text_locked", locked);
    });
}

class ServantInfoView : public Screen
{
public:
    ServantInfoView() : Screen("servantInfoView", {.backdropCloses = false})
    {
        onClick("Button_about", [] { showHelp(HELP_HEROES); });
        onClick("Button_upgrade", [this] { openLevelUp(chosen_); });
        onClick("Button_stageUp", [this] { openStageUp(chosen_); });
        onClick("Button_forge", [this] {
            ask(msg::servantSummon(chosen_), [this, hero = chosen_](const Content&) {
                grid_.show(formatViewDatas());
                grid_.select(hero);
            });
        });
        leadsTo("Button_draw", openDrawCard);
        keepFresh([this] { grid_.show(formatViewDatas()); });
    }

private:
    void setHeroInfoPanel(std::optional<HeroId> hero)
    {
        setShown("Panel_hero", hero.has_value());
        if (!hero)
            return;
        chosen_ = *hero;
        const HeroRow& book = session().config[chosen_];
        const ServantData* const own = ownHero(chosen_);
        const int stage = own ? own->step : 1;
        setPicture("Image_head", "bust/" + book.icon);
        setText("Text_story", book.desc);
        setText("Text_heroLevel", tr("USE_LEVEL", own ? own->lv : 1));
        setShown("Text_heroLevel", own);
        showFigures(*this, chosen_, own ? own->lv : 1, stage);
        setShown("Button_upgrade", own);
        setShown("Button_stageUp", own);
        setShown("Image_canRise", own && canUpStep(*own));
        setShown("Button_forge", !own);
        setActive("Button_forge", hasFragmentsFor(chosen_));
        for (int i = 0; i < SKILL_CELLS; ++i) {
            Node& cell = the(concat("Skill_", i + 1));
            cell.setVisible(i < std::ssize(book.skills));
            if (i < std::ssize(book.skills)) {
                const auto& [opensAt, skill] = book.skills[std::size_t(i)];
                showSkill(Form(cell), session().config[skill], opensAt, stage);
            }
        }
    }

    HeroId chosen_;
    SelectionGrid<HeroId> grid_{the<TableView>("Panel_tableView"),
                                {.fill = [](Node& card, HeroId hero) { showHeroCard(card, hero); },
                                 .selected = [this](std::optional<HeroId> hero) { setHeroInfoPanel(hero); }}};
};

const Provides screen(showServantInfoView, [] {
    if (!openScreen<ServantInfoView>())
        open<ServantInfoView>();
});

const DisplayButtons button({{.name = "newHeroBtn",
                              .place = DisplayPlace::Menu,
                              .order = 30,
                              .icon = "heroes",
                              .caption = "IMG_CITY_HERO"_key,
                              .open = [] { showServantInfoView(); }}});

} // namespace
} // namespace heroes
