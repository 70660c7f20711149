#include "bag/item_use.hpp"

#include "data/config/item_uses.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/buy_dialog.hpp"
#include "game/open/backpack.hpp"
#include "kit/pieces.hpp"
#include "net/msg/items.hpp"

#include <limits>

namespace bag {
namespace {

const Provides itemUse(openItemUse, [](StackId uid) {
    const auto& stacks = session().user.get<ItemsPart>().pkg;
    if (const auto found = stacks.find(uid); found != stacks.end())
        open<BackpackUse>(found->second);
});

} // namespace

Request useOf(const EtcItemData& stack, int count)
{
    const bool isFragment = session().config[stack.defid].useType == ITEM_USE_TYPE_HEROFRAGMENT;
    return isFragment ? msg::heroExplain(stack.uid, count) : msg::itemUse(stack.uid, count);
}

ItemAmounts partsOf(ItemId fragment, int count)
{
    const ItemSplitRow* const split = session().config.all<ItemSplitRow>().find(fragment);
    return split ? ItemAmounts{{split->reward.first, split->reward.second * count}} : ItemAmounts();
}

BackpackUse::BackpackUse(const EtcItemData& stack, std::function<Ended(int)> begins)
    : Screen("BackpackUse", {.popIn = "bg"}), stack_(stack), begins_(std::move(begins))
{
    const ItemRow& item = session().config[stack.defid];
    const bool isToken = isMiracleToken(item.id);
    setText("Text_ItemName", item.name);
    setShown("Panel_ShowCompound", isToken);
    setShown("Panel_item", !isToken);
    showItem(the("Image_item"), item.id, stack.count, ItemTap::Nothing);
    setText("Text_desc", item.describe);
    if (isToken)
        showCompound();

    const auto most = int(std::min<std::int64_t>(isToken ? stack.count / TOKENS_FOR_ONE : stack.count,
                                                 std::numeric_limits<int>::max()));
    setText("max_label", concat('/', numberText(most)));
    showAmountSlider(*this, {.lowest = std::min(1, most), .highest = most, .value = most},
                     [this](int count) { showCount(count); });
    onClick("btn_ok", [this] { agree(); });
}

void BackpackUse::showCompound()
{
    showItem(the("Image_from"), stack_.defid);
    showItem(the("Image_to"), nextToken(stack_.defid));
    setText("own_curNum", concat(stack_.count, " / ", TOKENS_FOR_ONE));
}

void BackpackUse::showCount(int count)
{
    count_ = count;
    const ItemRow& item = session().config[stack_.defid];
    const ItemAmounts parts = partsOf(item.id, count);
    setText("name", parts.empty() ? tr("BACKPACK_WANT_USE", item.name)
                                  : tr("BACKPACK_HERO_EXPLAIN", item.name,
                                       session().config[parts.front().first].name, parts.front().second));
    setText("maxfarmer_curNum", count);
    setActive("btn_ok", count > 0);
}

void BackpackUse::agree()
{
    const std::optional<std::string> warning =
        isMiracleToken(stack_.defid) ? tr("BACKPACKUSEWARNING") : buffClashOf(session().config[stack_.defid]);
    if (warning)
        confirm(*warning, [this] { finish(); });
    else
        finish();
}

void BackpackUse::finish()
{
    if (isMiracleToken(stack_.defid))
        send(msg::AntientHeroCompose(stack_.uid, count_ * int(TOKENS_FOR_ONE)), {.closes = true});
    else
        send(useOf(stack_, count_), {.closes = true, .ended = begins_ ? begins_(count_) : Ended()});
}

} // namespace bag
