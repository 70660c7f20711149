#include "game/offer_card.hpp"

#include "engine/ui/lists.hpp"
#include "model/session.hpp"

OfferCard offerIn(ItemId box, std::string name)
{
    const ItemRow* const item = session().config.find(box);
    if (name.empty() && item)
        name = item->name;
    return {.name = std::move(name), .goods = item ? item->contents : ItemAmounts()};
}

// Its lines never wrap: where they need more room, they get smaller.
static void showAbout(RichText& text, const std::vector<RichRun>& about)
{
    constexpr Size MARGINS{12, 8};
    text.show(about);
    const Size board = text.parent()->size(), words = text.size();
    text.setScale(std::min(
        {1.f, (board.width - MARGINS.width) / words.width, (board.height - MARGINS.height) / words.height}));
}

void showOfferCard(Node& node, const OfferCard& offer)
{
    const Form card(node);
    card.setText("Text_name", offer.name);
    if (node.find("Panel_table"))
        showPackageContents(card, offer.goods, ItemTap::Promotion);
    if (node.find("Panel_chest")) {
        card.setPicture("Image_chest", offer.chest);
        card.setShown("Button_detail", bool(offer.details));
        card.onClick("Button_detail", offer.details);
    }
    card.setShown("Image_hint", !offer.about.empty());
    showAbout(card.the<RichText>("Text_about"), offer.about);
    card.setShown("Panel_left", !offer.left.empty());
    card.setText("Text_left", offer.left);
    card.setShown("Panel_bought", !offer.taken.empty());
    card.setText("Text_state", offer.taken);
    card.setShown("Button_buy", offer.taken.empty());
}

void sellForMoney(Node& node, std::int64_t id, bool running)
{
    constexpr int ITS_PRICE = 100; // per cent
    const Form card(node);
    const RechargeData* const product = session().user.get<RechargePart>().find(id);
    const bool isBargain = product && product->pricePercent > ITS_PRICE;
    if (node.find("Panel_worth"))
        card.setShown("Panel_worth", isBargain);
    if (!product) {
        logError("A pack is sold as the unknown product ", id);
        showCardCaption(node, "?");
        return card.setActive("Button_buy", false);
    }
    const PackagePrices prices = pricesOf(*product);
    if (node.find("Panel_worth"))
        card.setText("Image_bonusNum", worthTextOf(*product));
    card.setShown("Text_originPrice", isBargain);
    card.setText("Text_originPrice", prices.list);
    card.setText("Text_finalPrice", prices.sale);
    card.setActive("Button_buy", running);
    buyOnTap(card, "Button_buy", *product);
}

void showCardCaption(Node& node, std::string_view caption)
{
    const Form card(node);
    card.setShown("Text_originPrice", false);
    card.setText("Text_finalPrice", caption);
    card.setActive("Button_buy", true);
}
