#include "net/msg/account.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/city.hpp"
#include "net/msg/heroes.hpp"
#include "net/msg/mail.hpp"
#include "net/msg/marches.hpp"
#include "net/msg/ocean.hpp"
#include "net/msg/session.hpp"
#include "net/msg/shops.hpp"
#include "net/msg/statistics.hpp"
#include "net/msg/troops.hpp"
#include "net/msg/world.hpp"

#include <gtest/gtest.h>

#include <set>

TEST(Codes, EveryMessageHasANumberAndANameOfItsOwn)
{
    std::set<int> numbers;
    std::set<std::string_view> names;
    for (const MsgInfo& message : allMessages()) {
        EXPECT_TRUE(numbers.insert(int(message.code)).second) << message.name;
        EXPECT_TRUE(names.insert(message.name).second) << message.name;
        EXPECT_EQ(findMessage(int(message.code)), &message);
    }
    EXPECT_EQ(nameOf(MsgCode::WORLD_STRONG_HOLD_UPlEVEL), "WORLD_STRONG_HOLD_UPlEVEL");
    EXPECT_EQ(findMessage(3586)->name, "ROLE_INFO");
    for (const std::int64_t unknown : {-1, 0, 3, 1 << 30})
        EXPECT_EQ(findMessage(unknown), nullptr);
}

// The builders that put more than plain arguments into a message.
TEST(Codes, RequestsFitTheTable)
{
    using namespace msg;
    const Json number = *Json::parse("2");
    const Ticket ticket{.pid = 1, .gid = number, .sid = 3, .time = number, .token = "t", .account = "a"};
    const March march{.from = {3, 4}, .to = {5, 6}, .army = {{SoldierId(101), 7}}};
    const PlotId plot(3);
    const ShopId shop(1);
    const GoodsId goods(2);
    const Request requests[] = {
        signLogin(ticket, {}),
        signLogin(ticket, {.qqOpenId = "q"}),
        reSignLogin(ticket, {}),
        selectCountryMsg({}),
        allotMsg(plot, 12),
        coachturnoff({{1, 2}, {3, 4}}, 0, true),
        resbuildbuffbuy(plot, BuffSaleId(2)),
        resbuildbuffbuy(plot, BuffSaleId(2), BuffListId(3)),
        revertSoldier({}),
        worldMapArmyDp(march),
        heroFightRally(march),
        worldMapSpy({1, 2}),
        worldTeamcallbackArmy(MarchId(9)),
        worldTeamcallbackArmy(MarchId(9), true),
        buildBastion({1, 2}, "name"),
        chatMail({"a", "b"}, "title", "text"),
        sendShareInfo(ShareTo::World, JsonWriter().member("shareId", 1101), 1101),
        servantTroopsStateChange("1,2,", {1, 2}, {3, 4}, 1),
        heroenterdatasend({{"door", {HeroId(), HeroId(8)}}, {"food", {}}}),
        shopBuy(shop, goods, 3, true),
        shopBuyFromBuffList(shop, goods, BuffListId(3)),
        shopBuyForPrestige(shop, goods, 3),
        activityTaskFinish(ActivityId(1), ActivityEntryId(2)),
        activityExchangeGift(ActivityId(1), ActivityEntryId(2), 3),
        analysisInitiatedCheckout("o", "p", 1, 4.99, "s", 2),
        analysisHelpInfoPay("o"),
        analysisChannelPayResult({}),
        analysisHelpLanguage({}),
        oceanWarReally(OceanWarId(1), {2, 3}, 4, march.army),
        oceanWarSpeedUp(MarchId(1), MarchSpeedId(2), true),
    };
    for (const Request& request : requests) {
        const MsgInfo& message = infoOf(request.code());
        EXPECT_TRUE(message.sent) << message.name;
        EXPECT_EQ(misfit(message, *Json::parse(request.content())), "") << message.name << request.content();
    }
    EXPECT_EQ(buildingUpLevel(plot, 10).content(), R"({"index":3,"farmer":10,"quick":0})");
    EXPECT_EQ(worldTeamcallbackArmy(MarchId(9)).content(), R"({"auid":9,"useGem":0})");
    EXPECT_EQ(worldMapArmyDp(march).content().find("servants"), std::string::npos);
}

TEST(Codes, WhatDoesNotFitIsNamed)
{
    const struct
    {
        const char* content;
        const char* problem;
    } cases[] = {
        {R"({"x":1,"y":2,"name":"n"})", ""},
        {R"({"x":1,"y":2,"name":"n","quick":1})", ""},
        {R"({"x":1,"name":"n"})", "'y' is missing"},
        {R"({"x":1,"y":null,"name":"n"})", "'y' is missing"},
        {R"({"x":1.5,"y":2,"name":"n"})", "'x' should be a whole number"},
        {R"({"x":1,"y":"2","name":"n"})", "'y' should be a whole number"},
        {R"({"x":1,"y":2,"name":[]})", "'name' should be text"},
        {R"({"x":1,"y":2,"name":"n","z":3})", "there are members that nobody reads"},
        {"[]", "the content is no object"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(misfit(infoOf(MsgCode::WORLD_STRONG_HOLD_STRUCT), *Json::parse(test.content)), test.problem)
            << test.content;
}
