// What turns numbers, times and markup into what players read, and places on the map into tiles.
#include "data/number_text.hpp"
#include "kit/build.hpp"
#include "kit/chance.hpp"
#include "kit/map_geometry.hpp"
#include "kit/pieces.hpp"
#include "kit/rich_markup.hpp"
#include "kit/time_text.hpp"
#include "kit_test.hpp"

#include <cstdlib>
#include <ctime>

namespace {

struct TextsTest : KitTest
{};

void setTimeZone(const char* zone)
{
    setenv("TZ", zone, 1);
}

// "size colour text", one a run.
std::string describe(const std::vector<MarkupRun>& runs)
{
    std::string all;
    for (const MarkupRun& run : runs)
        all += concat(run.kind == MarkupRun::Kind::Text ? "" : "picture ", plainNumber(run.size), ' ',
                      int(run.colour.r), ' ', run.text,
                      run.place ? concat(" at ", run.place->x, ' ', run.place->y) : "", '|');
    return all;
}

} // namespace

// --- Times ---

TEST_F(TextsTest, Durations)
{
    const std::vector<std::pair<Millis, std::string>> clocks{
        {-5s, "00:00:00"},     {59'900ms, "00:00:59"},   {1h, "01:00:00"},
        {86'399s, "23:59:59"}, {90'061s, "1d 01:01:01"}, {123 * 24h, "123d 00:00:00"},
    };
    for (const auto& [time, expected] : clocks)
        EXPECT_EQ(formartSecTime(time), expected);
    const std::vector<std::pair<Millis, std::string>> shortOnes{
        {0s, ""}, {59s, "59s"}, {60s, "1min"}, {90s, "1.5min"}, {1h, "60min"}};
    for (const auto& [time, expected] : shortOnes)
        EXPECT_EQ(SpformartSecTime(time), expected);
    EXPECT_EQ(timeAgo(59min), tr("MAIL_TIME_MIN", 59));
    EXPECT_EQ(timeAgo(47h), "Yesterday");
    EXPECT_EQ(timeAgo(48h), "2 days ago");
    EXPECT_EQ(timeAgo(-5s), "Just now");
}

TEST_F(TextsTest, DatesAreTheDevicesAndDaysTheServers)
{
    const Millis moment = Millis(1'710'000'001'500); // 2024-03-09 16:00:01.5 in Greenwich
    setTimeZone("UTC-2");
    EXPECT_EQ(GetSecTime(moment), "03/09/2024 18:00:02");
    EXPECT_EQ(GetSecRankTime(moment), "03/09/2024 18:00:01");
    EXPECT_EQ(GetSecToHMSTime(moment), "18:00:02");

    const std::pair<const char*, const char*> dates[] = {
        {"hans", "2024/03/09"}, {"de", "09.03.2024"}, {"fr", "09/03/2024"}};
    for (const auto& [language, date] : dates) {
        setTexts(Texts(language, "", ""));
        EXPECT_EQ(GetSecTime_Foundation(moment).first, date);
    }

    EXPECT_EQ(getEventTimeMark(), std::nullopt);
    session_->serverClock.set(moment);
    session_->user.lord.serverTimeOffset = 8h;
    // A device that keeps summer time must not move the server's day.
    for (const char* const zone : {"UTC", "CET-1CEST,M1.1.0,M12.5.0"}) {
        setTimeZone(zone);
        EXPECT_EQ(getServerTime(moment, 8h).hour, 0);
        EXPECT_EQ(getEventTimeMark(), "2024_03_10");
    }
    setTimeZone("UTC");
    EXPECT_EQ(GetSecToHMSTime(moment), "16:00:02") << "who travels reads the time of where he is";
}

// --- Numbers ---

TEST_F(TextsTest, Amounts)
{
    const struct
    {
        std::int64_t number;
        const char *whole, *brief, *inCell;
    } cases[]{
        {0, "0", "0", "0"},
        {9'999, "9,999", "9,999", "9,999"},
        {10'000, "10,000", "10.0 K", "10.0 K"},
        {-12'500, "-12,500", "-12,500", "-12,500"},
        {99'949, "99,949", "99.9 K", "99.9 K"},
        {99'950, "99,950", "100.0 K", "100 K"},
        {862'949, "862,949", "862.9 K", "862 K"},
        {862'950, "862,950", "863.0 K", "863 K"},
        {999'949, "999,949", "999.9 K", "999 K"},
        {999'950, "999,950", "1.0 M", "1.0 M"},
        {1'240'000, "1,240,000", "1.2 M", "1.2 M"},
        {2'500'000'000, "2,500,000,000", "2.5 B", "2.5 B"},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(numberText(each.number), each.whole);
        EXPECT_EQ(shortNumber(each.number), each.brief);
        EXPECT_EQ(cellNumber(each.number), each.inCell);
    }
}

TEST_F(TextsTest, AmountsHaveTheSignsOfTheLanguage)
{
    struct
    {
        const char *language, *whole, *brief, *decimal, *share, *inText;
    } const cases[] = {
        {"en", "2,200", "12.5 K", "-0.5", "7.5%", "1,250 of 1,000.5"},
        {"de", "2.200", "12,5 K", "-0,5", "7,5\u00A0%", "1.250 of 1.000,5"},
        {"ru", "2\u00A0200", "12,5 K", "-0,5", "7,5\u00A0%", "1\u00A0250 of 1\u00A0000,5"},
        {"tr", "2.200", "12,5 K", "-0,5", "%7,5", "1.250 of 1.000,5"},
    };
    for (const auto& each : cases) {
        setTexts(Texts(each.language, "", "SOME = %d of %s"));
        EXPECT_EQ(numberText(2'200), each.whole);
        EXPECT_EQ(shortNumber(12'500), each.brief);
        EXPECT_EQ(decimalText(-0.5), each.decimal);
        EXPECT_EQ(percentText(7.5), each.share);
        EXPECT_EQ(tr("SOME", 1250, 1000.5), each.inText);
    }
    EXPECT_EQ(percentText(-66.667, 2), "-%66,67");
    EXPECT_EQ(tr("SOME", "1250", "1250"), "1250 of 1250") << "coordinates come as texts";
}

TEST_F(TextsTest, WordsFollowTheNumberBeforeThem)
{
    EXPECT_EQ(tr("MSGBOX_DIAMOND_SPEND_WARNING", 1), "Spend 1 diamond?");
    EXPECT_EQ(tr("MSGBOX_DIAMOND_SPEND_WARNING", 21), "Spend 21 diamonds?");
    EXPECT_EQ(formatText("%s {day|days}, %d {hour|hours} {1}", {"1", 0}), "1 day, 0 hours {1}");
    EXPECT_EQ(formatText("%s", {"{a|b}"}), "{a|b}") << "a value is never a format";
    for (const auto& [days, text] : {std::pair{21, "21 день"}, {3, "3 дня"}, {12, "12 дней"}})
        EXPECT_EQ(formatText("%d {день|дня|дней}", {days}), text);
    setTexts(Texts("ru", "", ""));
    EXPECT_EQ(formatText("%d {день|дня|дней}, %s {день|дня|дней}", {1001, 1.5}), "1\u00A0001 день, 1,5 дня");
    setTexts(Texts("fr", "", ""));
    EXPECT_EQ(formatText("%d {jour|jours}, %s {jour|jours}", {0, 2.5}), "0 jour, 2,5 jours");
}

TEST_F(TextsTest, StorePrices)
{
    const std::vector<std::tuple<std::string, double, std::string>> cases{{"￥6.00", 6, "￥"},
                                                                          {"US$4.99", 4.99, "US$"},
                                                                          {"4,99 €", 4.99, "€"},
                                                                          {"1.234,50 €", 1234.5, "€"},
                                                                          {"¥1,200", 1200, "¥"}};
    for (const auto& [text, price, mark] : cases) {
        const auto read = subIAPPrice(text);
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(read->price, price);
        EXPECT_EQ(read->mark, mark);
    }
    EXPECT_FALSE(subIAPPrice("free"));
}

// --- Markup ---

TEST_F(TextsTest, MarkupBecomesRuns)
{
    const std::vector<std::pair<std::string, std::string>> cases{
        {"plain <b>#n& simple", "20 255 plain <b>\n& simple|"},
        {"lost<txt0018,ff0000>red&lost<xxtxt0014,000000>black&", "24 255 red|20 0 black|"},
        {"<txt0014,ff2828ff>the last six digits count&", "20 40 the last six digits count|"},
        {"<txt0118,3ed137>12,5 near (12,34)&", "24 62 12,5 near (12,34) at 12 34|"},
        {"<txt0014,ffffff>one#ntwo&", "20 255 one\ntwo|"},
        {"<img0000,000000>icon/gold&<new0000,ffffff>unknown&", "picture 20 0 icon/gold|"},
        {"<txt0014,ffffff>never closed", "20 255 <txt0014,ffffff>never closed|"},
    };
    for (const auto& [markup, runs] : cases)
        EXPECT_EQ(describe(parseRichText(markup)), runs);
}

TEST_F(TextsTest, TheFirstPlaceInATextIsALinkAndAnAmountIsNone)
{
    const std::vector<std::pair<std::string, std::string>> cases{
        {"Come to 12,345, friends", "20 255 Come to |20 62 12,345 at 12 345|20 255 , friends|"},
        {"12，34 lies behind (0,6)", "20 255 12，34 lies behind |20 62 (0,6) at 0 6|"},
        {"Fort,12，34", "20 255 Fort,|20 62 12，34 at 12 34|"},
        {"5,500 wood for who takes (7,8)", "20 255 5,500 wood for who takes |20 62 (7,8) at 7 8|"},
        {"Selling 5,000 wood", "20 255 Selling 5,000 wood|"},
        {"1,250,345 men, or 12,050", "20 255 1,250,345 men, or 12,050|"},
    };
    for (const auto& [text, runs] : cases)
        EXPECT_EQ(describe(parsePosition({plainRun(text)}, Colour{62, 209, 55})), runs);
}

TEST_F(TextsTest, AnAbsurdTextHoldsNothingUp)
{
    const std::string marks(2'000'000, '<');
    const std::clock_t begun = std::clock(); // what others do meanwhile doesn't count
    static_cast<void>(parseRichText(marks + ">"));
    static_cast<void>(fillRichText(std::vector<std::string>{"", ""}, std::vector{marks}));
    EXPECT_LT(std::clock() - begun, CLOCKS_PER_SEC);
}

TEST_F(TextsTest, WhatPlayersWriteIsNoMarkup)
{
    const std::vector<std::string> pieces{"<txt0014,ffffff>", " shouts: ", "&"};
    const std::vector<std::string> values{"A&<img0000,000000>icon/gold&", "<txt0118,ff0000>(1,2)&"};
    EXPECT_EQ(describe(fillRichText(pieces, values)),
              "20 255 A&<img0000,000000>icon/gold& shouts: <txt0118,ff0000>(1,2)&|");
}

TEST_F(TextsTest, PicturesFromOutsideStayInTheirFolder)
{
    for (const std::string name : {"../settings", "/etc/passwd", "nothing/like/it"})
        EXPECT_TRUE(richRuns(parseRichText("<img0000,000000>" + name + "&")).empty()) << name;
    EXPECT_EQ(richRuns(parseRichText("<img0000,000000>icon/gold&<pet0000,002330>icon/gold&")).size(), 2u);
}

TEST_F(TextsTest, MailTitlesHaveTheirColour)
{
    EXPECT_EQ(parseMaillExtParam("color:1,2,3|size:20|color:4,5,6"), (Colour{4, 5, 6}));
    for (const std::string_view style : {"", "nil", "color:255,0", "size:20"})
        EXPECT_EQ(parseMaillExtParam(style), WHITE);
}

// --- Places ---

TEST_F(TextsTest, TilesAndTheirPlaces)
{
    EXPECT_EQ(getIdByCoord(HOME_GRID, {5, 2}), TileId(2407));
    EXPECT_EQ(converCoordbyId(HOME_GRID, TileId(1'442'400)), (Tile{1200, 1200}));
    EXPECT_EQ(getCoordByFortId(FortId(1'230'456)), (Tile{123, 456}));
    EXPECT_EQ(converDualCrood(SegmentId(24'070'000'017)), std::pair(TileId(17), TileId(2407)));
    EXPECT_EQ(getNearTiles(HOME_GRID, {10, 1195}), std::pair(Tile{0, 1145}, Tile{60, 1200}));
    EXPECT_FALSE(isPointLegal(HOME_GRID, {0, 5}));
    EXPECT_TRUE(isPointLegal(HOME_GRID, {1200, 1}));

    const TilePlaces places{HOME_GRID, {256, 128}};
    for (const Tile tile : {Tile{0, 0}, Tile{1200, 0}, Tile{600, 601}, Tile{0, 1200}})
        EXPECT_EQ(places.convertToTiledCoord(places.convertToScreenCoord(tile)), tile);
    EXPECT_EQ(places.convertToTiledCoord({-9e5, 0}), (Tile{0, 1200}));
    EXPECT_LT(places.converScreenToTiledCoord({-9e5, 0}).x, 0);
}

TEST_F(TextsTest, AnglesAndChance)
{
    EXPECT_NEAR(getAngle({0, 0}, {0, 1}), 90, 0.01);
    EXPECT_NEAR(distance(getNewOriPoint({0, 0}, {100, 0}, 30), {70, 0}), 0, 0.01);
    std::vector<int> numbers = randomArray(5);
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{1, 2, 3, 4, 5}));
    for (int i = 0; i < 100; ++i) {
        EXPECT_LE(distance(randInCircle({5, 5}, 10), {5, 5}), 10.01);
        EXPECT_TRUE((Rect{0, 0, 20, 10}).contains(randInRect({10, 5}, {20, 10})));
        const int drawn = getRandom(3);
        EXPECT_TRUE(drawn >= 1 && drawn <= 3);
    }
}

// --- Channels ---

TEST_F(TextsTest, AnEditionHasItsOwnAddresses)
{
    BuildProfile build;
    build.downUrl = "http://here/zox";
    build.CHANNEL_MARK = ChannelType::CHANNEL_TYPE_NONE;
    EXPECT_EQ(getDownloadUrl(build, "mark", "bundle"), "http://here/zox");
    build.CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    EXPECT_EQ(getDownloadUrl(build, "mark", "bundle"), "http://here/zox_mark");

    EXPECT_EQ(getComplexProductID(build, "org.game", "gems"), "gems");
    build.COMPLEX_PRODUCT_ID = true;
    EXPECT_EQ(getComplexProductID(build, "org.game", "gems"), "org.game_gems");
}
