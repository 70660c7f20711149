// A pack on an upright card, layout offerCard: in the sets of offers, among the daily packs, and on the pages
// of events.
//
//     OfferCard offer = offerIn(ItemId(pack["itemId"].toInt()));
//     offer.left = tr("PACKAGECELL_LEFT", left);
//     showOfferCard(card, offer);
//     sellForMoney(card, pack["rid"].toInt());
#pragma once

#include "engine/ui/rich_text.hpp"
#include "game/products.hpp"

struct OfferCard
{
    std::string name{};
    ItemAmounts goods{};
    std::string chest{};             // a picture, on cards that have one
    std::vector<RichRun> about{};    // on its board, which is hidden without
    std::string left{};              // how many can still be bought, in words
    std::string taken{};             // in place of the button: it was bought, or has run out
    std::function<void()> details{}; // of the button beside the chest, which is hidden without
};

// With the goods and the name of an item, unless the server has named the pack itself.
[[nodiscard]] OfferCard offerIn(ItemId box, std::string name = "");
void showOfferCard(Node& card, const OfferCard& offer);

// --- What its button does ---
// Sells the product, with its price and worth. One that the client doesn't know can't be bought.
void sellForMoney(Node& card, std::int64_t product, bool running = true);
// Words in place of a price.
void showCardCaption(Node& card, std::string_view caption);
