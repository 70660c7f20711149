#include "game/buy_dialog.hpp"

#include "data/config/lord.hpp"
#include "data/player/buffs.hpp"
#include "data/texts.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"

namespace {

class BackpackBuy : public Screen
{
public:
    explicit BackpackBuy(const ShopEntry& entry) : Screen("BackpackBuy", {.popIn = "bg"}), entry_(entry)
    {
        const ItemRow& item = session().config[entry.defid];
        showItem(the("Image_quility"), entry.defid, {}, ItemTap::Nothing);
        setText("Text_ItemName", item.name);
        setText("Text_desc", item.describe);

        const Currency& currency = termsOf(entry.shop).currency;
        const bool points = !currency.item;
        setShown("Image_8", !points);
        setShown("Text_1", points);
        if (!points)
            setPicture("Image_8", currency.icon());

        // Whether points suffice, and whether a limit is used up, is for the server to say.
        const int first = points || currency.balance() >= entry.price ? 1 : 0;
        showAmountSlider(*this, {.lowest = 0, .highest = std::max(first, mostToBuy(entry)), .value = first},
                         [this](int amount) { setUI(amount); });
        onClick("btn_ok", [this] { GoodsUse(); });
    }

private:
    void setUI(int amount)
    {
        amount_ = amount;
        setText("work_num", amount);
        setText("Text_diamondNum", total());
        setActive("btn_reduce", amount > 1);
        setActive("btn_ok", amount > 0);
    }

    void GoodsUse()
    {
        const std::optional<std::string> clash =
            termsOf(entry_.shop).usesAtOnce ? buffClashOf(session().config[entry_.defid]) : std::nullopt;
        if (!clash && entry_.shop != FARMERSHOP_TYPE)
            return buy();
        confirm(clash ? *clash : tr("BACKPACK_BUYWORKER", total()), [this] { buy(); });
    }

    void buy() { send(purchaseOf(entry_, amount_), {.closes = true}); }

    [[nodiscard]] std::int64_t total() const { return entry_.price * amount_; }

    const ShopEntry entry_;
    int amount_ = 0;
};

} // namespace

void showBackpackBuy(const ShopEntry& entry)
{
    open<BackpackBuy>(entry);
}

std::optional<std::string> buffClashOf(const ItemRow& item)
{
    const Config& config = session().config;
    const BuffRow* const next = config.find(BuffId(std::int64_t(item.useEffect)));
    if (!next || (item.useType != ITEM_USE_TYPE_BUFF && item.useType != ITEM_USE_TYPE_WORKER))
        return std::nullopt;
    for (const RunningBuff& buff : session().user.get<BuffsPart>().list) {
        const BuffRow* const running = config.find(buff.id);
        const Millis left = buff.countDown.left(session().device.clock);
        if (!running || left == 0ms || running->type == next->type || running->property() != next->property())
            continue;
        const LordInfoRow* const info = config.all<LordInfoRow>().find(next->property());
        return tr("BACKPACKBUFFTIPS", item.name, info ? info->name : "", formartSecTime(left));
    }
    return std::nullopt;
}
