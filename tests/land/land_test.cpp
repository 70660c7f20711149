#include "data/config/currencies.hpp"
#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "data/number_text.hpp"
#include "data/player/alliance.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/ui/controls.hpp"
#include "game/open/profile_ways.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "land/land_list.hpp"
#include "land/move_state.hpp"
#include "land/strongholds.hpp"
#include "net/msg/city.hpp"
#include "net/msg/world.hpp"
#include "net/shop_types.hpp"
#include "realm/army/army.hpp"
#include "realm/city/coach.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/marches.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

class PlayLand : public testing::Test
{
protected:
    void begin(std::string_view commands)
    {
        game.setUp(concat("city 10; stock 100000; give 9008 3000; ", commands));
        game.comeBack();
        game.tapThrough({"battleBtn/Button_open"});
        game.wait("homeBtn/Button_open");
        game.pass(3s);
    }
    void select(Tile tile)
    {
        game.session();
        closeScreens();
        pWorldMap()->doClickEvent(tile);
        game.pass(1500ms);
    }
    void choose(Tile tile, std::string_view button)
    {
        select(tile);
        if (!game.shows(button)) // the first tap has brought an explanation
            select(tile);
        game.tapThrough({button});
    }
    void inRealm(const std::function<void()>& change)
    {
        EXPECT_FALSE(game.world().transact(change));
        game.pass(1s);
    }
    Tile clear(Tile tile)
    {
        inRealm([&] { realm::endEvent(game.world(), {tile}); });
        return tile;
    }
    Tile field() { return clear(realm::landsOf(game.lord()).at(0)); }
    Tile freeSite()
    {
        const Tile home = realm::homeOf(game.lord());
        const auto isFit = [this](Tile tile) {
            const realm::Cell cell = realm::cellAt(game.world(), {tile});
            return cell.isBare() && cell.land->isTaken && !cell.land->highLand;
        };
        for (const Tile front : tilesAround(home, 6))
            if (isWallState(MapFloor(), front) && std::ranges::all_of(realm::tilesOfCity(front), isFit))
                return front;
        ADD_FAILURE() << "no site";
        return home;
    }
    void offerToGiveUpTheOnlyLand()
    {
        begin("lands 1");
        field();
        game.session().send(msg::randlandInfo());
        game.pass(2s);
        game.tapThrough({"Button_GiveUp"});
    }
    std::int64_t diamonds() { return game.user().wealth.diamond; }
    void skipMarch()
    {
        const Millis left = realm::war::marchesOf(game.lord()).at(0).ends - game.world().now();
        game.setUp(concat("skip ", left / 1s + 1, 's'));
    }

    Game game{NO_PRESET};
};

TEST_F(PlayLand, AStrongholdIsBuiltNamedMannedAndAttackedFrom)
{
    begin("lands 1; soldiers 101 500");
    const Tile tile = field();
    choose(tile, "Button_buildStrongHold");
    game.tapThrough({"optBtn_create"});
    game.type("Image_Input", "Oakhold");
    game.tapThrough({"okBtn"});
    EXPECT_FALSE(game.shows("optBtn_create"));
    game.setUp("skip 8m");
    select(tile);
    const std::int64_t before = diamonds(), price = std::stoll(game.text("Button_buildImm/Text_price"));
    EXPECT_EQ(price, 3) << "for the last two of ten minutes";
    game.tapThrough({"Button_buildImm", "btn_ok"});
    EXPECT_EQ(before - diamonds(), price);

    choose(tile, "Button_mobilize");
    game.tapThrough({"Button_mobilize"});
    const std::string forecast = game.text("Text_MarchTime");
    game.tapThrough({"bg/Button_Battle"});
    EXPECT_EQ(forecast, formartSecTime(realm::war::marchesOf(game.lord()).at(0).way));
    skipMarch();
    choose(tile, "Button_hold_Info");
    EXPECT_EQ(game.text("Text_strongholdName"), "Oakhold");
    EXPECT_EQ(game.text("title_strength_num"), "500/5,000");

    const Tile wild = clear(realm::freeLandBeside(game.lord()).front());
    choose(wild, "Button_Battle");
    game.tapThrough({"Button_mobilize", "bg/Button_Battle"});
    EXPECT_EQ(realm::war::marchesOf(game.lord()).at(0).origin, tile);
    skipMarch();
    skipMarch();
    EXPECT_EQ(realm::landsOf(game.lord()), std::vector{wild});
    EXPECT_GT(strongholdAt(tile)->getArmyNum(), 400);
}

