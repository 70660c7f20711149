// Packs with a limit: the festival's for diamonds; the founders' and the gift packs for money.
#include "data/item_amounts.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/products.hpp"
#include "kit/activity_head.hpp"
#include "kit/icons.hpp"
#include "kit/item_popups.hpp"
#include "kit/reward_grid.hpp"
#include "kit/rich_markup.hpp"
#include "model/activity_records.hpp"
#include "rules/rebate.hpp"

namespace paid_pages {
namespace {

// --- The card ---

const ItemRow* boxOf(const Json& pack)
{
    return session().config.find(ItemId(pack["itemId"].toInt()));
}

ItemAmounts contentsOf(const Json& pack)
{
    return boxOf(pack) ? boxOf(pack)->contents : ItemAmounts();
}

// A pack that the server doesn't name has the name of its box, in the player's language.
void showName(const Form& card, const Json& pack, std::string_view member)
{
    const std::string name = pack[member].toText();
    card.setText("Text_name", name.empty() && boxOf(pack) ? boxOf(pack)->name : name);
}

void showGoods(const Form& card, const ItemAmounts& goods, std::int64_t worth)
{
    showRewardGrid(card.the<TableView>("Table_contents"), goods);
    card.the<RichText>("Text_value").show(richRuns(parseRichText(tr("FORTLAYER_NEWADDDESC43", worth))));
}

void showSale(const Form& card, std::int64_t left, bool running)
{
    card.setShown("Image_bought", left <= 0);
    card.setShown("Button_buy", left > 0);
    card.setActive("Button_buy", running);
}

// After showSale: what the client can't pay for stays dead.
void sellForMoney(const Form& card, const Json& pack)
{
    const RechargeData* const product = session().user.get<RechargePart>().find(pack["rid"].toInt());
    card.setText("Text_price", product ? priceTextOf(*product) : "?");
    if (product) {
        buyOnTap(card, "Button_buy", product->id);
    } else {
        logError("A pack is sold as the unknown product ", pack["rid"].toInt());
        card.setActive("Button_buy", false);
    }
}

class PacksPage : public ActivityPage
{
protected:
    using ActivityPage::ActivityPage;

    void showPacks(std::size_t count)
    {
        table().show(int(count), [this](Node& card, int index) {
            card.setName(numbered("pack_", index + 1));
            showPack(Form(card), std::size_t(index));
        });
    }
    [[nodiscard]] TableView& table() const { return the<TableView>("Table_packs"); }
    [[nodiscard]] static const Clock& clock() { return session().device.clock; }

private:
    virtual void showPack(const Form& card, std::size_t index) = 0;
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
            end = EndTime(clock, Millis(c["endTime"].toInt()));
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

    void showPack(const Form& card, std::size_t index) override
    {
        const FestivalPacks::Pack& pack = packs().list[index];
        const std::int64_t left = std::max<std::int64_t>(0, pack.limitBuyNum - pack.buyNum);
        const bool cheaper = coupons() > 0 && left > 0;
        showName(card, pack.content, "name");
        showGoods(card, readItemAmounts(pack.content["rewards"]), pack.content["show"].toInt());
        showSale(card, left, true);
        card.setText("Text_left", tr("PACKAGECELL_LEFT", left));
        card.setShown("Image_diamond", true);
        card.setText("Text_price", cheaper ? rebated(double(pack.gem), packs().discount) : pack.gem);
        card.setText("Text_oldPrice", pack.gem);
        card.setShown("Text_oldPrice", cheaper);
        card.setShown("Image_coupon", cheaper);
        if (cheaper)
            card.setPicture("Image_coupon", getItemIcon(packs().itemid));
        card.onClick("Button_buy", [this, id = pack.content["id"].toInt()] { claim(id); });
    }
};

// --- For money ---

struct OpeningPacks : ActivityDetail
{
    OpeningPacks(const Json& c, const Clock& clock) : list(c["list"])
    {
        end = EndTime(clock, Millis(c["endtime"].toInt()));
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
    void showPack(const Form& card, std::size_t index) override
    {
        const Json pack = detail<OpeningPacks>().list.at(index);
        const std::int64_t left = std::max<std::int64_t>(0, pack["dayBuyNum"].toInt() - pack["num"].toInt());
        showName(card, pack, "desc");
        showGoods(card, contentsOf(pack), pack["packdiamond"].toInt());
        showSale(card, left, !detail().end->over(clock()));
        card.setText("Text_left", tr("PACKAGECELL_LEFT", left));
        sellForMoney(card, pack);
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

    void showPack(const Form& card, std::size_t index) override
    {
        constexpr std::int64_t CHESTS = 4;
        const GiftData::Pack& pack = detail<GiftData>().rewards[index];
        const Json& c = pack.content;
        const std::int64_t left = c["limit"].toInt() - pack.value;
        const bool running = !endOf(pack).over(clock()), onSale = running && left > 0;
        showName(card, c, "name");
        card.setPicture("Image_bg",
                        concat("offer/chest-", std::clamp<std::int64_t>(c["bg"].toInt(), 1, CHESTS),
                               left <= 0 ? "-taken"
                               : running ? "-ready"
                                         : ""));
        card.setShown("Image_rays", onSale);
        card.the<RichText>("Text_value")
            .show({rich::text(tr("ACTIVITY_GIVE_DIAMOND", c["gem"].toInt()),
                              onSale ? "small bright" : "small mist")});
        card.setShown("Image_time", left > 0);
        card.countDown("Text_packTime", endOf(pack));
        card.setShown("Text_left", left > 0);
        card.setText("Text_left", !running    ? tr("ACTIVITY_END")
                                  : left == 1 ? tr("ACTIVITY_BUY_TIME_ONCE")
                                              : tr("ACTIVITY_BUY_TIME", left));
        card.onClick("Button_detail", [goods = contentsOf(c)] { open<GiftDetailCell>(goods); });
        showSale(card, left, running);
        sellForMoney(card, c);
    }
};

const KeepsDetails festival({ACTIVITY_DOUBLE_PACKAGE}, readDetail<FestivalPacks>);
const KeepsDetails opening({ACTIVITY_ID_OPENDAY}, readDetail<OpeningPacks>);
const ActivityPages pages({{.id = ACTIVITY_DOUBLE_PACKAGE, .make = makePage<NewDouPackageCell>},
                           {.id = ACTIVITY_ID_OPENDAY, .make = makePage<openDayPackageCell>},
                           {.id = ACTIVITY_ID_GIFT, .make = makePage<giftSubcell>}});

} // namespace
} // namespace paid_pages
