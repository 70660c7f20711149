#include "engine/base/log.hpp"
#include "engine/io/local_network.hpp"
#include "net/connections.hpp"
#include "net/login.hpp"
#include "net/msg/city.hpp"
#include "net/msg/statistics.hpp"

#include <gtest/gtest.h>

#include <random>

using enum MsgCode;

namespace {

const std::string GAME = "127.0.0.1:4000";
const std::string CROSS = "127.0.0.1:4001";

std::string frame(MsgCode code, const JsonWriter& content = {})
{
    return JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text();
}

// A client, and servers that answer pings and remember the rest.
struct Play
{
    ManualClock clock;
    LocalNetwork network{clock};
    std::vector<std::shared_ptr<ServerSocket>> links; // as the server sees them
    std::vector<MsgCode> arrived;
    std::string loginReply = R"({"rs":1,"cn":{"pid":1,"gid":2,"sid":3,"time":4,"token":"secret"}})";
    Scoped game = serve(GAME);
    Scoped cross = serve(CROSS);

    bool inPlay = true;
    bool onCrossMap = false;
    bool waiting = false;
    int interruptions = 0;
    int failures = 0;
    Connections client{clock,
                       network,
                       {.inPlay = [this] { return inPlay; },
                        .onCrossMap = [this] { return onCrossMap; },
                        .lastSignIn =
                            [] {
                                return Connections::LastSignIn{"http://" + GAME + "/login", "ws://" + GAME};
                            },
                        .device = [] { return msg::Device(); }},
                       {.waiting = [this](bool on) { waiting = on; },
                        .interrupted = [this] { ++interruptions; },
                        .connectFailed = [this] { ++failures; },
                        .updateFound = [] {}}};

    Scoped serve(const std::string& address)
    {
        const auto get = [this](std::string_view) { return HttpReply{200, loginReply}; };
        return network.serve(address,
                             {.get = get, .accept = [this](std::shared_ptr<ServerSocket> link) {
                                  links.push_back(link);
                                  link->onMessage = [this, at = link.get()](std::string_view text) {
                                      const auto code = MsgCode((*Json::parse(text))["t"].toInt());
                                      if (code == PING)
                                          return at->send(frame(PONG, JsonWriter().member("t", 5'000'000)));
                                      arrived.push_back(code);
                                      if (code == AUTH_SIGN_RELOGIN)
                                          at->send(frame(code, JsonWriter().member("v", 0)));
                                  };
                              }});
    }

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
        client.game().connect("ws://" + GAME);
        pass(200ms);
        ASSERT_EQ(client.game().state(), Connection::State::Connected);
    }
    void say(const std::string& text)
    {
        links.back()->send(text);
        pass(100ms);
    }
};

} // namespace

TEST(Connections, ARequestEndsOnce)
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
    play.say(frame(ERROR_ALERT)); // names no request: the oldest one
    EXPECT_EQ(ended, (std::vector<std::string>{"tax free", "tax 1"}));
    ended.clear();
    play.say(frame(CITY_TAX_INFO));
    EXPECT_EQ(ended, (std::vector<std::string>{"again free", "again 0"}));
    ended.clear();

    ask("unheard", msg::taxInfo());
    ask("closed", msg::taxInfo());
    owners.back().reset();
    EXPECT_EQ(ended, (std::vector<std::string>{"closed free"}));
    play.pass(31s);
    EXPECT_EQ(ended.back(), "unheard 3");
    ended.clear();

    ask("report", msg::msgaddstatistics(8)); // nobody answers reports
    play.pass(50ms);
    EXPECT_EQ(ended.back(), "report 0");
    ended.clear();
    ask("cut off", msg::taxInfo());
    play.game.reset();
    play.pass(100ms);
    EXPECT_EQ(ended, (std::vector<std::string>{"cut off free", "cut off 2"}));
}

TEST(Connections, ListenersComeAndGoWhileTheyAreCalled)
{
    Play play;
    play.connect();
    std::string heard;
    Scoped second;
    Scoped late;
    Listeners& listeners = play.client.listeners();
    Scoped first = listeners.on(CITY_UPDATE, [&](const Content& content) {
        heard += content["who"].toText();
        second.reset();
        late = listeners.on(CITY_UPDATE, [&](const Content&) { heard += "late"; });
        first.reset();
    });
    second = listeners.on(CITY_UPDATE, [&](const Content&) { heard += "never"; });
    const Scoped third = listeners.on(CITY_UPDATE, [&](const Content&) { heard += "3"; });
    play.say(frame(CITY_UPDATE, JsonWriter().member("who", 1)));
    EXPECT_EQ(heard, "13");
    play.say(frame(CITY_UPDATE));
    EXPECT_EQ(heard, "133late");
}

