// Items for items, a limited number of times. Each row counts what the bag holds of its price, and its button
// asks how often to exchange.
//
//     <use layout="exchangeList" name="Panel_exchanges" top="212" bottom="0"/>
//
//     showExchanges(the("Panel_exchanges"), exchanges, [this](const AmountStyle& question) {
//         openChild<ChooseAmountView>(question);
//     });
#pragma once

#include "data/config/items.hpp"
#include "kit/amount_picker.hpp"

struct ItemsPart;

struct Exchange
{
    ItemAmounts use; // for one
    ItemAmounts reward;
    int left = 0;
    int allowed = 0; // in all
    std::function<void(int times)> make{};
};

// Called again, it stays scrolled as it is.
void showExchanges(Node& exchangeList, std::vector<Exchange> exchanges,
                   std::function<void(const AmountStyle&)> ask);

// As often as is left, and as the bag can pay for.
[[nodiscard]] int mostExchanges(const Exchange& exchange, const ItemsPart& bag);
