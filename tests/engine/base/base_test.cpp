#include "engine/base/geometry.hpp"
#include "engine/base/json.hpp"
#include "engine/base/log.hpp"
#include "engine/base/scoped.hpp"
#include "engine/base/signals.hpp"
#include "engine/base/text.hpp"
#include "engine/base/weak.hpp"
#include "tests/expected_log.hpp"

#include <gtest/gtest.h>

TEST(Text, DamagedUtf8ReadsAsReplacementsAndGoesOn)
{
    EXPECT_EQ(countCharacters("Größe 城 🏰"), 9u);
    const std::pair<std::string_view, std::u32string_view> cases[] = {
        {"a\xFF"
         "b",
         U"a\xFFFD"
         "b"},                                   // no such byte
        {"\xE5\x9F", U"\xFFFD\xFFFD"},           // cut off
        {"\xC0\x80", U"\xFFFD\xFFFD"},           // written longer than needed
        {"\xED\xA0\x80", U"\xFFFD\xFFFD\xFFFD"}, // half of a pair
    };
    for (const auto& [bytes, points] : cases)
        EXPECT_EQ(fromUtf8(bytes), points);
    EXPECT_EQ(toUtf8(fromUtf8("Größe 城 🏰")), "Größe 城 🏰");
}

TEST(Log, WhatAServerSaysIsOnePlainLine)
{
    const ExpectedLog heard("refused");
    logInfo("refused \x1b]52;c;QQ==\a\nerror: forged\x7f \xC2\x9B" "2J Größe 城");
    EXPECT_EQ(heard.lines(), std::vector<std::string>{"refused  ]52;c;QQ==  error: forged  \xC2 2J Größe 城"});
}

TEST(Json, ReadsWhatServersSendInTheirManyWays)
{
    const Json json = *Json::parse(R"({"n":"12","d":2.9,"b":1,"t":7,"none":null,"list":[1,"2",3.5],
                                      "table":{"1":"a","2":"b"},"huge":1e300,"deep":{"x":{"y":"z"}}})");
    EXPECT_EQ(json["n"].toInt(), 12);
    EXPECT_EQ(json["d"].toInt(), 2);
    EXPECT_TRUE(json["b"].toBool());
    EXPECT_EQ(json["t"].toText(), "7");
    EXPECT_FALSE(json.has("none"));
    EXPECT_EQ(json["missing"]["below"].toInt(5), 5);
    EXPECT_EQ(json["huge"].toInt(-1), -1);
    EXPECT_EQ(json["table"].at(1).toText(), "b");
    double sum = 0;
    for (const Json value : json["list"])
        sum += value.toNumber();
    EXPECT_EQ(sum, 6.5);
}

TEST(Json, AListReadsAsATableWithTheKeysFromOne)
{
    const auto keysAndValues = [](std::string_view text) {
        std::string all;
        for (const auto& [key, value] : Json::parse(text)->members())
            all += concat(key, '=', value.toText(), ' ');
        return all;
    };
    EXPECT_EQ(keysAndValues(R"(["a",null,"c"])"), "1=a 3=c ");
    EXPECT_EQ(keysAndValues(R"({"1":"a","2":null,"3":"c"})"), "1=a 3=c ");
}

TEST(Json, ATextThatEndsWithinACharacterSpoilsNoMessage)
{
    const std::optional<Json> json = Json::parse("{\"name\":\"Gr\xC3\",\"id\":7}");
    ASSERT_TRUE(json);
    EXPECT_EQ((*json)["name"].toText(), "Gr\xEF\xBF\xBD");
    EXPECT_EQ((*json)["id"].toInt(), 7);
}

TEST(Json, FractionsReadWithoutExponentAndNoise)
{
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"200000.0", "200000"},         {"1e20", "100000000000000000000"},
        {"0.30000000000000004", "0.3"}, {"-0.0", "0"},
        {"0.00002", "0.00002"},         {"12.5", "12.5"}};
    for (const auto& [written, shown] : cases)
        EXPECT_EQ(Json::parse(written)->toText(), shown);
}