TEST(Connections, ASilentServerIsNoticed)
{
    Play play;
    play.connect();
    play.pass(60s);
    EXPECT_FALSE(play.waiting);
    play.clock.setWall(0ms); // moves neither a heartbeat nor the server's time
    EXPECT_NEAR(double(play.client.serverClock().now().count()), 5'000'000, 10'000);

    play.network.setSilent(true);
    play.pass(15s);
    EXPECT_FALSE(play.waiting);
    play.pass(7s);
    EXPECT_TRUE(play.waiting);
    play.network.setSilent(false); // just in time
    play.pass(1s);
    EXPECT_FALSE(play.waiting);
    EXPECT_EQ(play.interruptions, 0);

    play.network.setSilent(true);
    play.client.game().check();
    play.pass(3s);
    EXPECT_TRUE(play.waiting);
    EXPECT_EQ(play.interruptions, 0);
    play.pass(2s);
    EXPECT_FALSE(play.waiting);
    EXPECT_EQ(play.interruptions, 1);
    play.pass(60s);
    EXPECT_EQ(play.interruptions, 1); // one question, however long the answer takes
}

TEST(Connections, ALostLinkLeadsBackIntoTheGame)
{
    Play play;
    play.connect();
    play.client.cross().connect("ws://" + CROSS);
    play.pass(200ms);
    play.game.reset();
    play.pass(200ms);
    EXPECT_EQ(play.interruptions, 0); // noticed when the game needs the link
    play.client.send(msg::taxInfo());
    play.client.send(msg::taxInfo());
    EXPECT_EQ(play.interruptions, 1);
    EXPECT_EQ(play.client.cross().state(), Connection::State::Disconnected);

    play.client.reconnect(); // the server is still away
    play.client.send(msg::taxInfo());
    play.pass(1s);
    EXPECT_EQ(play.interruptions, 2);

    play.game = play.serve(GAME);
    play.loginReply = R"({"rs":-2})";
    play.client.reconnect();
    play.pass(1s);
    EXPECT_EQ(play.interruptions, 3);

    play.loginReply = R"({"rs":1,"cn":{"pid":1,"gid":2,"sid":3,"time":4,"token":"secret"}})";
    play.arrived.clear();
    play.client.reconnect();
    play.pass(1s);
    EXPECT_EQ(play.client.game().state(), Connection::State::Connected);
    EXPECT_EQ(play.arrived, std::vector{AUTH_SIGN_RELOGIN});
    EXPECT_FALSE(play.waiting);
    EXPECT_EQ(play.interruptions, 3);
}

TEST(Connections, OutsidePlayNobodyIsAsked)
{
    Play play;
    play.inPlay = false;
    play.client.send(msg::taxInfo());
    play.connect();
    play.network.setSilent(true);
    play.pass(60s);
    EXPECT_EQ(play.interruptions, 0);

    int opened = 0;
    play.client.game().connect("ws://" + GAME, [&](bool open) { opened += open ? 100 : 1; });
    play.pass(40s);
    EXPECT_EQ(opened, 1); // it gave up, and said so
    EXPECT_FALSE(play.waiting);
}

TEST(Connections, RequestsGoToTheServerThatKeepsTheMap)
{
    Play play;
    play.connect();
    const Json invitation =
        *Json::parse(R"({"uid":1,"time":2,"sid":3,"token":"secret","url":"127.0.0.1","port":4001})");
    play.client.joinCrossServer(invitation);
    play.pass(200ms);
    EXPECT_EQ(play.arrived, std::vector{MSG_CROSS_PLAYER_AUTH});
    EXPECT_EQ(&play.client.map(), &play.client.game());
    play.onCrossMap = true;
    EXPECT_EQ(&play.client.map(), &play.client.cross());

    std::vector<Server> from;
    const Scoped listener = play.client.listeners().on(
        CITY_UPDATE, [&](const Content& content) { from.push_back(content.from()); });
    play.links[0]->send(frame(CITY_UPDATE));
    play.links[1]->send(frame(CITY_UPDATE));
    play.pass(100ms);
    EXPECT_EQ(from, (std::vector{Server::Game, Server::Cross}));
    play.cross.reset();
    play.pass(100ms);
    EXPECT_EQ(play.failures, 1);
}

TEST(Connections, TheLogHoldsNoSecrets)
{
    std::string log;
    setLogSink([&log](LogLevel, std::string_view line) { log += line; });
    Play play;
    play.client.game().logFrames(true);
    play.connect();
    play.client.send(msg::signLogin({.token = "secret"}, {.qqOpenId = "secret"}));
    play.say(R"({"t":4000,"v":1,"c":{"list":[{"deep":{"token":"secret","open":"seen"}}]}})");
    setLogSink(nullptr);
    EXPECT_NE(log.find("seen"), std::string::npos);
    EXPECT_EQ(log.find("secret"), std::string::npos);
}

// SOAK_SECONDS lets it run longer; a seed that fails can be run again with SOAK_SEED.
TEST(Connections, DamagedFramesDoNoHarm)
{
    const char* const seconds = std::getenv("SOAK_SECONDS");
    const char* const wanted = std::getenv("SOAK_SEED");
    const unsigned seed = wanted ? unsigned(std::atoi(wanted)) : std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    setLogSink([](LogLevel, std::string_view) {});
    Play play;
    play.connect();
    int heard = 0;
    std::vector<Scoped> listeners;
    for (const MsgInfo& message : allMessages())
        listeners.push_back(play.client.listeners().on(message.code, [&heard](const Content& content) {
            heard += int(content["list"].size() + content["a"].toText().size() +
                         std::size_t(content["t"].toInt()) % 2);
        }));

    const std::string samples[] = {frame(PONG, JsonWriter().member("t", 1)),
                                   frame(ERROR_ALERT),
                                   R"({"t":3586,"v":1,"c":{"list":[1,{"a":null}],"a":"\u00e4","t":1e99}})",
                                   R"({"t":"3586","v":1,"c":{}})",
                                   R"({"t":3586,"v":1,"c":[]})",
                                   "[]",
                                   "null",
                                   ""};
    const auto end = std::chrono::steady_clock::now() + (seconds ? 1s * std::atoi(seconds) : 200ms);
    while (std::chrono::steady_clock::now() < end) {
        std::string text = samples[random() % std::size(samples)];
        for (unsigned i = random() % 4; i > 0 && !text.empty(); --i) {
            const std::size_t at = random() % text.size();
            if (random() % 2 == 0)
                text[at] = char(random());
            else
                text.insert(at, text.substr(random() % text.size()));
        }
        play.client.send(msg::taxInfo());
        play.links.back()->send(text);
        play.pass(50ms);
    }
    play.say(frame(PONG));
    setLogSink(nullptr);
    EXPECT_EQ(play.client.game().state(), Connection::State::Connected);
    EXPECT_EQ(play.interruptions, 0);
}

TEST(Login, ValuesAreEscapedAndRepliesRead)
{
    const LoginServer login(
        {.address = "http://h:1", .translator = "http://t/g-fanyi/translate?", .appVersion = 2});
    EXPECT_EQ(login.loginUrl("a&b", "p#%+ ä", "3"),
              "http://h:1/g-uc/login?account=a%26b&pwd=p%23%25%2B%20%C3%A4&sid=3&source=");
    EXPECT_EQ(login.autoRegUrl(), "http://h:1/g-uc/autoReg?source=");
    EXPECT_EQ(login.servsersUrl(), "http://h:1/g-uc/servers?ver=2");
    EXPECT_EQ(login.fbAuthUrl("t", "f", {}), "http://h:1/g-uc/fbLogin?token=t&fbId=f&source=fb");
    EXPECT_EQ(login.notice("de"), "http://h:1/g-uc/2/notice_.jsp");
    EXPECT_EQ(login.googleTranslateUrl("x y", "de", "1"),
              "http://t/g-fanyi/translate?source=x%20y&target=de&uid=1");

    EXPECT_EQ(
        ticketOf(LoginReply({200, R"({"rs":1,"cn":{"pid":"7","gid":2,"sid":3,"time":4,"token":"t"}})"}))->pid,
        7);
    for (const HttpReply& bad :
         {HttpReply{200, R"({"rs":1,"cn":{"pid":7}})"}, HttpReply{500, "{}"}, HttpReply{200, "?"},
          HttpReply{200, R"({"rs":-2,"cn":{"pid":7,"gid":2,"sid":3,"time":4,"token":"t"}})"}})
        EXPECT_FALSE(ticketOf(LoginReply(bad))) << bad.body;
}
