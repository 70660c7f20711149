/*
 * Tests the way from a text file's lines to the words a player reads. Texts parses a language
 * together with its English fallback, setTexts makes it the one that tr and errorText consult, and
 * formatText and fitAlertMsg put values into the result. Since setTexts replaces shared state, a
 * test that uses tr sets its own texts first. The last tests read the game's own files and compare
 * them with constants from the rules.
 */
#include "data/texts.hpp"

#include "data/language_style.hpp"
#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "rules/alliance.hpp"
#include "rules/gear.hpp"
#include "rules/land.hpp"
#include "rules/shield.hpp"
#include "rules/troops.hpp"
#include "tests/expected_log.hpp"

#include <gtest/gtest.h>

namespace {

TEST(Texts, PlaceholdersTakeTheirValues)
{
    // Without values the text comes back untouched. Otherwise a surplus value is dropped and a
    // placeholder without a value stays as written. %d cuts towards zero, so -2.5 gives -2, but
    // shows a word such as "north" whole. Values are not searched for placeholders in their turn.
    const struct
    {
        std::string_view text;
        std::initializer_list<TextValue> values;
        std::string_view shown;
    } cases[] = {
        {"Ends in: %s", {}, "Ends in: %s"},
        {"Ends in: %s", {""}, "Ends in: "},
        {"%d purchase only", {2.5}, "2 purchase only"},
        {"%d", {-2.5}, "-2"},
        {"%d", {"7.9"}, "7"},
        {"%d", {"north"}, "north"},
        {"%s", {3}, "3"},
        {"%s", {3.0}, "3"},
        {"%s", {2.5}, "2.5"},
        {"%s", {0.1 + 0.2}, "0.3"},
        {"% d and % d", {5, -5}, " 5 and -5"},
        {"% s", {5}, "5"},
        {"%d%% off", {20}, "20% off"},
        {"20% off", {}, "20% off"},
        {"Lv. %d %s", {3, "Farm", "too many"}, "Lv. 3 Farm"},
        {"%2$s %1$d", {3, "Farm"}, "Farm 3"},
        // From configuration and server: what isn't ours is only text.
        {"%n %x %9$s %s %s %", {"a"}, "%n %x %9$s a %s %"},
        {"%s", {"%s%d"}, "%s%d"},
    };
    for (const auto& [text, values, shown] : cases)
        EXPECT_EQ(formatText(text, values), shown) << text;
}

TEST(Texts, ARefusalTakesItsArgumentsByNumber)
{
    const std::string food = "100", wood = "200";
    EXPECT_EQ(fitAlertMsg("Need {2} wood, {1} food", std::vector{food, wood}), "Need 200 wood, 100 food");
    // The numbers count from one. With a single value {2} makes the whole result nullopt, whereas
    // {7} further down is left standing as text.
    EXPECT_EQ(fitAlertMsg("Need {1} food and {2} wood", std::vector{food}), std::nullopt);
    EXPECT_EQ(fitAlertMsg("{1} then {3}, {2}", std::vector{food, wood, wood}), "100 then 200, 200");
    EXPECT_EQ(fitAlertMsg("{} and {x}", {}), "{} and {x}");
    EXPECT_EQ(fitAlertMsg("{1}, {7} left", std::vector{food, wood}), "100, {7} left");
}

TEST(Texts, ALanguageFallsBackToEnglish)
{
    // The first text is German, the second the English fallback. In the files \n stands for a line
    // break and \s for a blank, which is why SOLD ends in two. A second name before the equals
    // sign, like TOO_FAR, is what errorText looks for, and its case matters.
    setTexts(Texts("de", "ENDS = Endet in: %s\nSOLD = Nur %d Mal \\s\n",
                   "# a comment\nENDS = Ends in: %s\nWAIT = Please\\nwait\nCN2_1 TOO_FAR = Too far\n"));
    EXPECT_EQ(tr("ENDS", "1:00"), "Endet in: 1:00");
    EXPECT_EQ(tr("SOLD", 2), "Nur 2 Mal  ");
    EXPECT_EQ(tr("WAIT"), "Please\nwait");
    EXPECT_EQ(tr("CN2_1"), "Too far");
    EXPECT_EQ(errorText("TOO_FAR"), "Too far");
    EXPECT_EQ(errorText("too_far"), std::nullopt);
    // An unknown key shows as a single blank, not as nothing.
    EXPECT_EQ(tr("NO_SUCH_KEY", 5), " ");

    setTexts(Texts("en", "", "ENDS = Ends in: %s"));
    EXPECT_EQ(tr("ENDS", "1:00"), "Ends in: 1:00");
    EXPECT_EQ(errorText("TOO_FAR"), std::nullopt);
}

TEST(Texts, ABrokenLineCostsOnlyItself)
{
    const ExpectedLog second("text/hans.txt:2");
    const ExpectedLog third("text/hans.txt:3");
    const Texts broken("hans", "A = 1\r\nnonsense\n= 2\nB = ends in a \\", "");
    EXPECT_EQ(broken.find("A"), "1");
    EXPECT_EQ(broken.find("B"), "ends in a \\");
}

TEST(Texts, RussianWordsFollowTheirNumber)
{
    // The last digit chooses the form, except that 11 to 14 take the third: 101 gets the first
    // form but 111 the third. A fraction takes the second.
    const std::pair<double, std::string_view> days[] = {
        {0, "дней"},   {1, "день"},   {3, "дня"},    {5, "дней"},  {11, "дней"},
        {14, "дней"},  {21, "день"},  {24, "дня"},   {31, "день"}, {32, "дня"},
        {100, "дней"}, {101, "день"}, {111, "дней"}, {122, "дня"}, {1.5, "дня"}};
    for (const auto& [number, word] : days)
        EXPECT_EQ(formFor(number, "день|дня|дней", styleOf("ru")), word) << number;
}

TEST(Texts, TheGamesOwnFilesAreReadWhole)
{
    const Texts chinese = Texts::load("hans");
    EXPECT_EQ(chinese.find("IMG_PACKAGE_REMAIN"), "剩余: %s!");
    EXPECT_EQ(chinese.findError("PRESTIGE_NOT_ENOUGH"), chinese.find("CN2_10314"));
    EXPECT_EQ(chinese.findError("GROUP_BOSS_HUAN_NOT_HAVE"), chinese.find("CN2_10316"));
    EXPECT_EQ(chinese.find("CN2_10315"), " ");

    const Texts russian = Texts::load("ru");
    // The number is passed first but shown second, which takes numbered placeholders such as %2$s
    // in the Russian text.
    EXPECT_EQ(formatText(russian.find("TID_REQUIRE_LEVEL"), {3, "Ферма"}), "Ферма 3 ур.");
}

TEST(Texts, TheLimitsThatTheyNameAreThoseThatHold)
{
    // Pairs a text with the constant whose value it spells out. Whoever changes one of these
    // constants has to change the text in the eight languages below as well.
    const std::pair<std::string_view, std::int64_t> limits[] = {
        {"TID_TRAIN_NOT_ENOUGH", TRAPS_FROM_LEVEL},
        {"FORTLAYER_NEWADDDESC20", SMITHY_FOR_ENCHANTING},
        {"BUILDINGOBJ_TIPS_PLEVELUP", NEWCOMER_ENDS_AT},
        {"USE_STICK_TIME_TEN", COOLING_COUNT_TIME / 1h},
        {"TCN1_FULLMAX", LONGEST_BASTION_NAME},
        {"ALLIANCE_BEYOND_LEVEL", HIGHEST_JOIN_LEVEL},
        {"ALLIANCE_NAME_GREATER_THREE", SHORTEST_ALLIANCE_NAME}};
    for (const char* const language : {"en", "hans", "de", "fr", "pt", "ru", "tr", "vi"}) {
        const Texts texts = Texts::load(language);
        for (const auto& [key, limit] : limits)
            EXPECT_NE(texts.find(key).find(concat(limit)), std::string::npos) << language << ' ' << key;
    }
}

} // namespace
