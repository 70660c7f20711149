/*
 * Loads build profiles through a SearchPath, some from res and some written into a folder of the
 * test's own, and checks what loadProfile makes of them. A failed load gives back something false
 * and leaves its reason in the string handed in, so the tests print that string or compare it. The
 * middle test needs no files: it fills in a BuildProfile by hand and sees which address
 * addressInTheClear objects to.
 */
#include "data/profile.hpp"
#include "tests/test_folder.hpp"

#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

#include <gtest/gtest.h>

TEST(Profile, TheGamesProfilesAreSound)
{
    // The path is relative, so the test has to run from the directory that holds res.
    const SearchPath files({std::filesystem::path("res")});
    std::string problem;
    const auto desktop = loadProfile(files, "desktop", &problem);
    ASSERT_TRUE(desktop) << problem;
    EXPECT_TRUE(desktop->MULTI_LANGUAGE_VERSION());
    EXPECT_FALSE(desktop->isChannelPackage());
    EXPECT_EQ(desktop->getBOUNDID(), "zoxComQkDezeroZiveveVizuz");

    const auto phone = loadProfile(files, "phone", &problem);
    ASSERT_TRUE(phone) << problem;
    EXPECT_EQ(phone->platform, Platform::Android);

    const auto channel = loadProfile(files, "channel", &problem);
    ASSERT_TRUE(channel) << problem;
    EXPECT_EQ(channel->CHANNEL_MARK, ChannelType::CHANNEL_TYPE_TALVEK);
    EXPECT_EQ(channel->languages, std::vector<std::string>{"hans"});
}

TEST(Profile, NoServerHearsSecretsInTheClear)
{
    // Pointers to members let the same body run for four address fields, and a fresh BuildProfile
    // per round keeps one field from answering for another.
    for (const auto server : {&BuildProfile::http_ip, &BuildProfile::IAP_URL, &BuildProfile::WEXIN_IAP_URL,
                              &BuildProfile::translateUrl}) {
        BuildProfile build;
        EXPECT_EQ(build.addressInTheClear(), "");
        build.*server = "http://shop.example.com/pay";
        EXPECT_EQ(build.addressInTheClear(), build.*server);
        build.plainAddresses = true;
        EXPECT_EQ(build.addressInTheClear(), "");
        build.plainAddresses = false;
        // Plain http to the loopback address passes even while plainAddresses is false.
        for (const char* const good : {"https://shop.example.com", "http://127.0.0.1:4000"}) {
            build.*server = good;
            EXPECT_EQ(build.addressInTheClear(), "");
        }
    }
}

TEST(Profile, AMistakeIsNamedAndNotPlayedWith)
{
    const TestFolder folder("profile");
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"({"platfrom": "ios"})", "profile/own.json: there is no platfrom"},
        {R"({"platform": "toaster"})", "profile/own.json: platform can't be \"toaster\""},
        {R"({"languages": []})", "profile/own.json: languages is empty"},
    };
    std::string problem;
    // The cases overwrite the same own.json, so the file holds a single mistake at a time.
    for (const auto& [text, expected] : cases) {
        ASSERT_TRUE(writeFile(folder / "profile" / "own.json", text));
        EXPECT_FALSE(loadProfile(SearchPath({folder}), "own", &problem));
        EXPECT_EQ(problem, expected);
    }
    EXPECT_FALSE(loadProfile(SearchPath({folder / "profile"}), "../own", &problem));
}
