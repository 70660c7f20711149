// The lord's achievements, and the tip that greets a new one.
#include "data/config/achievements.hpp"
#include "data/item_amounts.hpp"
#include "display/display.hpp"
#include "display/unlock.hpp"
#include "game/open/profile_ways.hpp"
#include "game/rewards.hpp"
#include "kit/fraction.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/account.hpp"

#include <algorithm>

namespace tasks {
namespace {

constexpr int CLAIMABLE = 1;

struct Achievement
{
    const AchievementRow* row;
    ClaimState state;
    std::int64_t num;
};

void addKnown(std::vector<Achievement>& all, const Json& entry, ClaimState state)
{
    if (const AchievementRow* const row = session().config.find(AchievementId(entry["defId"].toInt())))
        all.push_back({row, state, entry["num"].toInt()});
}

void showFace(const Form& form, const AchievementRow& row)
{
    form.setPicture("Image_Icon", "icon/" + row.icon);
    form.setText("Text_cellTitle", row.name);
    form.setText("Text_cellContent", row.desc);
}

class AchieveViewLayer : public Screen
{
public:
    AchieveViewLayer() : Screen("AchieveViewLayer", {.popIn = "bg"})
    {
        on(MsgCode::ACHIEVEVIEW_INITDATA, [this](const Content& c) { initData(c); });
        on(MsgCode::ACHIEVEVIEW_GETRWARDS,
           [](const Content& c) { getItemAnim(readItemAmounts(c["rewards"])); });
        send(msg::achieveview_init());
    }

private:
    void initData(const Content& c)
    {
        curdata_.clear();
        for (const Json entry : c["list"])
            addKnown(curdata_, entry,
                     entry["state"].toInt() == CLAIMABLE ? ClaimState::Claimable : ClaimState::BelowTarget);
        std::ranges::stable_sort(curdata_, {}, [](const Achievement& one) {
            return one.state == ClaimState::Claimable ? 0 : one.row->sort;
        });
        for (const Json entry : c["finishList"])
            addKnown(curdata_, entry, ClaimState::Claimed);
        the<TableView>("Panel_tableView").show(int(curdata_.size()), [this](Node& row, int index) {
            initListData(row, curdata_[std::size_t(index)]);
        });
    }

    void initListData(Node& node, const Achievement& one)
    {
        const Form cell(node);
        dynamic_cast<Panel&>(node).setLook(one.state == ClaimState::Claimable ? "row-gold" : "row");
        showFace(cell, *one.row);
        cell.setShown("Bar_progress", one.state != ClaimState::Claimed);
        cell.the<Bar>("Bar_progress").setPercent(100 * float(one.num) / float(one.row->time));
        cell.setText("Text_now", fraction(one.num, one.row->time));
        showRewardStrip(cell.the("Panel_items"), one.row->reward);
        cell.setShown("Button_get", one.state == ClaimState::Claimable);
        cell.setShown("Text_short", one.state == ClaimState::BelowTarget);
        cell.setShown("Panel_taken", one.state == ClaimState::Claimed);
        cell.onClick("Button_get", [this, id = one.row->id] { send(msg::achieveview_getRwards(id)); });
    }

    std::vector<Achievement> curdata_;
};

const Provides achievements(openAchieveView, [] { openOnce<AchieveViewLayer>(); });
const PresentsFeature presented({.feature = OpenButtonID_AchieveBtn, .scenes = IN_CITY | ON_WORLD_MAP});

class AchieveTips : public DisplayPart
{
public:
    explicit AchieveTips(Display& display) : DisplayPart(display)
    {
        on(MsgCode::ACHIEVEMENT_SHOWTIPS,
           [this](const Content& c) { showAchieveTips(AchievementId(c["achievementId"].toInt())); });
    }

private:
    // Another one that comes meanwhile gets none.
    void showAchieveTips(AchievementId id)
    {
        if (achieveItem_)
            return;
        Node& scene = session().device.stage.scene();
        Panel& tip = scene.add(loadLayout("AchieveMentTipsNode"));
        achieveItem_ = Weak<Node>(&tip);
        const Form form(tip);
        if (const AchievementRow* const row = session().config.find(id))
            showFace(form, *row);
        form.onClick("AchieveMentShowTips_1", [] { openAchieveView(); });
        tip.setZOrder(MAXZORDER + 1);
        tip.setAnchor({0.5f, 0.5f});
        tip.setPosition(display().bounds().centre() +
                        Vec2{0, -164}); // clear of the banner of a task that is done
        tip.setScale(0.1f);
        tip.run(act::sequence(act::scaleTo(1s, 1, ease::backOut), act::delay(1.5s), act::fadeOut(1s),
                              act::removeSelf()));
    }

    Weak<Node> achieveItem_;
};
const OnDisplay<AchieveTips> tips(IN_CITY | ON_WORLD_MAP | ON_CROSS_MAP);

} // namespace
} // namespace tasks
