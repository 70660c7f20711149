// What must hold for every page that has joined the windows, played against the realm.
#include "engine/ui/button.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/open/activities.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "tests/play/game.hpp"
#include "tests/play/visible.hpp"

#include <regex>

namespace {

class EveryPage : public testing::TestWithParam<PageKind>
{
protected:
    void SetUp() override
    {
        row_ = realmConfig().all<CalendarRow>().find(id_);
        ASSERT_TRUE(row_ && !row_->groups.empty()) << "no window ever lists it";
        window_ = GetParam().window != ActivityGroup::None ? GetParam().window : row_->groups.front();
        game_.setUp(concat("open ", id_.number()));
        for (const CalendarRow::Scoring& scoring : row_->points)
            game_.setUp(concat("did ", scoring.deed, " 1000000 ", scoring.subject.value_or(0)));
        counting_ = game_.session().messages.on(MsgCode::ACTIVITY_FINISH_REWARD,
                                                [this](const Content&) { ++rewards_; });
        refusing_ = game_.session().signals.on<ServerRefused>([this](const ServerRefused&) { ++refusals_; });
    }

    ActivityPage* page()
    {
        const std::vector<ActivityPage*> pages = allVisible<ActivityPage>(game_.stage().scene());
        return pages.empty() ? nullptr : pages.front();
    }

    // Whatever lay on the screen is gone by then.
    void openPage()
    {
        game_.waitUntil([this] { return game_.driver().tap("Node_rewardItem") != ""; });
        game_.session();
        closeScreens();
        if (window_ == ActivityGroup::Centre) {
            showPromotionView(id_);
        } else if (window_ == ActivityGroup::Recharge) {
            showMisteryShopView(id_);
        } else {
            game_.tapThrough({window_ == ActivityGroup::Festival ? "DoubleActivityBtn/Button_open"
                                                                 : "openActivityBtn/Button_open"});
            game_.tap(concat("activity_", id_.number()));
        }
        game_.pass(600ms);
        ASSERT_TRUE(page()) << game_.text("");
        ASSERT_EQ(page()->activityId(), id_);
    }

    // The first gold button or open chest that a finger can reach, and the question that may follow.
    void act(int taps = 1)
    {
        if (!page())
            return;
        for (Button* const button : allVisible<Button>(*page())) {
            if (button->look().find("gold") == std::string::npos && button->name() != "Image_box")
                continue;
            if (const Node* const dot = button->parent()->find("Panel_ready");
                button->name() == "Image_box" && dot && !dot->visible())
                continue;                        // a chest that is shut or empty
            if (button->name() == "Button_goto") // it leaves the city
                continue;
            const std::string name(button->name());
            button->setName("theAction");
            const bool reached = game_.shows("theAction");
            button->setName(name);
            if (reached)
                return tapAt(button->toStage(button->bounds().centre()), taps);
        }
    }

    void tapAt(Vec2 place, int taps)
    {
        for (int tap = 0; tap < taps; ++tap)
            game_.driver().tap(place);
    }

    void confirm(int taps = 1)
    {
        game_.pass(500ms);
        for (int tap = 0; tap < taps && game_.shows("btn_ok"); ++tap)
            game_.tap("btn_ok");
        game_.pass(500ms);
    }

    void tell(MsgCode code, const JsonWriter& content)
    {
        ASSERT_FALSE(game_.world().transact([&] { game_.lord().send(code, content); }));
        game_.pass(200ms);
    }

    std::string wordsOfPage()
    {
        return std::regex_replace(game_.text("Panel_right"), std::regex(R"((\d+d )?\d\d:\d\d:\d\d)"), "");
    }

    const ActivityId id_ = GetParam().id;
    Game game_{"town"};
    const CalendarRow* row_ = nullptr;
    ActivityGroup window_ = ActivityGroup::None;
    int rewards_ = 0, refusals_ = 0;
    Scoped counting_, refusing_;
};

TEST_P(EveryPage, StaysUsableAndGrantsNothingTwice)
{
    ASSERT_NO_FATAL_FAILURE(openPage());

    // Messages for another activity, with all that an update may carry.
    const Weak<ActivityPage> first = page();
    const std::string before = wordsOfPage();
    JsonWriter foreign = JsonWriter().member("activityId", ACTIVITY_ID_EXCHANGE);
    for (const char* member :
         {"id", "status", "state", "stage", "num", "lv", "time", "power", "buyed", "open"})
        foreign.member(member, 2);
    foreign.member("gls", std::vector{1, 2}).member("list", std::vector<int>());
    tell(MsgCode::ACTIVITY_UPDATE_DETAIL, foreign);
    tell(MsgCode::ACTIVITY_INIT_VIEW, foreign);
    EXPECT_EQ(page(), first.get());
    EXPECT_EQ(wordsOfPage(), before);

    tell(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY").member("alertType", 2));
    EXPECT_EQ(wordsOfPage(), before);
    refusals_ = 0;

    act(2);
    confirm(2);
    EXPECT_LE(rewards_, 1) << "a double tap";
    EXPECT_EQ(refusals_, 0) << "a double tap has asked twice";

    // The connection is lost while a request may be under way.
    ASSERT_NO_FATAL_FAILURE(openPage());
    rewards_ = 0;
    const Weak<Node> lost = &game_.stage().scene();
    act();
    game_.killRealm();
    game_.startRealm();
    game_.pass(1s);
    game_.tapThrough({"btn_ok"});
    game_.waitUntil([&lost] { return !lost; }, 60s);
    game_.waitUntil([this] { return game_.shows("buildBtn/Button_open") || game_.shows("Button_share"); });
    EXPECT_LE(rewards_, 1) << "a lost connection";
    if (!realm::calendar::isListed(game_.lord(), id_))
        return; // its one reward is taken
    ASSERT_NO_FATAL_FAILURE(openPage());

    if (row_->length == 0ms)
        return;
    game_.setUp(concat("close ", id_.number()));
    const bool over = !realm::calendar::runOf(game_.lord(), id_).isOpen();
    rewards_ = 0;
    act();
    confirm();
    EXPECT_LE(rewards_, over ? 0 : 1) << "the end of the run";
    game_.session();
    for (Screen* const screen : openScreens())
        if (!screen->find("Panel_right"))
            screen->close();
    game_.pass(3s);
    EXPECT_TRUE(openScreens().empty() || game_.shows("Button_share"));
}

TEST_P(EveryPage, ItsMarkerGoesOutAndStaysOut)
{
    constexpr int MOST_REWARDS = 12;
    for (int round = 0; round < MOST_REWARDS && realm::calendar::isListed(game_.lord(), id_); ++round) {
        ASSERT_NO_FATAL_FAILURE(openPage());
        if (!getTipsMarkState(window_, id_))
            break;
        act();
        confirm();
    }
    EXPECT_FALSE(getTipsMarkState(window_, id_));
    counting_.reset();
    refusing_.reset();
    game_.comeBack();
    game_.session();
    EXPECT_FALSE(getTipsMarkState(window_, id_));
}

INSTANTIATE_TEST_SUITE_P(Activities, EveryPage, testing::ValuesIn(ActivityPages::all()),
                         [](const testing::TestParamInfo<PageKind>& kind) {
                             return concat(kind.param.id.number(), '_', int(kind.param.window));
                         });

} // namespace
