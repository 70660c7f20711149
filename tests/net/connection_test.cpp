#include "engine/base/log.hpp"
#include "engine/io/local_network.hpp"
#include "net/connection.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/city.hpp"
#include "net/msg/session.hpp"
#include "net/msg/statistics.hpp"

#include "tests/expected_log.hpp"
#include "tests/soak.hpp"

#include <gtest/gtest.h>

using enum MsgCode;

namespace {

const std::string SERVER = "127.0.0.1:4000";

std::string frame(MsgCode code, const JsonWriter& content = {})
{
    return JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text();
}

// A client, and a server that answers pings only.
struct Play
{
    ManualClock clock;
    LocalNetwork network{clock};
    std::shared_ptr<ServerSocket> server; // its end of the link
    std::map<MsgCode, int> asked;
    Scoped served =
        network.serve(SERVER, {.get = {}, .accept = [this](std::shared_ptr<ServerSocket> link) {
                                   link->onMessage = [this, answer = link.get()](std::string_view text) {
                                       const auto code = MsgCode((*Json::parse(text))["t"].toInt());
                                       ++asked[code];
                                       if (code == PING)
                                           answer->send(frame(PONG));
                                   };
                                   server = std::move(link);
                               }});

    std::function<void(const Content&)> heard = [](const Content&) {};
    int lost = 0;
    Connection client{
        Server::Game,
        clock,
        network,
        {.message = [this](const Content& content) { heard(content); }, .lost = [this] { ++lost; }}};

    void pass(Millis time)
    {
        for (Millis done{0}; done < time; done += 50ms) {
            clock.pass(50ms);
            network.poll();
            client.update();
        }
    }
    void connect()
    {
        client.connect("ws://" + SERVER);
        pass(200ms);
        ASSERT_EQ(client.state(), Connection::State::Connected);
    }
    void say(const std::string& text)
    {
        server->send(text);
        pass(100ms);
    }
};

} // namespace

TEST(Connection, ARequestEndsOnce)
{
    Play play;
    play.connect();
    std::vector<std::string> ended;
    std::vector<Scoped> owners;
    const auto ask = [&](const std::string& name, const Request& request) {
        owners.push_back(
            play.client.send(request, {.lock = Scoped([&ended, name] { ended.push_back(name + " free"); }),
                                       .ended = [&ended, name](Outcome outcome) {
                                           ended.push_back(name + " " + std::to_string(int(outcome)));
                                       }}));
    };
    ask("tax", msg::taxInfo());
    ask("buff", msg::BuffInit());
    ask("again", msg::taxInfo());

    play.say(frame(CITY_UPDATE)); // answers nobody
    EXPECT_TRUE(ended.empty());
    play.say(frame(BUFF_INIT));
    EXPECT_EQ(ended, (std::vector<std::string>{"buff free", "buff 0"}));
    ended.clear();
    play.say(frame(ERROR_ALERT)); // names no request: the oldest one that no other has overtaken
    EXPECT_EQ(ended, (std::vector<std::string>{"again free", "again 1"}));
    ended.clear();
    play.say(frame(CITY_TAX_INFO));
    EXPECT_EQ(ended, (std::vector<std::string>{"tax free", "tax 0"}));
    ended.clear();

    ask("unheard", msg::taxInfo());
    ask("closed", msg::taxInfo());
    owners.back().reset();
    EXPECT_EQ(ended, (std::vector<std::string>{"closed free"}));
    play.pass(31s);
    EXPECT_EQ(ended.back(), "unheard 3");
    ended.clear();

    // The first of these is never answered, and nobody waits for it any more.
    ask("closed", msg::taxInfo());
    owners.back().reset();
    ask("opened again", msg::taxInfo());
    play.say(frame(CITY_TAX_INFO));
    EXPECT_EQ(ended.back(), "opened again 0");
    play.pass(31s);
    ended.clear();

    // What no message answers ends when the server has gone past it; until then a refusal is its own.
    play.client.send(msg::pingMsg()); // the city asks for the time
    play.say(frame(PONG));            // and this one nobody has asked for
    ask("waits", msg::taxInfo());
    ask("report", msg::msgaddstatistics(8));
    play.pass(100ms);
    EXPECT_EQ(ended, (std::vector<std::string>{"report free", "report 0"}));
    play.say(frame(ERROR_ALERT));
    EXPECT_EQ(ended.back(), "waits 1");
    ask("report", msg::msgaddstatistics(8));
    ask("waits", msg::taxInfo());
    play.say(frame(ERROR_ALERT));
    EXPECT_EQ(ended.back(), "report 1");
    play.say(frame(CITY_TAX_INFO));
    ended.clear();
    ask("cut off", msg::taxInfo());
    play.served.reset();
    play.pass(100ms);
    EXPECT_EQ(ended, (std::vector<std::string>{"cut off free", "cut off 2"}));
}

