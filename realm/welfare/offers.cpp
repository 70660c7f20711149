// Offers that come to a lord by themselves. Each lasts for a while, ends sooner when it is bought, and then
// rests. What isn't on offer can't be ordered.
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"
#include "realm/presence.hpp"
#include "realm/setups.hpp"
#include "realm/welfare/welfare.hpp"

#include <algorithm>

namespace realm::welfare {
namespace {

// Names of timers. The first is set with the type of its kind, so that the offers' ends don't get
// in each other's way.
constexpr std::string_view OFFER_ENDS = "offerEnds", WELCOME_BACK = "welcomeBack";
// Long enough for whatever greeted him at the gate to be closed.
constexpr Millis WELCOMES_AFTER = 3min;
constexpr std::int64_t LONG_ABSENCE = 5; // days
constexpr std::int64_t SHORT_OF = 5;     // a store that holds less than this part of the last price is short

// The rest counts from the end of an offer, not from its beginning. A limited offer that ran its
// full 12 hours can so return 36 hours after it began, and sooner when it was bought early.
struct Kind
{
    std::string_view name; // for the set-up command
    int type;
    Millis lasts, rests;
    bool isSet = false; // all its products at once; else they take turns
};
constexpr Kind FIRST{"first", FIRST_OFFER, 72h, 0h, true}, LIMITED{"limited", LIMITED_OFFER, 12h, 24h},
    FESTIVAL{"festival", FESTIVAL_OFFER, 72h, 96h}, WAR{"war", WAR_OFFER, 2h, 22h},
    RESOURCE{"resources", RESOURCE_OFFER, 2h, 22h}, RETURN{"return", RETURN_OFFER, 2h, 0h, true};
constexpr Kind KINDS[]{FIRST, LIMITED, FESTIVAL, WAR, RESOURCE, RETURN};

struct Offer
{
    // The default means that no offer of this kind has begun yet; begin adds one, so the first has
    // round 0.
    std::int64_t round = -1;
    Millis ends{0};
    Millis left{0};
    std::vector<const ProductRow*> products{}; // none once it has ended

    [[nodiscard]] bool runs() const { return !products.empty(); }
};

Offer offerOf(const Player& player, const Kind& kind)
{
    Offer offer;
    for (const DbRow& row : player.db().query(
             "SELECT round, ends FROM pushed_offer WHERE player = ? AND type = ?", player.id(), kind.type))
        offer = {.round = row.integer(0), .ends = Millis(row.integer(1))};
    // An offer that has ended keeps its round and its end but gets no products. isDue measures the
    // rest from that end, and begin goes on from that round. Without a row the end is 0, so it
    // counts as ended.
    if (offer.ends <= player.now())
        return offer;
    offer.left = offer.ends - player.now();
    offer.products = payment::productsOf(player.config(), kind.type);
    // The round chooses the product of a kind that takes turns. With three products, rounds 0 to 3
    // show the first, second, third and the first again. The test for products also keeps the
    // remainder from being taken by zero.
    if (!kind.isSet && offer.runs())
        offer.products = {offer.products[std::size_t(offer.round) % offer.products.size()]};
    return offer;
}

const Kind& kindOf(std::int64_t type)
{
    // Dereferenced unchecked, so the type must be that of a kind in KINDS. The timers and the
    // products sold here have such types.
    return *std::ranges::find(KINDS, type, &Kind::type);
}

// --- What clients hear ---

JsonWriter describePackage(const Player& player, const Offer& offer)
{
    // Takes the first product, so the offer must be running. For a kind that takes turns it is the
    // only one.
    const ProductRow& product = *offer.products.front();
    return payment::describePackage(player, product, offer.left)
        .member("diamond", product.diamond)
        .member("gem", product.diamond);
}

// A set stays whole while it runs: products that can't be ordered any more are listed with state 1
// instead of being left out.
JsonWriter describeSet(const Player& player, const Offer& offer)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const product : offer.products)
        list.push_back(JsonWriter()
                           .member("itemId", product->itemId)
                           .member("rid", product->id)
                           .member("state", int(!payment::isOnSale(player, *product)))
                           .member("give_diamond", diamondLine(player))
                           .member("pack_diamond", worthLine(player)));
    return JsonWriter().member("list", list).member("countDown", offer.left.count());
}

// Both sets share a button, and the one for who returns has less time.
const Kind& setOnButton(const Player& player)
{
    return offerOf(player, RETURN).runs() ? RETURN : FIRST;
}

enum class Windows
{
    Stay = 1,
    Close = 3
};

void tellSets(const Player& player, Windows windows)
{
    // Describes the set that the button stands for now, which needn't be the one that has just
    // changed. When none runs, the time is 0 and the item is empty.
    const Offer offer = offerOf(player, setOnButton(player));
    player.send(
        MsgCode::FIRST_CHARGE_INIT,
        JsonWriter().member("firstRecharge",
                            JsonWriter()
                                .member("have", offer.runs())
                                .member("time", offer.left.count())
                                .member("itemId", offer.runs() ? offer.products.front()->itemId : ItemId())
                                .member("opt", int(windows))));
}

