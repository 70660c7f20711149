// The market's gifts for the time that a player is signed in today: their window; the option that hands out
// the next one while the market is upgraded; and the last one's flight into the bag.
#include "city/city_feature.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/building_options.hpp"
#include "game/open/market.hpp"
#include "game/rewards.hpp"
#include "kit/countdown.hpp"
#include "kit/screen.hpp"
#include "kit/tier_list.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/welfare.hpp"

namespace activities {
namespace {

// Values of a gift's `state`. With any other value the gift still waits for its time.
constexpr int CLAIMABLE = 1, CLAIMED = 2;

// Draws the gifts from the server's list, then counts on by itself: a row turns claimable when its
// time is up, without another request. Only the server's answer marks a gift as claimed.
class OnlineRewardsView : public Screen
{
public:
    OnlineRewardsView() : Screen("OnlineRewardsView", {.popIn = "bg"})
    {
        on(MsgCode::MSG_ONLINEREWARDS_INIT, [this](const Content& c) { initListView(c); });
        on(MsgCode::MSG_ONLINEREWARDS_GET, [this](const Content& c) { showClaimed(c); });
        // The online time is counted per day, so a new day needs a new list.
        onNewDay([this] { send(msg::msgonlinerewardsinit()); });
        send(msg::msgonlinerewardsinit());
    }

private:
    struct Gift
    {
        int id;
        // The online time that the gift asks for, as opposed to `ripens`, the moment at which the
        // player reaches it.
        Millis time;
        EndTime ripens;
        ItemAmounts rewards;
        // As the server last told it; it isn't changed when the gift ripens here, so fill looks at
        // `ripens` too.
        std::int64_t state;
    };

    void initListView(const Content& c)
    {
        const Clock& clock = session().device.clock;
        const Millis online(c["onlineTime"].toInt());
        gifts_.clear();
        for (const Json row : c["list"]) {
            const Millis time(row["time"].toInt());
            // What is still missing counts from now: a gift for 30 minutes, with 20 already spent
            // online, ripens in 10. If more time has been spent than it asks for, the moment lies
            // in the past.
            gifts_.push_back({int(row["id"].toInt()), time, EndTime(clock, time - online),
                              readItemAmounts(row["rewards"]), row["state"].toInt()});
        }
        table().show(int(gifts_.size()), [this](Node& row, int place) { fill(row, place); });
        // Scrolls to the first gift not yet claimed; if all are claimed, the list stays where it
        // is.
        const auto untaken =
            std::ranges::find_if(gifts_, [](const Gift& gift) { return gift.state != CLAIMED; });
        if (untaken != gifts_.end())
            table().scrollToCell(int(untaken - gifts_.begin()), Seconds(0), 1);

        // `began` is the clock's reading at which the online time would have been 0. With 500 s
        // elapsed and 120 s online it is 380 s, so ten seconds later the text shows 130 s.
        const auto showClock = [this, began = clock.elapsed() - online] {
            setText("Text_Trade", formartSecTime(session().device.clock.elapsed() - began));
        };
        // Writes the text at once rather than leaving it to the timer's first turn.
        showClock();
        clock_ = every(0.2s, showClock);
    }

    void fill(Node& node, int place)
    {
        const Gift& gift = gifts_[std::size_t(place)];
        // Either the server has said so or the time has run out here since the list came.
        const bool ripe = gift.state == CLAIMABLE || gift.ripens.over(session().device.clock);
        // `ripe` serves as a progress of 0 or 1 towards a target of 1.
        const ClaimState state = claimState(ripe, 1, gift.state == CLAIMED);
        const Form row(node);
        node.setName(concat("gift_", gift.id));
        // The cast to a reference throws if the row in the layout isn't a Panel.
        dynamic_cast<Panel&>(node).setLook(state == ClaimState::Claimable ? "row-gold" : "row");
        row.setPicture("Image_chest", chestPicture(place, int(gifts_.size()), state));
        row.setText("Text_timeLeft", tr("FORTLAYER_NEWADDDESC28", SpformartSecTime(gift.time)));
        showRewardStrip(row.the("Panel_items"), gift.rewards);
        // Takes the id and not the gift, because a new list replaces the elements of gifts_.
        showClaim(node, state, [this, id = gift.id] { send(msg::msgonlinerewardsGet(id)); });
        row.setShown("Text_43", state == ClaimState::BelowTarget);
        // A row is filled again on each refresh and may still run the countdown from before, so
        // that is stopped once the gift is ripe or claimed. Otherwise a countdown is started whose
        // end refreshes the table, which brings the row back here as claimable.
        if (state != ClaimState::BelowTarget)
            return stopCountDown(row.the<Node>("Text_43"));
        ::countDown(row.the<Node>("Text_43"), {.end = gift.ripens,
                                               .then = [this] { table().refresh(); },
                                               .format =
                                                   [](Millis left) {
                                                       return concat(tr("RESINFOLAYER_REST_TIME"), ' ',
                                                                     formartSecTime(left));
                                                   }});
    }

