// Two pages that show their reply and keep no record: gifts for diamonds bought, one step at a time, and
// those that all get when enough lords have a VIP level.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/offers.hpp"
#include "game/rewards.hpp"
#include "kit/activity_head.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

class AccuMulativeRechargeLayer : public Screen
{
public:
    explicit AccuMulativeRechargeLayer(const Json& step) : Screen("AccuMulativeRechargeLayer")
    {
        showActivityHead(the("Panel_head"), "recharge-gifts", tr("RECHARGEWELFARE_TITLE"),
                         tr("RECHARGEWELFARE_ABOUT"));
        // A purchase in the package shop, to which its button leads, moves the bar.
        on(MsgCode::RECHARGE, [this](const Content&) { send(msg::Mulative_Recharege_Welfale()); });
        setCurShow(step);
    }

private:
    void setCurShow(const Json& step)
    {
        const ItemAmounts rewards = readItemAmounts(step["rewards"]);
        const std::int64_t have = step["cur"].toInt(), need = step["max"].toInt();
        const bool met = have >= need, stopped = step["stop"].toInt() == 1;
        setText("Node_2", stopped ? tr("RECHARGEWELFARE_DONE")
                          : met   ? tr("RECHARGEWELFARE_MET")
                                  : tr("FORTLAYER_NEWADDDESC33", numberText(need - have)));
        the<Bar>("Bar_recharged").setPercent(met ? 100 : 100 * float(have) / float(need));
        setText("Text_Money_count", concat(numberText(std::min(have, need)), " / ", numberText(need)));
        showRewards(the("Panel_cell"), rewards);
        setText("Button_getReward", met ? tr("MAIL_DRAW") : tr("NODE_PANEL_MONTH_BUYAGAIN"));
        setActive("Button_getReward", !stopped);
        onClick("Button_getReward", [this, met, rewards] { met ? claim(rewards) : jumpToPackageShopView(); });
    }

    void claim(const ItemAmounts& rewards)
    {
        ask(msg::Get_Mulative_Recharege_Welfale(), [this, rewards](const Content& next) {
            playPackMoveToBackAni(rewards);
            setCurShow(next);
        });
    }
};

class BigbrotherLeader : public Screen
{
public:
    explicit BigbrotherLeader(const Json& content) : Screen("BigbrotherLeader"), names_(content["list"])
    {
        showActivityHead(the("Panel_head"), "vip-together", tr("FORTLAYER_NEWADDDESC37"),
                         tr("BIGBROTHER_ABOUT"));
        for (const Json row : content["allReward"]) {
            const int level = int(row["vipLevel"].toInt());
            const std::int64_t have = row["num"].toInt(), need = row["Maxnum"].toInt();
            levels_.push_back(level);
            tiers_.push_back({.title = tr("FORTLAYER_NEWADDDESC25", level, have),
                              .have = have,
                              .need = need,
                              .rewards = readItemAmounts(row["reward"]),
                              .state = claimState(have, need, row["state"].toInt() == 1),
                              .claim = [this, level] { send(msg::msgBigbrotherGetrewards(level)); }});
        }
        on(MsgCode::MSG_BIGBROTHER_GETREWARDS, [this](const Content& c) { showClaimed(c); });
        showTiers(the("Panel_tiers"), tiers_);
        moveVipPeople(0);
    }

private:
    void showClaimed(const Content& c)
    {
        for (std::size_t row = 0; row < tiers_.size(); ++row)
            if (levels_[row] == c["vipLevel"].toInt())
                tiers_[row].state = ClaimState::Claimed;
        showTiers(the("Panel_tiers"), tiers_);
    }

    // One name after the other crosses the ticker, once.
    void moveVipPeople(std::size_t place)
    {
        constexpr Seconds CROSSING = 8s;
        setShown("Panel_ticker", place < names_.size());
        if (place >= names_.size())
            return;
        const Json lord = names_.at(place);
        setText("Text_ticker", tr("FORTLAYER_NEWADDDESC14", lord["name"].toText(), lord["vip"].toInt()));
        the<Node>("Text_ticker").run(act::animate(CROSSING, [](Node& text, float share) {
            const float width = text.size().width;
            text.setCorner({share * (text.parent()->size().width + width) - width, text.boundsInParent().y});
        }));
        after(CROSSING, [this, place] { moveVipPeople(place + 1); });
    }

    const Json names_;
    std::vector<int> levels_; // of the tiers
    std::vector<Tier> tiers_;
};

void showRewardOfAll(Session&, const Content& c)
{
    getItemAnim(readItemAmounts(c["oldreward"]));
}
const Handles claims({{MsgCode::MSG_BIGBROTHER_GETREWARDS, showRewardOfAll}});

} // namespace

Page makeRechargeGifts(const Json& reply)
{
    return std::make_unique<AccuMulativeRechargeLayer>(reply);
}

Page makeVipTogether(const Json& reply)
{
    return std::make_unique<BigbrotherLeader>(reply);
}

} // namespace welfare
