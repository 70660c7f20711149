#include "data/config/items.hpp"
#include "data/number_text.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "tests/play/game.hpp"

namespace {

struct Tax : testing::Test
{
    Tax()
    {
        game.setUp("city 10; stock 0; diamonds 1000");
        game.openOption(BUILDING_TYPE_CENTER, "tax");
        game.wait("Image_TaxRes_1");
    }

    void collectAllFree()
    {
        while (game.text("Text_freenum") != "0" && !HasFailure())
            game.tapThrough({"Image_TaxRes_1"});
    }

    Game game{NO_PRESET};
};

TEST_F(Tax, ATileGivesWhatItSaysOncePerTap)
{
    EXPECT_EQ(game.text("Image_TaxRes_3/Text_TaxNums_1"), "5,500");
    game.tap("Image_TaxRes_3");
    game.pass(1s);
    EXPECT_NE(game.driver().tap("Image_TaxRes_3"), "");
    const bool lucky = game.driver().hasAppeared("Image_diamondNum_baoji");
    const std::int64_t stone = game.user().wealth.stock.stone;
    EXPECT_EQ(lucky ? game.text("Image_diamondNum_baoji") : "×1",
              concat("×", plainNumber(double(stone) / 5500)));
    EXPECT_EQ(game.text("Text_freenum"), "4");
    EXPECT_EQ(tally(game.lord(), "taxation"), 1);
}

TEST_F(Tax, AfterTheFreeOnesItCostsDiamondsUntilTheNextDay)
{
    collectAllFree();
    const std::string price = game.text("Image_TaxRes_2/Text_Free_1");
    game.tapThrough({"Image_TaxRes_2", "btn_cancel"});
    EXPECT_EQ(game.user().wealth.diamond, 1000);
    game.tapThrough({"Image_TaxRes_2", "btn_ok"});
    EXPECT_EQ(numberText(1000 - game.user().wealth.diamond), price);
    EXPECT_NE(game.text("Image_TaxRes_2/Text_Free_1"), price);

    game.setUp("diamonds 0");
    game.tapThrough({"CheckBox", "Image_TaxRes_4"});
    EXPECT_TRUE(game.says("enough diamonds"));
    EXPECT_EQ(game.user().wealth.stock.gold, 0);

    game.comeBack(24h);
    game.openOption(BUILDING_TYPE_CENTER, "tax");
    game.wait("CheckBox");
    EXPECT_EQ(game.text("Text_freenum"), "5");
}

TEST_F(Tax, ATributeIsWorthAFreeCollection)
{
    EXPECT_FALSE(game.shows("NewTaxView/rechargeBtn"));
    game.setUp("give 1292 1");
    collectAllFree();
    game.tapThrough({"NewTaxView/rechargeBtn"});
    EXPECT_EQ(game.text("Text_freenum"), "1");
    EXPECT_FALSE(game.shows("NewTaxView/rechargeBtn"));
    collectAllFree();
    EXPECT_EQ(game.user().wealth.diamond, 1000);
    const auto refusal = game.world().act(game.lord().id(), MsgCode::CITY_TAX_GET,
                                          JsonWriter().member("useGem", 0).member("itemId", FOOD_GET));
    EXPECT_EQ(refusal.value_or(realm::Refusal()).alert, "TAX_COUNT_TIME");
}

} // namespace
