#include "bag/item_ways.hpp"
#include "bag/speed_up_count.hpp"
#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/items.hpp"
#include "game/open/backpack.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "net/msg/items.hpp"
#include "realm/city/work.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "tests/play/game.hpp"

namespace {

std::int64_t inBag(Game& game, int item)
{
    return game.user().get<ItemsPart>().countOf(ItemId(item));
}

StackId stackOf(Game& game, int item)
{
    for (const auto& [uid, stack] : game.user().get<ItemsPart>().pkg)
        if (stack.defid == ItemId(item))
            return uid;
    return {};
}

// The refusal's name; empty if it is granted.
std::string refusalOf(Game& game, MsgCode code, const JsonWriter& content)
{
    const auto refusal = game.world().act(game.lord().id(), code, content);
    game.pass(200ms);
    return refusal ? refusal->alert : "";
}

// A city with full stores and an empty bag.
struct Bag : testing::Test
{
    Bag() { game.setUp("city 12; stock 5000000; diamonds 1000"); }

    PlotId beginUpgrade()
    {
        const PlotId plot = game.plotOf(BUILDING_TYPE_CENTER);
        game.openOption(plot, "upgrade");
        game.tapThrough({"optBtn_lvup"});
        return plot;
    }
    void useChosenSpeedUps()
    {
        game.tapThrough({"Button_use"});
        if (game.shows("btn_ok")) // few workers
            game.tapThrough({"btn_ok"});
    }
    Millis leftAt(PlotId plot) { return workAt(plot).end.left(game.stage().clock()); }

