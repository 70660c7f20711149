// The windows and the records, against a server that says what the test tells it.
#include "game/activity_page.hpp"
#include "game/open/activities.hpp"
#include "kit/gallery_entry.hpp"
#include "model/activity_records.hpp"
#include "model/events.hpp"
#include "model/tip_states.hpp"
#include "net/msg/activities.hpp"
#include "tests/activities/scripted_page.hpp"

namespace {

using enum MsgCode;

class ActivityWindows : public ScriptedActivities
{
protected:
    void list(std::initializer_list<int> ids, int group = 1)
    {
        std::vector<JsonWriter> entries;
        for (const int id : ids)
            entries.push_back(JsonWriter().member("id", id).member("gp", group));
        pass(500ms);
        say(ACTIVITY_LIST, JsonWriter().member("list", entries));
    }
    void detail(int id, std::int64_t countDown = -1)
    {
        say(ACTIVITY_INIT_VIEW, JsonWriter().member("activityId", id).member("countDown", countDown));
    }
    void report(int id, std::int64_t startTime, int state = 0, int point = 0)
    {
        tell(UPDATE_STATE, concat(R"({"activityState":[{"id":)", id, R"(,"startTime":)", startTime,
                                  R"(,"state":)", state, R"(,"point":)", point, "}]}"));
    }
    template<class Detail>
    Detail* kept(ActivityId id)
    {
        return session().user.get<ActivitiesPart>().find<Detail>(id);
    }
};

TEST_F(ActivityWindows, TheCentreShowsItsFirstRowAndOnlyTheDetailThatItAskedFor)
{
    showPromotionView({});
    list({40, 31, 9999, 29});
    EXPECT_EQ(text("Image_left"), "Race to grow | Alliance supremacy | Open purse");
    detail(29, 90'000);
    EXPECT_EQ(text("Text_time"), "Ends in: 00:01:30");

    tap("activity_29");
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 1);
    tap("activity_31");
    detail(40);
    EXPECT_EQ(text("Text_heading"), "Race to grow");
    detail(31);
    EXPECT_EQ(text("Text_heading"), "Alliance supremacy");
    EXPECT_FALSE(driver_.hasAppeared("Text_time"));

    showMisteryShopView({});
    list({30}, 3);
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 2); // this one selects nothing by itself
    openScreens().back()->close();
    EXPECT_TRUE(driver_.shows("activity_40"));
}

TEST_F(ActivityWindows, AListIsShownAsItWasAnswered)
{
    const auto answer = [this](std::string_view entries) {
        pass(500ms);
        tell(ACTIVITY_LIST, concat(R"({"list":[)", entries, "]}"));
    };
    showPromotionView({});
    answer(R"({"id":29,"gp":1},{"id":30,"gp":3})");
    EXPECT_EQ(text("Image_left"), "Race to grow");
    tell(ACTIVITY_LIST, R"({"list":[{"id":30,"gp":3}]})"); // for another window
    EXPECT_EQ(text("Image_left"), "Race to grow");
    closeScreens();

    showPromotionView({});
    answer(R"({"id":30,"gp":3})");
    EXPECT_EQ(text("Panel_right"), tr("ACTIVITIES_NONE"));
}

TEST_F(ActivityWindows, TheEndOfAFormerPageDoesNotDisturbTheNext)
{
    showPromotionView(ACTIVITY_ID_LEAGUE_HEGEMONY);
    list({29, 31});
    detail(31, 3000);
    tap("activity_29");
    detail(29, 0);
    pass(5s);
    EXPECT_EQ(asked(ACTIVITY_LIST), 1);
}

TEST_F(ActivityWindows, AnAnswerThatNeverComesSpoilsNoOtherPage)
{
    const auto openFeast = [this] {
        tell(ACTIVITY_INIT_VIEW, R"({"activityId":7,"power":30,"open":1,"endTime":90000})");
    };
    showPromotionView(ActivityId(49));
    list({49, 7});
    tap("activity_7");
    openFeast(); // the first page's detail never comes
    EXPECT_EQ(tap("Button_eat"), "");
    const std::string before = text("");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"activityId":48,"id":1})");
    EXPECT_EQ(text(""), before); // nothing was eaten
    EXPECT_NE(tap("Button_eat"), "");
    tell(ERROR_ALERT, R"({"alert":"SYSTEM_BUSY","alertType":2})"); // the refusal of the claim
    pass(1s);
    EXPECT_EQ(tap("Button_eat"), "");

    tap("activity_49"); // before the claim is answered
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":49,"time":90,"list":[]})");
    tap("activity_7");
    openFeast();
    EXPECT_EQ(tap("Button_eat"), ""); // the claim that still waits isn't sent anew
    EXPECT_EQ(asked(ACTIVITY_UPDATE_DETAIL), 2);
}

