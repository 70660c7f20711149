// Signing up for the ocean war, in a window of the city and as a page of the activities, and the list of the
// allies who have.
#include "data/config/currencies.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "dock/openers.hpp"
#include "game/activity_page.hpp"
#include "kit/countdown.hpp"
#include "kit/rule_and_reward.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/ocean.hpp"
#include "rules/ocean.hpp"

namespace dock {
namespace {

// A player picks one of two sides, leaves it again, or looks at who has joined. SideChoice does
// the work for both forms and is built from the reply to one request, which differs only in its
// style. After that it is led by messages: a tap just sends a request, and the side and the count
// change when a reply is heard. The reply to a choice asks for the list, and the list refreshes
// the count here as well as the rows of SeaWarManageLayer.
constexpr int TO_ENTER = 0, TO_LOOK = 1; // a request's style
constexpr ItemId SUMMONING_SCROLL{2019}, SPEED_UP{1104};

class SeaWarManageLayer : public Screen
{
public:
    SeaWarManageLayer() : Screen("SeaWarManageLayer", {.popIn = "bg_frame"})
    {
        on(MsgCode::MSG_SIGNUP_DETAILS, [this](const Content& c) { show(c); });
        session().send(msg::signup_details());
    }

private:
    void show(const Json& crew)
    {
        const int count = int(crew["list"].size());
        setText("Text_alliance", tr("LABEL_AND_VALUE", tr("IMG_CITY_ALLIANCE"), crew["familyName"].toText()));
        setShown("Text_alliance", !crew["familyName"].toText().empty());
        setText("Text_count", tr("LABEL_AND_VALUE", tr("NUMBER"), count));
        setShown("Text_nobody", count == 0);
        // The rows get their own copy of crew, so they don't depend on the reference given to
        // show().
        the<TableView>("Table_members").show(count, [crew](Node& row, int index) {
            showMember(Form(row), crew["list"].at(std::size_t(index)), crew["authority"].toBool());
        });
        widget("Table_members").lock(1s); // another ally may have come under his finger
    }

    static void showMember(const Form& row, const Json& member, bool mayRemove)
    {
        row.setText("Text_name", member["name"].toText());
        row.setText("Text_level", member["level"].toInt());
        row.setText("Text_power", member["fightPower"].toInt());
        row.setShown("Button_remove", mayRemove);
        // The row isn't taken out here; the table changes when show() hears a new list. The lock
        // keeps a second tap from sending the same request again.
        row.onClick("Button_remove", [row, uid = PlayerId(member["uid"].toInt())] {
            row.widget("Button_remove").lock(2s);
            session().send(msg::cancel_signup(uid));
        });
    }
};

// What both forms show and do. It is the page of either.
class SideChoice : public Screen
{
public:
    explicit SideChoice(const Json& content)
        : Screen("seaWarSides"), phase_(SeaPhase(content["type"].toInt()))
    {
        // Both numbers are needed for a limit, and it has to be set before updataPeople(), which
        // hides the count without it. With 12 and 50 the text ends in 12/50.
        if (content["currentNavyNum"].isNumber() && content["maxNavyNum"].isNumber())
            limit_ = content["maxNavyNum"].toInt();
        updataPeople(content["currentNavyNum"].toInt());
        selectType(content);
        showPhase(Millis(content["countdown"].toInt()));
        onClick("Button_navy",
                [this] { choose(SeaSide::Navy, tr("SEAWARMANAGELAYER_AREYOUSUREJOINHAIJUN")); });
        onClick("Button_pirates",
                [this] { choose(SeaSide::Pirates, tr("SEAWARMANAGELAYER_AREYOUSUREJOINHAIDAO")); });
        // Asks again, now with TO_ENTER; showSignUp() opens nothing if the answer has another
        // code.
        onClick("Button_enter", openSignUp);
        onClick("Button_members", [this] { openChild<SeaWarManageLayer>(); });
        onClick("Button_about", [] { showHelp(HELP_SEA_WAR); });
        onClick("Button_rewards", [] {
            showRuleAndReward(tr("ACTIVITYPVEVIEW_RAWARD"), HELP_SEA_WAR_REWARDS,
                              {SILVER_COIN, SUMMONING_SCROLL, SPEED_UP});
        });
        on(MsgCode::MSG_OCEANWAR_JOINUS, [this](const Content& c) { hearSide(c); });
        // The side is read from `state` in this reply too; the count is the length of the list.
        on(MsgCode::MSG_SIGNUP_DETAILS, [this](const Content& c) {
            selectType(c);
            updataPeople(std::int64_t(c["list"].size()));
        });
    }

private:
    [[nodiscard]] bool isClosed() const { return phase_ == SeaPhase::Closed || phase_ == SeaPhase::Over; }