TEST_F(PlayLand, NobodyIsOfferedToFinishWhatIsFinished)
{
    begin("lands 1");
    const Tile tile = field();
    choose(tile, "Button_buildStrongHold");
    game.tapThrough({"optBtn_create", "okBtn"});
    select(tile);
    EXPECT_TRUE(game.shows("Button_buildImm"));
    game.setUp("skip 10m");
    EXPECT_FALSE(game.shows("Button_buildImm"));
}

TEST_F(PlayLand, AnUpgradeCostsWhatItsScreensSayAndAStrongholdCanBeKeptAfterAll)
{
    begin("stronghold");
    const Tile tile = strongholds().begin()->second.pos;
    choose(tile, "Button_hold_Info");
    game.tapThrough({"Button_update", "optBtn_lvup"});
    EXPECT_FALSE(game.shows("Strong_Button"));
    choose(tile, "Button_hold_Info");
    EXPECT_FALSE(game.shows("Button_remove"));
    const std::int64_t before = diamonds(), price = std::stoll(game.text("Text_imm_diamond"));
    game.tapThrough({"Button_imm"});
    game.setUp("stock 0"); // the cost is paid
    game.pass(1s);
    EXPECT_TRUE(game.says(concat("Spend ", price)));
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(before - diamonds(), price);
    EXPECT_EQ(strongholdAt(tile)->lv, 2);

    choose(tile, "Button_hold_Info");
    game.tapThrough({"Button_remove", "btn_ok"});
    choose(tile, "Button_hold_Info");
    EXPECT_TRUE(game.text("Text_cancel").starts_with("Giving up 00:09:"));
    game.tapThrough({"Button_cancel", "btn_ok"});
    game.setUp("skip 1h");
    EXPECT_TRUE(strongholdAt(tile));
}

TEST_F(PlayLand, ALordAtHisLimitIsLedToLandThatHeGivesUpAtTheShownPrice)
{
    offerToGiveUpTheOnlyLand();
    const std::int64_t before = diamonds();
    const std::string price = game.text("btn_NowGiveUp/Text_detail");
    game.tapThrough({"btn_NowGiveUp"});
    EXPECT_EQ(concat(before - diamonds()), price);
    EXPECT_TRUE(realm::landsOf(game.lord()).empty());
}

TEST_F(PlayLand, GivingUpSlowlyIsFree)
{
    offerToGiveUpTheOnlyLand();
    const std::int64_t before = diamonds();
    game.tapThrough({"btn_giveup"});
    EXPECT_EQ(diamonds(), before);
    EXPECT_EQ(realm::landsOf(game.lord()).size(), 1u);
}

TEST_F(PlayLand, MenuAndListFollowALossAndTheListKeepsItsMarks)
{
    begin("lands 4");
    const Tile first = field();
    select(first);
    ASSERT_TRUE(game.shows("Button_GiveUp"));
    EXPECT_FALSE(game.says("Guards"));
    inRealm([&] { realm::releaseLand(game.world(), {first}); });
    EXPECT_FALSE(game.shows("Button_GiveUp"));

    openLandInfoView();
    game.tapThrough({"CheckBox_coach"});
    const Tile second = field();
    const std::string place = concat('(', second.x, ',', second.y, ')');
    EXPECT_NE(game.text("Node_lands").find(place), std::string::npos);
    inRealm([&] { realm::releaseLand(game.world(), {second}); });
    EXPECT_EQ(game.text("Node_lands").find(place), std::string::npos);
    game.setUp("buff 13 1h");
    for (const JsonWriter& written : realm::describeCoachYield(game.lord())) {
        const Json paid = Json::parse(written.text()).value();
        const Resource& resource = *findResource(&Resource::item, ItemId(paid["itemId"].toInt()));
        EXPECT_EQ(game.text(concat("Text_land/Text_", resource.key)), numberText(paid["num"].toInt()) + "/h");
    }
    game.relay().say(MsgCode::ROLE_PROPERTY_UPDATE, R"({"list":[{"name":"MapOutTypeGold","value":12.5}]})");
    game.pass(100ms);
    EXPECT_EQ(game.text("Text_land/Text_gold"), "12.5/h");
    game.tapThrough({"cancelAllBtn"});
    EXPECT_FALSE(game.shows("CheckBox_share"));
    EXPECT_TRUE(game.says(tr("LANDINFOVIEW_NONE_CHOSEN")));
    game.tapThrough({"Button_close"});

    openLandInfoView();
    game.wait("CheckBox_share");
    EXPECT_FALSE(openScreens().back()->find<CheckBox>("CheckBox_coach")->checked());
    EXPECT_TRUE(openScreens().back()->find<CheckBox>("CheckBox_chest")->checked());
}