TEST_F(ActivityWindows, AListThatTheServerSendsByItselfShowsWithoutANewPage)
{
    showPromotionView({});
    list({31, 40});
    detail(31);
    list({31, 40, 29});
    EXPECT_EQ(text("Image_left"), "Race to grow | Alliance supremacy | Open purse");
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 1);
    list({40, 29});
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 2);
}

TEST_F(ActivityWindows, AListThatIsSentTwiceLeavesTheChosenPageAlone)
{
    showPromotionView(ACTIVITY_ID_LEAGUE_HEGEMONY);
    list({40, 31});
    list({40, 31}); // before the detail
    detail(31);
    EXPECT_EQ(text("Text_heading"), "Alliance supremacy");
}

TEST_F(ActivityWindows, OpenedAtWhatDoesNotRunItSelectsNothing)
{
    showPromotionView(ACTIVITY_ID_DAILY_LIMIT);
    showPromotionView(ACTIVITY_ID_LEVELING_ACTIVITIES);
    list({29});
    EXPECT_EQ(openScreens().size(), 1u);
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 0);
    EXPECT_EQ(text("Text_empty"), tr("ACTIVITY_TIME_END"));
}

TEST_F(ActivityWindows, WhenARunEndsItsPageMakesWayForAnother)
{
    showPromotionView(ACTIVITY_ID_LEAGUE_HEGEMONY);
    list({29, 31});
    detail(31, 2000);
    pass(3100ms);
    EXPECT_EQ(asked(ACTIVITY_LIST), 2);
    list({29});
    detail(29);
    EXPECT_EQ(text("Text_heading"), "Race to grow");

    tell(ERROR_ALERT, R"({"alert":"ACTIVITY_OVER","alertType":2})");
    list({});
    EXPECT_EQ(text("Panel_right"), tr("ACTIVITIES_NONE"));
}

struct PlainPage : ActivityPage
{
    explicit PlainPage(const PageSetup& setup) : ActivityPage("activityHint", setup)
    {
        setName("plain");
        setText("Text_empty", setup.reply["word"].toText());
    }
};

TEST_F(ActivityWindows, APageMayHaveARequestOfItsOwnAndBeKept)
{
    constexpr ActivityId WITHOUT_A_PAGE{33};
    const ActivityPages joined(
        {{.id = WITHOUT_A_PAGE, .make = makePage<PlainPage>, .kept = true, .request = msg::getVigourInfo}});
    showPromotionView(WITHOUT_A_PAGE);
    list({29, 33});
    tell(ACTIVITY_VIGOUR_INFO, R"({"word":"ahoy"})");
    tap("activity_29");
    detail(29);
    EXPECT_FALSE(find("plain")->visible());
    tap("activity_33");
    EXPECT_EQ(text("Panel_right"), "ahoy");
    EXPECT_EQ(asked(ACTIVITY_VIGOUR_INFO), 1);
    EXPECT_EQ(asked(ACTIVITY_INIT_VIEW), 1);

    tap("activity_29"); // whose detail never comes now
    pass(2s);
    EXPECT_TRUE(find("Image_Load"));
    tap("activity_33");
    EXPECT_FALSE(find("Image_Load"));
}

