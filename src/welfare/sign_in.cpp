// The month of signing in: a gift for each day, and chests for their number. It is a page of the welfare
// window, and has an older window of its own.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "kit/activity_head.hpp"
#include "kit/copies.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/milestone_bar.hpp"
#include "kit/tier_list.hpp"
#include "model/events.hpp"
#include "model/tip_states.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

struct Reward
{
    int day = 0;
    bool claimed = false; // of a chest
    ItemAmounts items;
};

struct MonthlySignInDatas
{
    std::vector<Reward> dailyRewards, totalRewards;
    bool signMark = true; // today is signed
    int index = 0;        // days signed this month
    int continuity = 0;   // and in a row

    [[nodiscard]] int days() const { return int(dailyRewards.size()); }
    [[nodiscard]] bool canSign() const { return !signMark && index < days(); }
    [[nodiscard]] bool canClaim(const Reward& chest) const { return !chest.claimed && index >= chest.day; }
};

MonthlySignInDatas& month()
{
    return session().user.get<MonthlySignInDatas>();
}

// --- Messages ---

std::vector<Reward> rewardsOf(const Json& list)
{
    std::vector<Reward> rewards;
    for (const Json entry : list) {
        rewards.push_back(
            {int(entry["day"].toInt()), entry["state"].toBool(), readItemAmounts(entry["rewards"])});
        std::ranges::reverse(rewards.back().items);
    }
    std::ranges::stable_sort(rewards, {}, &Reward::day);
    return rewards;
}

// All three replies end here; each says only what it has changed.
void takeProgress(Session& session, const Content& c)
{
    MonthlySignInDatas& record = month();
    take(c["sign"], record.signMark);
    take(c["index"], record.index);
    take(c["continuity"], record.continuity);
    const auto canClaim = [&record](const Reward& chest) { return record.canClaim(chest); };
    session.user.get<TipsStateDatas>().signInState =
        int(record.canSign() || std::ranges::any_of(record.totalRewards, canClaim));
    if (ItemAmounts items = readItemAmounts(c["items"]); !items.empty())
        session.signals.raise(ItemsReceived{std::move(items)});
}

void takeMonth(Session& session, const Content& c)
{
    month() = {rewardsOf(c["dayAward"]), rewardsOf(c["addupAward"])};
    takeProgress(session, c);
}

void takeChest(Session& session, const Content& c)
{
    for (Reward& chest : month().totalRewards)
        if (chest.day == c["day"].toInt())
            chest.claimed = true;
    takeProgress(session, c);
}

const Handles handlers({{MsgCode::MONTHLY_SIGN_IN_INFOS, takeMonth},
                        {MsgCode::MONTHLY_SIGN_IN_DAILY, takeProgress},
                        {MsgCode::MONTHLY_SIGN_IN_TOTAL, takeChest}});

// --- The page ---

// The chests' days, and the month's last.
std::vector<std::int64_t> stationsOfMonth()
{
    std::vector<std::int64_t> days;
    for (const Reward& chest : month().totalRewards)
        days.push_back(chest.day);
    days.push_back(month().days());
    return days;
}

// Each stretch begins at a quarter of the bar, and ends short of the next: at its chest.
float getTotalBarPercent(int days)
{
    if (days == 0 || days == month().days())
        return days == 0 ? 0 : 1;
    std::int64_t from = 0;
    float stretch = 0;
    for (const std::int64_t to : stationsOfMonth()) {
        if (days > from && days <= to)
            return std::min(1.f, stretch / 4 + float(days - from) / float(to - from) / (6 + stretch));
        from = to;
        ++stretch;
    }
    return 1;
}

void showGift(Node& cell, const Reward& day)
{
    if (day.items.empty())
        showNoItem(cell);
    else
        showItem(cell, day.items.front().first, day.items.front().second);
}

class SignUpCell : public Screen
{
public:
    enum Counts // for the chests' looks and the bar
    {
        DaysInARow,
        AllDays
    };

    explicit SignUpCell(Counts counts) : Screen("newSignUpCell"), counts_(counts)
    {
        showActivityHead(the("Panel_head"), "sign-in", tr("MONTHLYSIGNINREWARDVIEW_TITLE"), "");
        onClick("Button_login", [this] { send(msg::DailySignInReward()); });
        onClick("Panel_boxRewards", [this] { setShown("Panel_boxRewards", false); });
        on(MsgCode::MONTHLY_SIGN_IN_DAILY, [this](const Content&) { show(); });
        on(MsgCode::MONTHLY_SIGN_IN_TOTAL, [this](const Content&) { show(); });
        show();
    }

private:
    void show()
    {
        setShown("Panel_boxRewards", false);
        setText("Text_totalDays", tr("MONTHLYSIGNINREWARDVIEW_DAYS", month().index));
        setActive("Button_login", month().canSign());
        the<TableView>("Panel_days").show(month().days(), showDay);
        showNextGift();
        updateTotalPanel();
    }

