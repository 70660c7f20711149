#include "data/config/constants.hpp"
#include "data/settings_keys.hpp"
#include "engine/io/script.hpp"
#include "game/hot_fixes.hpp"
#include "tests/kit/kit_test.hpp"

#include <sodium.h>

namespace {

template<std::size_t SIZE>
std::string hex(const std::array<unsigned char, SIZE>& bytes)
{
    std::array<char, 2 * SIZE + 1> text{};
    return sodium_bin2hex(text.data(), text.size(), bytes.data(), SIZE);
}

class HotFixes : public KitTest
{
protected:
    HotFixes()
    {
        std::array<unsigned char, crypto_sign_PUBLICKEYBYTES> open{};
        crypto_sign_keypair(open.data(), secret_.data());
        profile_.hotFixKey = hex(open);
        session_->device.settings.set(keys::userDefaultVersion, "2.9");
    }
    [[nodiscard]] std::string sign(const std::string& fixes,
                                   std::string_view whom = "-- zoxComQkDezeroZiveveVizuz 2.9 17") const
    {
        const std::string text = concat(whom, '\n', fixes);
        std::array<unsigned char, crypto_sign_BYTES> mark{};
        crypto_sign_detached(mark.data(), nullptr, reinterpret_cast<const unsigned char*>(text.data()),
                             text.size(), secret_.data());
        return concat("-- signature ", hex(mark), '\n', text);
    }
    // What diamonds for a second of building cost.
    [[nodiscard]] double price() const
    {
        return getXresPrice(session_->config, ConstKey::CK_BUILD_TIME_COST, 1);
    }

    std::array<unsigned char, crypto_sign_SECRETKEYBYTES> secret_{};
};

TEST_F(HotFixes, OnlyASignedTextChangesAPrice)
{
    const ExpectedLog forged("the hot fixes are not signed");
    const double before = price();
    const std::string fix = "set('const', 1, 'data', '999:7')";
    std::string damaged = sign(fix);
    damaged.back() = ' ';
    for (const std::string& text : {fix, concat("-- signature 00\n", fix), damaged, std::string()}) {
        setHotFixes(text);
        excuteHotFix(HotFixSection::MAIN);
        EXPECT_EQ(price(), before) << text;
    }
    setHotFixes(sign(fix));
    EXPECT_EQ(price(), before);
    excuteHotFix(HotFixSection::MAIN);
    EXPECT_EQ(price(), 7);
}

TEST_F(HotFixes, AreForOneBuildAndNeverOlderThanTheLast)
{
    const ExpectedLog refused("for another build, or older");
    const std::pair<std::string_view, bool> cases[] = {
        {"-- zoxComQkDezeroZiveveVizuz 2.9 17", true},   {"-- zoxComQkDezeroZiveveVizuz 2.9 16", false},
        {"-- zoxComQkDezeroZiveveVizuz 2.9 17", true},   {"-- zoxComQkDezeroZiveveVizuz_q 2.9 18", false},
        {"-- zoxComQkDezeroZiveveVizuz 2.8 18", false},  {"-- zoxComQkDezeroZiveveVizuz 2.9", false},
        {"-- zoxComQkDezeroZiveveVizuz 2.9 18", true},   {"-- zoxComQkDezeroZiveveVizuz 2.9 17", false}};
    for (int cost = 1; const auto& [whom, runs] : cases) {
        setHotFixes(sign(concat("set('const', 1, 'data', '999:", ++cost, "')"), whom));
        excuteHotFix(HotFixSection::MAIN);
        EXPECT_EQ(price() == cost, runs) << whom;
    }
}

TEST_F(HotFixes, EachSectionRunsOnceAtItsTime)
{
    const std::string mark = "--@-----------------------------@";
    setHotFixes(
        sign(concat("set('const', 1, 'data', '999:3') text('USE_LEVEL', 'a\\nb')\n", mark,
                    "\nset('const', 2, 'data', get('const', 1, 'data'))\n", mark, "\nerror('never')")));
    excuteHotFix(HotFixSection::MAIN);
    EXPECT_EQ(tr("USE_LEVEL"), "a\nb");
    excuteHotFix(HotFixSection::CITY);
    EXPECT_EQ(price(), 3); // the later section changes the same table
    EXPECT_EQ(getXresPrice(session_->config, ConstKey::CK_TRAIN_TIME_COST, 1), 3);
    setTexts(Texts::load("en"));
    excuteHotFix(HotFixSection::MAIN);
    EXPECT_NE(tr("USE_LEVEL"), "a\nb");

    const std::string cheaper = "set('const', 1, 'data', '999:2')";
    for (const auto& [text, expected] : {std::pair(concat(mark, cheaper), 3.), // the first section ends it
                                         std::pair(concat('\n', mark, cheaper), 2.)}) {
        setHotFixes(sign(text));
        excuteHotFix(HotFixSection::CITY);
        EXPECT_EQ(price(), expected) << text;
    }
}

TEST_F(HotFixes, WhatFailsChangesNothing)
{
    const ExpectedLog refused("a hot fix changes nothing");
    const ExpectedLog damaged("config/const");
    const double before = price();
    for (const char* const failure :
         {"error('no')", "while true do end", "syntax", "set('const', 1, 'data', 'no price')",
          "set('const', 99999, 'data', 1)", "set('../const', 1, 'data', 1)",
          "local t = 'x' while true do t = t .. t end"}) {
        setHotFixes(sign(concat("set('const', 1, 'data', '999:7') ", failure)));
        excuteHotFix(HotFixSection::MAIN);
        EXPECT_EQ(price(), before) << failure;
    }
}

TEST(Script, ReachesNothingButWhatItIsGiven)
{
    std::string seen;
    const std::vector<ScriptFunction> functions{{"tell", [&](const auto& arguments) {
                                                     seen += arguments[0];
                                                     return std::nullopt;
                                                 }}};
    EXPECT_TRUE(runScript("for name in pairs(_ENV) do tell(name .. ' ') end", functions, nullptr));
    for (const char* const closed : {"os", "io", "load", "require", "pcall", "debug", "_G", "setmetatable"}) {
        EXPECT_EQ(seen.find(concat(closed, ' ')), seen.npos) << closed;
        EXPECT_FALSE(runScript(concat(closed, ".x()"), functions, nullptr)) << closed;
    }
    EXPECT_FALSE(runScript("('x'):rep(9)", functions, nullptr));
    EXPECT_FALSE(runScript("\x1bLua", functions, nullptr));
}

} // namespace
