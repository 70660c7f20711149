// The wheel for points, a page of the activity centre. It goes on turning while another page shows.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/rewards.hpp"
#include "kit/countdown.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/activities.hpp"
#include "rules/wheel.hpp"
#include "wheels/wheel.hpp"
#include "wheels/winners.hpp"

namespace wheels {
namespace {

constexpr float TURNS[]{0.5f, 0.1f, 0.6f};
constexpr WheelKind KIND{.slots = 8, .turns = TURNS, .landing = 1s, .offsets = 18};
constexpr int FEED_ROWS = 8, MANY_SPINS = 10;

class turnplateDetailCell : public Screen
{
public:
    explicit turnplateDetailCell(const Content& c) : Screen("turnplateDetail", {.popIn = "bg"})
    {
        static constexpr std::string_view DAYS[]{"Node_today", "Node_yesterday", "Node_yesterday2",
                                                 "Node_overDate"};
        constexpr std::int64_t EXPIRED = 4;
        setText("Text_half", tr("LABEL_AND_VALUE", tr("ACTIVITY_DECAY_INTER"), numberText(c["sv"].toInt())));
        setText("Text_forever",
                tr("LABEL_AND_VALUE", tr("ACTIVITY_FOREVER_INTER"), numberText(c["pv"].toInt())));

        std::map<std::int64_t, std::int64_t> points;
        std::int64_t usedFirst = 1;
        for (const Json entry : c["list"]) {
            const std::int64_t key = entry["key"].toInt();
            points[key] = entry["value"].toInt();
            if (key < EXPIRED)
                usedFirst = std::max(usedFirst, key);
        }
        for (std::int64_t key = 1; key <= EXPIRED; ++key) {
            const Form row(the(DAYS[key - 1]));
            row.setText("Text_activityNum", points[key]);
            row.setText("Text_over", key == EXPIRED ? tr("TURNPLATEDETAIL_ALREADY_OVERDATE")
                                                    : tr("TURNPLATEDETAIL_OVER_DAY", EXPIRED - key));
            row.setShown("Image_firstFlag", key == usedFirst);
        }
    }
};

class turnplateSubcell : public ActivityPage
{
public:
    explicit turnplateSubcell(const PageSetup& setup)
        : ActivityPage("turnplateCell", setup),
          wheel_(the("Panel_wheel"), KIND, readItemAmounts(record().list)), feed_(makeFeed())
    {
        setText("Text_infos", activity().desc);
        setText("Text_TenceD", tr("TURNPLATECELL_TENCEDESC", MANY_SPINS * POINTS_OF_A_SPIN));
        onClick("Button_star", [this] { askForSpin(false); });
        onClick("Button_Tence", [this] { askForSpin(true); });
        onClick("Button_question", [] { askThenOpen<turnplateDetailCell>(msg::getVigourInfo()); });
        on(MsgCode::ACTIVITY_DARW_RECORD, [this](const Content&) { feed_.addNewRewarders(); });
        on(MsgCode::ACTIVITY_UPDATE_DETAIL, [this](const Content& c) { hearResult(c); });
        on(MsgCode::ACTIVITY_FINISH_REWARD, [this](const Content& c) {
            if (isOwn(c))
                curdate_ = readItemAmounts(c["items"]);
        });
        keepShown([this] { setText("Text_activityScore", record().activityNum); });
        isShowTimer();
    }

protected:
    // Who doesn't wait until it stops is told his prizes all the same.
    void onExit() override
    {
        if (wheel_.isTurning())
            showResults(curdate_);
        ActivityPage::onExit();
    }

private:
    [[nodiscard]] const TurnplateData& record() const { return detail<TurnplateData>(); }
    [[nodiscard]] bool isOwn(const Json& c) const
    {
        return ActivityId(c["activityId"].toInt()) == activityId();
    }

    [[nodiscard]] Feed& makeFeed() const
    {
        const auto next = [] {
            auto* const latest =
                session().user.get<ActivitiesPart>().find<TurnplateData>(ACTIVITY_ID_TURNPLATE);
            return takeWinner(latest->rewardersQueue);
        };
        Panel& holder = the("Panel_player");
        return holder.make<Feed>(holder, Feed::Setup{FEED_ROWS, 0s, next});
    }

    void isShowTimer() const
    {
        if (!record().countdown)
            return;
        setShown("Panel_double", true);
        ::countDown(
            the<Node>("Text_double"),
            {.end = *record().countdown,
             .then = [this] { setShown("Panel_double", false); },
             .format = [](Millis left) { return tr("TURNPLATECELL_TEXT_DOUBLE", formartSecTime(left)); }});
    }

    void askForSpin(bool ten)
    {
        curdate_.clear();
        setPending(true);
        send(ten ? msg::activityExchangeGift(activityId(), {}, MANY_SPINS)
                 : msg::updateActivityDetail(activityId()),
             {.ended = [this](Outcome) { setPending(wheel_.isTurning()); }});
    }

    void hearResult(const Json& c)
    {
        if (!isOwn(c) || !c["itemId"].exists() || wheel_.isTurning())
            return;
        const Prize prize{ItemId(c["itemId"].toInt()), c["itemNumber"].toInt()};
        if (curdate_.empty())
            curdate_ = {prize};
        setPending(true);
        wheel_.spinTo(prize, [this] {
            setPending(false);
            showResults(curdate_);
        });
    }

    void setPending(bool pending)
    {
        setActive("Button_star", !pending);
        setActive("Button_Tence", !pending);
        feed_.hold(pending);
    }

    Wheel wheel_;
    Feed& feed_;
    ItemAmounts curdate_; // all that the last spins have brought
};

// --- What the player hears even if the page has closed before the answer ---

void tellRefusal(Session&, const Content& c)
{
    if (c["alertId"].toInt() == TOO_FEW_POINTS)
        showTips(tr("CN2_40"));
}

void tellPrizes(Session& session, const Content& c)
{
    if (ActivityId(c["activityId"].toInt()) == ACTIVITY_ID_TURNPLATE &&
        !session.device.stage.scene().find("turnplateCell"))
        showResults(readItemAmounts(c["items"]));
}

const Handles answers({{MsgCode::ACTIVITY_UPDATE_DETAIL, tellRefusal},
                       {MsgCode::ACTIVITY_FINISH_REWARD, tellPrizes}});

const ActivityPages page({{.id = ACTIVITY_ID_TURNPLATE, .make = makePage<turnplateSubcell>, .kept = true}});

} // namespace
} // namespace wheels