    // An id that isn't in the list changes nothing.
    void showClaimed(const Content& c)
    {
        for (Gift& gift : gifts_)
            if (gift.id == c["id"].toInt())
                gift.state = CLAIMED;
        table().refresh();
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("ListView_1"); }

    std::vector<Gift> gifts_;
    Started clock_;
};

void showGift(Session&, const Content& c)
{
    getItemAnim(readItemAmounts(c["rewards"]));
}
// The window handles the same message to mark the row; this handler shows the items, and does so
// without the window too.
const Handles claims({{MsgCode::MSG_ONLINEREWARDS_GET, showGift}});

const Provides rewards(openOnlineRewardsView, [] { open<OnlineRewardsView>(); });

// --- While the market is upgraded it has no badge, and an option hands out the next gift ---

PackageData nextGift()
{
    // Without data from the server this gives a default PackageData, so the callers needn't check
    // for it.
    return session().user.city.packageData.value_or(PackageData());
}

// Asks for the gift only when it is claimable and explains itself only when closed; in the other
// states a tap does nothing.
void takeNextGift(PlotId)
{
    const PackageData gift = nextGift();
    if (gift.status == PackageData::Status::Claimable)
        session().send(msg::getPackage(int(gift.id)));
    else if (gift.status == PackageData::Status::Closed)
        showTips(tr("BUILD_TRADE_BUILD_OPEN"));
}

OptionCaption captionOfGift(PlotId)
{
    if (nextGift().status == PackageData::Status::Done)
        return {"TODAY_FINISH"_key, "light-red"};
    return {"CLICK_DRAW"_key, "light-green"};
}

// An end is given only while the gift cools down; in any other state the option has no countdown.
std::optional<EndTime> coolingOfGift(PlotId)
{
    const PackageData gift = nextGift();
    return gift.status == PackageData::Status::Cooling ? std::optional(gift.next) : std::nullopt;
}

const BuildingOptions option({{.id = BTN_HORSE,
                               .icon = "icon/gift",
                               .caption = "CLICK_DRAW"_key,
                               .open = takeNextGift,
                               .end = coolingOfGift,
                               .captionNow = captionOfGift}});

// The day's last gift flies into the bag, unless the window shows it.
class LastGift : public CityFeature
{
public:
    using CityFeature::CityFeature;

    // Notes the awaited gift at the start, so that the first update already has a former one to
    // compare with.
    void build() override
    {
        awardsData_ = awaited();
        on(MsgCode::PACKAGE_UPDATE, [this](const Content&) {
            // Keeps the former award while storing the new one. If another gift follows, the new
            // one isn't empty and nothing flies; if none does, `former` is what was just taken.
            const ItemAmounts former = std::exchange(awardsData_, awaited());
            if (awardsData_.empty() && !openScreen<OnlineRewardsView>())
                playPackMoveToBackAni(former);
        });
    }

private:
    // A gift counts as awaited while it cools down or can be claimed. Every other state gives an
    // empty award, which build takes as the sign that no more gifts follow.
    static ItemAmounts awaited()
    {
        const PackageData gift = nextGift();
        const bool comes =
            gift.status == PackageData::Status::Cooling || gift.status == PackageData::Status::Claimable;
        return comes ? gift.award : ItemAmounts();
    }

    // Has to be kept here, because by the time an update is handled the session already describes
    // the next state.
    ItemAmounts awardsData_;
};
const InCity<LastGift> lastGift;

} // namespace
} // namespace activities