void tellPushedPacks(const Player& player)
{
    std::vector<JsonWriter> list;
    // Both kinds share one message, and the number tells clients which is which. The list always
    // covers both, so an empty one says that neither runs.
    for (const auto& [kind, number] : {std::pair(WAR, 1), std::pair(RESOURCE, 2)})
        if (const Offer offer = offerOf(player, kind); offer.runs())
            list.push_back(describePackage(player, offer).member("type", number));
    player.send(MsgCode::ROLE_PACKAGE_PUSH, JsonWriter().member("list", list));
}

void tell(const Player& player, const Kind& kind)
{
    // The offer is read from the table, so the same call serves its beginning and its end. The
    // timer needs only the type.
    const Offer offer = offerOf(player, kind);
    if (kind.isSet) // the other's end leaves the windows of who returns open
        tellSets(player, offer.runs() || offerOf(player, RETURN).runs() ? Windows::Stay : Windows::Close);
    else if (kind.type == LIMITED_OFFER)
        player.send(MsgCode::LIMIT_PACKAGE_PUSH_INIT,
                    offer.runs() ? describePackage(player, offer) : JsonWriter());
    else if (kind.type == FESTIVAL_OFFER)
        player.send(MsgCode::NEW_YEAR_PUSHBACK_INIT,
                    JsonWriter().member("have", offer.runs()).member("countDown", offer.left.count()));
    else
        tellPushedPacks(player);
}

// For requests about an offer that may have ended since the client last heard of it. What it
// returns has at least one product.
Offer runningOffer(const Player& player, const Kind& kind)
{
    Offer offer = offerOf(player, kind);
    if (!offer.runs())
        throw Refusal{"ACTIVITY_OVER"};
    return offer;
}

void showSet(Player& player, const Json&)
{
    constexpr int DETAILED = 1;
    // When neither set runs this is the first recharge, which runningOffer then refuses.
    const Kind& kind = setOnButton(player);
    JsonWriter set = describeSet(player, runningOffer(player, kind));
    if (kind.type == RETURN_OFFER)
        player.send(MsgCode::NEWPUSHBACK_INITDATA, set);
    else
        player.send(MsgCode::NEWPUSHFIRST_INITDATA, set.member("type", DETAILED));
}

void showFestivalPack(Player& player, const Json&)
{
    player.send(MsgCode::NEW_YEAR_PUSHBACK_GETDATA, describePackage(player, runningOffer(player, FESTIVAL)));
}

// --- Beginnings and ends ---

void keepAndTell(const Player& player, const Kind& kind, std::int64_t round, Millis ends)
{
    // Stored before it is told, because tell reads the row again. There is one row for each lord
    // and kind, so a new round replaces the last.
    player.db().run("INSERT OR REPLACE INTO pushed_offer VALUES (?, ?, ?, ?)", player.id(), kind.type, round,
                    ends.count());
    tell(player, kind);
}

void begin(const Player& player, const Kind& kind)
{
    keepAndTell(player, kind, offerOf(player, kind).round + 1, player.now() + kind.lasts);
    // The end in the row decides whether the offer runs. The timer only lets the client know when
    // that moment comes.
    player.setTimer(OFFER_ENDS, kind.type, player.now() + kind.lasts);
}

// No offer begins while its lord is away.
bool getsOffers(const Player& player)
{
    return isSignedIn(player) && hasEarned(player, OpenButtonID_Iap);
}

bool hasNeverPaid(const Player& player)
{
    return tally(player, payment::PURCHASED) == 0;
}

// The first recharge is offered only once, as its window says.
bool isDue(const Player& player, const Kind& kind)
{
    const Offer last = offerOf(player, kind);
    // For other kinds, one that never began has its end at 0 and is due at once. A limited offer
    // that ended at noon is due again at noon of the next day.
    return kind.type == FIRST_OFFER ? last.round < 0 && hasNeverPaid(player)
                                    : last.ends + kind.rests <= player.now();
}

void beginRegularOffers(Player& player)
{
    if (!getsOffers(player))
        return;
    for (const Kind& kind : {FIRST, LIMITED, FESTIVAL})
        if (isDue(player, kind))
            begin(player, kind);
}

// The war pack follows a battle with another lord, the resource pack a price that has emptied a store.
void offerHelp(const Player& player, const Deed& deed)
{
    // This is an item only for a deed of spending; for others the value isn't looked at.
    const ItemId item(deed.subject);
    const bool fought = deed.kind == "pvpBattle";
    // Holds for resources only, so spending diamonds brings no pack. After a price of 1000, a
    // store of 199 is short and one of 200 isn't. For a price below 5 the bound is 0, which no
    // store of zero or more falls under.
    const bool emptied = deed.kind == SPENT && findResource(&Resource::item, item) &&
                         owned(player, item) < deed.count / SHORT_OF;
    // For a deed that is neither of the two this says RESOURCE, but the next condition then stops
    // before it is used.
    const Kind& kind = fought ? WAR : RESOURCE;
    if ((fought || emptied) && getsOffers(player) && isDue(player, kind))
        begin(player, kind);
}

