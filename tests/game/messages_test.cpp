#include "data/player/army.hpp"
#include "data/player/items.hpp"
#include "data/player/tasks.hpp"
#include "net/codes.hpp"
#include "server_test.hpp"
#include "tests/any_content.hpp"
#include "tests/expected_log.hpp"

namespace {

class EveryMessage : public ServerTest
{
protected:
    EveryMessage()
    {
        say(MsgCode::CITY_BUILDING_INIT, R"({"list":[{"index":10001,"defId":10101,"farmer":3}]})");
        say(MsgCode::UPDATE_BUILDING_QUEUE,
            R"({"list":[{"id":0,"defId":1,"curFamer":5,"time":-1,"buildId":10002}]})");
        say(MsgCode::CITY_BUILDING_STRUCT, R"({"index":10002,"defId":10101,"countdown":90000000})");
        say(MsgCode::CITY_UPDATE,
            R"({"maxFood":900,"maxWood":900,"maxStone":900,"maxGold":900,"farmer":9,"workFarmer":3})");
        say(MsgCode::ROLE_BACKPACK_ITEM, R"({"list":[{"uid":7,"defId":1281,"count":2}]})");
        say(MsgCode::TASK_LIST, R"({"list":[{"id":1,"defId":1,"progress":1}]})");
        say(MsgCode::TASK_BUTTON_STATUS, R"({"buttonId":[3,4]})");
        say(MsgCode::ROLE_INFO,
            R"({"uid":5,"name":"Ada","level":3,"food":10,"wood":20,"stone":30,"gold":40,"gem":50})");
    }

    // What would hurt a player to lose.
    [[nodiscard]] std::string record() const
    {
        const Player& user = session_->user;
        const auto stock = [](const Stock& s) {
            return concat(s.food, ' ', s.wood, ' ', s.stone, ' ', s.gold, ", ");
        };
        return concat(
            user.lord.name, ' ', user.lord.uid.number(), ' ', user.lord.lv, ' ', stock(user.wealth.stock),
            stock(user.wealth.max), user.wealth.diamond, ' ', user.wealth.curfarmer, " buildings ",
            user.city.building.size(), " jobs ", user.city.buildingDateLine.size(), " queues ",
            user.city.buildingQueue.size(), " items ", user.get<ItemsPart>().pkg.size(), " tasks ",
            user.get<TasksPart>().taskList.size(), " buttons ", user.get<TasksPart>().newBtnIDs.size());
    }
    void expectSane() const
    {
        const Player& user = session_->user;
        for (const auto& [plot, building] : user.city.building)
            EXPECT_TRUE(plot && building.defid && building.index == plot);
        for (const auto& [plot, job] : user.city.buildingDateLine)
            EXPECT_TRUE(plot && job.defid && job.index == plot);
        for (const auto& [uid, stack] : user.get<ItemsPart>().pkg)
            EXPECT_TRUE(uid && stack.defid && stack.uid == uid);
        for (const auto& [name, value] : user.lord.propertyValue)
            EXPECT_TRUE(std::isfinite(value)) << name;
        EXPECT_GE(user.get<ArmyPart>().maxTroopsNum, 0);
    }
};

TEST_F(EveryMessage, WithoutSenseChangesNothing)
{
    const ExpectedLog nameless("there are no words for the refusal");
    const std::string before = record();
    ASSERT_EQ(
        before,
        "Ada 5 3 10 20 30 40, 900 900 900 900, 50 9 buildings 1 jobs 1 queues 1 items 1 tasks 1 buttons 2");
    const AnyContent nothing{"null", "null", "null", "null"},
        nonsense{"\"abc\"", "null", "\"abc\"", "\"abc\""};
    for (const MsgInfo& message : allMessages())
        for (const std::string& content : {std::string("{}"), nothing.json(), nonsense.json()}) {
            say(message.code, content);
            ASSERT_EQ(record(), before) << message.name << ' ' << content;
        }
}

TEST_F(EveryMessage, LeavesTheRecordSane)
{
    const ExpectedLog nameless("there are no words for the refusal");
    std::vector<std::string> contents = damagedContents();
    contents.push_back(soundContent());
    for (const MsgInfo& message : allMessages()) {
        SCOPED_TRACE(message.name);
        for (const std::string& content : contents)
            say(message.code, content);
        expectSane();
        ASSERT_FALSE(HasFailure());
        ASSERT_EQ(session_->game.state(), Connection::State::Connected);
    }
    say(MsgCode::ROLE_FOOD_UPDATE, R"({"value":77})");
    EXPECT_EQ(session_->user.wealth.stock.food, 77);
}

} // namespace
