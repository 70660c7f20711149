// Cards are bought once and then pay on each of their days, from the day of the purchase on. A day that isn't
// collected is lost.
#include "data/config_row.hpp"
#include "data/player/recharge.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/language.hpp"
#include "realm/pay/products.hpp"
#include "realm/welfare/welfare.hpp"

namespace realm::welfare {
namespace {

using Kind = MonthWeekData::Kind;
using Status = MonthWeekData::Status;

// Sent as the limit of every card. What keeps a running card from being ordered again is isOnSale,
// not this number.
constexpr int NO_LIMIT = 9999;
constexpr std::int64_t UNASKED = 0; // in place of a tab: clients take the list, and open no page

struct CardRow
{
    static const Table<CardRow> TABLE;

    Id<CardRow> id; // that of its product
    Kind kind = Kind::Week;
    std::int64_t days = 0;
    ItemAmounts items; // of each day
    std::string name;

    void read(ConfigRow& in) { in("id", id)("kind", kind)("days", days)("items", items).text("name", name); }
};
const Table<CardRow> CardRow::TABLE("welfareCard");

// The days that it has yet to pay: `next` to `last`.
struct Card
{
    // Both are day numbers as dayOf gives them, and both ends count, so last - next + 1 days are
    // left. The defaults make that 0.
    std::int64_t next = 0;
    std::int64_t last = -1;
    Status status = Status::NotBought;
};

// A card that was never bought and one whose last day is over look the same here: NotBought, with
// an empty span that starts today. begin relies on that span when it adds the days of a purchase.
Card cardOf(const Player& player, std::int64_t id)
{
    const std::int64_t day = dayOf(player.now());
    Card card{.next = day, .last = day - 1};
    for (const DbRow& row : player.db().query(
             "SELECT next, last FROM card WHERE player = ? AND id = ? AND last >= ?", player.id(), id, day)) {
        // Days before today that weren't collected are skipped. With a stored span of 100 to 129
        // and today 103, the card goes on from 103 and has 27 days left.
        card = {.next = std::max(day, row.integer(0)), .last = row.integer(1)};
        // The next day lies after today only once today's gift has been collected. That holds on
        // the last day too: the row still matches, so the card stays Claimed until the day turns.
        card.status = card.next > day ? Status::Claimed : Status::Claimable;
    }
    return card;
}

// There is one row for each lord and card, so this replaces the old span. The values follow the
// order of the columns in the table's definition.
void keep(const Player& player, std::int64_t id, std::int64_t next, std::int64_t last)
{
    player.db().run("INSERT OR REPLACE INTO card VALUES (?, ?, ?, ?)", player.id(), id, next, last);
    player.changed();
}

Wording termsOf(const CardRow& row)
{
    return inEachLanguage(
        "Its first diamonds come at once. From that day on you can collect its gifts on each "
        "of %s days. A day that you miss is lost.",
        concat(row.days));
}

JsonWriter describe(const Player& player, const CardRow& row)
{
    // Read once, so that the days left and the status agree. For a card that isn't running the
    // span is empty and the days come to 0.
    const Card card = cardOf(player, row.id.number());
    return JsonWriter()
        .member("id", row.id)
        .member("type", int(row.kind))
        .member("title", inEachLanguage(row.name))
        .member("content", termsOf(row))
        .member("items", asPairs(row.items))
        .member("buyNum", player.config()[ProductId(row.id.number())].diamond)
        .member("total", row.days)
        .member("day", card.last - card.next + 1)
        .member("status", int(card.status))
        .member("limit", NO_LIMIT)
        .member("rnm", tally(player, payment::PURCHASED, row.id.number()));
}

JsonWriter describeAll(const Player& player, std::int64_t tab)
{
    std::vector<JsonWriter> list;
    for (const CardRow& row : player.config().all<CardRow>())
        list.push_back(describe(player, row));
    return JsonWriter().member("select", tab).member("list", list);
}

void showCards(Player& player, const Json& content)
{
    player.send(MsgCode::CHECK_MONTH, describeAll(player, content["select"].toInt()));
}

// So that a tab is marked before it was opened, and an open one follows the turn of the day.
void tellCards(Player& player)
{
    // Rows stay after their card has run out, so such a lord is still told, and his client sees
    // the card return to NotBought.
    if (player.db().has("SELECT 1 FROM card WHERE player = ?", player.id()))
        player.sendIfNew(MsgCode::CHECK_MONTH, describeAll(player, UNASKED));
}

void collect(Player& player, const Json& content)
{
    requireWindow(player);
    const CardRow* const row = player.config().all<CardRow>().find(Id<CardRow>(content["id"].toInt()));
    // An unknown id gets an empty card, which is NotBought. It is refused by the check below,
    // before the row is dereferenced.
    const Card card = row ? cardOf(player, row->id.number()) : Card();
    if (card.status != Status::Claimable)
        throw Refusal{card.status == Status::Claimed ? "ACTIVITY_TASK_REWAR_OVER" : "EVENT_NOT_REWARD"};
    // A claimable card's next day is always today, so this moves it to tomorrow. It is stored
    // before the message is built, which reads the card again.
    keep(player, row->id.number(), card.next + 1, card.last);
    give(player, row->items, Process::Reward);
    player.send(MsgCode::UPDATE_MONTH, describe(player, *row));
    player.send(MsgCode::REWARD_MONTH, JsonWriter().member("items", asPairs(row->items)));
}

bool isOnSale(const Player& player, const ProductRow& product)
{
    // A card can be ordered again on the day after its last, not on the last day itself, even when
    // that has been collected.
    return hasWindow(player) && cardOf(player, product.id.number()).status == Status::NotBought;
}

// A payment that comes while the card runs adds its days.
void begin(const Player& player, const ProductRow& product)
{
    // A card and its product share one number, so the product's id finds the card's row.
    const CardRow& row = player.config()[Id<CardRow>(product.id.number())];
    const Card card = cardOf(player, row.id.number());
    // For a new card of 30 days bought on day 100, the empty span 100 to 99 becomes 100 to 129,
    // with today as the first day. For a running card only the end moves, so today's gift can't be
    // collected twice.
    keep(player, row.id.number(), card.next, card.last + row.days);
    player.send(MsgCode::UPDATE_MONTH, describe(player, row));
}

void writeStates(const Player& player, JsonWriter& tips)
{
    if (!hasWindow(player))
        return;
    bool month = false, shorter = false;
    // The conditional picks which of the two flags is set. Every kind other than Month counts
    // towards the weekly one.
    for (const CardRow& row : player.config().all<CardRow>())
        if (cardOf(player, row.id.number()).status == Status::Claimable)
            (row.kind == Kind::Month ? month : shorter) = true;
    tips.member("monthlyCard", int(month)).member("weeklyCard", int(shorter));
}

const Feature feature({
    .name = "cards",
    .tables = {"CREATE TABLE card (player INTEGER, id INTEGER, next INTEGER, last INTEGER,"
               " PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .requests = {{MsgCode::CHECK_MONTH, showCards}, {MsgCode::UPDATE_MONTH, collect}},
    .hooks = {payment::Sells{.type = CARD, .isOnSale = isOnSale, .credited = begin}, TipState{writeStates},
              Opens{OpenButtonID_Month, hasWindow}, Opens{OpenButtonID_WeeklyCard, hasWindow},
              Opens{OpenButtonID_Half_MonthCard, hasWindow}},
    .tell = tellCards,
    .settle = tellCards,
});

} // namespace
} // namespace realm::welfare