// These two open their windows unasked.
void welcomeBack(Player& player, std::int64_t)
{
    if (!getsOffers(player))
        return;
    // While the first recharge still runs for a lord who never paid, he is shown that one and no
    // return offer begins.
    if (const Offer first = offerOf(player, FIRST); first.runs() && hasNeverPaid(player))
        return player.send(MsgCode::FIRST_CHARGE_MSG, describePackage(player, first));
    // This must come before showSet: it makes the return set the one on the button, and showSet
    // refuses when no set runs.
    begin(player, RETURN);
    showSet(player, {});
}

void noteAbsence(const Player& player)
{
    constexpr std::string_view CAME = "cameToTheCity";
    const std::int64_t day = dayOf(player.now());
    // Only the first arrival of a day goes further, so the tally below isn't spoiled by the lord's
    // own earlier arrival today.
    if (tally(player, CAME, ANY_SUBJECT, today(player)) > 0)
        return;
    // The first tally has no period and keeps a lord's very first arrival from being taken for a
    // return. The second asks whether he came within the last days.
    if (tally(player, CAME) > 0 && tally(player, CAME, ANY_SUBJECT, {day - LONG_ABSENCE, day}) == 0)
        player.setTimer(WELCOME_BACK, 0, player.now() + WELCOMES_AFTER);
    // Counted only now, since both tallies above would otherwise include this arrival.
    did(player, CAME);
}

void tellOffers(Player& player)
{
    if (!getsOffers(player))
        return;
    noteAbsence(player);
    for (const Kind& kind : {FIRST, LIMITED, FESTIVAL})
        tell(player, kind);
    // Stands outside the loop because one message covers both the war and the resource pack.
    tellPushedPacks(player);
}

// --- Purchases ---

bool isOnOffer(const Player& player, const ProductRow& product)
{
    // The products are compared by address, so this needs the configuration's own row. Of a kind
    // that takes turns only the present round's product matches; of a set, all do.
    return std::ranges::count(offerOf(player, kindOf(product.type)).products, &product) > 0;
}

// A late payment for an offer that has made way leaves the present one alone. Nor does it open a window: what
// is left of a set can be seen behind its button.
void endBought(const Player& player, const ProductRow& product)
{
    const Kind& kind = kindOf(product.type);
    if (!isOnOffer(player, product))
        return;
    const Offer offer = offerOf(player, kind);
    const auto isLeft = [&player](const ProductRow* other) { return payment::isOnSale(player, *other); };
    // A set goes on while one of its products can still be ordered. The other kinds end with their
    // first purchase.
    if (kind.isSet && std::ranges::any_of(offer.products, isLeft))
        return tellSets(player, Windows::Close);
    if (kind.type == LIMITED_OFFER)
        player.send(MsgCode::PACKAGEBUYINFO);
    // The round stays and the end becomes now, which stops the offer at once and starts its rest.
    // The timer from begin isn't cleared here; when it fires, it only tells the state of that
    // moment.
    keepAndTell(player, kind, offer.round, player.now());
}

// All kinds share these functions, which find their kind again by the product's type.
payment::Sells sells(const Kind& kind)
{
    return {.type = kind.type, .isOnSale = isOnOffer, .credited = endBought};
}

void setUpOffer(Player& player, Words& words)
{
    const auto kind = std::ranges::find(KINDS, words.word(), &Kind::name);
    if (kind == std::end(KINDS))
        throw SetupMistake{"there is no such offer"};
    // Needed for the return offer, because welcomeBack does nothing for a lord who hasn't earned
    // this button.
    openButton(player, OpenButtonID_Iap);
    // Neither way asks isDue, so the command works during a rest too and starts a new round of an
    // offer that still runs. The return offer takes the usual path, so that its window opens as
    // well.
    kind->type == RETURN_OFFER ? welcomeBack(player, 0) : begin(player, *kind);
}

const Feature feature({
    .name = "pushed offers",
    .tables = {"CREATE TABLE pushed_offer (player INTEGER, type INTEGER, round INTEGER, ends INTEGER,"
               " PRIMARY KEY (player, type)) WITHOUT ROWID"},
    .requests = {{MsgCode::NEWPUSHFIRST_INITDATA, showSet},
                 {MsgCode::NEW_YEAR_PUSHBACK_GETDATA, showFestivalPack}},
    .timers = {{OFFER_ENDS, [](Player& player, std::int64_t type) { tell(player, kindOf(type)); }},
               {WELCOME_BACK, welcomeBack}},
    .hooks = {sells(FIRST), sells(LIMITED), sells(FESTIVAL), sells(WAR), sells(RESOURCE), sells(RETURN),
              Hears{offerHelp},
              Setup{"offer", "first|limited|festival|war|resources|return",
                    "begins the next offer of that kind", setUpOffer}},
    .tell = tellOffers,
    .settle = beginRegularOffers,
});

} // namespace
} // namespace realm::welfare