TEST(Connection, AnAnswerEndsOnlyWhatItNames)
{
    Play play;
    play.connect();
    std::string ended;
    std::vector<Scoped> owners;
    const auto ask = [&](const std::string& name, const Request& request) {
        owners.push_back(play.client.send(request, {.ended = [&ended, name](Outcome outcome) {
                                              ended = concat(name, ' ', int(outcome));
                                          }}));
    };
    const auto heardAfter = [&](MsgCode code, const JsonWriter& content) {
        ended.clear();
        play.say(frame(code, content));
        return ended;
    };
    const auto about = [](int activity) { return JsonWriter().member("activityId", activity); };

    ask("late", msg::activityDetail(ActivityId(8)));
    ask("detail", msg::activityDetail(ActivityId(48)));
    ask("claim", msg::updateActivityDetail(ActivityId(48)));
    EXPECT_EQ(heardAfter(ACTIVITY_UPDATE_DETAIL, about(7)), ""); // news
    EXPECT_EQ(heardAfter(ACTIVITY_INIT_VIEW, about(48)), "detail 0");
    EXPECT_EQ(heardAfter(ERROR_ALERT, {}), "claim 1"); // the late one has been overtaken
    ask("claim", msg::updateActivityDetail(ActivityId(48)));
    EXPECT_EQ(heardAfter(ACTIVITY_UPDATE_DETAIL, JsonWriter().member("alertId", 568)), "claim 0");
    EXPECT_EQ(heardAfter(ACTIVITY_INIT_VIEW, about(8)), "late 0");
}

TEST(Connection, AnOrderThatIsRepeatedWhileItWaitsGoesOutOnce)
{
    Play play;
    play.connect();
    std::string ended;
    std::vector<Scoped> owners;
    const auto order = [&](const std::string& name, const Request& request) {
        owners.push_back(play.client.send(request, {.ended = [&ended, name](Outcome outcome) {
                                              ended += concat(name, ' ', int(outcome), ' ');
                                          }}));
    };
    const Request ten = msg::taxGet(true, ItemId(10)), one = msg::taxGet(true, ItemId(1));
    order("closed", ten);
    owners.back().reset();
    order("again", ten);
    order("elsewhere", ten);
    play.pass(100ms);
    EXPECT_EQ(play.asked[CITY_TAX_GET], 1);
    play.say(frame(CITY_TAX_GET));
    EXPECT_EQ(ended, "again 0 elsewhere 0 ");

    order("next", ten); // a new wish
    order("harvest", msg::getResource(PlotId(3)));
    order("next again", ten); // whatever he has done meanwhile
    order("other", one);
    order("back", ten); // he has changed his mind
    play.pass(100ms);
    EXPECT_EQ(play.asked[CITY_TAX_GET], 4);
    order("question", msg::taxInfo());
    order("question", msg::taxInfo()); // what it shows may have changed
    play.pass(100ms);
    EXPECT_EQ(play.asked[CITY_TAX_INFO], 2);
}

