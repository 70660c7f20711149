#include "welfare/offer_card.hpp"

#include "engine/ui/lists.hpp"
#include "game/products.hpp"
#include "kit/number_text.hpp"
#include "kit/rich_markup.hpp"
#include "model/session.hpp"

namespace welfare {
namespace {

void showLine(const Form& card, std::string_view name, std::string markup, std::int64_t number)
{
    if (const std::size_t bar = markup.find('|'); bar != std::string::npos)
        markup.replace(bar, 1, numberText(number));
    card.the<RichText>(name).show(richRuns(parseRichText(markup)));
}

void showProduct(const Form& card, const OfferCard& offer, const RechargeData& product)
{
    const PackagePrices prices = pricesOf(product);
    const bool hasLines = !offer.diamondLine.empty();
    card.setShown("Panel_lines", hasLines);
    showLine(card, "Text_give", offer.diamondLine, product.diamond);
    showLine(card, "Text_pack", offer.worthLine, product.originPrice);
    card.setShown("Panel_diamond", !hasLines);
    card.setText("Text_diamond", product.diamond);
    card.setText("Image_bonusNum", worthTextOf(product));
    card.setShown("Text_originPrice", true);
    card.setText("Text_originPrice", prices.list);
    card.setText("Text_finalPrice", prices.sale);
    card.setActive("Button_buy", true);
    buyOnTap(card, "Button_buy", product.id);
}

} // namespace

const RechargeData* showOfferCard(const Form& card, const OfferCard& offer)
{
    const ItemRow* const item = session().config.find(offer.itemId);
    const RechargeData* const product = session().user.get<RechargePart>().find(offer.rid);
    card.setPicture("Image_chest", concat("offer/chest-", std::clamp(offer.chest, 1, 4), "-ready"));
    card.setText("Text_buyTitle", offer.name.empty() && item ? item->name : offer.name);
    showPackageContents(card, item ? item->contents : ItemAmounts(), ItemTap::Promotion);
    for (const std::string_view part : {"Image_hint", "Panel_worth", "Button_buy"})
        card.setShown(part, product != nullptr);
    if (product)
        showProduct(card, offer, *product);
    return product;
}

void showCardCaption(const Form& card, std::string_view caption)
{
    card.setShown("Text_originPrice", false);
    card.setText("Text_finalPrice", caption);
}

} // namespace welfare
