// The three tabs of cards, which are bought once and then pay on each of their days.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/products.hpp"
#include "kit/activity_head.hpp"
#include "model/tip_states.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

using Kind = MonthWeekData::Kind;
using Status = MonthWeekData::Status;

constexpr std::int64_t MONTH_AMONG_HALVES = 7; // servers list that card with the half months'

struct CardTab
{
    Kind kind;
    std::string_view banner;
    std::string_view name;
};

CardTab tabOf(std::int64_t select)
{
    if (select == MONTH_TAB)
        return {Kind::Month, "month-card", "NEWACTIVITYWEALVIEW_MONTH"_key};
    if (select == WEEK_TAB)
        return {Kind::Week, "week-card", "NEWACTIVITYWEALVIEW_WEEK"_key};
    return {Kind::HalfMonth, "half-month-card", "WEEK_MONTHCARD"_key};
}

std::vector<MonthWeekData> cardsOf(Kind kind)
{
    std::vector<MonthWeekData> cards = session().user.get<RechargePart>().monthWeekInfos;
    std::erase_if(cards, [kind](const MonthWeekData& card) { return card.type != kind; });
    return cards;
}

bool countsAsMonth(const MonthWeekData& card)
{
    return card.type == Kind::Month || (card.type == Kind::HalfMonth && card.id == MONTH_AMONG_HALVES);
}

// The server doesn't say on which tab a gift waits. It may be that of half a month's card, so only a look at
// those, or a gift that is collected, puts the mark out.
void updateStates(Kind shown, bool collected = false)
{
    auto& tips = session().user.get<TipsStateDatas>();
    if (collected || shown == Kind::HalfMonth) {
        if (shown != Kind::Week)
            tips.monthlyCardState = 0;
        if (shown != Kind::Month)
            tips.weeklyCardState = 0;
    }
    for (const MonthWeekData& card : session().user.get<RechargePart>().monthWeekInfos)
        if (card.status == Status::Claimable)
            (countsAsMonth(card) ? tips.monthlyCardState : tips.weeklyCardState) = TipsStateDatas::CLAIMABLE;
}

// Also when their page has closed before the answer.
class CollectedCards : public Owner
{
public:
    CollectedCards()
    {
        on(MsgCode::UPDATE_MONTH, [](const Content& c) {
            if (const MonthWeekData card(c); card.status != Status::Claimable) // else it was bought
                updateStates(card.type, true);
        });
    }
};
const InEverySession<CollectedCards> collectedCards;

std::int64_t dailyDiamondsOf(const MonthWeekData& card)
{
    const auto found = std::ranges::find(card.items, DIAMOND_GET, &ItemAmounts::value_type::first);
    return found == card.items.end() ? 0 : found->second;
}

std::int64_t diamondsOf(const MonthWeekData& card)
{
    return card.buyNum + card.total * dailyDiamondsOf(card);
}

// A month's card has no limit, and one of half a month need not have one.
bool isOnSale(const MonthWeekData& card)
{
    return card.type == Kind::Month || card.rnm < card.limit ||
           (card.type == Kind::HalfMonth && card.limit == 0);
}

class CardsCell : public Screen
{
public:
    explicit CardsCell(const CardTab& tab) : Screen("newMonthcardCell"), kind_(tab.kind)
    {
        showActivityHead(the("Panel_head"), tab.banner, tr(tab.name), tr("CARDS_ABOUT"));
        onClick("Panel_Monthbg", [this] { setShown("Panel_Monthbg", false); });
        on(MsgCode::UPDATE_MONTH, [this](const Content&) { initPanel(); });
        on(MsgCode::CHECK_MONTH, [this](const Content&) { initPanel(); });
        initPanel();
    }

private:
    void initPanel()
    {
        updateStates(kind_);
        const std::vector<MonthWeekData> cards = cardsOf(kind_);
        the<TableView>("MonthCard_panel").show(int(cards.size()), [this, cards](Node& node, int place) {
            const MonthWeekData& card = cards[std::size_t(place)];
            const Form cell(node);
            node.setName(concat("card_", card.id));
            cell.setPicture("Image_stage", place % 2 == 0 ? "offer-stage/gift" : "offer-stage/treasure");
            showWorth(cell, card);
            showAction(cell, card);
            for (const std::string_view tapped : {"Card_image", "Button_detail"})
                cell.onClick(tapped, [this, card] { openWeekcell(card); });
        });
    }

    static void showWorth(const Form& cell, const MonthWeekData& card)
    {
        cell.setText("Card_title", card.title);
        cell.setShown("Panel_total", card.type != Kind::HalfMonth || dailyDiamondsOf(card) > 0);
        cell.setText("Text_18", diamondsOf(card));
        cell.setText("Text_terms", tr("CARDS_TERMS", numberText(card.buyNum), card.total));
        showRewardStrip(cell.the("Panel_daily"), card.items);
    }

    void showAction(const Form& cell, const MonthWeekData& card)
    {
        const RechargeData* const product = session().user.get<RechargePart>().find(card.id);
        const bool held = card.status != Status::NotBought;
        cell.setShown("Panel_worth", product != nullptr);
        cell.setText("Image_bonusNum", product ? worthTextOf(*product) : "");
        cell.setShown("Panel_rest", held);
        cell.setText("restTime", tr("TID_TIME_LEFT_DAY", card.day));
        cell.setShown("Button_buy1", held || product);
        if (held) {
            const bool waits = card.status == Status::Claimable;
            cell.setText("Button_buy1", waits ? tr("ACTIVITY_TEXT_1") : tr("ACTIVITY_TEXT_2"));
            cell.setActive("Button_buy1", waits);
            cell.onClick("Button_buy1", [this, id = int(card.id)] { send(msg::getMonth(id)); });
        } else if (product) {
            cell.setText("Button_buy1", priceTextOf(*product));
            cell.setActive("Button_buy1", isOnSale(card));
            buyOnTap(cell, "Button_buy1", *product);
        }
    }

    void openWeekcell(const MonthWeekData& card)
    {
        setShown("Panel_Monthbg", true);
        setText("Text_title", card.title);
        setText("Text_decri", card.content);
        showRewards(the("Panel_itemList"), card.items);
        setShown("Panel_inAll", dailyDiamondsOf(card) > 0);
        setText("Text_inAll", diamondsOf(card));
    }

    const Kind kind_;
};

} // namespace

Page makeCards(const Json& reply)
{
    return std::make_unique<CardsCell>(tabOf(reply["select"].toInt()));
}

bool cardWaits(int tab)
{
    const auto& tips = session().user.get<TipsStateDatas>();
    bool month = tips.monthlyCardState == TipsStateDatas::CLAIMABLE,
         week = tips.weeklyCardState == TipsStateDatas::CLAIMABLE;
    for (const MonthWeekData& card : session().user.get<RechargePart>().monthWeekInfos) {
        if (card.status != Status::Claimable)
            continue;
        if (card.type == tabOf(tab).kind)
            return true;
        (countsAsMonth(card) ? month : week) = false;
    }
    // The cards at hand may be yesterday's: what none of them explains is a new day's.
    return tab == HALF_MONTH_TAB && (month || week);
}

} // namespace welfare
