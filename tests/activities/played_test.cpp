// The centre, the carnival and the market's gifts, as a finger plays them.
#include "data/config/buildings.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/open/activities.hpp"
#include "game/open/mail.hpp"
#include "game/open/market.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/play/midnight.hpp"
#include "tests/play/receive.hpp"

namespace {

TEST(ActivityCentre, TheVipStagesShowTheNextOneAndLeadToVipFive)
{
    Game game("town");
    showPromotionView(ACTIVITY_ID_VIPTIMEL);
    game.pass(1s);
    EXPECT_TRUE(game.shows("stage_1/Button_buy"));
    game.setUp("purchase 1301; purchase 1302; purchase 1303; purchase 1304");
    game.wait("stage_5/Button_buy", 90s);
    EXPECT_LT(game.user().vip.vip, 5);
    game.setUp("purchase 1305");
    EXPECT_EQ(game.user().vip.vip, 5);
    EXPECT_FALSE(game.driver().find("stage_5/Button_buy")->visible());
}

TEST(ActivityCentre, ARowThatIsCutOffMovesInWhenItIsTapped)
{
    Game game("town");
    showPromotionView({});
    game.pass(1s);
    const auto& list = dynamic_cast<const TableView&>(*game.driver().find("Table_activities"));
    const Node& seventh = *list.cellAt(6);
    ASSERT_LT(seventh.convertTo(list, {}).y, 0);
    const std::string name(seventh.name());
    game.tapThrough({name});
    EXPECT_GE(list.cellAt(6)->convertTo(list, {}).y, 0);
}

TEST(ActivityCentre, AnOpenPageFollowsMidnight)
{
    Game game("town");
    skipToLateEvening(game);
    showPromotionView(ACTIVITY_ID_SIGNIN);
    game.tapThrough({"day_1/Button_item"});
    EXPECT_EQ(game.text("Text_figure"), "Day 1 of 28");
    game.pass(30s);
    EXPECT_EQ(game.text("Text_figure"), "Day 2 of 28");
}

TEST(NewRealm, ItsWindowShowsAllThatItsListNamesAndGoesAfterTheLordsFirstWeek)
{
    Game game("town");
    const std::string_view list = R"({"list":[{"id":69,"gp":7},{"id":21,"gp":3}]})";
    game.relay().answer(MsgCode::ACTIVITY_LIST, MsgCode::ACTIVITY_LIST, list);
    game.tapThrough({"openActivityBtn/Button_open"});
    EXPECT_TRUE(game.shows("activity_21"));
    receive(game, MsgCode::ACTIVITY_LIST, list);
    EXPECT_TRUE(game.shows("activity_21")) << "also when the server sends it by itself";
    closeScreens();
    shareJump(SharedActivity{21, int(ActivityGroup::Opening)});
    game.pass(1s);
    EXPECT_TRUE(game.shows("activity_21")) << "also for whom another lord has shown it to";
    closeScreens();
    game.setUp("skip 8d");
    game.pass(1s);
    EXPECT_FALSE(game.shows("openActivityBtn/Button_open"));
}

TEST(Carnival, DeedsOpenAChestOnceAndRankTheLord)
{
    constexpr ItemId OF_THE_FIRST_CHEST{1132};
    Game game("town");
    game.setUp("open 202; did tradeArmy 250; did dailyBuilding 1");
    game.tapThrough({"activityPveBtn/Button_open", "activity_203", "activity_202"});
    EXPECT_EQ(game.text("Text_Point"), "250");
    game.tap("Panel_box1/Image_box");
    EXPECT_FALSE(game.shows("Panel_box1/Image_box"));
    game.wait("Panel_box2/Image_box");
    game.pass(8s);
    EXPECT_EQ(realm::owned(game.lord(), OF_THE_FIRST_CHEST), 3);
    EXPECT_TRUE(game.driver().find("Panel_box1/Image_taken")->visible());

    game.tapThrough({"Button_rank"});
    EXPECT_EQ(game.text("rank_onself_Btn/Text_point"), "250");
    game.tapThrough({"Button_week"});
    EXPECT_EQ(game.text("rank_onself_Btn/Text_point"), "350");
    game.tapThrough({"Button_cancel", "Button_reward", "Button_total"});
    EXPECT_TRUE(game.says("4-10"));
    const std::string total = game.text("Panel_table");
    game.tapThrough({"Button_daily"});
    EXPECT_NE(game.text("Panel_table"), total);
}

TEST(Carnival, ItsRankingAlsoListsTheTownCentres)
{
    Game game("town");
    openCityLevelRanks();
    game.pass(1s);
    EXPECT_EQ(game.text("Text_newmyRank"), "My Ranking: 1");
    EXPECT_EQ(game.text("Table_ranks/Text_point"), "20");
    EXPECT_FALSE(game.shows("Button_week"));
}

TEST(OnlineRewards, AGiftRipensWhileTheWindowIsOpenAndIsTakenOnce)
{
    constexpr ItemId OF_THE_FIRST_GIFT{1201};
    Game game("town");
    game.setUp("skip 50s");
    const std::int64_t before = realm::owned(game.lord(), OF_THE_FIRST_GIFT);
    openOnlineRewardsView();
    game.pass(600ms);
    EXPECT_FALSE(game.shows("gift_1/Button_getReward"));
    game.wait("gift_1/Button_getReward");
    EXPECT_EQ(game.user().city.packageData->status, PackageData::Status::Claimable);
    game.tap("gift_1/Button_getReward");
    EXPECT_FALSE(game.shows("gift_1/Button_getReward"));
    game.pass(6s);
    EXPECT_EQ(realm::owned(game.lord(), OF_THE_FIRST_GIFT), before + 2);
    EXPECT_TRUE(game.driver().find("gift_1/Panel_taken")->visible());
    EXPECT_EQ(game.user().city.packageData->status, PackageData::Status::Cooling);
}

TEST(OnlineRewards, TheOpenWindowShowsTheNewDaysGifts)
{
    Game game("town");
    skipToLateEvening(game);
    openOnlineRewardsView();
    game.wait("gift_1/Button_getReward");
    game.tap("gift_1/Button_getReward");
    game.pass(5s);
    EXPECT_TRUE(game.driver().find("gift_1/Panel_taken")->visible());
    game.pass(20s);
    EXPECT_FALSE(game.driver().find("gift_1/Panel_taken")->visible());
}

TEST(OnlineRewards, AMarketThatIsUpgradedHandsThemOutByItsOption)
{
    constexpr int GIFTS = 6, DIAMONDS_OF_THE_LAST = 20;
    Game game("town");
    game.setUp("open 220 next; skip 61m; build market 19");
    game.openOption(BUILDING_TYPE_MARKET, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    const std::int64_t before = game.user().wealth.diamond;
    for (int gift = 1; gift <= GIFTS; ++gift) {
        game.waitUntil([&game] { return game.driver().tap("Node_rewardItem") != ""; });
        game.visit(game.plotOf(BUILDING_TYPE_MARKET));
        game.tap("horse/Button_open");
        game.pass(300ms);
        EXPECT_EQ(game.driver().find("flyingItem") != nullptr, gift == GIFTS) << gift;
        EXPECT_EQ(game.shows("Node_rewardItem"), gift < GIFTS) << gift;
    }
    EXPECT_EQ(game.user().wealth.diamond, before + DIAMONDS_OF_THE_LAST);
    game.visit(game.plotOf(BUILDING_TYPE_MARKET));
    EXPECT_EQ(game.text("horse/Text_name"), tr("TODAY_FINISH"));
}

} // namespace