    static void showDay(Node& node, int place)
    {
        const MonthlySignInDatas& record = month();
        const Reward& day = record.dailyRewards[std::size_t(place)];
        const Form cell(node);
        node.setName(numbered("day_", place + 1));
        showGift(cell.the("Item"), day);
        cell.setShown("Image_signedMark", place < record.index);
        const bool isToday = record.index < record.days() && day.day == record.index + !record.signMark;
        for (const std::string_view mark : {"Image_today", "Panel_today"})
            cell.setShown(mark, isToday);
        cell.setText("Text_day", day.day);
    }

    void showNextGift()
    {
        const bool comes = month().index >= 0 && month().index < month().days();
        setShown("Panel_next", comes);
        if (!comes)
            return;
        setText("Node_getRew",
                month().signMark ? tr("FORTLAYER_NEWADDDESC38") : tr("FORTLAYER_NEWADDDESC39"));
        showGift(the("Panel_item"), month().dailyRewards[std::size_t(month().index)]);
    }

    void updateTotalPanel()
    {
        const std::vector<Reward>& chests = month().totalRewards;
        const int days = counts_ == DaysInARow ? month().continuity : month().index;
        const auto next =
            std::ranges::find_if(chests, [days](const Reward& chest) { return chest.day >= days; });
        const auto first = std::ranges::find(chests, false, &Reward::claimed);
        showCopies(the("Panel_boxes"), "signInChest", chests.size(), [&](Node& node, std::size_t place) {
            const auto chest = chests.begin() + std::ptrdiff_t(place);
            const ClaimState state = claimState(days, chest->day, chest->claimed);
            const Form box(node);
            node.setName(numbered("chest_", chest->day));
            box.setPicture("Image_chest", chestPicture(int(place), int(chests.size()), state));
            box.setShown("Panel_ready", chest == first && state == ClaimState::Claimable);
            box.setShown("Image_mark", month().canClaim(*chest));
            box.setText("Text_days", tr("MONTHLYSIGNINREWARDVIEW_DAYS", chest->day));
            box.the<Text>("Text_days").setLook(chest == next ? "count bright" : "count");
            box.onClick("Image_box", [this, place] { onSelectBox(place); });
        });
        const float share =
            counts_ == DaysInARow ? getTotalBarPercent(days) : milestoneShare(days, stationsOfMonth());
        the<Bar>("Bar_totalPercent").setPercent(100 * share);
        const int needed = next == chests.end() ? 0 : next->day - days;
        setShown("Text_continuitySign", needed > 0);
        setText("Text_continuitySign", tr("NEWSIGNUP_TIPS", needed));
    }

    void onSelectBox(std::size_t place)
    {
        const Reward& chest = month().totalRewards[place];
        setShown("Panel_boxRewards", true);
        setText("Text_boxTitle", tr("SIGNUP_CHEST", chest.day));
        showRewards(the("Panel_itemList"), chest.items);
        setText("Button_getReward", chest.claimed ? tr("MONTHLYSIGNINREWARDVIEW_GOT_TOTAL_REWARD")
                                                  : tr("MONTHLYSIGNINREWARDVIEW_GET_TOTAL_REWARD"));
        setActive("Button_getReward", month().canClaim(chest));
        onClick("Button_getReward", [this, day = chest.day] { send(msg::TotalSignInReward(day)); });
    }

    const Counts counts_;
};

class MonthlySignInRewardView : public Screen
{
public:
    MonthlySignInRewardView() : Screen("welfarePageWindow", {.popIn = "bg"})
    {
        setText("Text_title", tr("MONTHLYSIGNINREWARDVIEW_TITLE"));
        showPage<SignUpCell>("Panel_page", SignUpCell::AllDays);
    }
};

const GalleryEntry olderWindow("Sign-in: older window", [] {
    month() = {{}, {}, false, 9};
    for (int day = 1; day <= 30; ++day)
        month().dailyRewards.push_back({day, false, {{ItemId(1101 + day % 7), 1 + day % 3}}});
    for (const int day : {3, 7, 14, 21, 28})
        month().totalRewards.push_back({day, day == 3, {{DIAMOND_GET, 10 * day}}});
    open<MonthlySignInRewardView>();
});

} // namespace

Page makeSignIn(const Json&)
{
    return std::make_unique<SignUpCell>(SignUpCell::DaysInARow);
}

} // namespace welfare
