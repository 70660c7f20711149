// The carnival and the market's gifts, as a finger plays them.
#include "data/texts.hpp"
#include "game/open/activities.hpp"
#include "game/open/market.hpp"
#include "realm/goods.hpp"
#include "tests/play/game.hpp"

namespace {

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

} // namespace
