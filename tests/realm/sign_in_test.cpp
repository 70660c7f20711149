#include "net/codes.hpp"
#include "realm_fixture.hpp"

namespace {

class SignIn : public RealmFixture
{
protected:
    realm::WorldOptions options() override
    {
        realm::WorldOptions with = RealmFixture::options();
        with.announcement = {.id = 7, .text = "Market day"};
        with.hotFix = "-- signed\nrun()";
        with.ownerKey = "mine";
        with.simulatesPlatforms = true;
        with.accountsAnHour = 20;
        return with;
    }
    std::int64_t answer(const std::string& target) { return player().get(target)["rs"].toInt(); }
};

TEST_F(SignIn, AccountsAreCheckedWhenTheyAreMade)
{
    const struct
    {
        const char* target;
        int rs;
    } cases[] = {
        {"/g-uc/reg?account=anna&pwd=secret1&source=", 1},
        {"/g-uc/reg?account=anna&pwd=other&source=", -4},
        {"/g-uc/reg?account=Anna%20B&pwd=secret1&source=", -1},
        {"/g-uc/reg?account=&pwd=secret1&source=", -1},
        {"/g-uc/reg?account=ben&pwd=%27%3B--&source=", -2},
        {"/g-uc/login?account=anna&pwd=secret1&sid=&source=", 1},
        {"/g-uc/login?account=anna&pwd=secret1&sid=1&source=", 1},
        {"/g-uc/login?account=anna&pwd=secret1&sid=2&source=", -1},
        {"/g-uc/login?account=anna&pwd=secret2&sid=1&source=", -3},
        {"/g-uc/login?account=nobody&pwd=secret1&sid=1&source=", -3},
        {"/g-uc/login", -3},
    };
    for (const auto& c : cases)
        EXPECT_EQ(answer(c.target), c.rs) << c.target;
}

TEST_F(SignIn, WhoGuessesPasswordsHasToWait)
{
    const std::string right = "/g-uc/login?account=anna&pwd=secret1",
                      wrong = "/g-uc/login?account=anna&pwd=x";
    ASSERT_EQ(answer("/g-uc/reg?account=anna&pwd=secret1"), 1);
    ASSERT_EQ(answer("/g-uc/reg?account=ben&pwd=secret2"), 1);
    int judged = 0;
    for (int second = 0; second < 600; ++second, pass(1s))
        judged += answer(wrong) == -3;
    EXPECT_GE(judged, 5);
    EXPECT_LE(judged, 12);

    const Json braked = player().get(right);
    EXPECT_EQ(braked["rs"].toInt(), -5) << "or the brake would tell a right guess from a wrong one";
    EXPECT_EQ(answer("/g-uc/login?account=ben&pwd=secret2"), 1);
    pass(std::chrono::seconds(braked["cn"]["wait"].toInt()));
    EXPECT_EQ(answer(right), 1);
    EXPECT_EQ(answer(wrong), -3);
    EXPECT_EQ(answer(right), 1) << "the count has begun anew";
}

TEST_F(SignIn, EveryOtherPlatformLeadsToOneAccountAndIsNewOnlyOnce)
{
    for (const char* signIn :
         {"fbLogin?token=t&fbId=a", "gmLogin?token=b", "quickLogin?token=t&uid=c", "vdsdkLogin?token=d",
          "sorvaneLogin?sessionid=t&userid=e", "zelkLogin?uid=f&token=t", "brennorLogin?uid=g&token=t",
          "ovkLogin?uid=h&token=t", "qqLogin?openid=i&token=t"}) {
        const Json made = player().get(concat("/g-uc/", signIn)),
                   found = player().get(concat("/g-uc/", signIn));
        EXPECT_TRUE(made["first"].toBool()) << signIn;
        EXPECT_FALSE(found["first"].toBool()) << signIn;
        EXPECT_NE(found["cn"]["account"].toText(), "") << signIn;
        EXPECT_EQ(found["cn"]["account"].toText(), made["cn"]["account"].toText());
    }
}

TEST_F(SignIn, APlatformOpensOnlyAccountsThatHaveComeFromIt)
{
    ASSERT_EQ(answer("/g-uc/reg?account=anna&pwd=secret1"), 1);
    for (const char* door : {"fbLogin?token=t&fbId=anna", "qqLogin?token=t&openid=anna"})
        for (const char* time : {"first", "second"}) // which must find nothing that the first has left behind
            EXPECT_EQ(answer(concat("/g-uc/", door)), -3) << door << ", " << time;
    EXPECT_EQ(answer("/g-uc/login?account=anna&pwd=secret1"), 1);
}

TEST_F(SignIn, WhoComesFromAPlatformKeepsThePasswordThatHeHasChosen)
{
    const auto comeFromQQ = [this] {
        return player().get("/g-uc/qqLogin?openid=ann&token=t")["cn"]["pwd"].toText();
    };
    const auto opens = [this](const std::string& password) {
        return answer("/g-uc/login?account=ann&pwd=" + password) == 1;
    };
    const std::string first = comeFromQQ();
    ASSERT_EQ(answer(concat("/g-uc/updateUserPwd?account=ann&pwd=", first, "&npwd=chosen1")), 1);
    EXPECT_FALSE(opens(first));
    const std::string second = comeFromQQ(), third = comeFromQQ();
    EXPECT_TRUE(opens("chosen1"));
    EXPECT_FALSE(opens(second));
    EXPECT_TRUE(opens(third));
}

TEST_F(SignIn, OnlySoManyAccountsAreMadeInAnHour)
{
    int made = 0;
    for (int i = 0; i < 2 * options().accountsAnHour; ++i)
        made += answer("/g-uc/autoReg?source=") == 1;
    EXPECT_EQ(made, options().accountsAnHour);
    EXPECT_EQ(answer("/g-uc/reg?account=anna&pwd=secret1"), -3);
    pass(1h);
    EXPECT_EQ(answer("/g-uc/reg?account=anna&pwd=secret1"), 1);
}

TEST_F(SignIn, OnlyTheOwnerGetsBackIntoAQuickStartsCity)
{
    TestPlayer guest = player();
    guest.enter();
    const std::string name = Json::parse(guest.account()).value()["account"].toText();
    player(player().get("/g-uc/reg?account=anna&pwd=secret1")["cn"].dump()).enter();

    for (const char* key : {"", "mint", "mine2"}) {
        EXPECT_EQ(answer(concat("/g-uc/owner/cities?key=", key)), -3);
        EXPECT_EQ(answer(concat("/g-uc/owner/newPassword?account=", name, "&key=", key)), -3);
    }
    EXPECT_EQ(answer("/g-uc/owner/newPassword?account=anna&key=mine"), -3) << "she has chosen her password";
    const Json cities = player().get("/g-uc/owner/cities?key=mine")["cn"];
    EXPECT_EQ(cities.at(0)["account"].toText(), name);
    EXPECT_FALSE(cities.at(1).exists());

    const Json old =
        player().get(concat("/g-uc/login?sid=&source=&account=", name,
                            "&pwd=", Json::parse(guest.account()).value()["pwd"].toText()))["cn"];
    TestPlayer back = player(player().get("/g-uc/owner/newPassword?key=mine&account=" + name)["cn"].dump());
    JsonWriter ticket;
    for (const char* const member : {"pid", "gid", "sid", "time", "token"})
        ticket.member(member, old[member]);
    guest.connect();
    EXPECT_EQ(
        guest.ask(MsgCode::AUTH_SIGN_RELOGIN, ticket.member("source", "").member("lan", 0))["v"].toInt(), 1)
        << "whoever still holds the lost password's ticket";
    back.signIn(MsgCode::AUTH_SIGN_LOGIN);
    EXPECT_TRUE(back.has(MsgCode::AUTH_ENTRY_GAME));
}

TEST_F(SignIn, TheLoginServerTellsWhereAndWhat)
{
    const Json server = player().get("/g-uc/servers?ver=2")["cn"].at(0);
    EXPECT_EQ(server["port"].toInt(), 4000);
    EXPECT_EQ(server["status"].toInt(), 1);
    EXPECT_EQ(player().get("/g-uc/2/notice_.jsp")["content"].toText(), "Market day");
    EXPECT_EQ(player().get("/g-uc/2/notice_en.jsp")["id"].toInt(), 7);
    EXPECT_EQ(world->handlers().get("/g-uc/2/hotFix.jsp").body, "-- signed\nrun()");
    EXPECT_EQ(world->handlers().get("/g-uc/unknown").status, 404);
    EXPECT_EQ(world->handlers().get("").status, 404);
}

TEST_F(SignIn, ANewPlayerChoosesACountryOnce)
{
    TestPlayer anna = player();
    anna.enter(3);
    EXPECT_EQ(anna.last(MsgCode::ROLE_INFO)["country"].toInt(), 3);

    TestPlayer again = player(anna.account());
    again.signIn(MsgCode::AUTH_SIGN_LOGIN);
    EXPECT_EQ(again.last(MsgCode::AUTH_ENTRY_GAME)["value"].toInt(), 3);

    TestPlayer ben = player();
    ben.enter();
    EXPECT_NE(ben.last(MsgCode::ROLE_INFO)["uid"].toInt(), anna.last(MsgCode::ROLE_INFO)["uid"].toInt());
}

TEST_F(SignIn, OnlyAGenuineTokenOpensTheDoor)
{
    const Json account = player().get("/g-uc/autoReg?source=")["cn"];
    const Json reply = player().get(
        concat("/g-uc/login?account=", account["account"].toText(), "&pwd=", account["pwd"].toText()))["cn"];
    const auto enter = [&](std::int64_t pid, std::int64_t time, const std::string& token) {
        TestPlayer client = player();
        client.connect();
        client.ask(MsgCode::AUTH_SIGN_RELOGIN, JsonWriter()
                                                   .member("pid", pid)
                                                   .member("gid", 1)
                                                   .member("sid", 1)
                                                   .member("time", time)
                                                   .member("source", "")
                                                   .member("token", token)
                                                   .member("lan", 0));
        return client.last(MsgCode::AUTH_SIGN_RELOGIN)["v"].toInt();
    };
    TestPlayer owner = player(account.dump());
    owner.enter();
    const std::int64_t pid = reply["pid"].toInt(), time = reply["time"].toInt();
    const std::string token = reply["token"].toText();
    EXPECT_EQ(enter(pid, time, token), 0);
    EXPECT_NE(enter(pid + 1, time, token), 0);
    EXPECT_NE(enter(pid, time + 1, token), 0);
    EXPECT_NE(enter(pid, time, ""), 0);
    const std::string change = concat("/g-uc/updateUserPwd?account=", account["account"].toText(),
                                      "&pwd=", account["pwd"].toText(), "&npwd=secret2");
    EXPECT_EQ(answer(change), 1);
    EXPECT_NE(enter(pid, time, token), 0) << "whoever knew the old password is out";
    pass(1s);
    const Json fresh =
        player().get(concat("/g-uc/login?account=", account["account"].toText(), "&pwd=secret2"))["cn"];
    const std::int64_t later = fresh["time"].toInt();
    EXPECT_EQ(enter(pid, later, fresh["token"].toText()), 0);
    pass(30 * 24h);
    EXPECT_NE(enter(pid, later, fresh["token"].toText()), 0) << "it is too old";
}

TEST_F(SignIn, TheNewerDeviceGoesOn)
{
    TestPlayer old = player();
    old.enter();
    TestPlayer newer = player(old.account());
    newer.enter();
    EXPECT_EQ(old.last(MsgCode::ERROR_ALERT)["alert"].toText(), "OTHER_LOGIN");
    EXPECT_FALSE(old.isConnected());
    EXPECT_TRUE(newer.isConnected());
    newer.ask(MsgCode::PING);
    EXPECT_TRUE(newer.has(MsgCode::PONG));
}

TEST_F(SignIn, WhatNoClientSendsIsReportedAndRefused)
{
    TestPlayer anna = player();
    anna.enter();
    expectsFaults = true;
    EXPECT_EQ(anna.refusal(MsgCode::CITY_GET_RESOURCE), "SYSTEM_BUSY") << "a member is missing";
    EXPECT_EQ(anna.refusal(MsgCode::CITY_GET_RESOURCE, JsonWriter().member("index", "x")), "SYSTEM_BUSY");
    EXPECT_EQ(anna.refusal(MsgCode::ROLE_FOOD_UPDATE), "SYSTEM_BUSY") << "only the realm says that";
    EXPECT_TRUE(anna.isConnected());
    anna.sendText("[]");
    EXPECT_FALSE(anna.isConnected());
}

} // namespace
