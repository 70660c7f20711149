#include "pictures.hpp"

#include "engine/draw/label.hpp"

namespace {

using testing::Test;

struct BreakCase
{
    std::string_view text;
    Wrap wrap;
    float width; // in widths of "0000"
    float firstWidth;
    std::vector<std::string_view> lines;
};

TEST(Text, BreaksWhereItMay)
{
    const TextStyle style{.font = Font::Number};
    const float unit = measureText("0000", style).width;
    const BreakCase cases[]{
        {"0000 0000 0000", Wrap::Words, 2.5f, 2.5f, {"0000 0000", "0000"}},
        {"0000 0000 0000", Wrap::Words, 2.5f, 0.5f, {"", "0000 0000", "0000"}},
        {"00000000", Wrap::Words, 1, 1, {"0000", "0000"}},
        {"00 000000", Wrap::Anywhere, 1.1f, 1.1f, {"00 00", "0000"}},
        {"0000 0000 0000", Wrap::Never, 1, 1, {"0000 0000 0000"}},
        {"0\r\n\n0\r0", Wrap::Words, 1, 1, {"0", "", "0", "0"}},
        {"0000 ", Wrap::Words, 2, 2, {"0000 "}}, // more may follow on the same line
        {"", Wrap::Words, 1, 1, {""}},
        {"000 Lv. 20", Wrap::Words, 1.6f, 1.6f, {"000", "Lv. 20"}},  // an abbreviation stays with its number
        {"Lv. 20", Wrap::Words, 0.8f, 0.8f, {"Lv.", "20"}},          // where there is room
        {"000 aa-aa", Wrap::Words, 1.6f, 1.6f, {"000", "aa-aa"}},    // a word isn't parted at its hyphen
        {"aaaa-aaaa", Wrap::Words, 1.4f, 1.4f, {"aaaa-", "aaaa"}},   // unless it must be
        {"城市中，心", Wrap::Words, 1.4f, 1.4f, {"城市", "中，心"}}, // no line begins with a comma
    };
    for (const BreakCase& each : cases) {
        std::vector<std::string_view> lines;
        for (const TextLine& line : breakText(
                 each.text, style, {.width = unit * each.width, .wrap = each.wrap}, unit * each.firstWidth))
            lines.push_back(line.text);
        EXPECT_EQ(lines, each.lines) << each.text;
    }
}

TEST(Text, WithoutAnEndDoesntHoldUpTheGame)
{
    const std::string endless(3'000'000, 'a');
    EXPECT_EQ(measureText(endless, {}), measureText(endless.substr(0, endless.size() / 2), {}));
}

TEST(Text, RunsInItsOwnDirection)
{
    const TextStyle style;
    // Each cursor place of the text, from the left.
    const auto cursors = [&](std::string_view text, std::initializer_list<std::size_t> bytes) {
        std::vector<std::size_t> order(bytes);
        std::ranges::sort(order, {}, [&](std::size_t byte) { return cursorOffset(text, style, byte); });
        return order;
    };
    EXPECT_EQ(cursors("abc", {0, 1, 2, 3}), (std::vector<std::size_t>{0, 1, 2, 3}));
    EXPECT_EQ(cursors("שלום", {0, 2, 4, 6}), (std::vector<std::size_t>{6, 4, 2, 0}));
    // "ab", two Hebrew letters to its right in their own order, then "cd".
    EXPECT_EQ(cursors("ab של cd", {0, 1, 3, 5, 8, 9}), (std::vector<std::size_t>{0, 1, 5, 3, 8, 9}));
    EXPECT_EQ(byteAt("abc", style, -5), 0);
    EXPECT_EQ(byteAt("שלום", style, 0), 8);
    EXPECT_EQ(byteAt("Äb", style, measureText("Ä", style).width), 2) << "never inside a character";
}

TEST(Text, HasFontsForWhatPlayersWrite)
{
    const TextStyle style;
    // A character that no font has is as wide as the box that stands for it.
    const float box = measureText("\U0010FFFD", style).width;
    for (const std::string_view text : {"Ж", "ệ", "中", "ש", "م", "ก", "अ", "😀", "한", "あ"})
        EXPECT_NE(measureText(text, style).width, box) << text;
    const float emoji = measureText("😀", style).width;
    for (const std::string_view one : {"👍🏽", "1️⃣", "❤️", "👨‍👩‍👧", "🇩🇪"})
        EXPECT_NEAR(measureText(one, style).width, emoji, 0.1f) << one;
    EXPECT_NEAR(measureText("a\tb", style).width, measureText("a b", style).width, 1) << "no box for a tab";
}

TEST(Text, CountdownsStandStill)
{
    const TextStyle style{.font = Font::Number};
    EXPECT_EQ(measureText("11:11:11", style).width, measureText("00:48:20", style).width);
}

TEST(Text, LinesOfNamesAndCentredOnesAreOfSimilarLength)
{
    const TextStyle style{.font = Font::Number};
    const float three = measureText("0000 0000 0000", style).width;
    Label label("0000 0000 0000 0000", style);
    label.setBox({three + 1, 100});
    EXPECT_GE(label.textSize().width, three);
    label.setMaxLines(2);
    EXPECT_LT(label.textSize().width, three * 0.8f);
    label.setMaxLines(0);
    label.setAlign(Align::Middle, Align::Middle);
    EXPECT_LT(label.textSize().width, three * 0.8f);
    EXPECT_FLOAT_EQ(label.textSize().height, 2 * lineHeight(style));
    label.setText("aaaaa-aaaaa aaa");
    label.setBox({measureText("aaaaa-aaaaa", style).width + 1, 100});
    EXPECT_FLOAT_EQ(label.textSize().width, measureText("aaaaa-aaaaa", style).width) << "no word is parted";
}

TEST(Text, ALabelFollowsItsTextOrItsBox)
{
    Label label("Gold");
    const Size small = label.size();
    label.setText("Gold and stone");
    EXPECT_GT(label.size().width, small.width);

    label.setBox({60, 0}); // as high as it needs
    EXPECT_EQ(label.size().width, 60);
    EXPECT_GE(label.size().height, 2 * small.height);

    label.setSize({80, 30}); // the same as a box
    label.setText("Much more text than such a small box can hold");
    EXPECT_EQ(label.size(), (Size{80, 30}));
    EXPECT_GT(label.textSize().height, 30);
    label.setMaxLines(1);
    EXPECT_LE(label.textSize().height, 30);
    EXPECT_LE(label.textSize().width, 80);

    label.setMaxLines(0);
    label.setText("Much text");
    label.setSmallestSize(12);
    EXPECT_LE(label.textSize().width, 80.5f);
    EXPECT_LE(label.textSize().height, 30.5f);
    const NodePtr twin = label.clone();
    EXPECT_EQ(dynamic_cast<Label&>(*twin).textSize(), label.textSize());
}

using TextPixelTest = DrawTest;

TEST_F(TextPixelTest, IsEquallySharpWhereverItStands)
{
    Label& label =
        at(scene_.make<Label>("Il", TextStyle{.font = Font::Text, .size = 40, .colour = WHITE}), 20, 20);
    const Bitmap before = shot();
    label.setPosition({20.4f, 19.7f});
    EXPECT_EQ(shot().rgba, before.rgba);
}

TEST_F(TextPixelTest, OutlinesLieBelowAndEmojiKeepTheirColours)
{
    at(scene_.make<Label>("😀", TextStyle{.size = 40, .colour = {0, 0, 255}}), 0, 0);
    at(scene_.make<Label>("H",
                          TextStyle{.size = 60, .colour = WHITE, .outline = 3, .outlineColour = {255, 0, 0}}),
       100, 0);
    const Bitmap image = shot();
    const Colour face = pixel(image, 25, 32);
    EXPECT_TRUE(face.r > 200 && face.b < 120) << "yellow";
    int white = 0;
    int red = 0;
    for (int x = 95; x < 160; ++x) {
        const Colour found = pixel(image, x, 30);
        white += found == WHITE ? 1 : 0;
        red += found == Colour{255, 0, 0} ? 1 : 0;
    }
    EXPECT_GE(white, 12) << "two strokes of the letter";
    EXPECT_GE(red, 8) << "their four edges";
}

} // namespace