    // Closed and Over share a text and War has its own; any other phase leaves Text_state as the
    // form has it.
    void showPhase(Millis left)
    {
        if (isClosed())
            setText("Text_state", tr("SEAWARMANAGELAYER_TIMESTATE1"));
        else if (phase_ == SeaPhase::War)
            setText("Text_state", tr("SEAWARMANAGELAYER_TIMESTATE2"));
        setShown("Button_enter", phase_ == SeaPhase::War);
        ::countDown(the<Node>("Text_time"),
                    {.end = EndTime(session().device.clock, left), .format = [](Millis time) {
                         return tr("LABEL_AND_VALUE", tr("MAILFIGHTINFOR_REST"), formartSecTime(time));
                     }});
    }

    void updataPeople(std::int64_t count)
    {
        setShown("Panel_count", limit_.has_value());
        if (limit_)
            setText("Text_count",
                    tr("LABEL_AND_VALUE", tr("SEAWARMANAGELAYER_JOINNUMS"), concat(count, '/', *limit_)));
    }

    void selectType(const Json& content)
    {
        side_ = SeaSide(content["state"].toInt());
        showSide("navy", SeaSide::Navy);
        showSide("pirates", SeaSide::Pirates);
    }

    // With Navy chosen, Button_navy stays to leave by, Button_pirates goes, and Image_navyChosen
    // appears. With no side chosen, both buttons offer to join. In the war or when it is closed
    // both are hidden, but the mark of the chosen side stays.
    void showSide(std::string_view name, SeaSide side)
    {
        const std::string button = concat("Button_", name);
        const bool mayChoose = !isClosed() && phase_ != SeaPhase::War;
        setShown(button, mayChoose && (side_ == SeaSide::None || side_ == side));
        setText(button, side_ == side ? tr("TID_LOGIN_EIXT_GAME") : tr("SEAWARMANAGELAYER_JOIN"));
        setShown(concat("Image_", name, "Chosen"), side_ == side);
    }

    // The side is taken over first, because the tip below tells joining from leaving by side_.
    void hearSide(const Json& content)
    {
        selectType(content);
        lock(1s);                              // who taps twice to join would leave
        session().send(msg::signup_details()); // how many there are now
        showTips(side_ != SeaSide::None ? tr("SEAWARMANAGELAYER_JOIN_SUCCESS")
                                        : tr("SEAWARMANAGELAYER_JOIN_EXIT"),
                 Tip::Red);
    }

    // Only joining is confirmed. With a side chosen, `side` doesn't matter: showSide() leaves just
    // the button of that side, and it sends Leave. side_ itself waits for hearSide().
    void choose(SeaSide side, std::string_view question)
    {
        if (side_ == SeaSide::None)
            confirm(question, [this, side] { send(msg::oceanwar_joinus(int(side))); });
        else
            send(msg::oceanwar_joinus(int(SeaSide::Leave)));
    }

    // Fixed for the life of the page; another phase needs a page made from a new reply.
    const SeaPhase phase_;
    SeaSide side_ = SeaSide::None;
    // Set only in the constructor; later lists change the count but not the limit.
    std::optional<std::int64_t> limit_;
};

class SeaWarSignUpLayer : public Screen
{
public:
    explicit SeaWarSignUpLayer(const Json& content) : Screen("SeaWarSignUpLayer", {.popIn = "bg_frame"})
    {
        showPage<SideChoice>("Panel_sides", content);
    }
};

class SeaWarActivityView : public ActivityPage
{
public:
    explicit SeaWarActivityView(const PageSetup& setup) : ActivityPage("SeaWarActivityView", setup)
    {
        showPage<SideChoice>("Panel_sides", setup.reply);
    }
};
const ActivityPages page({{
    .id = ACTIVITY_ID_SEAWAR,
    .make = makePage<SeaWarActivityView>,
    .request = [] { return msg::oceanview_signupinit(TO_LOOK); },
}});

// An open window of the activities takes the reply for its page.
void showSignUp(const Content& reply)
{
    if (reply.code() == MsgCode::MSG_OCEANVIEW_SIGNUPINIT && !openScreen<PagesWindow>())
        open<SeaWarSignUpLayer>(reply);
}
// The same function serves a reply that comes unasked and the one that openSignUp() asks for.
const OpensUnasked unasked(MsgCode::MSG_OCEANVIEW_SIGNUPINIT, IN_CITY, showSignUp);

} // namespace

void openSignUp()
{
    askInScene(msg::oceanview_signupinit(TO_ENTER), showSignUp);
}

} // namespace dock
