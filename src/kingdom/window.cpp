// The kingdom's window. It keeps nothing: each tab asks for its page anew.
#include "data/texts.hpp"
#include "game/cell_actions.hpp"
#include "game/open/world.hpp"
#include "kingdom/pages.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/kingdom.hpp"
#include "world/world_view.hpp"

namespace kingdom {
namespace {

class KingdomMainView : public TabbedScreen
{
public:
    KingdomMainView() : TabbedScreen("kingdomMainView", {.popIn = "fixLayout"})
    {
        setTabs({tabOf("Button_officer", type_officer), tabOf("Button_foundation", type_foundation),
                 tabOf("Button_nationalPolicy", type_nationalPolicy),
                 tabOf("Button_militaryPolicy", type_militaryPolicy)});
    }

private:
    Tab tabOf(std::string button, KingdomDetail page)
    {
        return {.button = std::move(button),
                .chosen = [this] { the<Panel>("Panel_content").removeChildren(); },
                .asks = msg::kingdom_detail_type(page),
                .answered = [this, page](const Content&) { showDetail(page); }};
    }

    void showDetail(KingdomDetail page)
    {
        if (page == type_officer)
            showPage<Officers>("Panel_content");
        else if (page == type_foundation)
            showPage<Foundation>("Panel_content");
        else if (page == type_militaryPolicy && !kingdomData().kingdom_policyData_military.list)
            showTips(tr("KINGDOMMAINVIEW_TIPS_P1"));
        else
            showPage<Policies>("Panel_content", policiesOn(page));
    }
};

// These answers matter also when their dialogs have closed meanwhile, or the whole map.
class KingdomNews : public Owner
{
public:
    KingdomNews()
    {
        on(MsgCode::KINGDOM_GIVEN_ITEM,
           [](const Content&) { showTips(tr("KINGDOMVIEW_FOUNDATION_GIVEN_TIPS_P2")); });
        on(MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH, [](const Content& c) {
            if (c.has("x") && c.has("y"))
                showPlace(readTile(c));
        });
    }

private:
    static void showPlace(Tile tile)
    {
        if (KingdomMainView* const window = openScreen<KingdomMainView>())
            window->close();
        doLookMap({.place = {tile, MapKind::Home}, .marked = true, .agreed = pWorldMap() != nullptr});
    }
};
const InEverySession<KingdomNews> kingdomNews;

const CellActions button({{.button = CellButton::Kingdom, .run = [](Tile) { open<KingdomMainView>(); }}});

} // namespace
} // namespace kingdom