TEST_F(PlayLand, AnAdvancedMoveIsBoughtInTheDialogAndTakesTheCityThere)
{
    begin("");
    const Tile site = freeSite();
    choose(site, "Button_Fort");
    game.tapThrough({"Button_Move", "Button_buy#1", "BackpackBuy/btn_ok"});
    if (game.shows("msgBox/btn_ok"))
        game.tapThrough({"msgBox/btn_ok"});
    game.tapThrough({"moveCityShop/Button_close"});
    EXPECT_EQ(game.text("Text_high35"), "Advanced relocation x 1");
    game.tapThrough({"Button_Move", "btn_ok"});
    EXPECT_EQ(majorCityCrood(), site);
    EXPECT_EQ(pWorldMap()->centre(), site);
    EXPECT_EQ(getMapCellData(gameMap(), site)->pointType, POINT_CITY);
}

TEST_F(PlayLand, WhatAMoveNeedsDependsOnTheTileAndTheAlliancesSquare)
{
    using land::MoveState;
    begin("alliance Wardens; give 69 1; lands 1");
    const Tile site = freeSite();
    EXPECT_EQ(land::moveStateAt(site), MoveState::IsHigh);
    EXPECT_EQ(land::moveStateAt(field()), MoveState::Disable);
    EXPECT_EQ(land::moveStateAt({2, 2}), MoveState::LandWall);
    game.setUp("alliance-move");
    EXPECT_EQ(land::moveStateAt(site), MoveState::Enable);
    game.session().user.get<AlliancePart>().allianceMoveData.huan = LAST_RIM;
    EXPECT_EQ(land::moveStateAt(site), MoveState::Ishuan);
    choose(site, "Button_Fort");
    game.tapThrough({"Button_Move"});
    EXPECT_TRUE(game.says(tr("FORTLAYER_NEWADDDESC4")));
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(majorCityCrood(), site);
}

TEST_F(PlayLand, ACityStateKeepsItsTwoShopsAndExchangesWholeLoads)
{
    begin("");
    const UnionCityRow& state = *game.session().config.all<UnionCityRow>().begin();
    pWorldMap()->lookMapAt({state.x, state.y});
    game.pass(2s);
    choose({state.x, state.y}, "Button_CitystateShop");
    EXPECT_TRUE(game.shows("shop_14"));
    EXPECT_FALSE(game.shows(concat("shop_", NORMALSHOP_TYPE.number())));
    game.tapThrough({"shop_13"});
    EXPECT_TRUE(game.shows("reflash_btn"));

    GalleryEntry::all().at("City-state: exchange")();
    game.tapThrough({"btn_res_food_now", "btn_res_wood_targ", "btn_res_wood_now", "btn_res_wood_targ"});
    EXPECT_TRUE(game.says(tr("CITYTRADINGVIEW_TIPS_P3")));
    EXPECT_TRUE(game.shows("btn_res_gold_targ/Panel_chosen"));
    EXPECT_TRUE(game.text("maxfarmer_curNum").starts_with("1/"));
}

TEST(LandList, TheShareMessageNamesTheRarerMark)
{
    struct Case
    {
        int shared, unshared, firstNamed, named;
        bool state;
    };
    for (const Case test : {Case{3, 0, 0, 0, false}, Case{0, 3, 0, 0, true}, Case{3, 5, 0, 3, true},
                            Case{5, 3, 5, 3, false}, Case{4, 4, 0, 4, true}}) {
        std::vector<land::ShareMark> marks;
        for (int x = 0; x < test.shared + test.unshared; ++x)
            marks.push_back({{x, 0}, x < test.shared});
        std::vector<Tile> named;
        for (int x = test.firstNamed; x < test.firstNamed + test.named; ++x)
            named.push_back({x, 0});
        EXPECT_EQ(land::shareMessage(marks, true).content(),
                  msg::coachturnoff(named, 1, test.state).content());
    }
}

TEST_F(PlayLand, BonusesReadAsSharesAndHourlyAmounts)
{
    EXPECT_EQ(
        land::bonusText({{"OutType3", 0.005}, {"OutType1", 0.3}, {"MapOutTypeGold", 10.2}, {"Unknown", 1}}),
        "Stone output +0.5%, Wood output +30%, Gold +11/h");
}

} // namespace
