// Clients that speak to the realm in raw messages, in this process and on a clock that the test moves.
#pragma once

#include "data/item_amounts.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "net/codes.hpp"
#include "realm/language.hpp"
#include "realm/player.hpp"

#include <gtest/gtest.h>

#include <algorithm>

// The game's own tables.
inline const Config& config()
{
    static const Config loaded = [] {
        Config tables;
        EXPECT_TRUE(tables.loadAll(resources(), "en"));
        return tables;
    }();
    return loaded;
}

struct Message
{
    MsgCode code{};
    Json content;
};

class TestSocket : public ServerSocket
{
public:
    void send(std::string text) override
    {
        const Json message = Json::parse(text).value();
        heard.push_back({MsgCode(message["t"].toInt()), message["c"]});
    }
    void close() override { closed = true; }

    std::vector<Message> heard;
    bool closed = false;
};

// One client: an account, its socket, and what has arrived since the last request.
class TestPlayer
{
public:
    TestPlayer() = default;
    explicit TestPlayer(ServerHandlers realm, std::string account = "")
        : realm_(std::move(realm)), account_(std::move(account))
    {}

    Json get(const std::string& target) const { return realm_.get(target).json(); }

    void connect()
    {
        socket_ = std::make_shared<TestSocket>();
        realm_.accept(socket_);
    }
    void disconnect()
    {
        if (socket_ && socket_->onClose)
            socket_->onClose();
        socket_.reset();
    }

    // From nothing to standing in the city.
    void enter(int country = 1)
    {
        if (account_.empty())
            account_ = get("/g-uc/autoReg?source=")["cn"].dump();
        signIn(MsgCode::AUTH_SIGN_LOGIN);
        if (has(MsgCode::AUTH_SELECT_COUNTRY))
            ask(MsgCode::AUTH_SELECT_COUNTRY, JsonWriter().member("id", country).member("registerId", ""));
        ask(MsgCode::ROLE_INFO, JsonWriter().member("opt", 0).member("ver", ""));
        id_ = last(MsgCode::ROLE_INFO)["uid"].toInt();
    }
    void signIn(MsgCode code)
    {
        const Json account = Json::parse(account_).value();
        const Json reply = get(concat("/g-uc/login?account=", account["account"].toText(),
                                      "&pwd=", account["pwd"].toText(), "&sid=&source="))["cn"];
        connect();
        JsonWriter credentials;
        for (const char* member : {"pid", "gid", "sid", "time", "token"})
            credentials.member(member, reply[member]);
        credentials.member("source", "").member("lan", 0);
        if (code == MsgCode::AUTH_SIGN_LOGIN)
            credentials.member("account", reply["account"]).member("registerId", "").member("channel", "");
        ask(code, credentials);
    }

    // The answer on the request's own code, or the refusal.
    Json ask(MsgCode code, const JsonWriter& content = {})
    {
        socket_->heard.clear();
        sendText(JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text());
        return has(MsgCode::ERROR_ALERT) ? last(MsgCode::ERROR_ALERT) : last(code);
    }
    // "" where it was granted.
    std::string refusal(MsgCode code, const JsonWriter& content = {})
    {
        ask(code, content);
        return last(MsgCode::ERROR_ALERT)["alert"].toText();
    }
    void sendText(const std::string& text) const
    {
        const auto socket = socket_;
        socket->onMessage(text);
    }

    [[nodiscard]] bool has(MsgCode code) const { return last(code).exists(); }
    [[nodiscard]] Json last(MsgCode code) const
    {
        const auto& heard = socket_->heard;
        const auto found =
            std::find_if(heard.rbegin(), heard.rend(), [&](const Message& m) { return m.code == code; });
        return found == heard.rend() ? Json() : found->content;
    }
    [[nodiscard]] const std::vector<Message>& heard() const { return socket_->heard; }
    [[nodiscard]] bool isConnected() const { return socket_ && !socket_->closed; }
    void forgetHeard() { socket_->heard.clear(); }
    [[nodiscard]] std::int64_t id() const { return id_; } // of the lord, once entered
    // Account and password as a registration answered them.
    [[nodiscard]] const std::string& account() const { return account_; }

private:
    ServerHandlers realm_;
    std::string account_;
    std::int64_t id_ = 0;
    std::shared_ptr<TestSocket> socket_;
};

class RealmFixture : public testing::Test
{
protected:
    void SetUp() override { open(); }

    void open()
    {
        std::string problem;
        world = realm::World::open(options(), tables(), clock, &problem);
        ASSERT_TRUE(world) << problem;
    }
    virtual realm::WorldOptions options()
    {
        return {.port = 4000,
                .quickPasswords = true,
                .accountsAnHour = 1000,
                .onFault = [this](std::string_view what) {
                    if (!expectsFaults)
                        ADD_FAILURE() << what;
                }};
    }
    virtual const Config& tables() { return config(); }

    TestPlayer player(const std::string& account = "") { return TestPlayer(world->handlers(), account); }
    // A new lord who stands in the city after these set-up commands, such as "preset town".
    TestPlayer newLord(std::string_view commands = "")
    {
        TestPlayer client = player();
        client.enter();
        setUp(client, commands);
        return client;
    }
    void setUp(const TestPlayer& client, std::string_view commands)
    {
        ASSERT_EQ(world->setUp(client.id(), commands), "");
    }
    // As if his client had said so when he signed in.
    void readIn(const TestPlayer& client, std::string_view language)
    {
        for (const DbRow& row : world->db().query("SELECT account FROM lord WHERE id = ?", client.id()))
            realm::noteLanguage(*world, row.integer(0), language);
    }
    // For the realm's own functions, as in `owned(inRealm(ann), DIAMOND_GET)`.
    realm::Player inRealm(const TestPlayer& client) { return {*world, client.id()}; }
    // Changes something as a request would; "" where it was granted.
    std::string attempt(const std::function<void()>& change)
    {
        const auto refusal = world->transact(change);
        return refusal ? refusal->alert : "";
    }
    // What has come by mail because he hadn't collected it before that event was over.
    ItemAmounts broughtAfter(const TestPlayer& client, int activity)
    {
        ItemAmounts items;
        for (const DbRow& row : world->db().query("SELECT json_array(items) FROM mail WHERE player = ?"
                                                  " AND json_extract(content, '$.id') = 3104"
                                                  " AND json_extract(content, '$.param[0]') = ?",
                                                  client.id(), concat(activity)))
            addTo(items, readItemAmounts(Json::parse(row.text(0)).value().at(0)));
        return items;
    }
    // Time goes by, and the realm notices.
    void pass(Millis time)
    {
        clock.pass(time);
        world->advance();
    }
    // The same on a device that doesn't sleep meanwhile: neighbours have their turn every minute.
    void passAwake(Millis time)
    {
        for (Millis passed{0}; passed < time; passed += 1min)
            pass(1min);
    }

    ManualClock clock;
    std::unique_ptr<realm::World> world;
    bool expectsFaults = false;
};
