#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"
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

} // namespace
