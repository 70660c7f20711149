// Tools, gear and hero items in their slots, and below them what else would fit the chosen one.
#include "data/texts.hpp"
#include "game/gear_pieces.hpp"
#include "game/open/archaeology.hpp"
#include "game/scenes.hpp"
#include "kit/era_text.hpp"
#include "kit/property_text.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"
#include "model/finds.hpp"
#include "model/lord.hpp"
#include "net/msg/items.hpp"
#include "rules/properties.hpp"

namespace archaeology {
namespace {

struct Slot
{
    std::string_view widget;
    int kind;
    std::optional<int> index{}; // among those for hero items
};

constexpr Slot SLOTS[]{
    {"left_tool_three", TOOL_SHOVEL},
    {"left_tool_four", TOOL_HOE},
    {"left_tool_two", TOOL_SAW},
    {"left_tool_one", TOOL_PICK},
    {"left_equip_four", ITEM_USE_TYPE_ARTIFACT4},
    {"left_equip_one", ITEM_USE_TYPE_ARTIFACT1},
    {"left_equip_two", ITEM_USE_TYPE_ARTIFACT2},
    {"left_equip_three", ITEM_USE_TYPE_ARTIFACT3},
    {"left_equip_five", ITEM_USE_TYPE_ARTIFACT5},
    {"left_hero_one", ITEM_USE_TYPE_HERO, 1},
    {"left_hero_two", ITEM_USE_TYPE_HERO, 2},
    {"left_hero_three", ITEM_USE_TYPE_HERO, 3},
    {"left_hero_four", ITEM_USE_TYPE_HERO, 4},
};

ItemId itemIn(const Slot& slot)
{
    if (!slot.index)
        return getEquip(slot.kind) ? getEquip(slot.kind)->defid : ItemId();
    for (const Json& entry : session().user.get<ItemsPart>().heroEquips)
        if (entry["index"].toInt() == slot.index)
            return ItemId(entry["defId"].toInt());
    return {};
}

// One of a worn stack is in use.
std::int64_t spareCopies(const EtcItemData& find)
{
    return find.count - (find.isWorn() ? 1 : 0);
}

std::vector<StackId> candidatesFor(int kind)
{
    Finds finds = findsOfKind(kind);
    std::erase_if(finds, [](const EtcItemData* find) { return spareCopies(*find) < 1; });
    std::ranges::stable_sort(finds, std::greater(),
                             [](const EtcItemData* find) { return session().config[find->defid].quality; });
    return uidsOf(finds);
}

void showCandidate(Node& cell, StackId uid)
{
    if (const EtcItemData* const find = findOf(uid))
        showItem(cell, find->defid, spareCopies(*find), ItemTap::Nothing);
}

class ArchDress : public Screen
{
public:
    ArchDress() : Screen("archDress", {.popIn = "bg", .backdropCloses = false})
    {
        onClick("close", [this] {
            close();
            if (isInGameState())
                openAtlas();
        });
        for (const Slot& slot : SLOTS)
            onClick(slot.widget, [this, &slot] {
                chosen_ = &slot;
                refresh();
            });
        onClick("Button_Dress", [this] {
            if (const std::optional<StackId> uid = strip_.selection())
                session().send(msg::bookEquip(*uid, chosen_->index));
        });
        onClick("Button_discharge", [this] { discharge(); });
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        showSlots();
        strip_.show(chosen_ ? candidatesFor(chosen_->kind) : std::vector<StackId>());
        const ItemId item = chosen_ ? itemIn(*chosen_) : ItemId();
        setShown("Panel_item", bool(item));
        setShown("Panel_lord", !item);
        item ? showWorn(session().config[item]) : showLord();
    }

    // Each hero item in the bag marks one empty slot.
    void showSlots()
    {
        std::size_t heroItems = candidatesFor(ITEM_USE_TYPE_HERO).size();
        for (const Slot& slot : SLOTS) {
            const Form place(the(slot.widget));
            const ItemId item = itemIn(slot);
            const bool fillable = !item && (slot.index ? heroItems > 0 : bagHoldsBetter(slot.kind));
            heroItems -= slot.index && fillable ? 1 : 0;
            showGearSlot(place.the("Panel_slot"), item);
            place.setShown("left_have_dress", item && !slot.index && bagHoldsBetter(slot.kind));
            place.setShown("Image_fillable", fillable);
            place.setShown("Panel_chosen", &slot == chosen_);
        }
    }

    void showWorn(const ItemRow& item)
    {
        showItem(the("Image_worn"), item.id, {}, ItemTap::Nothing);
        setText("Text_wornName", item.name);
        setText("Text_wornDescribe", item.describe);
    }

    void showLord()
    {
        const LordPart& lord = session().user.lord;
        setText("Text_Level", tr("USE_LEVEL", lord.lv));
        setText("Text_name", lord.name);
        setPicture("Image_Time", eraIcon(getCenterBuildingTime()));
        std::vector<const LordInfoRow*> rows;
        for (const LordInfoRow& row : session().config.all<LordInfoRow>())
            if (row.typeId == 1)
                rows.push_back(&row);
        showEach(the<ListView>("List_properties"), rows, [&lord](const Form& row, const auto* property) {
            row.setText("Text_itemName", property->name);
            row.setText("Text_itemNum",
                        propertyValueText(*property, propertyOf(lord.propertyValue, property->id)));
        });
    }

    void setNextData(std::optional<StackId> uid)
    {
        const EtcItemData* const find = uid ? findOf(*uid) : nullptr;
        setShown("next_hint_1", !chosen_);
        setShown("next_hint_2", chosen_ && !find);
        setShown("Button_Dress", find != nullptr);
        setShown("next_pitch", find != nullptr);
        setText("next_pitch", find ? session().config[find->defid].describe : tr("ARCHREPLACE_INTRO"));
    }

    void discharge() const
    {
        for (const EtcItemData* const find : findsOfKind(chosen_->kind))
            if (find->isWorn() && find->defid == itemIn(*chosen_))
                return session().send(msg::bookUnEquip(find->uid, chosen_->index));
    }

    const Slot* chosen_ = nullptr;
    SelectionGrid<StackId> strip_{
        the<TableView>("Table_candidates"),
        {.fill = showCandidate, .selected = [this](std::optional<StackId> uid) { setNextData(uid); }}};
};

const Provides slots(openArchDress, [] { open<ArchDress>(); });

} // namespace
} // namespace archaeology
