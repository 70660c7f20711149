#include "kit/exchange_list.hpp"

#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"

namespace {

using Ask = std::function<void(const AmountStyle&)>;

const ItemsPart& ownBag()
{
    return session().user.get<ItemsPart>();
}

void showNeeds(TableView& table, const ItemAmounts& needs)
{
    table.show(int(needs.size()), [needs](Node& node, int index) {
        const auto [item, need] = needs[std::size_t(index)];
        const std::int64_t owned = ownBag().countOf(item);
        const Form cell(node);
        showItem(cell.the("Panel_need"), item, need);
        cell.setShown("Text_count", false);
        cell.setText("Text_owned", concat(shortNumber(owned), '/', shortNumber(need)));
        cell.the<Text>("Text_owned").setColourName(owned >= need ? "good" : "bad");
    });
}

void askHowOften(const Exchange& exchange, const Ask& ask)
{
    const int most = mostExchanges(exchange, ownBag());
    if (most <= 0)
        return showTips(tr("USE_PROP_NOT_NUMBER"));
    const std::string title = tr("ACTIVITYCHRISTMASCONVERT_BUTTON_GET");
    ask({.strTitle = title,
         .strDescribe = tr("ACTIVITYCHRISTMASCONVERT_TIPS_P1"),
         .strConfirm = title,
         .maxValue = most,
         .confirmCallback = exchange.make});
}

void showExchange(Node& node, const Exchange& exchange, const Ask& ask)
{
    const Form row(node);
    const bool ready = mostExchanges(exchange, ownBag()) > 0;
    dynamic_cast<Panel&>(node).setLook(ready ? "row-gold" : "row");
    row.the<Button>("Button_get").setLook(ready ? "gold-small" : "plain-small");
    showNeeds(row.the<TableView>("Table_needs"), exchange.use);
    showRewardStrip(row.the("Panel_items"), exchange.reward);
    row.setText("Text_plunderNum", concat(tr("ACTIVITYCHRISTMASCONVERT_TEXT_PLUNDERNUM"), ' ', exchange.left,
                                          '/', exchange.allowed));
    row.the<Text>("Text_plunderNum").setColourName(exchange.left > 0 ? "soft" : "bad");
    row.setActive("Button_get", exchange.left > 0);
    row.onClick("Button_get", [exchange, ask] { askHowOften(exchange, ask); });
}

} // namespace

void showExchanges(Node& exchangeList, std::vector<Exchange> exchanges, Ask ask)
{
    const int count = int(exchanges.size());
    Form(exchangeList)
        .the<TableView>("Table_exchanges")
        .show(count, [exchanges = std::move(exchanges), ask = std::move(ask)](Node& row, int index) {
            showExchange(row, exchanges[std::size_t(index)], ask);
        });
}

int mostExchanges(const Exchange& exchange, const ItemsPart& bag)
{
    std::int64_t most = exchange.left;
    for (const auto& [item, need] : exchange.use)
        if (need > 0)
            most = std::min(most, bag.countOf(item) / need);
    return int(most);
}