    Game game{NO_PRESET};
};

TEST(SpeedUps, AreCountedByWhatTheWorkHasUseFor)
{
    const struct
    {
        ItemUse work;
        Millis left, ofOne;
        int owned, most;
    } cases[]{{USETYPE_LEVELUP, 4000s, 1h, 5, 2}, {USETYPE_LEVELUP, 3900s, 1h, 5, 1},
              {USETYPE_BUILD, 200s, 1h, 5, 1},    {USETYPE_STUDY, 2h, 1h, 5, 1},
              {USETYPE_STUDY, 9h, 1h, 5, 5},      {USETYPE_TRAIN, 1000s, 600s, 5, 2},
              {USETYPE_TREAT, 3900s, 1h, 5, 2}};
    for (const auto& c : cases)
        EXPECT_EQ(bag::countSpeedUps(c.work, c.left, 300s, c.ofOne, c.owned), c.most)
            << c.work << ' ' << c.left.count();
}

TEST_F(Bag, ItemsShortenAnUpgradeByWhatTheScreenSaysAndEndIt)
{
    game.setUp("give 1112 2; give 1107 3; give 1124 9");
    const PlotId plot = beginUpgrade();
    const Millis before = leftAt(plot);
    game.openOption(plot, "faster_item");
    game.wait("Button_use");
    EXPECT_EQ(game.text("Text_time_decr"), "Time saved: 00:10:00"); // its own kind comes first
    game.tapThrough({"Button_use", "btn_ok"});                      // the builders are few
    EXPECT_NEAR(Seconds(before - leftAt(plot)).count(), 600, 15);
    EXPECT_EQ(inBag(game, 1112), 0);

    game.openOption(plot, "faster_item");
    game.tapThrough({"Button_rightGo"}); // research items aren't offered
    EXPECT_EQ(game.text("Text_itemTitle"), "Speed-up: 24 hours");
    game.tapThrough({"Button_use", "btn_ok"});
    EXPECT_EQ(buildingAt(plot)->level, 13);
    EXPECT_EQ(inBag(game, 1107), 2);
}

TEST_F(Bag, AChosenNumberStays)
{
    game.setUp("give 1112 3");
    const PlotId plot = beginUpgrade();
    game.openOption(plot, "faster_item");
    game.wait("Button_use");
    const std::string most = game.text("Text_useNum");
    game.tap("btn_reduce");
    game.pass(200ms);
    const std::string chosen = game.text("Text_useNum");
    EXPECT_NE(chosen, most);
    game.setUp("give 1201 1");
    game.pass(1s);
    EXPECT_EQ(game.text("Text_useNum"), chosen);

    game.tapThrough({"Button_use"}); // the builders are few
    EXPECT_TRUE(game.shows("btn_ok"));
    game.setUp("own 1112 0; give 1107 3");
    EXPECT_FALSE(game.shows("btn_ok")) << "nobody has asked about the other items";
}

TEST_F(Bag, TrainingAndHealingAreShortenedToo)
{
    game.setUp("give 1132 1; give 1142 1; wounded 101 900");
    for (const std::string_view type : {BUILDING_TYPE_BARRACK, BUILDING_TYPE_ABBEY}) {
        const PlotId plot = game.plotOf(type);
        if (type == BUILDING_TYPE_ABBEY) {
            game.openOption(plot, "treat");
            game.tapThrough({"Button_All", "Button_Treat"});
        } else {
            game.openOption(plot, "train");
            game.tapThrough({"btn_train"});
        }
        const Millis before = leftAt(plot);
        ASSERT_GT(before, 6min) << type;
        openSpeedUp(plot);
        useChosenSpeedUps();
        EXPECT_NEAR(Seconds(before - leftAt(plot)).count(), 300, 10) << type;
    }
}

TEST_F(Bag, AConstructionIsShortenedAndEnded)
{
    game.setUp("give 1101 1; give 1112 1");
    game.tapThrough({"buildBtn/Button_open", "offer_food/needBtn", "optBtn_lvup"});
    const PlotId plot = realm::workOf(game.lord()).at(0).plot;
    ASSERT_EQ(workAt(plot).state, BuildingState::BUILDINGSTATE_BUILD);
    openSpeedUp(plot);
    game.wait("Button_use");
    EXPECT_EQ(game.text("Text_time_decr"), "Time saved: 00:01:00"); // those for upgrades aren't offered
    useChosenSpeedUps();
    EXPECT_EQ(workAt(plot).state, BuildingState::BUILDINGSTATE_NORMAL);
    EXPECT_EQ(buildingAt(plot)->level, 1);
    EXPECT_EQ(inBag(game, 1101), 0);
}

TEST_F(Bag, TrapsAreShortenedAndEnded)
{
    game.setUp("give 1152 1");
    const PlotId plot = game.plotOf(BUILDING_TYPE_DOOR);
    game.openOption(plot, "build");
    game.wait("btn_train");
    const std::string ordered = game.text("Text_trainNum");
    game.tapThrough({"btn_train"});
    const Millis before = leftAt(plot);
    ASSERT_GT(before, 6min);
    game.openOption(plot, "faster_item");
    useChosenSpeedUps();
    EXPECT_NEAR(Seconds(before - leftAt(plot)).count(), 300, 10);

    game.setUp("give 1107 99");
    game.openOption(plot, "faster_item");
    useChosenSpeedUps();
    EXPECT_EQ(workAt(plot).state, BuildingState::BUILDINGSTATE_NORMAL);
    std::int64_t traps = 0;
    for (int kind = 901; kind <= 910; ++kind)
        traps += game.user().get<ArmyPart>().countOf(SoldierId(kind));
    EXPECT_EQ(numberText(traps), ordered);
}

TEST_F(Bag, TheRealmTakesOnlySpeedUpsThatFitAndAreNeeded)
{
    game.setUp("give 1107 5; give 1124 1; give 1201 1");
    const PlotId plot = beginUpgrade();
    const auto use = [&](int item, int count) {
        return refusalOf(game, MsgCode::CITY_QUICK_ITEM,
                         JsonWriter().member("bid", plot).member("itemUid", item).member("itemNum", count));
    };
    EXPECT_EQ(use(1124, 1), "ITEM_NOT_MATCH");
    EXPECT_EQ(use(1201, 1), "ITEM_NOT_MATCH");
    EXPECT_EQ(use(1107, -1), "ITEM_NOT_ENOUGH");
    EXPECT_EQ(use(1104, 1), "ITEM_NOT_ENOUGH");
    EXPECT_EQ(use(1107, 5), "");
    EXPECT_EQ(use(1107, 4), ""); // a second tap, when the work is over
    EXPECT_EQ(inBag(game, 1107), 4);
}

TEST_F(Bag, WithoutSpeedUpsNothingCanBeUsed)
{
    game.openOption(beginUpgrade(), "faster_item");
    game.wait("Text_none");
    EXPECT_EQ(game.text("Text_useNum"), "0");
    EXPECT_FALSE(game.driver().find("Button_use")->asWidget()->enabled());
}

TEST_F(Bag, AnItemBecomesTheMissingStoneFromWithinTheUpgrade)
{
    game.setUp("own 9003 0; give 1226 1");
    game.openOption(BUILDING_TYPE_CENTER, "upgrade");
    game.tapThrough({"Button_more"});
    EXPECT_EQ(game.text("bg/title"), "Get stone");
    game.tapThrough({"Button_use", "btn_ok"});
    EXPECT_EQ(game.text("Text_stoneNum"), "500,000");
    EXPECT_FALSE(game.shows("Button_use")); // that was the last
    game.tapThrough({"rescourceView/close", "optBtn_lvup"});
    EXPECT_TRUE(workAt(game.plotOf(BUILDING_TYPE_CENTER)).building());
}

TEST_F(Bag, ResourcesAreBoughtAtTheirPriceAndUsedAtOnce)
{
    game.setUp("own 9004 0; diamonds 9");
    game.tapThrough({"allotBtn_gold", "Button_buy", "btn_add", "btn_ok"});
    EXPECT_EQ(game.user().wealth.stock.gold, 200);
    EXPECT_EQ(game.user().wealth.diamond, 5);
    EXPECT_EQ(inBag(game, 1231), 0);
    game.tapThrough({"Button_buy#1"});
    EXPECT_TRUE(game.says("enough diamonds"));
}

TEST_F(Bag, ThreeOfFiveChestsAreOpened)
{
    game.setUp("give 1303 5");
    game.relay().refuse(MsgCode::ROLE_BACKPACK_USE);
    game.tapThrough({"bagBtn/Button_open", "Button_user", "btn_reduce", "btn_reduce", "btn_ok"});
    EXPECT_EQ(game.text("maxfarmer_curNum"), "3") << "a refusal leaves what was chosen";
    game.relay().grant(MsgCode::ROLE_BACKPACK_USE);
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.text("p_reward_num"), "9");
    game.tapThrough({"Button_MoreInfo"});
    EXPECT_EQ(inBag(game, 1303), 2);
    EXPECT_EQ(inBag(game, 1203), 9);
    EXPECT_EQ(inBag(game, 1132), 15);
    EXPECT_EQ(game.text("Panel_item/Text_name"), "Captain's chest"); // though others stand before it now
}

