// More food, wood, stone or gold: from the lord's own sacks, or from bought ones.
#include "display/buttons.hpp"
#include "game/item_offers.hpp"
#include "kit/costs.hpp"
#include "kit/tabbed_screen.hpp"

namespace {

struct Shelf
{
    // Also part of a widget's name: "food" makes Button_food.
    std::string_view key; // of its resource
    ItemUse items;
    std::string_view title;
};
constexpr Shelf SHELVES[]{{"food", ITEM_USE_TYPE_FOOD, "RESCOURCEVIEW_RESBUYFOOD"_key},
                          {"wood", ITEM_USE_TYPE_WOOD, "RESCOURCEVIEW_RESBUYWOOD"_key},
                          {"stone", ITEM_USE_TYPE_STONE, "RESCOURCEVIEW_RESBUYSTONE"_key},
                          {"gold", ITEM_USE_TYPE_GOLD, "RESCOURCEVIEW_RESBUYGOLD"_key}};

// Each tab stands for one shelf. Choosing a tab goes through turnTo(), which remembers the shelf
// and calls show(); fresh data calls show() alone, for the shelf that is remembered.
class RecourceView : public TabbedScreen
{
public:
    explicit RecourceView(std::string_view key) : TabbedScreen("rescourceView", {.popIn = "bg"})
    {
        std::vector<Tab> tabs;
        // The buttons keep a reference to their shelf, which holds because SHELVES lasts as long
        // as the program.
        for (const Shelf& shelf : SHELVES)
            tabs.push_back(
                {.button = concat("Button_", shelf.key), .chosen = [this, &shelf] { turnTo(shelf); }});
        // The key must be that of a shelf, or the name made here belongs to no tab.
        setTabs(std::move(tabs), concat("Button_", key));
        keepFresh([this] { show(); });
    }

private:
    void turnTo(const Shelf& shelf)
    {
        shelf_ = &shelf;
        setText("title", tr(shelf.title));
        show();
        // Only a change of tab goes back to the start, so a refresh doesn't ask the list to scroll
        // while the lord is reading it.
        the<TableView>("ScrollView_cell").scrollToStart();
    }

    void show()
    {
        // The stock of every resource is written, not just that of the chosen shelf.
        for (const Resource& resource : RESOURCES)
            setText(concat("Text_", resource.key, "Num"), session().user.wealth.stock.*resource.amount);
        showItemOffers(the<TableView>("ScrollView_cell"),
                       getShopResourceDataByType(GETMORESHOP_TYPE, shelf_->items), [this] { close(); });
    }

    // Starts at the first shelf, so show() has a valid one even before a tab is chosen.
    const Shelf* shelf_ = SHELVES;
};

const Provides resources(openResourceItems, [](std::string_view key) { open<RecourceView>(key); });

const DisplayButtons plates({{.name = "allotBtn_food", .open = [] { openResourceItems("food"); }},
                             {.name = "allotBtn_wood", .open = [] { openResourceItems("wood"); }},
                             {.name = "allotBtn_stone", .open = [] { openResourceItems("stone"); }},
                             {.name = "allotBtn_gold", .open = [] { openResourceItems("gold"); }}});

} // namespace
