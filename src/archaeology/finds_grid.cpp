// All finds, worn or not, to be looked at.
#include "archaeology/spare_screens.hpp"
#include "game/open/backpack.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"
#include "model/finds.hpp"

namespace archaeology {
namespace {

constexpr int LEAST_SLOTS = 16;

void showFind(Node& cell, StackId uid)
{
    if (const EtcItemData* const find = findOf(uid))
        showItem(cell, find->defid, find->count, ItemTap::Nothing);
}

class ArchBackpack : public Screen
{
public:
    ArchBackpack() : Screen("archBackpack", {.popIn = "bg_frame"})
    {
        keepFresh([this] {
            grid_.show(uidsOf(findsWhere([](const ItemRow& item) { return item.type == ITEM_BOOK_TYPE; })));
        });
        grid_.select(session().user.get<ChosenInBackpack>().uid);
    }

private:
    void setRightUI(std::optional<StackId> uid)
    {
        const EtcItemData* const find = uid ? findOf(*uid) : nullptr;
        for (const std::string_view part : {"article_name", "article_Introduction", "Goods_Icon1"})
            setShown(part, find != nullptr);
        if (!find)
            return;
        setText("article_name", session().config[find->defid].name);
        setText("article_Introduction", session().config[find->defid].describe);
        setPicture("Goods_Icon1", getItemIcon(find->defid));
    }

    SelectionGrid<StackId> grid_{the<TableView>("bg_left"),
                                 {.fill = showFind,
                                  .selected = [this](std::optional<StackId> uid) { setRightUI(uid); },
                                  .leastSlots = LEAST_SLOTS}};
};

} // namespace

void openArchBackpack()
{
    open<ArchBackpack>();
}

} // namespace archaeology