TEST_F(Bag, TheLastItemIsUsedOnceHoweverOftenItIsTapped)
{
    game.setUp("own 9001 0; give 1201 1");
    game.tapThrough({"bagBtn/Button_open"});
    game.tap("Button_user");
    EXPECT_NE(game.driver().tap("Button_user"), "");
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.stock.food, 1000);
    EXPECT_FALSE(game.shows("Button_user"));
    EXPECT_TRUE(game.says("Nothing here yet."));
}

TEST_F(Bag, AChestThatWasNotOpenedShowsNoRewardsAndLocksNothing)
{
    game.setUp("give 1303 1");
    game.tapThrough({"bagBtn/Button_open"});
    game.killRealm();
    game.tap("Button_user");
    game.pass(1s);
    game.startRealm();
    game.comeBack();
    EXPECT_EQ(inBag(game, 1303), 1);

    // The realm has none left, and the client hasn't heard of it yet.
    game.tapThrough({"bagBtn/Button_open"});
    game.world().db().run("UPDATE item SET uid = uid + 100");
    game.tapThrough({"Button_user"});
    EXPECT_TRUE(game.says("You don't have this item any more"));
    game.setUp("give 1201 1");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Button_MoreInfo"));
    EXPECT_TRUE(game.shows("Button_user"));
}

TEST_F(Bag, ItemsGiveWhatTheirTextsSay)
{
    const struct
    {
        int item;
        ItemId goods;
        std::int64_t each;
    } cases[]{{1202, FOOD_GET, 5000}, {1211, WOOD_GET, 1000},  {1223, STONE_GET, 10000},
              {1232, GOLD_GET, 500},  {1242, DIAMOND_GET, 50}, {1271, ENERGY, 10}};
    for (const auto& [item, goods, each] : cases) {
        game.setUp(concat("give ", item, " 3"));
        const std::int64_t before = owned(game.lord(), goods);
        session().send(msg::itemUse(stackOf(game, item), 2));
        game.pass(200ms);
        EXPECT_EQ(owned(game.lord(), goods) - before, 2 * each) << item;
        EXPECT_EQ(inBag(game, item), 1);
    }
    game.setUp("give 1281 1; give 1104 1");
    session().send(msg::itemUse(stackOf(game, 1281), 1));
    game.pass(200ms);
    EXPECT_TRUE(game.user().city.buildingQueue.at(BQ_BUILDING_QUEUE_SECOND).hired(game.stage().clock()));

    const auto use = [&](StackId stack, int amount) {
        return refusalOf(game, MsgCode::ROLE_BACKPACK_USE,
                         JsonWriter().member("itemUid", stack).member("amount", amount));
    };
    EXPECT_EQ(use(stackOf(game, 1104), 1), "CANT_USE_ETC");
    EXPECT_EQ(use(stackOf(game, 1202), 2), "ITEM_NOT_ENOUGH");
    EXPECT_EQ(use(stackOf(game, 1202), 0), "ITEM_NOT_ENOUGH");
    game.setUp("vip 9; level 59; give 1263 150; give 1253 1200");
    for (const auto& [item, left] : {std::pair{1263, 50}, {1253, 50}}) {
        EXPECT_EQ(use(stackOf(game, item), int(inBag(game, item))), "");
        EXPECT_EQ(inBag(game, item), left) << "no more are used up than the highest level takes";
    }
    game.setUp("give 1261 1; give 1251 1");
    for (const int useless : {1261, 1251})
        EXPECT_EQ(use(stackOf(game, useless), 1), "ALREADY_MAX_LEVEL");
    Game other(game, NO_PRESET);
    other.setUp("give 1244 1");
    EXPECT_EQ(use(stackOf(other, 1244), 1), "ITEM_NOT_FOUND");
}

