// Three packs, each on sale once a day. Its diamonds come at once; its box waits until it is collected.
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"
#include "realm/welfare/welfare.hpp"

#include <algorithm>

namespace realm::welfare {
namespace {

// The tally of boxes handed out, kept for each pack under its product's id.
constexpr std::string_view COLLECTED = "dailyPackCollected";
constexpr int ON_SALE = 0, WAITS = 1, DONE = 2;

// Both tallies are taken without a period. A box that was paid on an earlier day therefore still
// waits, and with two payments and one collected box, one more is due.
bool waits(const Player& player, const ProductRow& pack)
{
    return tally(player, payment::PURCHASED, pack.id.number()) > tally(player, COLLECTED, pack.id.number());
}

JsonWriter describeState(const Player& player, const ProductRow& pack)
{
    const std::vector<const ProductRow*> packs = payment::productsOf(player.config(), DAILY_PACK);
    // The pack's place in the list, from 1, is what clients send back as pkgId. It is found by
    // address, so the pack must be the configuration's own row and not a copy. A waiting box is
    // reported before anything about the sale, because it has to be collected first.
    return JsonWriter()
        .member("id", std::ranges::find(packs, &pack) - packs.begin() + 1)
        .member("itemId", pack.itemId)
        .member("state", waits(player, pack)               ? WAITS
                         : payment::isOnSale(player, pack) ? ON_SALE
                                                           : DONE);
}

// Without a `desc`, clients name a pack as its box, in their own language.
void showPacks(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const pack : payment::productsOf(player.config(), DAILY_PACK))
        list.push_back(describeState(player, *pack)
                           .member("rid", pack->id)
                           .member("givediamond", diamondLine(player))
                           .member("packdiamond", worthLine(player)));
    player.send(MsgCode::MSG_DAILY_PACK, JsonWriter().member("list", list));
}

void collect(Player& player, const Json& content)
{
    const std::vector<const ProductRow*> packs = payment::productsOf(player.config(), DAILY_PACK);
    const std::int64_t place = content["pkgId"].toInt();
    // The range is tested first, so that the list is never indexed with a place that it doesn't
    // have.
    if (place < 1 || place > std::ssize(packs) || !waits(player, *packs[std::size_t(place - 1)]))
        throw Refusal{"EVENT_NOT_REWARD"};
    const ProductRow& pack = *packs[std::size_t(place - 1)];
    give(player, {{pack.itemId, 1}}, Process::Reward);
    // Counted before the state is described, so that the answer already leaves this box out. Each
    // request hands out one box.
    did(player, COLLECTED, 1, pack.id.number());
    player.send(MsgCode::MSG_DAILY_PACK_GET, describeState(player, pack));
}

void packIsBought(const Player& player, const ProductRow& pack)
{
    player.send(MsgCode::MSG_DAILY_PACK_BUYED, describeState(player, pack));
}

// The payment itself doesn't give the items, because collect hands over the box later.
const Feature feature({
    .name = "daily packs",
    .requests = {{MsgCode::MSG_DAILY_PACK, showPacks}, {MsgCode::MSG_DAILY_PACK_GET, collect}},
    .hooks = {payment::Sells{.type = DAILY_PACK, .credited = packIsBought, .givesItems = false}},
});

} // namespace
} // namespace realm::welfare