TEST(Connection, ASilentServerIsNoticed)
{
    Play play;
    play.connect();
    play.pass(60s);
    play.clock.setWall(0ms); // the device's date moves no heartbeat
    play.pass(60s);
    EXPECT_FALSE(play.client.waiting());

    play.network.setSilent(true);
    play.pass(15s);
    EXPECT_FALSE(play.client.waiting());
    play.pass(7s);
    EXPECT_TRUE(play.client.waiting());
    play.network.setSilent(false); // just in time
    play.pass(1s);
    EXPECT_FALSE(play.client.waiting());
    EXPECT_EQ(play.lost, 0);

    play.network.setSilent(true);
    play.clock.pass(8h); // the device sleeps
    play.client.check();
    play.pass(3s);
    EXPECT_TRUE(play.client.waiting());
    EXPECT_EQ(play.lost, 0);
    play.pass(1s);
    EXPECT_EQ(play.lost, 1);
}

TEST(Connection, ALostLinkIsReportedUntilItIsClosed)
{
    Play play;
    play.client.check(); // before there is any
    EXPECT_FALSE(play.client.waiting());
    EXPECT_EQ(play.lost, 1);

    play.connect();
    play.served.reset();
    play.pass(200ms);
    EXPECT_EQ(play.lost, 2);
    play.client.send(msg::taxInfo());
    EXPECT_EQ(play.lost, 3);
    play.pass(11s); // whoever only watches hears of it too
    EXPECT_EQ(play.lost, 4);
    play.client.close();
    play.pass(60s);
    EXPECT_EQ(play.lost, 4);

    int opened = 0;
    for (const bool silent : {false, true}) {
        play.network.setSilent(silent);
        play.client.connect("ws://" + SERVER, [&](bool open) { opened += open ? 100 : 1; });
        play.client.send(msg::taxInfo()); // meets a link in the making
        play.pass(40s);
    }
    EXPECT_EQ(opened, 2);
    EXPECT_FALSE(play.client.waiting());
    EXPECT_EQ(play.lost, 4);
}

TEST(Connection, NothingIsHeardOfALinkThatWasClosed)
{
    Play play;
    play.connect();
    int heard = 0;
    play.heard = [&](const Content&) {
        ++heard;
        play.client.close();
    };
    play.server->send(frame(CITY_UPDATE));
    play.server->send(frame(CITY_UPDATE));
    play.pass(1s);
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(play.lost, 0);
}

TEST(Connection, TheLogHoldsNoSecrets)
{
    const ExpectedLog open("seen");
    const ToleratedLog secrets("secret");
    Play play;
    play.client.logFrames(true);
    play.connect();
    play.client.send(msg::signLogin({.token = "secret"}, {.qqOpenId = "secret"}));
    play.say(R"({"t":4000,"v":1,"c":{"list":[{"deep":{"token":"secret","open":"seen"}}]}})");
    play.say(R"({"t":4000,"v":1,"c":{"openId":"secret","content":"{\"id\":1,\"param\":[\"secret\"]}"}})");
    EXPECT_EQ(secrets.lines(), std::vector<std::string>());
}

TEST(Connection, DamagedFramesDoNoHarm)
{
    Soak chance(3000);
    SCOPED_TRACE(chance.name());
    const ExpectedLog dropped("dropped a");
    Play play;
    play.connect();
    std::size_t read = 0;
    play.heard = [&read](const Content& content) {
        read += content["list"].size() + content["a"].toText().size() + std::size_t(content["t"].toInt()) % 2;
    };

    const std::string samples[] = {frame(PONG, JsonWriter().member("t", 1)),
                                   frame(ERROR_ALERT),
                                   R"({"t":3586,"v":1,"c":{"list":[1,{"a":null}],"a":"\u00e4","t":1e99}})",
                                   R"({"t":"3586","v":1,"c":{}})",
                                   R"({"t":3586,"v":1,"c":[]})",
                                   "[]",
                                   "null",
                                   ""};
    while (chance.goesOn()) {
        play.client.send(msg::taxInfo());
        play.server->send(chance.damaged(samples[chance.below(std::size(samples))]));
        play.pass(50ms);
    }
    play.say(frame(PONG));
    EXPECT_EQ(play.client.state(), Connection::State::Connected);
    EXPECT_EQ(play.lost, 0);
}
