// Packs with a limit: the festival's for diamonds; the founders' and the gift packs for money.
#include "data/item_amounts.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/offer_card.hpp"
#include "kit/activity_head.hpp"
#include "kit/icons.hpp"
#include "kit/item_popups.hpp"
#include "kit/rich_markup.hpp"
#include "kit/tier_list.hpp"
#include "model/activity_records.hpp"
#include "net/msg/activities.hpp"
#include "rules/rebate.hpp"

namespace paid_pages {
namespace {

std::vector<RichRun> worthOf(std::int64_t diamonds)
{
    return richRuns(parseRichText(tr("FORTLAYER_NEWADDDESC43", diamonds)));
}

std::int64_t leftOf(std::int64_t limit, std::int64_t bought)
{
    return std::max<std::int64_t>(0, limit - bought);
}

// In place of the button, once none is left.
std::string soldOut(std::int64_t left)
{
    return left > 0 ? "" : tr("GOLDTRADEVIEW_TRADE_OVER");
}

class PacksPage : public ActivityPage
{
protected:
    using ActivityPage::ActivityPage;

    void showPacks(std::size_t count)
    {
        table().show(int(count), [this](Node& card, int index) {
            card.setName(numbered("pack_", index + 1));
            showPack(card, std::size_t(index));
        });
    }
    [[nodiscard]] TableView& table() const { return the<TableView>("Table_packs"); }
    [[nodiscard]] static const Clock& clock() { return session().device.clock; }

private:
    virtual void showPack(Node& card, std::size_t index) = 0;
};

// --- For diamonds ---

struct FestivalPacks : ActivityDetail
{
    struct Pack
    {
        Json content;
        std::int64_t gem = 0, buyNum = 0, limitBuyNum = 0;

        void count(const Json& c)
        {
            take(c["gem"], gem);
            take(c["buyNum"], buyNum);
            take(c["limitBuyNum"], limitBuyNum);
        }
    };

    FestivalPacks(const Json& c, const Clock& clock)
        : itemid(c["itemid"].toInt()), discount(c["discount"].toNumber(1))
    {
        if (c["endTime"].exists())
            end = endInMillis(c["endTime"], clock);
        for (const Json pack : c["list"]) {
            list.push_back({pack});
            list.back().count(pack);
        }
    }
    void update(const Json& c, const Clock&) override
    {
        for (Pack& pack : list)
            if (pack.content["id"].toInt() == c["id"].toInt())
                pack.count(c);
    }

    ItemId itemid; // the coupon
    double discount;
    std::vector<Pack> list;
};

class NewDouPackageCell final : public PacksPage
{
public:
    explicit NewDouPackageCell(const PageSetup& setup) : PacksPage("NewDouPackageCell", setup)
    {
        if (packs().end)
            showTimeToEnd(head(), *packs().end);
        keepShown([this] { showPacks(packs().list.size()); });
        keepFresh([this] {
            if (packs().itemid)
                showHeadFigure(head(), tr("PACKAGECELL_COUPONS", coupons()));
            table().refresh();
        });
    }

private:
    [[nodiscard]] const FestivalPacks& packs() const { return detail<FestivalPacks>(); }
    [[nodiscard]] std::int64_t coupons() const
    {
        return packs().itemid ? session().user.get<ItemsPart>().countOf(packs().itemid) : 0;
    }

    void showPack(Node& node, std::size_t index) override
    {
        const FestivalPacks::Pack& pack = packs().list[index];
        const std::int64_t left = leftOf(pack.limitBuyNum, pack.buyNum);
        const bool cheaper = coupons() > 0 && left > 0;
        OfferCard offer = offerIn(ItemId(pack.content["itemId"].toInt()), pack.content["name"].toText());
        offer.goods = readItemAmounts(pack.content["rewards"]);
        offer.about = worthOf(pack.content["show"].toInt());
        offer.left = tr("PACKAGECELL_LEFT", left);
        offer.taken = soldOut(left);
        showOfferCard(node, offer);
        const Form card(node);
        card.setShown("Image_diamond", true);
        card.setText("Text_finalPrice", cheaper ? rebated(double(pack.gem), packs().discount) : pack.gem);
        card.setText("Text_originPrice", pack.gem);
        card.setShown("Text_originPrice", cheaper);
        card.setShown("Image_coupon", cheaper);
        if (cheaper)
            card.setPicture("Image_coupon", getItemIcon(packs().itemid));
        card.onClick("Button_buy", [this, id = ActivityEntryId(pack.content["id"].toInt())] {
            // It may take the last coupon, for which the other packs are still cheaper.
            send(msg::updateActivityDetail(activityId(), id), {.locks = "Table_packs"});
        });
    }
};

// --- For money ---

struct OpeningPacks : ActivityDetail
{
    OpeningPacks(const Json& c, const Clock& clock) : list(c["list"])
    {
        end = endInMillis(c["endtime"], clock);
    }

