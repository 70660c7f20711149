/*
 * Feeds argument lists to readOptions and checks both outcomes: a filled Options value for good
 * input, and for bad input an empty result with a one-line message. The helper hides the message
 * string from tests that don't ask for it.
 */
#include "start/options.hpp"

#include <gtest/gtest.h>

namespace {

std::optional<Options> read(std::vector<const char*> arguments, std::string* problem = nullptr)
{
    std::string ignored;
    return readOptions(arguments, problem ? *problem : ignored);
}

TEST(Options, AreReadWithAndWithoutEqualsSign)
{
    const auto options =
        read({"--window", "1560x720", "--shot=first.png", "--headless", "--login", "http://127.0.0.1:4000/"});
    ASSERT_TRUE(options);
    EXPECT_EQ(options->window, (Size{1560, 720}));
    EXPECT_EQ(options->shot, "first.png");
    EXPECT_TRUE(options->headless);
    // The slash at the end of the given address is gone, so a path with its own leading slash can
    // be appended.
    EXPECT_EQ(options->login, "http://127.0.0.1:4000") << "paths follow it";
}

TEST(Options, WrongOnesGiveOneLineThatNamesThem)
{
    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{"--fullscren"}, "--fullscren"},
        {{"--window", "big"}, "WxH"},
        {{"--window"}, "WxH"},
        {{"--window", "0x0"}, "WxH"},
        {{"--shot"}, "FILE"},
        {{"first.png"}, "first.png"},
        {{"--headless=yes"}, "--headless"},
        {{"--language", "latin"}, "hans"},
    };
    for (const auto& [arguments, named] : cases) {
        std::string problem;
        EXPECT_FALSE(read(arguments, &problem)) << arguments[0];
        EXPECT_NE(problem.find(named), problem.npos) << problem;
        EXPECT_EQ(problem.find('\n'), problem.npos);
    }
}

} // namespace
