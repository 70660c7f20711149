/*
 * Shows the speed-up packs that can be bought now in one panel, taking turns. onSale() gathers
 * them from the settings and the lord's data, and on fresh data begin() starts over if that list
 * has changed. A repeating timer then calls turn(), which fades the panel out, has show() fill in
 * the next pack, and fades it in again. With one pack nothing turns, and with none the panel is
 * hidden.
 */
#include "bag/speed_up_packs.hpp"

#include "data/config/constants.hpp"
#include "data/number_text.hpp"
#include "data/player/recharge.hpp"
#include "data/texts.hpp"
#include "game/products.hpp"
#include "kit/pieces.hpp"
#include "model/items.hpp"
#include "model/tip_states.hpp"

namespace bag {
namespace {

constexpr Seconds STAYS = 7s, FADES = 0.5s;
constexpr int TURNING = 1; // the key of the action

} // namespace

SpeedUpPacks::SpeedUpPacks(Node& panel) : Form(panel), panel_(panel)
{
    // Needed at the start: if nothing is on sale, the new list equals the empty packs_ and begin()
    // isn't called to hide the panel.
    panel_.setVisible(false);
    keepFresh([this] {
        // Without the comparison, unrelated changes of data would throw the lord back to the first
        // pack and cut off a fade.
        if (std::vector<Pack> packs = onSale(); packs != packs_)
            begin(std::move(packs));
    });
}

std::vector<SpeedUpPacks::Pack> SpeedUpPacks::onSale()
{
    const Session& now = session();
    const auto& purchasesLeft = now.user.get<TipsStateDatas>().speedUpMsg;
    std::vector<Pack> packs;
    if (const ConstRow* const setting =
            now.config.all<ConstRow>().find(ConstKey::CK_SPEED_UP_PACKAGE_SETTING))
        for (const auto& [product, item] : setting->param) {
            const auto left = purchasesLeft.find(std::int64_t(product));
            const ItemId title{std::int64_t(item)};
            // A pack needs purchases left, a title item in the tables and a known product. One
            // that fails is left out, and the others keep the order of the setting.
            if (left != purchasesLeft.end() && left->second > 0 && now.config.find(title) &&
                now.user.get<RechargePart>().find(left->first))
                packs.push_back({left->first, title, left->second});
        }
    return packs;
}

void SpeedUpPacks::begin(std::vector<Pack> packs)
{
    packs_ = std::move(packs);
    shown_ = 0;
    // A fade still under way would go on changing the opacity set below, and its step to the next
    // pack would divide by the size of a list that may now be empty.
    panel_.stopAction(TURNING);
    panel_.setOpacity(1);
    panel_.setVisible(!packs_.empty());
    if (!packs_.empty())
        show(packs_.front());
    // Assigned in both cases, so the timer of the earlier list is replaced even when the new one
    // needs none.
    turning_ = packs_.size() > 1 ? every(STAYS, [this] { turn(); }) : Started();
}

void SpeedUpPacks::turn()
{
    const auto showNext = [this] {
        // Wraps round at the end: with 3 packs, place 2 is followed by 0. The change falls between
        // the two fades, while the panel can't be seen.
        shown_ = (shown_ + 1) % packs_.size();
        show(packs_[shown_]);
    };
    panel_.run(act::sequence(act::fadeOut(FADES), act::call(showNext), act::fadeIn(FADES)), TURNING);
}

void SpeedUpPacks::show(const Pack& pack)
{
    const RechargeData* const product = session().user.get<RechargePart>().find(pack.product);
    // The product is looked up again at each turn, as the data may have changed since the list was
    // made. If it is gone, the panel keeps its previous content.
    if (!product)
        return;
    const PackagePrices prices = pricesOf(*product);
    setText("Text_itemName", session().config[pack.title].name);
    setText("Text_left", concat(tr("EVENT_FREENUM"), pack.left));
    setText("Image_bonusNum", percentText(product->pricePercent));
    setText("Text_finalPrice", prices.sale);
    setText("Text_originPrice", prices.list);
    showRewardStrip(the("Panel_items"), knownOf(product->items));
    buyOnTap(*this, "Button_buy", *product);
}

} // namespace bag
