// What the realm must live through: clients that send anything at all, and its own death at any moment.
#include "data/config/buildings.hpp"
#include "engine/io/system_network.hpp"
#include "net/codes.hpp"
#include "realm_fixture.hpp"
#include "realm_process.hpp"
#include "rules/guide.hpp"
#include "tests/soak.hpp"
#include "tests/test_folder.hpp"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <thread>

namespace {

constexpr Millis PATIENCE = 1min; // with a machine that does much else

std::int64_t anyNumber(Soak& chance)
{
    constexpr std::int64_t EXTREMES[] = {0, 1, -1, 2, 40001001, INT32_MAX, INT64_MAX, INT64_MIN};
    return chance.below(2) ? EXTREMES[chance.below(std::size(EXTREMES))] : chance.below(20) - 5;
}

using Abuse = RealmFixture;

// Content that fits the table, with values that no client would choose.
JsonWriter anyContent(const MsgInfo& message, Soak& chance)
{
    JsonWriter content;
    for (const std::string_view member : split(message.members, ' ')) {
        const std::string name(member.substr(0, member.find_first_of("?:")));
        if (member.ends_with(":text"))
            content.member(name, "x");
        else if (member.ends_with(":list"))
            content.member(name, std::vector{JsonWriter()
                                                 .member("bid", anyNumber(chance))
                                                 .member("num", anyNumber(chance))
                                                 .member("build", 0)});
        else
            content.member(name, anyNumber(chance));
    }
    return content;
}

TEST_F(Abuse, AnyFrameLeavesTheWorldSound)
{
    expectsFaults = true;
    Soak chance(1000);
    SCOPED_TRACE(chance.name());
    TestPlayer lord = player();
    while (chance.goesOn()) {
        if (!lord.isConnected())
            lord.enter();
        const auto& messages = allMessages();
        const MsgInfo& message = messages[std::size_t(chance.below(std::int64_t(messages.size())))];
        std::string frame = JsonWriter()
                                .member("t", int(message.code))
                                .member("v", 1)
                                .member("c", anyContent(message, chance))
                                .text();
        if (chance.below(8) == 0)
            frame = chance.damaged(frame);
        lord.sendText(frame);
        pass(Millis(chance.below(5000)));
    }
    DbRows broken = world->db().query("SELECT 1 FROM lord WHERE min(food, wood, stone, gold, gem) < 0"
                                      " UNION SELECT 1 FROM building WHERE workers < 0"
                                      " UNION SELECT 1 FROM build_queue WHERE builders NOT BETWEEN 5 AND 20");
    EXPECT_EQ(broken.first(), nullptr);
}

TEST_F(Abuse, WhateverStepsOfTheTutorialAClientMakesUpOnlyItsChainsAreKept)
{
    TestPlayer lord = newLord("tutorial");
    for (int step = 0; step < 10'000; step += 100) {
        lord.ask(MsgCode::GUIDE_STEP_RECORD, JsonWriter().member("id", step));
        lord.ask(MsgCode::UPLOAD_GUIDE_INDEX, JsonWriter().member("guideIndex", guide_End));
    }
    EXPECT_EQ(world->db().integer("SELECT count(*) FROM tally WHERE deed = 'guideChain'"),
              std::ssize(TASK_GUIDES));
}

// A client that waits for what the program says.
class RealClient
{
public:
    explicit RealClient(int port) : address_(concat("127.0.0.1:", port)) {}

    Json get(const std::string& target)
    {
        std::optional<HttpReply> reply;
        const Scoped request =
            network_.get(concat("http://", address_, target), [&](const HttpReply& r) { reply = r; });
        wait([&] { return reply.has_value(); }, PATIENCE);
        return reply ? reply->json() : Json();
    }
    void connect()
    {
        bool open = false;
        socket_ = network_.connect(concat("ws://", address_, "/"),
                                   {.onOpen = [&] { open = true; },
                                    .onMessage =
                                        [this](std::string_view text) {
                                            const Json message = Json::parse(text).value();
                                            heard_[message["t"].toInt()] = message["c"];
                                        },
                                    .onError = {},
                                    .onClose = {}});
        wait([&] { return open; }, PATIENCE);
        EXPECT_TRUE(open);
    }
    // Whatever the code table counts as an answer; absent if there is none in time.
    Json ask(MsgCode code, const JsonWriter& content, Millis patience = PATIENCE)
    {
        heard_.clear();
        socket_->send(JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text());
        Json answer;
        const auto answered = [&] {
            for (const MsgCode possible : infoOf(code).answeredWith())
                if (heard_.contains(int(possible)))
                    answer = heard(possible);
            return answer.exists();
        };
        wait(answered, patience);
        return answer;
    }
    Json heard(MsgCode code) { return heard_[int(code)]; }

private:
    void wait(const std::function<bool()>& done, Millis patience)
    {
        const auto end = std::chrono::steady_clock::now() + patience;
        while (!done() && std::chrono::steady_clock::now() < end) {
            network_.poll();
            std::this_thread::sleep_for(200us);
        }
    }

