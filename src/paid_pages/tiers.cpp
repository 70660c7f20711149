// Rewards in steps for what a lord has bought or spent.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/open/offers.hpp"
#include "game/products.hpp"
#include "kit/activity_head.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/tier_list.hpp"
#include "model/activity_records.hpp"

namespace paid_pages {
namespace {

// --- All that was recharged, or spent ---

struct Accumulating
{
    std::string_view amount; // texts' keys
    std::string_view title;
    bool leadsToShop = false;
};
constexpr Accumulating RECHARGING{"DIAMOND_ACCUMULATIVE_RECHARGE"_key,
                                  "DIAMOND_ACCUMULATIVE_NEWRECHARGECHINA"_key};
constexpr Accumulating RECHARGING_WITH_SHOP{RECHARGING.amount, RECHARGING.title, true};
constexpr Accumulating SPENDING{"DIAMOND_ACCUMULATIVE_SPEND"_key, "DIAMOND_SPEND_IN_ALL"_key};

class AccumulativeLayer : public ActivityPage
{
public:
    explicit AccumulativeLayer(const PageSetup& setup)
        : AccumulativeLayer(setup, setup.id == ACTIVITY_ID_SPEND_REWARD ? SPENDING : RECHARGING)
    {}
    AccumulativeLayer(const PageSetup& setup, const Accumulating& kind)
        : ActivityPage("AccumulativeLayer", setup), kind_(kind)
    {
        showRun(detail<RechargeReward>().open);
        keepShown([this] { setViewDatas(); });
    }

private:
    void setViewDatas()
    {
        const auto& record = detail<RechargeReward>();
        const std::int64_t amount = record.open == ACTIVITY_OPEN_STATE_OPENING ? record.num : 0;
        showHeadFigure(head(), tr(kind_.amount, numberText(amount)));
        std::vector<Tier> tiers;
        for (const Json& tier : sortedBy(record.list, "index")) {
            tiers.push_back({.title = tr(kind_.title, numberText(tier["num"].toInt())),
                             .have = record.num,
                             .need = tier["num"].toInt(),
                             .rewards = readItemAmounts(tier["reward"]),
                             .state = record.stateOf(tier),
                             .claim = [this, index = tier["index"].toInt()] { claim(index); },
                             .goCaption = tr("ACTIVITY_TEXT_6")});
            if (kind_.leadsToShop)
                tiers.back().go = [] { jumpToPackageShopView(); };
        }
        showTiers(the("Panel_tiers"), std::move(tiers));
    }

