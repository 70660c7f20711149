#include "data/config/constants.hpp"
#include "data/player/items.hpp"
#include "data/player/recharge.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buffs.hpp"
#include "model/events.hpp"
#include "net/codes.hpp"
#include "tests/game/server_test.hpp"

#include <gmock/gmock.h>

namespace {

using testing::Contains;
using testing::ElementsAre;

// What other servers send, and features that the realm has no part in yet.
using ItemMessages = ServerTest;

TEST_F(ItemMessages, FindsMoveBetweenBagAndLordAndOnlyGainsAreTold)
{
    std::vector<std::string> news;
    const Scoped hears = session_->signals.on<ShortNews>([&](const ShortNews& n) { news.push_back(n.text); });
    const auto& finds = session_->user.get<ItemsPart>().bookEquipData;
    const auto change = [&](int cause, int count, int place) {
        say(MsgCode::ROLE_BOOK_ITEM_CHANGE,
            concat(R"({"processValue":)", cause, R"(,"iteminfo":{"uid":7,"defId":73,"count":)", count,
                   R"(,"locValue":)", place, "}}"));
    };
    say(MsgCode::ROLE_BOOK_ITEM, R"({"list":[{"uid":7,"defId":73,"count":2}]})");
    change(48, 5, 0);
    change(48, 1, 0);
    change(1, 1, 2);
    EXPECT_EQ(finds.at(StackId(7)).locValue, 2);
    change(11, 1, 0);
    say(MsgCode::ROLE_BOOK_ITEM_REMOVE, R"({"uid":7})");
    say(MsgCode::SHOP_BUY, R"({"defId":73})");
    EXPECT_TRUE(finds.empty());
    EXPECT_THAT(news, ElementsAre("War horn x 3", "War horn x 1"));
}

TEST_F(ItemMessages, AShopsListsAddUp)
{
    say(MsgCode::SHOP_INIT, R"({"shopId":2,"list":[{"id":1,"itemDefId":73,"sellType":1,"price":[[5]]},
                                                   {"id":2,"itemDefId":99,"sellType":1,"price":[[6]]}]})");
    say(MsgCode::SHOP_INIT, R"({"shopId":2,"list":[{"id":3,"itemDefId":73,"sellType":1,"price":[[7]]}]})");
    const auto& shop = session_->user.get<ItemsPart>().shopList.at(2);
    EXPECT_EQ(shop.at(ItemId(73)).price, 7);
    EXPECT_EQ(shop.at(ItemId(99)).price, 6);
}

TEST_F(ItemMessages, SpeedUpPacksTakeTurnsWhileTheyAreOnSale)
{
    session_->config.load(ConstRow::TABLE, resources(), "en", nullptr,
                          {{"14", "data", "1:1302,2:1303,3:1301"}});
    RechargePart& recharge = session_->user.get<RechargePart>();
    for (const int id : {1, 2})
        recharge.recharge[id] = RechargeData(*Json::parse(concat(
            R"({"rmb":99,"pricePercent":500,"items":[[1104,3]],"gid":"pack)", id, R"(","id":)", id, '}')));
    recharge.iaplocalize["pack2"] = "€2.5";
    say(MsgCode::UPDATE_STATE,
        R"({"speedUpMsg":{"list":[{"rid":1,"num":2},{"rid":2,"num":1},{"rid":3,"num":1}]}})");
    say(MsgCode::ROLE_BACKPACK_ITEM, R"({"list":[{"uid":1,"defId":1132,"count":9}]})");
    say(MsgCode::FORT_MIRACLE_RECRUIT_TRAN, R"({"type":1,"defId":7011,"num":50,"time":20000})");
    openRecruitSpeedUp();
    pass(1s);
    EXPECT_EQ(text("Text_finalPrice") + text("Text_originPrice"), "$0.99$4.95");
    pass(7s);
    EXPECT_EQ(text("Text_finalPrice") + text("Text_originPrice"), "€2.5€12.5");
    say(MsgCode::UPDATE_STATE, R"({"speedUpMsg":{"list":[{"rid":1,"num":2},{"rid":2,"num":0}]}})");
    pass(8s);
    EXPECT_EQ(text("Text_itemName"), "Builder's chest");

    EXPECT_EQ(text("Text_useNum"), "4");
    EXPECT_EQ(tap("Button_use"), "");
    pass(100ms);
    EXPECT_THAT(arrived_, Contains(MsgCode::FORT_MIRACLE_RECRUIT_PROP_SPEED));
}

TEST_F(ItemMessages, FortsAndTheirRingsAreListed)
{
    openWholeBuffView();
    pass(100ms);
    say(MsgCode::ALLIANCEWHOLEBUFF, R"({"type":1,"types":[1,4,3]})");
    pass(1s);
    EXPECT_EQ(tap("Button_kind3"), "");
    say(MsgCode::ALLIANCEWHOLEBUFF, R"({"type":3,"list":[{"frrId":1500750},{"frrId":1}]})");
    EXPECT_EQ(text("Text_curLv"), "Food output +3%, Research speed +2%");

    EXPECT_EQ(tap("Button_kind4"), "");
    say(MsgCode::ALLIANCEWHOLEBUFF, R"({"type":4,"ids":[1,5],"bid":8})");
    EXPECT_EQ(text("Text_curLv#1"), "March speed +25%.");
    EXPECT_EQ(tap("Image_9"), "");
    pass(100ms);
    say(MsgCode::ALLIANCE_DEBUFFITEM, R"({"list":[{"huan":1,"allOccupy":1},
        {"huan":2,"allOccupy":0,"lastNpc":3,"npc":9,"weakeningDeg":0.07}]})");
    pass(500ms);
    EXPECT_EQ(text("wholeBuffRing/Text_name"), "Ring 2");
    EXPECT_TRUE(text("wholeBuffRing/Text_desc").ends_with("Ring weakened by 7%"));
    EXPECT_NE(text("wholeBuffRing#1").find("Every fort of this ring is taken"), std::string::npos);
}

TEST_F(ItemMessages, AGatheringIsSpedUpAfterTheQuestionForDiamonds)
{
    openGatheringSpeedUp(MarchId(5), 20, 1.2);
    pass(1s);
    EXPECT_EQ(text("resbuff_desc"), "Spend 20 diamonds: gathering speed of these troops +120%.");
    EXPECT_EQ(tap("reflash_btn"), "");
    pass(1s);
    EXPECT_EQ(tap("btn_ok"), "");
    pass(1s);
    EXPECT_THAT(arrived_, ElementsAre(MsgCode::COLLECTING_SPEED_UP));
}

} // namespace
