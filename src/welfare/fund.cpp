// The growth fund: bought once, it pays at levels of the town centre. It is a page of the welfare window, and
// has an older window in which recharges open it in place of a purchase.
#include "data/config/activities.hpp"
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/offers.hpp"
#include "game/products.hpp"
#include "kit/activity_head.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/tier_list.hpp"
#include "model/activity_records.hpp"
#include "model/events.hpp"
#include "model/tip_states.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

struct FundLevel
{
    int lv = 0;
    ClaimState state = ClaimState::BelowTarget;
    ItemAmounts rewarder;
};

struct GrowthFundDatas
{
    ActivityId activityId;
    std::int64_t diamonds = 0, percent = 0; // all that it pays
    bool activateGrowUp = false;
    std::int64_t rid = 0;
    std::int64_t changeCount = 0, changeLimit = 0; // recharged and needed, in hundredths
    std::vector<FundLevel> list;
};

GrowthFundDatas& fund()
{
    return session().user.get<GrowthFundDatas>();
}

// --- Messages ---

ItemAmounts rewarderOf(const Json& level)
{
    const Json pair = level["rewarder"];
    if (pair.size() == 0)
        return {};
    return {{ItemId(pair.at(0).toInt()), pair.at(1).toInt(1)}};
}

void updateState(Session& session)
{
    session.user.get<TipsStateDatas>().growthFund =
        int(std::ranges::count(fund().list, ClaimState::Claimable, &FundLevel::state) > 0);
}

void takeFund(Session& session, const Content& c)
{
    fund() = {.activityId = ActivityId(c["activityId"].toInt()),
              .diamonds = c["multiplying"].at(0).toInt(),
              .percent = c["multiplying"].at(1).toInt(),
              .activateGrowUp = c["activateGrowUp"].toInt() != 0,
              .rid = c["rid"].toInt(),
              .changeCount = c["changeCount"].toInt(),
              .changeLimit = c["changeLimit"].toInt(),
              .list = {}};
    for (const Json level : c["list"])
        fund().list.push_back(
            {int(level["lv"].toInt()), claimStateOf(level["status"].toInt(-1)), rewarderOf(level)});
    updateState(session);
}

void takeLevel(Session& session, const Content& c)
{
    if (fund().list.empty())
        return;
    fund().activateGrowUp = c["activateGrowUp"].toInt() != 0;
    for (FundLevel& level : fund().list)
        if (level.lv == c["lv"].toInt())
            level.state = claimStateOf(c["status"].toInt(-1));
    updateState(session);
    if (ItemAmounts items = rewarderOf(c); !items.empty())
        session.signals.raise(ItemsReceived{std::move(items)});
}

const Handles handlers({{MsgCode::GROWTH_FUND_INIT, takeFund}, {MsgCode::GROWTH_FUND_UPDATE, takeLevel}});

// --- The page ---

class GrowthCell : public Screen
{
public:
    enum OpenedBy
    {
        Purchase,
        Recharges
    };

    explicit GrowthCell(OpenedBy openedBy) : Screen("newGrowthCell"), openedBy_(openedBy)
    {
        const ActivityRow* const row = session().config.find(fund().activityId);
        showActivityHead(the("Panel_head"), "growth-fund", row ? row->name : tr("NEWACTIVITYWEALVIEW_GROWTH"),
                         row ? row->desc : "");
        on(MsgCode::GROWTH_FUND_UPDATE, [this](const Content&) { initData(); });
        initData();
    }

private:
    void initData()
    {
        setText("Image_diamondNum", fund().diamonds);
        setShown("Panel_worth", fund().percent > 0);
        setText("Image_bonusNum", percentText(fund().percent));
        openedBy_ == Purchase ? offerPurchase() : offerRecharge();
        std::vector<Tier> tiers;
        for (const FundLevel& level : fund().list)
            tiers.push_back(
                {.title = tr("ACTIVITY_CENTER_LEVEL", level.lv),
                 .rewards = level.rewarder,
                 .state = level.state,
                 .claim = [this, lv = level.lv] { send(msg::GetGrowthFundReward(lv)); },
                 .whyNot = openedBy_ == Purchase && !fund().activateGrowUp ? tr("FUND_NOT_BOUGHT") : ""});
        showTiers(the("Panel_tiers"), std::move(tiers));
    }

    void offerPurchase()
    {
        const RechargeData* const product = session().user.get<RechargePart>().find(fund().rid);
        setShown("Button_recharge", product != nullptr);
        if (!product)
            return;
        setText("Button_recharge", fund().activateGrowUp ? tr("DAILYPACK_BUYED") : priceTextOf(*product));
        setActive("Button_recharge", !fund().activateGrowUp);
        buyOnTap(*this, "Button_recharge", *product);
    }

    void offerRecharge()
    {
        setText("Text_recharge", tr("DIAMOND_ALREADY_TOP", decimalText(double(fund().changeCount) / 100)));
        leadsTo("Button_recharge", jumpToPackageShopView);
        setActive("Button_recharge", fund().changeCount < fund().changeLimit);
    }

    const OpenedBy openedBy_;
};

class GrowthFundView : public Screen
{
public:
    GrowthFundView() : Screen("welfarePageWindow", {.popIn = "bg"})
    {
        setText("Text_title", tr("NEWACTIVITYWEALVIEW_GROWTH"));
        showPage<GrowthCell>("Panel_page", GrowthCell::Recharges);
    }
};

const GalleryEntry olderWindow("Fund: older window", [] {
    fund() = {ACTIVITY_ID_FOUNDATION, 5000, 500, false, 0, 499, 999, {}};
    for (const int level : {5, 10, 15, 20})
        fund().list.push_back({level, claimState(10, level, level == 5), {{DIAMOND_GET, 100 * level}}});
    open<GrowthFundView>();
});

} // namespace

Page makeFund(const Json&)
{
    return std::make_unique<GrowthCell>(GrowthCell::Purchase);
}

} // namespace welfare