TEST_F(ActivityWindows, RowBadgeAndPopUpFollowOneRule)
{
    constexpr auto CENTRE = ActivityGroup::Centre;
    const struct
    {
        int id, startTime, state, point; // after the run of 1000 was seen
        PageMark mark;
        bool popsUp;
    } CASES[]{{15, 1000, 1, 0, NO_MARK, false},    {15, 2000, 0, 0, MARK_UNSEEN, true},
              {56, 2000, 0, 0, MARK_UNSEEN, true}, {8, 1000, 1, 0, MARK_WAITS, false},
              {12, 1000, 0, 0, NO_MARK, false},    {68, 2000, 0, 0, MARK_UNSEEN, false},
              {7, 2000, 0, 0, NO_MARK, false},     {43, 1000, 1, 0, MARK_WAITS, false},
              {6, 2000, 0, 199, NO_MARK, false},   {6, 1000, 0, 200, MARK_WAITS, false}};
    for (const auto& c : CASES) {
        SCOPED_TRACE(concat(c.id, " from ", c.startTime));
        setActivityChecked(CheckedGroup::ActivityCentre, c.id, false);
        report(c.id, 1000);
        EXPECT_EQ(activityNews(), MARK_UNSEEN);
        setTipsMarkState(CENTRE, ActivityId(c.id));
        report(c.id, c.startTime, c.state, c.point);
        EXPECT_EQ(getTipsMarkState(CENTRE, ActivityId(c.id)), c.mark);
        EXPECT_EQ(activityNews(), c.mark);
        EXPECT_EQ(bool(activityPopId()), c.popsUp);
    }

    // What its page tells is newer than the report.
    report(7, 0, 1);
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":7,"open":0,"endTime":90000})");
    EXPECT_EQ(std::pair(getTipsMarkState(CENTRE, ACTIVITY_ID_FRESHMEAT), activityNews()),
              std::pair(NO_MARK, NO_MARK));
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":7,"open":1,"endTime":90000})");
    EXPECT_EQ(std::pair(getTipsMarkState(CENTRE, ACTIVITY_ID_FRESHMEAT), activityNews()),
              std::pair(MARK_WAITS, MARK_WAITS));

    report(21, 1000);
    EXPECT_EQ(activityNews(), NO_MARK);
    report(21, 1000, 1); // the way there leads through the centre
    EXPECT_EQ(activityNews(), MARK_WAITS);
    EXPECT_TRUE(getTipsMarkState(ActivityGroup::Recharge, ACTIVITY_ID_SPEND_REWARD));
    EXPECT_FALSE(getTipsMarkState(CENTRE, ACTIVITY_ID_SPEND_REWARD));
    EXPECT_FALSE(getTipsMarkState(ActivityGroup::Opening, ACTIVITY_ID_SPEND_REWARD));
}

TEST_F(ActivityWindows, AnUpdateChangesOnlyTheDetailThatItNames)
{
    tell(ACTIVITY_INIT_VIEW,
         R"({"activityId":68,"open":0,"list":[{"key":"10","status":1},{"key":"2","status":1}]})");
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":5,"list":[{"status":2},{"status":1}]})");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"activityId":68,"stage":10,"id":2,"status":0})");
    const auto& stages = kept<TimeLimitDetailData>(ACTIVITY_ID_TIMELIMIT)->rewards;
    EXPECT_EQ(concat(stages[0].key, ':', stages[0].status, ' ', stages[1].key, ':', stages[1].status),
              "2:1 10:0");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"activityId":5,"id":2,"status":3})");
    EXPECT_EQ(kept<RechargeRebateData>(ACTIVITY_ID_RECHARGE)->list[1].status, 3);

    tell(ACTIVITY_INIT_VIEW, R"({"activityId":11,"rewarder":[{"id":7,"value":0},{"id":8,"value":1}]})");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"activityId":11,"gls":{"7":3}})");
    const auto& packs = kept<GiftData>(ACTIVITY_ID_GIFT)->rewards;
    EXPECT_EQ(concat(packs[0].value, packs[1].value), "31");

    tell(ACTIVITY_INIT_VIEW, R"({"activityId":12,"open":1})");
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":12,"open":2})");
    EXPECT_TRUE(kept<TimeLimitDetailData>(ACTIVITY_ID_LINGZHUXUANJU));
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":12})");
    EXPECT_TRUE(kept<TimeLimitData>(ACTIVITY_ID_LINGZHUXUANJU));
}

