#include "alliance/flag_picker.hpp"

#include "alliance/alliance_screen.hpp"
#include "data/config/map.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "kit/tips.hpp"
#include "net/codes.hpp"

namespace alliance {
namespace {

constexpr int LEAST_SLOTS = 24;

} // namespace

AllianceFlagSelectView::AllianceFlagSelectView(int present, std::optional<std::int64_t> price,
                                               std::function<void(Screen&, int)> chosen)
    : Screen("allianceFlagSelectView", {.popIn = "bg"})
{
    for (const FlagRow& flag : session().config.all<FlagRow>())
        flags_.push_back(int(flag.id.number()));
    showFlags(present);
    setPrice(price);
    onClick("Button_OK", [this, confirmed = std::move(chosen)] {
        const int marked = the<TableView>("Panel_flags").marked();
        if (marked < 0)
            return showTips(tr("ALLIANCEFLAGSELECTVIEW_NO_SELECTED"));
        confirmed(*this, flags_[std::size_t(marked)]);
    });
    on(MsgCode::FAMILY_CHANGE_FLAG, [this](const Content&) {
        showTips(tr("AMEND_SUCCEED"));
        close();
    });
}

void AllianceFlagSelectView::showFlags(int present)
{
    TableView& grid = the<TableView>("Panel_flags");
    const int count = int(flags_.size());
    grid.show(std::max(count, LEAST_SLOTS), [this, count](Node& node, int i) {
        const Form slot(node);
        showFlag(slot, "Image_flagIcon", FlagId(i < count ? flags_[std::size_t(i)] : 0));
        slot.setShown("Image_itemMask", i >= count);
    });
    grid.onTap([&grid, count](int i) {
        if (i < count)
            grid.mark(i);
    });
    if (const int place = int(std::ranges::find(flags_, present) - flags_.begin()); place < count) {
        grid.mark(place);
        grid.scrollToCell(place);
    }
}

void AllianceFlagSelectView::setPrice(std::optional<std::int64_t> price)
{
    setShown("Panel_price", price.has_value());
    setShown("Image_DiamondCost", price > 0);
    if (price > 0)
        setText("Label_DiamondCost", *price);
    else
        setText("Label_DiamondCost", tr("RMLAYER_FREE"));
}

} // namespace alliance
