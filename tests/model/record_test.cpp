#include "data/config/constants.hpp"
#include "data/player/alliance.hpp"
#include "data/player/army.hpp"
#include "data/player/deliveries.hpp"
#include "data/player/heroes.hpp"
#include "data/player/items.hpp"
#include "data/player/recharge.hpp"
#include "data/player/warnings.hpp"
#include "model/chat.hpp"
#include "model/city_marks.hpp"
#include "model/events.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

#include <gmock/gmock.h>

using enum MsgCode;
using testing::Each;
using testing::ElementsAre;

namespace {

class Record : public KitTest
{
protected:
    void receive(MsgCode code, std::string_view content)
    {
        session_->messages.receive(*session_, Content(code, Server::Game, *Json::parse(content)));
    }
    template<class Event>
    Scoped note(std::string (*word)(const Event&))
    {
        return session_->signals.on<Event>(
            [this, word](const Event& event) { heard_.push_back(word(event)); });
    }
    [[nodiscard]] std::vector<std::string> heard() { return std::exchange(heard_, {}); }

    std::vector<std::string> heard_;
    const Scoped news_ = note<ShortNews>([](const ShortNews& news) { return news.text; });
    const Scoped items_ = note<ItemsReceived>([](const ItemsReceived& received) {
        return concat("show ", received.items[0].first.number(), " x ", received.items[0].second);
    });
    const Scoped stock_ = note<StockReceived>([](const StockReceived& received) {
        return concat("income ", received.amount.food, ' ', received.amount.gold);
    });
    const Scoped levels_ = note<LevelReached>([](const LevelReached& reached) {
        return concat(reached.of == LevelReached::Vip ? "VIP " : "level ", reached.level);
    });
    const Scoped reports_ =
        note<LordReported>([](const LordReported& report) { return concat("report ", int(report.reason)); });
};

TEST_F(Record, HoldsAMessageBeforeScreensHearOfIt)
{
    const ExpectedLog failed("a listener failed");
    std::int64_t seen = 0;
    const Scoped failing =
        session_->messages.on(ROLE_FOOD_UPDATE, [](const Content&) { throw std::bad_alloc(); });
    const Scoped screen = session_->messages.on(
        ROLE_FOOD_UPDATE, [&](const Content&) { seen = session_->user.wealth.stock.food; });
    receive(ROLE_FOOD_UPDATE, R"({"value":321})");
    EXPECT_EQ(seen, 321);
}

TEST_F(Record, TellsWhatAChangeIsWorth)
{
    receive(ROLE_INFO,
            R"({"food":100,"stone":0,"gold":10,"gem":10,"level":3,"exp":20,"vipLevel":1,"todayExp":5})");
    EXPECT_THAT(heard(), ElementsAre("report 2"));
    const struct
    {
        MsgCode code;
        const char* content;
        std::vector<std::string> heard;
    } steps[] = {
        {ROLE_FOOD_UPDATE, R"({"value":250,"process":11})", {"+ Food 150"}},
        {ROLE_FOOD_UPDATE, R"({"value":260,"process":48})", {"Food x 10"}},
        {ROLE_FOOD_UPDATE, R"({"value":270,"process":34})", {}},
        {ROLE_FOOD_UPDATE, R"({"value":100,"process":11})", {}}, // a loss is no news
        {ROLE_STONE_UPDATE, R"({"value":5,"process":146})", {"+ Stone 5"}},
        {ROLE_GEM_UPDATE, R"({"value":60,"process":14})", {"show 9008 x 50"}},
        {ROLE_GEM_UPDATE, R"({"value":61,"process":59})", {"Diamonds x 1"}},
        {ROLE_GEM_UPDATE, R"({"value":0,"process":11})", {}},
        {ROLE_RESOURCE_UPDATE, R"({"food":300,"gold":15,"process":57})", {"income 200 5"}},
        {ROLE_RESOURCE_UPDATE, R"({"food":200,"gold":15,"process":57})", {}},
        {ROLE_RESOURCE_UPDATE, R"({"food":190,"gold":25,"process":57})", {"income 0 10"}},
        {ROLE_EXP_UPDATE, R"({"exp":50,"level":3,"process":107})", {"XP x 30"}},
        {ROLE_EXP_UPDATE, R"({"exp":4,"level":4,"process":107})", {"level 4", "report 3"}},
        {ROLE_VIP_UPDATE, R"({"level":1,"todayExp":5,"vipTime":600000})", {"Your VIP is now active"}},
        {ROLE_VIP_UPDATE, R"({"level":1,"todayExp":5,"vipTime":600000})", {}},
        {ROLE_VIP_UPDATE,
         R"({"level":2,"todayExp":8,"vipTime":900000})",
         {"VIP points + 3", "Your VIP time has been extended", "VIP 2"}},
        {CITY_SOLDIER_UPDATE,
         R"({"list":[{"defId":101,"num":5}],"process":11})",
         {concat("Received: ", session_->config[SoldierId(101)].name, "+5")}},
        {CITY_SOLDIER_UPDATE, R"({"list":[{"defId":101,"num":2}],"process":11})", {}},
        {LORD_RENAME, R"({"name":"Ada"})", {"Your new name is set", "report 4"}},
        {ROLE_BACKPACK_ITEM_ADD, R"({"iteminfo":{"uid":3,"defId":1281,"count":2},"processValue":107})", {}},
        {ROLE_BACKPACK_ITEM_CHANGE,
         R"({"iteminfo":{"uid":3,"defId":1281,"count":7},"processValue":48})",
         {concat(session_->config[ItemId(1281)].name, " x 5")}},
    };
    for (const auto& [code, content, expected] : steps) {
        receive(code, content);
        EXPECT_EQ(heard(), expected) << nameOf(code) << ' ' << content;
    }
    EXPECT_EQ(session_->user.lord.name, "Ada");
    EXPECT_EQ(session_->user.get<ItemsPart>().countOf(ItemId(1281)), 7);
}

TEST_F(Record, EnergyComesBackWhileItIsNotFull)
{
    const EndTime& recover = session_->user.wealth.recover;
    const Seconds each(constant(session_->config, ConstKey::CK_ENERGY_RECOVER_CD));
    receive(ROLE_INFO, R"({"power":100,"maxPower":100})");
    EXPECT_TRUE(recover.over(clock_));
    receive(ROLE_POWER_UPDATE, R"({"value":94,"maxPower":100})");
    EXPECT_EQ(recover.left(clock_), each);
    clock_.pass(10s);
    receive(ROLE_POWER_UPDATE, R"({"value":90,"maxPower":100})"); // goes on
    EXPECT_EQ(recover.left(clock_), each - 10s);
    receive(ROLE_PROPERTY_UPDATE, R"({"list":[{"name":"EnergySpeed","value":0.2}]})");
    receive(ROLE_POWER_UPDATE, R"({"value":91,"maxPower":100,"process":58})");
    EXPECT_EQ(recover.left(clock_), each * 0.8);
    receive(ROLE_POWER_UPDATE, R"({"value":100,"maxPower":100,"process":3})");
    EXPECT_TRUE(recover.over(clock_));
    EXPECT_THAT(heard(), ElementsAre("report 2", "Energy + 9"));
}

TEST_F(Record, ANewLordIsReportedOnce)
{
    session_->user.lord.isNewRole = true;
    receive(ROLE_INFO, "{}");
    receive(ROLE_INFO, "{}");
    EXPECT_THAT(heard(), ElementsAre("report 1", "report 2", "report 2"));
}

TEST_F(Record, WhatTheCityHasOpenedIsNewToThePlayer)
{
    // The town centre's third level opens the college, on the third page of the shop.
    const auto idOf = [this](std::string_view type, int level) {
        return findBuilding(session_->config, CountryId(1), type, level)->id.number();
    };
    const auto buildCentre = [&](int level) {
        receive(CITY_BUILDING_INIT,
                concat(R"({"list":[{"index":40001001,"defId":)", idOf(BUILDING_TYPE_CENTER, level), "}]}"));
    };
    const auto mark = [&] { return settings_.get(keys::userNewBuilding, idOf(BUILDING_TYPE_COLLEGE, 1)); };
    buildCentre(1);
    EXPECT_EQ(mark(), 0);
    buildCentre(3);
    EXPECT_EQ(mark(), MARK_NEW);
    for (const int page : {PAGE_OF_BUILD_BUTTON, 2, 3})
        EXPECT_EQ(settings_.get(keys::userNewBuildingPage, page), MARK_NEW) << page;
    EXPECT_EQ(settings_.get(keys::userNewBuildingPage, 4), 0);
    settings_.set(keys::userNewBuilding, idOf(BUILDING_TYPE_COLLEGE, 1), MARK_SEEN);
    buildCentre(3);
    EXPECT_EQ(mark(), MARK_SEEN);
}

TEST_F(Record, PropertiesDecideTheSizeOfAMarch)
{
    receive(ROLE_PROPERTY_UPDATE,
            R"({"list":[{"name":"BingliAdd","value":500},{"name":"BingliAddPct","value":0.2}]})");
    receive(ROLE_PROPERTY_UPDATE, R"({"list":[{"name":"Speed","value":1}]})");
    EXPECT_EQ(session_->user.get<ArmyPart>().maxTroopsNum, 600);
}

} // namespace

