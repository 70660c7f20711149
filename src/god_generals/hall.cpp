#include "god_generals/hall.hpp"

#include "data/map/forts.hpp"
#include "game/cell_actions.hpp"
#include "god_generals/battle_page.hpp"
#include "kit/map_geometry.hpp"
#include "model/map.hpp"
#include "net/msg/forts.hpp"

namespace god_generals {
namespace {

class FortGeneralView : public Screen
{
public:
    explicit FortGeneralView(const FortData& fort)
        : Screen("fortgeneralView", {.popIn = "Image_bg"}), fort_(fort.id)
    {
        const bool mine = fort.famdata && fort.famdata->mine;
        setActive("Button_order", mine);
        setActive("Button_Miracle_recruit", mine);
        setActive("Button_godGeneralBattle", fort.fortState);
        tabs().onChoose([this](int tab) { choose(HallTab(tab)); });
        show(Trial, makeTrialPage(fort_));
    }

private:
    enum HallTab
    {
        Trial,
        Book,
        Orders,
        Recruits,
        Battle
    };

    [[nodiscard]] Tabs& tabs() const { return the<Tabs>("Tabs"); }

    // The page and its tab stay until the answer is there, and after a refusal.
    void choose(HallTab tab)
    {
        tabs().choose(shown_);
        switch (tab) {
        case Trial:
            return show(Trial, makeTrialPage(fort_));
        case Book:
            return ask(msg::worldHeroIdentifyList(), [this](const Content&) { show(Book, makeBookPage()); });
        case Orders:
            return ask(msg::worldHeroSoldier(), [this](const Content&) { show(Orders, makeOrdersPage()); });
        case Recruits:
            return ask(msg::fortMiracleRecruitList(),
                       [this](const Content&) { show(Recruits, makeRecruitsPage()); });
        case Battle:
            return ask(msg::godGeneralBattle(), [this](const Content& c) {
                show(Battle, std::make_unique<GodGeneralBattle>(c, fort_));
            });
        }
    }

    void show(HallTab tab, std::unique_ptr<Screen> page)
    {
        shown_ = tab;
        tabs().choose(tab);
        if (page_)
            page_->close();
        page_ = Weak<Screen>(&the("Panel_bottom").add(std::move(page)));
        the("Panel_bottom").arrange();
    }

    const FortId fort_;
    HallTab shown_ = Trial;
    Weak<Screen> page_;
};

void enterFortress(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (const FortData* const fort = cell ? getFortData(gameMap(), *cell) : nullptr)
        askInScene(msg::worldfortherogeneral(getCoordByFortId(fort->id)),
                   [known = *fort](const Content&) { open<FortGeneralView>(known); });
}

const CellActions actions({{.button = CellButton::EnterFortress, .run = enterFortress}});

} // namespace

void closeHall()
{
    if (FortGeneralView* const hall = openScreen<FortGeneralView>())
        hall->close();
}

} // namespace god_generals