TEST_F(Bag, NoItemOffersAUseThatTheRealmRefuses)
{
    for (const ItemRow& item : realmConfig().all<ItemRow>()) {
        if (!item.isUse || bag::wayOf(item) || !bag::isUsableIn(GameState::GAME_STATE_CITY, item))
            continue;
        game.setUp(concat("give ", item.id.number()));
        const MsgCode use = item.useType == ITEM_USE_TYPE_HEROFRAGMENT ? MsgCode::ROLE_BACKPACK_HERO_EXPLAIN
                                                                       : MsgCode::ROLE_BACKPACK_USE;
        const StackId stack = stackOf(game, int(item.id.number()));
        EXPECT_EQ(refusalOf(game, use, JsonWriter().member("itemUid", stack).member("amount", 1)), "")
            << item.name;
    }
}

TEST_F(Bag, TokensAreComposedInPairsAndFragmentsBrokenDown)
{
    game.setUp("give 101 5");
    game.tapThrough({"bagBtn/Button_open", "Button_user"});
    EXPECT_EQ(game.text("own_curNum"), "5 / 2");
    game.tapThrough({"btn_ok", "msgBox/btn_ok"});
    EXPECT_EQ(inBag(game, 101), 1);
    EXPECT_EQ(inBag(game, 102), 2);
    EXPECT_FALSE(game.shows("Button_user")); // a single one

    game.setUp("take 101; take 102 2; give 1502 3");
    game.tapThrough({"Button_user"});
    EXPECT_EQ(game.text("BackpackUse/name"), "Break down Ivo's token: Hero soul x 15");
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(owned(game.lord(), HERO_SOUL), 15);
    EXPECT_TRUE(game.says("Hero soul")) << "what he has got";
}

TEST_F(Bag, ARandomMoveTakesOneItemAndLeavesNoCityBehind)
{
    game.setUp("give 99 3; give 1201 1; lands 2");
    const Tile before = realm::homeOf(game.lord());
    EXPECT_EQ(
        refusalOf(game, MsgCode::RAND_PLACE_MOVECITY, JsonWriter().member("itemUid", stackOf(game, 1201))),
        "ITEM_NOT_MATCH");
    game.setUp("take 1201");
    game.tapThrough({"bagBtn/Button_open", "Button_user", "btn_ok"});
    const Tile home = realm::homeOf(game.lord());
    EXPECT_NE(home, before);
    EXPECT_TRUE(game.says(concat("Your city now stands at (", home.x, ',', home.y, ')')));
    EXPECT_EQ(inBag(game, 99), 2);
    EXPECT_EQ(realm::heldCellsIn(game.world(), {{home}, 2}).size(), 4u);
    EXPECT_EQ(realm::heldCellsIn(game.world(), {{before}, 3}).size(), 2u); // the land
}

TEST_F(Bag, ItemsLeadToWhereTheyAreNeeded)
{
    for (const auto& [item, widget] : {std::pair{1292, "Image_TaxRes_1"},
                                       {1611, "Button_kind2"},
                                       {1401, "Button_about"},
                                       {2019, "Button_senioronece"}}) {
        game.setUp(concat("give ", item));
        openBackpackAt(ItemId(item));
        game.tapThrough({"Button_user"});
        EXPECT_TRUE(game.shows(widget)) << item;
        EXPECT_EQ(inBag(game, item), 1);
        closeScreens();
        game.setUp(concat("take ", item));
    }
    openBackpackAt(ItemId(1281));
    game.pass(1s);
    EXPECT_TRUE(game.says("You do not have this item yet"));
}

} // namespace
