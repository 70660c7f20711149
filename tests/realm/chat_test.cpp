#include "data/texts.hpp"
#include "net/codes.hpp"
#include "realm/chat/chat.hpp"
#include "realm/god_generals/battle.hpp"
#include "realm/language.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/reports.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using RealmChat = RealmFixture;

JsonWriter words(std::string_view text)
{
    return JsonWriter().member("c", text);
}

TEST_F(RealmChat, LengthPaceAndMembershipAreCheckedHere)
{
    TestPlayer ann = newLord("diamonds 15");
    const auto trumpet = [](int type, std::size_t length) {
        return JsonWriter().member("type", type).member("content", std::string(length, 'x'));
    };
    const std::tuple<MsgCode, JsonWriter, std::string_view> cases[] = {
        {MsgCode::WORLD_CHAT_INFO, words(std::string(251, 'x')), "CHAT_TOO_LONG"},
        {MsgCode::WORLD_CHAT_INFO, words("  "), "CHAT_EMPTY"},
        {MsgCode::WORLD_CHAT_INFO, words(std::string(250, 'x')), ""},
        {MsgCode::WORLD_CHAT_INFO, words("again"), "CHAT_TOO_FAST"},
        {MsgCode::FAMLIY_CHAT_INFO, words("hello"), "NOT_FAMILY_CHAT"},
        {MsgCode::CROSS_CHAT_TRUMPET, trumpet(1, 151), "CHAT_TOO_LONG"},
        {MsgCode::CROSS_CHAT_TRUMPET, trumpet(4, 1), "ITEM_NOT_ENOUGH"},
        {MsgCode::CROSS_CHAT_TRUMPET, trumpet(1, 150), ""},
        {MsgCode::CROSS_CHAT_TRUMPET, trumpet(1, 1), "CHAT_TOO_FAST"}};
    for (const auto& [code, content, refusal] : cases)
        EXPECT_EQ(ann.refusal(code, content), refusal) << content.text();
    pass(10s);
    EXPECT_EQ(ann.refusal(MsgCode::WORLD_CHAT_INFO, words("again")), "");
    pass(50s);
    EXPECT_EQ(ann.refusal(MsgCode::CROSS_CHAT_TRUMPET, trumpet(1, 1)), "GEM_NOT_ENOUGH");
}

TEST_F(RealmChat, AnAlliancesLinesStayWithinItAndOnlyTheNewestAreKept)
{
    TestPlayer ann = newLord("preset town; alliance Oak"), bo = newLord("preset town; alliance Elm");
    for (int line = 1; line <= 40; ++line) {
        pass(1s);
        ASSERT_EQ(ann.refusal(MsgCode::FAMLIY_CHAT_INFO, words(concat(line))), "");
    }
    EXPECT_EQ(ann.refusal(MsgCode::FAMLIY_CHAT_INFO, words("flood")), "CHAT_TOO_FAST");
    EXPECT_FALSE(bo.has(MsgCode::FAMLIY_CHAT_INFO));
    EXPECT_EQ(bo.ask(MsgCode::GET_CHAT_RECORD)["familyList"].size(), 0u);
    const Json record = ann.ask(MsgCode::GET_CHAT_RECORD);
    ASSERT_EQ(record["familyList"].size(), 31u);
    EXPECT_EQ(record["familyList"].at(0)["content"].at(0).toText(), "10");
    EXPECT_EQ(record["worldList"].at(1)["content"].at(1).toText(), "Elm"); // the news of its founding
}

TEST_F(RealmChat, EverybodyHearsOfABeastFromAChest)
{
    TestPlayer ann = newLord(), bo = newLord();
    const auto find = [&](war::HaulReport::Kind kind, ItemId item) {
        const Place place{homeOf(inRealm(ann))};
        bo.forgetHeard();
        EXPECT_EQ(attempt([&] {
                      war::report(&war::HearsOfWar::haul, *world,
                                  war::HaulReport{ann.id(), place, kind, MapEventId(610), {{item, 1}}});
                  }),
                  "");
        return bo.last(MsgCode::ROLE_NOTICE)["txt"].at(1).toText();
    };
    EXPECT_EQ(find(war::HaulReport::Found, ItemId(1192)), "1192");
    EXPECT_EQ(find(war::HaulReport::Found, ItemId(1104)), "");
    EXPECT_EQ(find(war::HaulReport::Gathered, ItemId(1192)), "");
}