    std::string address_;
    std::map<std::int64_t, Json> heard_;
    SystemNetwork network_;
    std::unique_ptr<Socket> socket_;
};

class RealmProgram : public testing::Test
{
protected:
    // Gives his account.
    std::string beginRealmOfOneLord(std::string_view commands)
    {
        const SystemClock clock;
        std::string problem;
        const auto world = realm::World::open({.file = folder / "realm.db"}, config(), clock, &problem);
        EXPECT_TRUE(world) << problem;
        TestPlayer lord(world->handlers());
        lord.enter();
        EXPECT_EQ(world->setUp(lord.id(), commands), "");
        return lord.account();
    }

    const TestFolder folder{"realm-program"};
};

// A client begins an upgrade and calls it off, over and over. Beginning costs the price, calling off returns
// half of it: so the food that is left tells how often each has happened.
TEST_F(RealmProgram, KilledAtAnyMomentItKeepsWhatItHasAnswered)
{
    constexpr std::int64_t CENTRE = 40001001, PLENTY = 1'000'000'000'000;
    const std::int64_t price = findBuilding(config(), CountryId(1), BUILDING_TYPE_CENTER, 2)->cost.food;
    const Json owner = Json::parse(beginRealmOfOneLord(concat("stock ", PLENTY))).value();
    std::int64_t begun = 0, calledOff = 0;
    Soak chance(5);
    SCOPED_TRACE(chance.name());
    while (chance.goesOn()) {
        RealmProcess realm(folder);
        RealClient client(realm.port());
        const Json reply = client.get(concat("/g-uc/login?account=", owner["account"].toText(),
                                             "&pwd=", owner["pwd"].toText(), "&sid=1&source="))["cn"];
        client.connect();
        JsonWriter credentials;
        for (const char* member : {"pid", "gid", "sid", "time", "token"})
            credentials.member(member, reply[member]);
        credentials.member("source", "").member("lan", 0);
        ASSERT_EQ(client.ask(MsgCode::AUTH_SIGN_RELOGIN, credentials)["v"].toInt(-1), 0);
        const Json record = client.ask(MsgCode::ROLE_INFO, JsonWriter().member("opt", 1).member("ver", ""));
        const bool isWorking = client.heard(MsgCode::CITY_BUILDING_DATE_LINE)["list"].size() > 0;
        // The last request may have been carried out without an answer, but then as a whole.
        if (isWorking != (begun > calledOff))
            ++(isWorking ? begun : calledOff);
        EXPECT_EQ(PLENTY - record["food"].toInt(), begun * price - calledOff * (price / 2));

        for (std::int64_t left = chance.below(10);; --left) {
            const bool begins = begun == calledOff;
            const Millis patience = left > 0 ? PATIENCE : Millis(chance.below(10));
            const Json answer =
                begins
                    ? client.ask(MsgCode::CITY_BUILDING_UPLEVEL,
                                 JsonWriter().member("index", CENTRE).member("farmer", 0).member("quick", 0),
                                 patience)
                    : client.ask(MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", CENTRE), patience);
            if (answer.exists())
                ++(begins ? begun : calledOff);
            if (left <= 0)
                break; // perhaps in the middle of it
        }
    }
    EXPECT_GT(begun, 0);
}

TEST_F(RealmProgram, StaysOpenForOthersWhateverItsPortReceives)
{
    RealmProcess realm(folder);
    Soak chance(100);
    SCOPED_TRACE(chance.name());
    const char* beginnings[] = {"", "GET /g-uc/servers HTTP/1.1\r\n",
                                "GET / HTTP/1.1\r\nUpgrade: websocket\r\n"};
    for (int visitor = 0; chance.goesOn(); ++visitor) {
        const int visit = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(std::uint16_t(realm.port()));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ASSERT_EQ(connect(visit, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        std::string noise = beginnings[visitor % 3];
        for (std::int64_t more = chance.below(20000); more > 0; --more)
            noise += char(chance.below(256));
        send(visit, noise.data(), noise.size(), MSG_NOSIGNAL);
        close(visit);
    }
    RealClient client(realm.port());
    EXPECT_EQ(client.get("/g-uc/servers?ver=2")["rs"].toInt(), 1);
}

} // namespace