TEST_F(Record, HeroesComeAllAtOnceAndChangeOneByOne)
{
    auto& heroes = session_->user.get<HeroesPart>();
    receive(SERVANT_SUMMON, R"({"id":103,"lv":1,"step":1})");
    receive(SERVANT_LIST, R"({"list":[{"id":101,"exp":5,"lv":3,"step":2,"state":6}]})");
    receive(SERVANT_SUMMON, R"({"id":102,"lv":1,"step":1})");
    receive(SERVANT_UPGRADE, R"({"id":"101","exp":"9","level":4})");
    receive(SERVANT_STAGE_UP, R"({"id":101,"step":3})");
    receive(SERVANT_STAGE_UP, R"({"id":103,"step":3})");

    ASSERT_THAT(heroes.servant, ElementsAre(testing::Key(HeroId(101)), testing::Key(HeroId(102))));
    const ServantData& first = *heroes.find(HeroId(101));
    EXPECT_EQ(concat(first.exp, ' ', first.lv, ' ', first.step, ' ', int(first.state)), "9 4 3 6");
    EXPECT_EQ(heroes.find(HeroId(102))->state, ServantState::SERVANT_STATE_FREE);
}

TEST_F(Record, TheMarchThatArrivesFirstIsWarnedOfFirst)
{
    const auto& list = gameMap().lasting<WarningsPart>().warningList;
    const auto uid = [](int number) { return testing::Field(&WarningData::uid, number); };
    receive(ROLE_BE_ATTACK_ALERT, R"({"uid":1,"countTime":5000,"status":88,"city":1})");
    receive(ROLE_BE_ATTACK_ALERT, R"({"uid":2,"countTime":3000,"status":50})");
    pass(2s);
    receive(ROLE_BE_ATTACK_ALERT, R"({"uid":3,"countTime":4000,"status":42})");
    ASSERT_THAT(list, ElementsAre(uid(2), uid(1), uid(3)));
    EXPECT_TRUE(list[0].status == WarningData::Kind::Scout && !list[0].city);
    EXPECT_TRUE(list[1].status == WarningData::Kind::Rally && list[1].city);

    receive(ROLE_BE_ATTACK_ALERT, R"({"uid":3,"countTime":500})"); // told again: it was sped up
    receive(ROLE_BE_ATTACK_ALERT_REMOVE, R"({"uid":"2"})");
    EXPECT_THAT(list, ElementsAre(uid(3), uid(1)));
}