TEST_F(ActivityWindows, WinnersJoinOnlyAWheelThatIsKnown)
{
    tell(ACTIVITY_DARW_RECORD, R"({"name":"early"})");
    tell(TURNTABLE_PRIX, R"({"list":[{"name":"early"}]})");
    tell(ACTIVITY_INIT_VIEW, R"({"activityId":6,"rewarder":[{"name":"Ann"}]})");
    tell(ACTIVITY_DARW_RECORD, R"({"name":"Bo"})");
    EXPECT_EQ(kept<TurnplateData>(ACTIVITY_ID_TURNPLATE)->rewardersQueue.at(1).name, "Bo");
    const auto& wheel = session().user.get<DimondTurnData>();
    EXPECT_TRUE(wheel.jackrewardersQueue.empty());
    tell(DIMOND_TURNTABLE, R"({"free":1,"dlist":[{"name":"Ann"}]})");
    tell(TURNTABLE_PRIX, R"({"list":[{"name":"Bo"}]})");
    tell(TURNTABLE_START, R"({"free":0})");
    EXPECT_EQ(concat(wheel.free, wheel.rewardersQueue.size(), wheel.jackrewardersQueue.size()), "002");
}

TEST_F(ActivityWindows, RewardsPopUpUnlessTheirPageShowsThem)
{
    std::string shown;
    const Scoped items = session().signals.on<ItemsReceived>(
        [&](const ItemsReceived& e) { shown += concat(e.items.size(), ';'); });
    const Scoped tips = session().signals.on<ShortNews>([&](const ShortNews& e) { shown += e.text + ';'; });
    tell(ACTIVITY_FINISH_REWARD, R"({"activityId":43,"items":[[9001,5]]})");
    tell(ACTIVITY_FINISH_REWARD, R"({"activityId":1,"items":[[9001,5],[9002,1]]})");
    tell(REWARD_MONTH, R"({"items":[]})");
    tell(REWARD_MONTH, R"({"items":[[9001,5]]})");
    tell(GLOBAL_TIPS_POPITEM, R"({"items":[[987654,1],[9002,7]]})");
    EXPECT_EQ(shown, "2;1;Received: Wood x 7;");
}

TEST_F(ActivityWindows, AWeeklyContestsChestsBelongToTheContestThatTheyCameFor)
{
    constexpr std::string_view DETAIL =
        R"({"consume":250,"countDown":5000,"rankList":[{"rank":"1-3"}],"list":[
        {"needConsume":400,"status":2,"reward":"no list"},{"needConsume":100,"status":1,"reward":"[[9001,5]]"}]})";
    GalleryEntry::all().at("Weekly contests")();
    pass(500ms);
    tell(INITPVPWEEKACT_ALLDATA, DETAIL); // for the sample
    tell(INITPVPWEEKACT_INFO,
         R"({"list":[{"id":33,"state":1},{"id":38,"state":0},{"id":37,"state":1},{"id":987,"state":1}]})");
    EXPECT_EQ(text("Panel_list"), "King of Plunder | Full Tables | King of Forts");
    tell(INITPVPWEEKACT_ALLDATA, DETAIL);

    tap("Button_rank");
    tell(PVPWEEKACT_NOWRANK,
         R"({"ownRank":[1,"90","Ann"],"rank":{"list":[{"item":[1,"90","Ann"]},{"item":[2,"100","Bo"]}]}})");
    pass(500ms);
    EXPECT_EQ(text("Text_myrank"), "My Ranking: 2");
    tap("Button_cancel");

    const int before = asked(INITPVPWEEKACT_ALLDATA);
    tap("activity_38");
    tap("activity_33");
    tap("Panel_box1/Image_box");
    EXPECT_EQ(asked(INITPVPWEEKACT_ALLDATA), before + 1);
    EXPECT_EQ(asked(PVPWEEKACT_GERREWARD), 0);
    tell(INITPVPWEEKACT_ALLDATA, DETAIL);
    EXPECT_FALSE(driver_.shows("Button_rank"));
    tap("Panel_box1/Image_box");
    tell(PVPWEEKACT_GERREWARD, R"({"list":[{"needConsume":100,"status":0}]})");
    EXPECT_TRUE(driver_.find("Panel_box1/Image_taken")->visible());
}

TEST_F(ActivityWindows, AContestWhoseDetailNeverComesHidesNoOther)
{
    GalleryEntry::all().at("Weekly contests")();
    pass(500ms);
    tell(INITPVPWEEKACT_INFO, R"({"list":[{"id":33,"state":1},{"id":37,"state":1}]})");
    tap("activity_33");
    for (int second = 0; second < 31; ++second) {
        pass(1s);
        say(PONG);
    }
    tell(INITPVPWEEKACT_ALLDATA, R"({"consume":250,"countDown":5000,"list":[]})");
    EXPECT_EQ(text("Text_Point"), "250");
}

} // namespace