    const Accumulating kind_;
};

// --- The days with a recharge ---

class dailyRechargeView : public ActivityPage
{
public:
    explicit dailyRechargeView(const PageSetup& setup) : ActivityPage("AccumulativeLayer", setup)
    {
        keepShown([this] { setViewDatas(); });
    }

private:
    void setViewDatas()
    {
        const auto& record = detail<DailyRecharge>();
        const bool open = record.open == ACTIVITY_OPEN_STATE_OPENING;
        showRun(record.open);
        showHeadFigure(head(), tr("DIAMOND_ACCUMULATIVE_DAYS", open ? record.index : 0));
        std::vector<Tier> tiers;
        for (const Json& day : sortedBy(record.list, "day")) {
            Tier tier{.title = tr("USE_BUT_DAY", day["day"].toInt()),
                      .rewards = readItemAmounts(day["item"]),
                      .claim = [this, number = day["day"].toInt()] { claim(number); },
                      .whyNot = record.open == ACTIVITY_OPEN_STATE_WILL_OPEN
                                    ? tr("ACTIVITY_TEXT_4")
                                    : tr("TURNPLATEDETAIL_ALREADY_OVERDATE"),
                      .goCaption = tr("ACTIVITY_TEXT_6")};
            if (open) {
                tier.state = record.stateOf(day);
                tier.go = [] { jumpToPackageShopView(); };
            }
            tiers.push_back(std::move(tier));
        }
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

// --- Two pages whose rows lead to the shop, which takes their window's place ---

class PageWithShop : public ActivityPage
{
protected:
    using ActivityPage::ActivityPage;

    [[nodiscard]] Tier tierOf(std::int64_t id, ClaimState state, ItemAmounts rewards)
    {
        return {.title = {},
                .rewards = std::move(rewards),
                .state = state,
                .claim = [this, id] { claim(id); },
                .go =
                    [this] {
                        closeWindow();
                        jumpToPackageShopView();
                    },
                .goCaption = tr("ACTIVITY_TEXT_6")};
    }
};

class rechargeSubcell : public PageWithShop
{
public:
    explicit rechargeSubcell(const PageSetup& setup) : PageWithShop("rechargeCell", setup)
    {
        const auto& record = detail<RechargeRebateData>();
        showHeadState(head(), tr("LABEL_AND_VALUE", tr("ACTIVITY_TIME"),
                                 concat(record.startTime, " - ", record.closeTime)));
        keepShown([this] { initTableData(); });
    }

private:
    void initTableData()
    {
        std::vector<Tier> tiers;
        for (const StatusEntry& entry : detail<RechargeRebateData>().list) {
            const Json& c = entry.content;
            Tier& tier = tiers.emplace_back(
                tierOf(c["defId"].toInt(), giftStateOf(entry.status), readItemAmounts(c["items"])));
            tier.title = tr("LABEL_AND_VALUE", tr("DIAMOND_ACCUMULATIVE"), numberText(c["price"].toInt()));
            tier.note = tr("LABEL_AND_VALUE", tr("DIAMOND_NEED"), numberText(c["money"].toInt()));
        }
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

struct OnesPayData : ActivityDetail
{
    struct Step
    {
        std::int64_t id = 0;
        std::string gid;
        ItemAmounts reward;
        std::int64_t num = 0, receiveNum = 0, buyNum = 0;

        void count(const Json& c)
        {
            take(c["num"], num);
            take(c["receiveNum"], receiveNum);
            take(c["buyNum"], buyNum);
        }
        [[nodiscard]] ClaimState state() const
        {
            if (receiveNum == num && buyNum >= num)
                return ClaimState::Claimed;
            return receiveNum < num && buyNum > receiveNum ? ClaimState::Claimable : ClaimState::BelowTarget;
        }
    };

    OnesPayData(const Json& c, const Clock&)
    {
        for (const Json step : c["list"]) {
            list.push_back({step["id"].toInt(), step["gid"].toText(), readItemAmounts(step["reward"])});
            list.back().count(step);
        }
    }
    void update(const Json& c, const Clock&) override
    {
        for (Step& step : list)
            if (step.id == c["id"].toInt())
                step.count(c);
    }

    std::vector<Step> list;
};

std::string priceOfStoreItem(const std::string& gid)
{
    for (const auto& [id, product] : session().user.get<RechargePart>().recharge)
        if (product.gid == gid)
            return priceTextOf(product);
    return "?";
}

class Double_OnesPayCell : public PageWithShop
{
public:
    explicit Double_OnesPayCell(const PageSetup& setup) : PageWithShop("Double_OnesPayCell", setup)
    {
        if (setup.reply["endTime"].exists())
            showTimeToEnd(head(), EndTime(session().device.clock, Millis(setup.reply["endTime"].toInt())));
        keepShown([this] { showSteps(); });
    }

private:
    void showSteps()
    {
        std::vector<Tier> tiers;
        for (const OnesPayData::Step& step : detail<OnesPayData>().list) {
            Tier& tier = tiers.emplace_back(tierOf(step.id, step.state(), step.reward));
            tier.title = tr("FORTLAYER_NEWADDDESC40", priceOfStoreItem(step.gid));
            tier.note = tr("ONESPAYCELL_LEFT", step.num - step.receiveNum);
        }
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

const KeepsDetails details({ACTIVITY_ONECE_PAY}, readDetail<OnesPayData>);
const ActivityPages pages({{.id = ACTIVITY_ID_RECHARGE_REWARD, .make = makePage<AccumulativeLayer>},
                           {.id = ACTIVITY_ID_SPEND_REWARD, .make = makePage<AccumulativeLayer>},
                           {.id = ACTIVITY_ID_DAILY_RECHARGE, .make = makePage<dailyRechargeView>},
                           {.id = ACTIVITY_ID_RECHARGE, .make = makePage<rechargeSubcell>},
                           {.id = ACTIVITY_ONECE_PAY, .make = makePage<Double_OnesPayCell>}});

class totalRechargeRewardView : public Screen
{
public:
    totalRechargeRewardView() : Screen("totalRechargeRewardView", {.popIn = "bg"})
    {
        showPage<AccumulativeLayer>("Panel_page", PageSetup{.id = ACTIVITY_ID_RECHARGE_REWARD, .reply = {}},
                                    RECHARGING_WITH_SHOP);
    }
};

const GalleryEntry withShop("Recharge steps", [] {
    keepDetail(Json::parse(R"({"activityId":20,"open":1,"endTime":93784000,"num":1200,"gls":{"1":1},"list":[
        {"index":1,"num":200,"reward":[[1203,3],[1213,3]]},{"index":2,"num":1000,"reward":[[2019,1],[1104,3]]},
        {"index":3,"num":3000,"reward":[[2019,2],[1105,3],[1204,3]]}]})")
                   .value());
    open<totalRechargeRewardView>();
});

} // namespace
} // namespace paid_pages