    Json list;
};

class openDayPackageCell final : public PacksPage
{
public:
    explicit openDayPackageCell(const PageSetup& setup) : PacksPage("NewDouPackageCell", setup)
    {
        showTimeToEnd(head(), *detail().end);
        showPacks(detail<OpeningPacks>().list.size());
        whenOver(*detail().end, [this] { table().refresh(); });
    }

private:
    void showPack(Node& card, std::size_t index) override
    {
        const Json pack = detail<OpeningPacks>().list.at(index);
        const std::int64_t left = leftOf(pack["dayBuyNum"].toInt(), pack["num"].toInt());
        OfferCard offer = offerIn(ItemId(pack["itemId"].toInt()), pack["desc"].toText());
        offer.about = worthOf(pack["packdiamond"].toInt());
        offer.left = tr("PACKAGECELL_LEFT", left);
        offer.taken = soldOut(left);
        showOfferCard(card, offer);
        sellForMoney(card, pack["rid"].toInt(), !detail().end->over(clock()));
    }
};

class giftSubcell final : public PacksPage
{
public:
    explicit giftSubcell(const PageSetup& setup) : PacksPage("giftCell", setup)
    {
        if (!setup.reply["rewarder"].exists())
            logError("The gift packs have come without their list");
        keepShown([this] { showPacks(detail<GiftData>().rewards.size()); });
        for (const GiftData::Pack& pack : detail<GiftData>().rewards)
            whenOver(endOf(pack), [this] { table().refresh(); });
    }

private:
    [[nodiscard]] EndTime endOf(const GiftData::Pack& pack) const
    {
        const Millis passed = clock().elapsed() - detail<GiftData>().startTime;
        return {clock(), std::chrono::seconds(pack.content["time"].toInt()) - passed};
    }

    void showPack(Node& node, std::size_t index) override
    {
        constexpr int CHESTS = 4;
        const GiftData::Pack& pack = detail<GiftData>().rewards[index];
        const Json& c = pack.content;
        const std::int64_t left = leftOf(c["limit"].toInt(), pack.value);
        const bool running = !endOf(pack).over(clock()), onSale = running && left > 0;
        OfferCard offer = offerIn(ItemId(c["itemId"].toInt()), c["name"].toText());
        offer.chest = chestPicture(int(c["bg"].toInt()) - 1, CHESTS, claimState(running, 1, left == 0));
        offer.about = {rich::text(tr("ACTIVITY_GIVE_DIAMOND", c["gem"].toInt()),
                                  onSale ? "small bright" : "small mist")};
        if (left > 0)
            offer.left = !running    ? tr("ACTIVITY_END")
                         : left == 1 ? tr("ACTIVITY_BUY_TIME_ONCE")
                                     : tr("ACTIVITY_BUY_TIME", left);
        offer.taken = soldOut(left);
        offer.details = [goods = offer.goods] { open<GiftDetailCell>(goods); };
        showOfferCard(node, offer);
        sellForMoney(node, c["rid"].toInt(), running);
        const Form card(node);
        card.setShown("Image_rays", onSale);
        card.setShown("Image_time", left > 0);
        card.countDown("Text_packTime", endOf(pack));
    }
};

const KeepsDetails festival({ACTIVITY_DOUBLE_PACKAGE}, readDetail<FestivalPacks>);
const KeepsDetails opening({ACTIVITY_ID_OPENDAY}, readDetail<OpeningPacks>);
const ActivityPages pages({{.id = ACTIVITY_DOUBLE_PACKAGE, .make = makePage<NewDouPackageCell>},
                           {.id = ACTIVITY_ID_OPENDAY, .make = makePage<openDayPackageCell>},
                           {.id = ACTIVITY_ID_GIFT, .make = makePage<giftSubcell>}});

} // namespace
} // namespace paid_pages