TEST_F(Record, ForgetsOnReconnectWhatMayHaveEndedMeanwhile)
{
    Player& user = session_->user;
    const auto held = [&] {
        return std::vector<std::size_t>{user.lord.propertyValue.size(),
                                        gameMap().lasting<WarningsPart>().warningList.size(),
                                        user.get<ItemsPart>().pkg.size(),
                                        user.get<ArmyPart>().soldierData.size(),
                                        user.get<DeliveriesPart>().tradingRes.size(),
                                        user.get<AlliancePart>().familyMemberList.size(),
                                        user.get<ChatPart>()[ChatChannel::Alliance].lines.size()};
    };
    receive(ROLE_PROPERTY_UPDATE, R"({"list":[{"name":"OutFood","value":0.1}]})");
    receive(ROLE_BE_ATTACK_ALERT, R"({"uid":1,"countTime":5000,"status":88})");
    receive(ROLE_BACKPACK_ITEM_ADD, R"({"iteminfo":{"uid":3,"defId":1281,"count":2}})");
    receive(CITY_P_SOLDIER_INIT, R"({"soldier":[{"defId":101,"num":5}]})");
    receive(MSG_TRADING_FINISH, R"({"keys":[9001],"vals":[50]})");
    receive(MSG_FAMILY_INIT_MEMBER_LIST, R"({"list":[{"uid":7}]})");
    receive(FAMLIY_CHAT_INFO, R"({"uid":7,"content":["Hello"]})");
    EXPECT_THAT(held(), Each(1));
    receive(AUTH_SIGN_RELOGIN, R"({"v":0})");
    EXPECT_THAT(held(), Each(0));
    receive(AUTH_SIGN_RELOGIN, R"({"v":0})"); // lost once more
    receive(ROLE_INFO, "{}");
    EXPECT_THAT(held(), Each(1)) << "the server tells nothing anew";

    receive(AUTH_SIGN_RELOGIN, R"({"v":0})");
    receive(CITY_BUILDING_INIT, "{}");
    receive(ROLE_INFO, "{}");
    EXPECT_THAT(held(), Each(0)) << "the other lists may still follow";
}

