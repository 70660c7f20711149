// The hall as a gallery of all heroes, and as a picker of one for a troop.
#include "data/texts.hpp"
#include "game/hero_card.hpp"
#include "game/open/heroes.hpp"
#include "heroes/hall.hpp"
#include "model/heroes.hpp"
#include "rules/hero_growth.hpp"

namespace heroes {
namespace {

class ShowAllHeroView : public Hall
{
public:
    ShowAllHeroView()
    {
        setText("Text_title", tr("SERVANT_BUTTON_HEROTITLE"));
        std::vector<HeroId> listed;
        for (const HeroRow& book : session().config.all<HeroRow>())
            if (canServe(book, session().user.lord.countryId))
                listed.push_back(book.id);
        std::ranges::stable_sort(listed, std::greater(),
                                 [](HeroId id) { return session().config[id].quality; });
        showCards(listed);
    }

private:
    void fillCard(Node& card, HeroId hero) override
    {
        ownHero(hero) ? showHeroPortrait(card, hero) : showHeroCard(card, hero);
    }
};

class ServantSelectView : public Hall
{
public:
    ServantSelectView(std::vector<HeroId> offered, std::function<void(HeroId)> setHeroItem)
    {
        setShown("Button_from", false);
        setShown("Button_forge", true);
        setText("Button_forge", tr("TID_COMMON_SURE"));
        onClick("Button_forge", [this, then = std::move(setHeroItem)] {
            close();
            then(selected());
        });
        std::ranges::stable_sort(offered, std::greater(), powerOfHero);
        showCards(offered);
    }
};

const Provides picker(showSelectView,
                      [](const std::vector<HeroId>& offered, const std::function<void(HeroId)>& then) {
                          open<ServantSelectView>(offered, then);
                      });

} // namespace

void openGallery()
{
    open<ShowAllHeroView>();
}

} // namespace heroes
