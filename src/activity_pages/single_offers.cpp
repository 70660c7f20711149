// What a lord gets once: the gift for his first purchase, and the newcomer's pack.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/open/offers.hpp"
#include "kit/activity_head.hpp"
#include "kit/pieces.hpp"

namespace activity_pages {
namespace {

constexpr std::size_t FIRST_GIFTS_SHOWN = 4;

struct SingleOffer : ActivityDetail
{
    SingleOffer(const Json& c, const Clock&) : items(readItemAmounts(c["items"])), status(c["status"].toInt())
    {}
    void update(const Json& c, const Clock&) override { take(c["status"], status); }

    ItemAmounts items;
    std::int64_t status;
};

struct novicePackData : SingleOffer
{
    novicePackData(const Json& c, const Clock& clock) : SingleOffer(c, clock), price(c["price"].toInt())
    {
        end = endInSeconds(c["time"], clock);
    }

    std::int64_t price;
};

class SingleOfferPage : public ActivityPage
{
protected:
    using ActivityPage::ActivityPage;

    void claimOrRecharge(bool canClaim)
    {
        if (canClaim)
            return claim();
        closeWindow();
        jumpToPackageShopView();
    }
};

class firstBuySubcell : public SingleOfferPage
{
public:
    explicit firstBuySubcell(const PageSetup& setup) : SingleOfferPage("firstBuyCell", setup)
    {
        ItemAmounts items = detail<SingleOffer>().items;
        items.resize(std::min(items.size(), FIRST_GIFTS_SHOWN));
        showRewards(the("Panel_item"), items);
        onClick("Button_buy", [this] { claimOrRecharge(detail<SingleOffer>().status == ACTIVITY_STATUS_1); });
        keepShown([this] { showButton(detail<SingleOffer>().status); });
    }

private:
    void showButton(std::int64_t status) const
    {
        setActive("Button_buy", status == ACTIVITY_STATUS_1 || status == ACTIVITY_STATUS_3);
        setText("Button_buy", status == ACTIVITY_STATUS_1   ? tr("CLICK_DRAW")
                              : status == ACTIVITY_STATUS_3 ? tr("CN2_13")
                                                            : tr("ACTIVITY_TEXT_2"));
    }
};

class newComerSubcell : public SingleOfferPage
{
public:
    explicit newComerSubcell(const PageSetup& setup) : SingleOfferPage("newComerCell", setup)
    {
        const auto& pack = detail<novicePackData>();
        showTimeToEnd(head(), *pack.end);
        showRewardStrip(the("Node_middle"), pack.items);
        setText("Text_Diamond", pack.price);
        onClick("Button_buy",
                [this, price = pack.price] { claimOrRecharge(session().user.wealth.diamond >= price); });
        keepShown([this] { showButton(detail<SingleOffer>().status == ACTIVITY_STATUS_1); });
    }

private:
    void showButton(bool onSale) const
    {
        setActive("Button_buy", onSale);
        setText("Button_buy", onSale ? "" : tr("TID_PURCHASED"));
        setShown("Panel_price", onSale);
    }
};

const KeepsDetails first({ACTIVITY_ID_FIRST}, readDetail<SingleOffer>);
const KeepsDetails newcomer({ACTIVITY_ID_NEWCOMER}, readDetail<novicePackData>);
const ActivityPages pages({{.id = ACTIVITY_ID_FIRST, .make = makePage<firstBuySubcell>},
                           {.id = ACTIVITY_ID_NEWCOMER, .make = makePage<newComerSubcell>}});

} // namespace
} // namespace activity_pages