TEST_F(Record, ProductsAndCardsAreThoseToldLast)
{
    const auto& sale = session_->user.get<RechargePart>();
    receive(RECHARGE, R"({"list":[{"id":1}]})");
    receive(RECHARGE, R"({"list":[{"id":2,"rmb":600,"items":[[9008,60]]}]})");
    EXPECT_EQ(sale.find(1), nullptr);
    ASSERT_TRUE(sale.find(2));
    EXPECT_EQ(sale.find(2)->items, (ItemAmounts{{DIAMOND_GET, 60}}));

    receive(CHECK_MONTH, R"({"list":[{"id":8,"status":0},{"id":7,"status":0}]})");
    receive(UPDATE_MONTH, R"({"id":"7","status":1})");
    receive(UPDATE_MONTH, R"({"id":9,"status":1})");
    using enum MonthWeekData::Status;
    EXPECT_THAT(sale.monthWeekInfos, ElementsAre(testing::Field(&MonthWeekData::status, Claimable),
                                                 testing::Field(&MonthWeekData::status, Claimed)));
}

TEST_F(Record, AnAllianceIsDissolvedOnlyWhenTheServerSaysSo)
{
    const auto alliance = [this](std::string_view text) { return FamilyData(*Json::parse(text), clock_); };
    const FamilyData listed = alliance(R"({"uid":4,"needBuyPackage":2})");
    EXPECT_FALSE(listed.startDissolution || listed.needBuyPackage);
    EXPECT_EQ(listed.familyFlag, 1);
    EXPECT_FALSE(alliance(R"({"time":-1})").startDissolution);
    EXPECT_EQ(alliance(R"({"time":900})").startDissolution.value().left(clock_), 900ms);
}
