#include "data/config/vip.hpp"
#include "data/texts.hpp"
#include "engine/ui/button.hpp"
#include "game/open/activities.hpp"
#include "game/open/vip.hpp"
#include "kit/screen.hpp"
#include "net/msg/shops.hpp"
#include "net/shop_types.hpp"
#include "realm/goods.hpp"
#include "realm/properties.hpp"
#include "tests/play/game.hpp"
#include "tests/play/midnight.hpp"

namespace {

bool isActive(Game& game, std::string_view button)
{
    return dynamic_cast<Button&>(*game.driver().find(button)).enabled();
}

TEST(Vip, PointsBringLevelTwoAndItsFreeTimeUntilTheVipTimeEnds)
{
    Game game("town");
    game.setUp("give 9008 1000");
    const auto free = [&] { return freeTime(game.user().lord.propertyValue); };
    const auto before = free();
    game.tapThrough({"maincity_vip"});
    EXPECT_FALSE(isActive(game, "Button_left"));
    game.tapThrough({"getBtn", "ware_1262/Button_buy"});
    for (int more = 0; more < 3; ++more)
        game.tapThrough({"btn_add"});
    game.tapThrough({"btn_ok"});
    EXPECT_TRUE(game.says("Left: 6"));
    EXPECT_EQ(game.text("vipNum"), "2");
    EXPECT_EQ(game.text("proNum"), "400 / 1,200");
    EXPECT_EQ(free(), before + 3min);

    game.setUp("skip 47h");
    EXPECT_EQ(free(), before + 3min);
    game.setUp("skip 2h");
    EXPECT_EQ(free(), before);
    EXPECT_EQ(game.user().vip.vip, 2);
}

TEST(Vip, MidnightBeginsTheDaysPointsAndPurchasesAnew)
{
    Game game("town");
    game.setUp("give 9008 1000");
    skipToLateEvening(game);
    game.tapThrough({"maincity_vip", "getBtn", "ware_1262/Button_buy", "btn_ok"});
    EXPECT_TRUE(game.says("Left: 9"));
    EXPECT_EQ(game.text("getPoint"), "Today: +100");
    game.pass(30s);
    EXPECT_TRUE(game.says("Left: 10"));
    EXPECT_EQ(game.text("getPoint"), "Today: +0");
}

TEST(Vip, TimeIsBoughtFromTheWindowAndAddsUp)
{
    Game game("town");
    game.setUp("give 9008 1000; vip 1 1h");
    showVipView();
    game.tapThrough({"enableBtn", "Button_buy#0", "btn_ok"});
    EXPECT_GT(game.user().vip.vipTime.left(game.stage().clock()), 24h + 59min);
}

TEST(Vip, TheWindowOpensOnTheLordsOwnPageAndStopsAtTheLast)
{
    Game game("town");
    for (const auto& [level, page] : {std::pair{5, "VIP 5"}, {9, "VIP 9"}, {10, "VIP 9"}}) {
        game.setUp(concat("vip ", level));
        game.pass(4s);
        showVipView();
        game.pass(1s);
        EXPECT_EQ(game.text("lowVipNum"), page);
        EXPECT_EQ(isActive(game, "Button_right"), level == 5);
        EXPECT_EQ(isActive(game, "getBtn"), level < 10);
        EXPECT_EQ(nextVipWithMarchSlot(game.session().config, level), level == 5 ? 8 : 0);
    }
    EXPECT_EQ(game.text("proNum"), "200,000 / 200,000");
    game.tapThrough({"Button_left"});
    EXPECT_EQ(game.text("lowVipNum"), "VIP 8");
}

TEST(Vip, APackIsBoughtOnceAndOnlyUpToTheLordsLevel)
{
    Game game("town");
    game.setUp("give 9008 1000; vip 1");
    game.pass(4s);
    game.tapThrough({"vipPremiumBtn/Button_open"});
    game.session().send(msg::initShop(VIPSHOP_TYPE));
    game.pass(1s);
    EXPECT_FALSE(isActive(game, "pack_2/Button_buy"));
    game.tapThrough({"pack_1/Button_buy"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(8101)), 1);
    EXPECT_FALSE(game.shows("pack_1/Button_buy"));
}

TEST(Vip, OnlyTheStageAfterThoseThatAreBoughtIsOnSale)
{
    constexpr int STAGES = 13;
    Game game("town");
    showPromotionView(ACTIVITY_ID_VIPTIMEL);
    game.wait("stage_1/Button_buy");
    const auto tell = [&](int activity, const std::vector<int>& bought) {
        const JsonWriter detail = JsonWriter().member("activityId", activity).member("gls", bought);
        EXPECT_FALSE(
            game.world().transact([&] { game.lord().send(MsgCode::ACTIVITY_UPDATE_DETAIL, detail); }));
        game.pass(500ms);
    };
    tell(STAGES + 1, {1, 2});
    EXPECT_TRUE(isActive(game, "stage_1/Button_buy"));
    EXPECT_FALSE(isActive(game, "stage_2/Button_buy"));

    tell(STAGES, {1});
    EXPECT_TRUE(game.shows("stage_1/a_v_buying"));
    EXPECT_FALSE(game.shows("stage_1/Button_buy"));
    game.tapThrough({"stage_2/Button_buy"});
    EXPECT_EQ(game.text("payView/Text_price"), "$2.99");
}

} // namespace
