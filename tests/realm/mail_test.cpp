#include "data/share.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

class RealmMail : public RealmFixture
{
protected:
    static Json mailsOf(TestPlayer& lord, int tab, bool onlyNew = false)
    {
        return lord.ask(MsgCode::ROLE_MAIL_INFO,
                        JsonWriter().member("type", tab).member("isNew", int(onlyNew)))["list"];
    }
    static JsonWriter uidOf(const Json& mail) { return JsonWriter().member("uid", mail["uid"]); }
};

TEST_F(RealmMail, ItemsAreCollectedOnceAndOnlyByWhomTheyAreFor)
{
    TestPlayer ann = newLord("mail 2 9008:40,9001:5; mail 2 9008:2; mail 2"), bob = newLord();
    const std::int64_t before = realm::owned(inRealm(ann), DIAMOND_GET);
    EXPECT_EQ(ann.last(MsgCode::ROLE_MAIL_NEW)["list"].dump(), "[[7,3]]");
    const Json first = mailsOf(ann, 2).at(0);
    EXPECT_EQ(first["item"].dump(), "[[9008,40],[9001,5]]");

    EXPECT_NE(bob.refusal(MsgCode::ROLE_MAIL_GET_ITEM, uidOf(first)), "");
    EXPECT_EQ(ann.refusal(MsgCode::ROLE_MAIL_GET_ITEM, uidOf(first)), "");
    ann.ask(MsgCode::ROLE_MAIL_GET, uidOf(first));
    EXPECT_NE(ann.refusal(MsgCode::ROLE_MAIL_GET_ITEM, uidOf(first)), "");
    EXPECT_EQ(ann.ask(MsgCode::SYSTEM_READALL)["uisd"].size(), 1u);
    EXPECT_EQ(ann.ask(MsgCode::SYSTEM_READALL)["uisd"].size(), 0u);
    EXPECT_EQ(realm::owned(inRealm(ann), DIAMOND_GET), before + 42);
    EXPECT_EQ(mailsOf(ann, 2, true).size(), 1u);
}

TEST_F(RealmMail, OldMailsMakeRoomUnlessTheyHoldSomething)
{
    TestPlayer ann = newLord("mail 1 9008:40; mail 11");
    for (int i = 0; i < 200; ++i)
        setUp(ann, "mail 2");
    const Json mails = mailsOf(ann, 2);
    EXPECT_EQ(mails.size(), 201u);
    EXPECT_EQ(mails.at(0)["content"]["id"].toInt(), 1);
}

TEST_F(RealmMail, LettersAndSharesKeepToLengthAndPace)
{
    TestPlayer ann = newLord(), bob = newLord("raid-report 1 1 Cart");
    const std::string to = realm::nameOf(inRealm(bob));
    const auto letter = [](const std::vector<std::string>& names, std::size_t title, std::size_t text) {
        return JsonWriter()
            .member("names", names)
            .member("title", std::string(title, 't'))
            .member("content", std::string(text, 'x'));
    };
    EXPECT_EQ(ann.refusal(MsgCode::CHAT_MAIL, letter({to}, 1, 10'000)), "CHAT_TOO_LONG");
    EXPECT_EQ(ann.refusal(MsgCode::CHAT_MAIL, letter({to, to}, 1, 1)), "MAIL_TOO_MANY");
    EXPECT_EQ(ann.ask(MsgCode::CHAT_MAIL, letter({to}, 10'000, 200))["alertId"].toInt(), 559);
    EXPECT_EQ(ann.refusal(MsgCode::CHAT_MAIL, letter({to}, 1, 1)), "MAIL_TOO_FAST");
    EXPECT_LT(mailsOf(bob, 1).at(0)["title"].toText().size(), 100u);

    const auto share = [&](const Share& what) {
        return ann.refusal(MsgCode::SEND_SHARE_INFO, JsonWriter()
                                                         .member("type", 1)
                                                         .member("content", written(what))
                                                         .member("noticeId", int(kindOf(what)))
                                                         .member("name", to));
    };
    const Json raid = mailsOf(bob, 3).at(0);
    EXPECT_EQ(ann.refusal(MsgCode::ROLE_MAIL_CARAVAN_REPORT, uidOf(raid)), "MAIL_GONE");
    EXPECT_EQ(share(SharedReport{"a", "b", MailId(raid["uid"].toInt())}), "MAIL_GONE");
    EXPECT_EQ(share(SharedCity{{1, 2}, std::string(10'000, 'n')}), "");
    EXPECT_EQ(share(SharedLand{{1, 2}}), "SHARE_TOO_FAST");
    EXPECT_LT(mailsOf(bob, 1).at(1)["content"].dump().size(), 200u);
}

} // namespace