TEST_F(RealmChat, OnlyAlliancesHearOfTheGodGeneralsBattle)
{
    TestPlayer ann = newLord("alliance Oak"), bo = newLord();
    attempt([&] { chat::broadcast(*world, NoticeId(806), {"A", "0", "1"}, god_battle::mayTakePart); });
    EXPECT_EQ(ann.last(MsgCode::ROLE_NOTICE)["id"].toInt(), 806);
    EXPECT_FALSE(bo.has(MsgCode::ROLE_NOTICE));
}

TEST_F(RealmChat, WhatIsSaidOnTheCrossServerStaysThere)
{
    TestPlayer ann = newLord("preset cross; cross-join");
    ASSERT_FALSE(world->act(ann.id(), MsgCode::CAMOP_CHAT_INFO, words("Our camp"), realm::Link::Cross));
    ASSERT_FALSE(world->act(ann.id(), MsgCode::CROSS_CHAT_INFO, words("All camps"), realm::Link::Cross));
    EXPECT_FALSE(ann.has(MsgCode::CAMOP_CHAT_INFO) || ann.has(MsgCode::CROSS_CHAT_INFO));
    EXPECT_EQ(ann.ask(MsgCode::GET_CHAT_RECORD).dump().find(" camp"), std::string::npos);
}

TEST_F(RealmChat, NeighboursHaveSpokenWelcomeAndAnswer)
{
    TestPlayer ann = newLord("preset ally");
    const std::string name = ann.last(MsgCode::ROLE_INFO)["name"].toText();
    EXPECT_EQ(ann.ask(MsgCode::GET_CHAT_RECORD)["worldList"].size(), 4u);
    ann.ask(MsgCode::WORLD_CHAT_INFO, words("Hello"));
    for (int second = 0; second < 60; ++second)
        pass(1s);
    const Json record = ann.ask(MsgCode::GET_CHAT_RECORD);
    for (const char* const channel : {"worldList", "familyList"}) {
        bool named = false;
        for (const Json line : record[channel])
            named = named || line["content"].dump().find(name) != std::string::npos;
        EXPECT_TRUE(named) << record[channel].dump();
    }
}

TEST_F(RealmChat, EachListenerReadsTheNeighboursInHisOwnLanguage)
{
    TestPlayer ann = newLord("preset ally"), bo = newLord();
    for (const auto& [lord, language] : {std::pair{&ann, "hans"}, {&bo, "de"}})
        readIn(*lord, language);
    ann.ask(MsgCode::WORLD_CHAT_INFO, words("\x01 \"Hello"));
    ASSERT_EQ(world->setUp(ann.id(), "chatter 8"), "");
    const auto isChinese = [](std::string_view text) {
        return std::ranges::any_of(fromUtf8(text), [](char32_t c) { return c >= 0x4E00; });
    };
    EXPECT_TRUE(isChinese(ann.last(MsgCode::WORLD_CHAT_INFO)["content"].toText()));
    EXPECT_FALSE(isChinese(bo.last(MsgCode::WORLD_CHAT_INFO)["content"].toText()));
    for (TestPlayer* const reader : {&ann, &bo}) { // so does who reads it later
        const Json lines = reader->ask(MsgCode::GET_CHAT_RECORD)["worldList"];
        EXPECT_EQ(isChinese(lines.at(lines.size() - 1)["content"].toText()), reader == &ann);
        EXPECT_NE(lines.dump().find("\\\"Hello"), std::string::npos)
            << "a sign that nobody can see does no harm";
    }
}

TEST_F(RealmChat, NothingThatIsTypedIsTakenForTheRealmsOwnWords)
{
    TestPlayer ann = newLord();
    readIn(ann, "de");
    for (const char* const typed :
         {R"(\u0001)", R"(\u0001Militia\u0001)", "\x01Militia\x01", R"({"inEachLanguage":["Militia"]})",
          R"({\"inEachLanguage\":["Militia"]})"}) {
        pass(10s);
        EXPECT_EQ(ann.ask(MsgCode::WORLD_CHAT_INFO, words(typed))["content"].toText(), typed);
    }
    EXPECT_EQ(ann.ask(MsgCode::GET_CHAT_RECORD)["worldList"].at(4)["content"].toText(),
              R"({\"inEachLanguage\":["Militia"]})");
}

TEST_F(RealmChat, NeighboursDoNotRepeatThemselvesWithinTwoHours)
{
    TestPlayer ann = newLord("preset ally");
    for (int minute = 0; minute < 120; ++minute)
        pass(1min);
    const Json record = ann.ask(MsgCode::GET_CHAT_RECORD);
    for (const char* const channel : {"worldList", "familyList"}) {
        std::set<std::string> said;
        for (const Json line : record[channel])
            EXPECT_TRUE(said.insert(line["content"].dump()).second) << line.dump();
        EXPECT_GT(said.size(), 1u);
    }
}

} // namespace
