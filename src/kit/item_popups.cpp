#include "kit/item_popups.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/pieces.hpp"
#include "model/items.hpp"

namespace {

class PromotionItem : public Screen
{
public:
    PromotionItem(ItemId id, std::optional<std::int64_t> count)
        : Screen("Node_promotionItem", {.popIn = "Panel_7", .layer = POPUPZODER, .closesWithAsker = true})
    {
        const ItemRow& item = session().config[id];
        showItem(the("promotion_quilty"), id, {}, ItemTap::Nothing);
        setText("prop_name", item.name);
        setText("prop_detalis", item.describe);
        setText("prop_num", concat('x', numberText(count.value_or(0))));
        setShown("prop_num", count.has_value());
        onClick("Button_5", [this] { close(); });
    }
};

} // namespace

void showPromotion(ItemId item, std::optional<std::int64_t> count)
{
    open<PromotionItem>(item, count);
}

GiftDetailCell::GiftDetailCell(const ItemAmounts& items, std::optional<OpenedBoxes> opened)
    : Screen("giftDetailCell", {.popIn = "bg_frame", .backdropCloses = false, .closesWithAsker = true})
{
    setText("promotion_title", opened ? tr("PVEEXPLOREVIEW_GETWARDS") : tr("GIFTDETAILCELL_GIFT_DETAIL"));
    const OpenedBoxes boxes = opened.value_or(OpenedBoxes{});
    const ItemAmounts known = knownOf(items);
    the<TableView>("Panel_table")
        .show(int(known.size()), [known, times = boxes.count](Node& node, int index) {
            const auto [item, count] = known[std::size_t(index)];
            const Form row(node);
            showItem(row.the("p_reward_quilty"), item, {}, ItemTap::Nothing);
            row.setText("p_reward_name", session().config[item].name);
            row.setText("p_reward_num", count * times);
        });
    onClick("Button_MoreInfo", [this, confirmed = boxes.confirmed] {
        if (confirmed)
            confirmed();
        close();
    });
}