TEST(Json, TellsWhereABrokenTextBreaks)
{
    std::string problem;
    EXPECT_FALSE(Json::parse("{\"a\":1,\n\"b\":}", &problem));
    EXPECT_NE(problem.find("line 2"), problem.npos) << problem;
    EXPECT_FALSE(Json::parse(""));
    EXPECT_FALSE(Json::parse("{} {}"));
    EXPECT_FALSE(Json::parse(std::string(100'000, '[')));
}

TEST(Json, AViewOutlivesTheRoot)
{
    Json inner;
    {
        const Json root = *Json::parse(R"({"a":{"b":"still here"}})");
        inner = root["a"]["b"];
    }
    EXPECT_EQ(inner.toText(), "still here");
}

TEST(JsonWriter, WritesWhatTheReaderReads)
{
    const std::string text = JsonWriter()
                                 .member("name", "\"quoted\"\n\xE5\x9F\x8E")
                                 .member("list", std::vector<int>{1, 2})
                                 .member("inner", JsonWriter().member("half", 0.5).member("yes", true))
                                 .text();
    const Json json = *Json::parse(text);
    EXPECT_EQ(json["name"].toText(), "\"quoted\"\n\xE5\x9F\x8E");
    EXPECT_EQ(json["list"].at(1).toInt(), 2);
    EXPECT_EQ(json["inner"]["half"].toNumber(), 0.5);
    EXPECT_TRUE(json["inner"]["yes"].toBool());
}

TEST(Transform, InverseUndoesIt)
{
    const Transform transform{0.5f, 1, -2, 3, 40, -7};
    const Vec2 there = transform({11, -5});
    EXPECT_NEAR(distance(transform.inverse()(there), {11, -5}), 0, 1e-4);
    EXPECT_EQ((Transform{0, 0, 0, 1, 5, 5}.inverse()), Transform{});
}

TEST(Weak, KnowsWhenItsObjectIsGone)
{
    struct Thing : Tracked
    {
        int value = 3;
    };
    auto thing = std::make_unique<Thing>();
    const Weak<Thing> handle = thing.get();
    EXPECT_EQ(handle->value, 3);
    thing.reset();
    EXPECT_FALSE(handle);
}

TEST(Scoped, EndsOnceHoweverItIsMoved)
{
    int ended = 0;
    {
        Scoped first([&] { ++ended; });
        Scoped second = std::move(first);
        first.reset();
        EXPECT_EQ(ended, 0);
        second = Scoped([&] { ended += 10; });
        EXPECT_EQ(ended, 1);
    }
    EXPECT_EQ(ended, 11);
}

TEST(Signals, AListenerMayHoldOthers)
{
    Signal<> signal;
    int heard = 0;
    auto held = std::make_shared<std::vector<Scoped>>();
    Scoped holder = signal.add([held] {});
    for (int i = 0; i < 3; ++i)
        held->push_back(signal.add([&heard] { ++heard; }));
    held.reset();
    holder.reset();
    signal.call();
    EXPECT_EQ(heard, 0);
}

TEST(Signals, ReachWhoListenedAtTheBeginningEvenWhenOneFails)
{
    const ExpectedLog failed("a listener failed: on purpose");
    struct Rain
    {
        int drops;
    };
    Signals signals;
    std::vector<int> heard;
    Scoped second;
    Scoped later;
    const Scoped failing = signals.on<Rain>([](const Rain&) { throw std::runtime_error("on purpose"); });
    const Scoped first = signals.on<Rain>([&](const Rain& rain) {
        heard.push_back(rain.drops);
        second.reset();
        if (!later)
            later = signals.on<Rain>([&](const Rain&) { heard.push_back(100); });
    });
    second = signals.on<Rain>([&](const Rain&) { heard.push_back(-1); });
    signals.raise(Rain{1});
    EXPECT_EQ(heard, std::vector{1});
    signals.raise(Rain{2});
    EXPECT_EQ(heard, (std::vector{1, 2, 100}));
}
