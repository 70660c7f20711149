#include "data/config/buildings.hpp"
#include "data/settings_keys.hpp"
#include "engine/ui/controls.hpp"
#include "engine/ui/services.hpp"
#include "game/open/backpack.hpp"
#include "game/open/profile_ways.hpp"
#include "game/option_ids.hpp"
#include "game/sound.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "net/msg/troops.hpp"
#include "tests/play/phone.hpp"
#include "tests/settings/steps.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::string offered(Game& game, std::initializer_list<std::string_view> entries)
{
    std::string shown;
    for (const std::string_view entry : entries)
        if (isActive(game, concat("Button_", entry)))
            shown += concat(entry, ' ');
    return shown;
}

TEST(SettingsHub, TheMusicStaysOffInAnotherLanguage)
{
    Game game(NO_PRESET);
    openSettings(game);
    game.tapThrough({"Button_BG", "Button_Language", "button_OK", "settingView/Button_close"});
    closeScreens();
    EXPECT_FALSE(session().device.settings.get(keys::selectedLanguage))
        << "the language in use was confirmed";

    changeLanguage(game, "hans");
    EXPECT_FALSE(musicIsOn());
    EXPECT_TRUE(effectsAreOn());
    openSettings(game);
    EXPECT_TRUE(game.says("实名验证"));
    EXPECT_FALSE(game.stage().scene().find<CheckBox>("Button_BG")->checked());
}

TEST(SettingsHub, EachBuildOffersItsOwnEntries)
{
    struct Edition
    {
        int channel;
        bool inReview;
        std::vector<std::string> languages;
        std::string_view hub, help;
    };
    const Edition editions[] = {{0,
                                 false,
                                 {"en", "de"},
                                 "acount GameSetting msg Language ",
                                 "account notice community FAQ contactUs "},
                                {4000, false, {"en"}, "acount GameSetting msg ", "account notice FAQ "},
                                {4000, true, {"en"}, "GameSetting ", "notice FAQ "},
                                {7000, true, {"en"}, "acount GameSetting ", "notice FAQ "}};
    PlaysOnPhone phone(Platform::Android);
    Game game(NO_PRESET);
    auto& build = const_cast<BuildProfile&>(session().device.profile);
    for (const Edition& edition : editions) {
        build.CHANNEL_MARK = ChannelType(edition.channel / 1000);
        phone.answers["onGetChannelType"] = concat(edition.channel);
        build.ANDROID_CHANNEL_IN_REVIEW_STATE = edition.inReview;
        build.languages = edition.languages;
        openSettingView();
        game.pass(1s);
        EXPECT_EQ(offered(game, {"acount", "GameSetting", "msg", "Invite", "Language", "Certification"}),
                  edition.hub);
        openHelpCenter();
        game.pass(1s);
        EXPECT_EQ(offered(game, {"account", "notice", "community", "FAQ", "contactUs"}), edition.help);
    }
}

TEST(SettingsHub, TheQualityIsKeptAtOnceAndAsksForARestart)
{
    Game game(NO_PRESET);
    openSettings(game);
    game.tapThrough({"Button_GameSetting", "Panel_selectCell2/Button_effect",
                     "Panel_selectCell1/Button_effect", "btn_cancel"});
    EXPECT_TRUE(session().device.settings.get(keys::userMapScrollEffect));
    EXPECT_FALSE(session().device.settings.get(keys::userHighQuality));
    game.tapThrough({"Panel_selectCell1/Button_effect", "btn_ok"});
    game.wait("Button_begin");
    EXPECT_TRUE(session().device.settings.get(keys::userHighQuality));
}

TEST(HelpCentre, ItAnswersByTopicAndOpensOnlyWebLinks)
{
    Game game(NO_PRESET);
    game.tapThrough({"userInfoBtn", "Button_help", "Button_FAQ"});
    EXPECT_TRUE(game.says("Why has a building stopped?"));
    EXPECT_FALSE(game.says("Real names"));
    game.tapThrough({"Cell_FQAType3/Button_choose"});
    EXPECT_TRUE(game.says("What are forts for?"));
    EXPECT_FALSE(game.says("Why has a building stopped?"));
    game.tapThrough({"FAQView/Button_close", "Button_community"});
    EXPECT_TRUE(game.says("Nothing here yet"));

    const Scoped links = game.network().serve(
        "127.0.0.1:4000",
        {.get =
             [](std::string_view) {
                 return HttpReply{
                     200,
                     R"({"facebook": "", "twitter": "file:///bin/sh", "youtube": "https://example.org/v"})"};
             },
         .accept = {}});
    std::vector<std::string> opened;
    uiServices().browser = [&opened](std::string_view link) { return !opened.emplace_back(link).empty(); };
    game.tapThrough({"Button_community", "Button_youtube"});
    EXPECT_EQ(offered(game, {"facebook", "twitter", "youtube"}), "youtube ");
    EXPECT_THAT(opened, ElementsAre("https://example.org/v"));
    uiServices().browser = openInBrowser;
}

class Notifications : public testing::Test
{
protected:
    // How long it takes.
    Millis beginBuilding(std::string_view type = BUILDING_TYPE_CENTER)
    {
        plot_ = game_.plotOf(type);
        game_.openOption(plot_, "upgrade");
        game_.tapThrough({"optBtn_lvup"});
        return left();
    }
    Millis left() { return game_.user().city.buildingDateLine.at(plot_).end.left(game_.stage().clock()); }

    PlaysOnPhone phone_{Platform::Android};
    Game game_{"town"};
    PlotId plot_; // where the builders are
};

TEST_F(Notifications, ThePhoneAnnouncesABuildingAtItsNewTimeWhileTheGameSleeps)
{
    const Millis planned = beginBuilding();
    game_.setUp("give 1104");
    openSpeedUp(plot_);
    game_.tapThrough({"Button_use", "btn_ok"});
    ASSERT_LT(left(), planned - 50min);
    game_.comeBack(left() - 1min); // a start takes all back, and the sign-in brings them again
    EXPECT_THAT(phone_.announced, IsEmpty());
    game_.restart(left() + 6s);
    EXPECT_THAT(phone_.announced, ElementsAre("Building finished"));
}

TEST_F(Notifications, AShipIsAnnouncedLikeSoldiers)
{
    game_.openOption(BUILDING_TYPE_DOCK, "buildingship");
    game_.tapThrough({"btn_train"});
    game_.restart(5h);
    EXPECT_THAT(phone_.announced, ElementsAre("Reinforcements ready"));
}

TEST_F(Notifications, TrainingAndResearchAreAnnouncedWhenTheyEnd)
{
    const PlotId barracks = game_.plotOf(BUILDING_TYPE_BARRACK),
                 college = game_.plotOf(BUILDING_TYPE_COLLEGE);
    const auto expectAtTheEnd = [this](PlotId plot, std::string_view title) {
        const Millis rest = workAt(plot).end.left(game_.stage().clock());
        ASSERT_GT(rest, 0s);
        const Millis end = game_.stage().clock().elapsed() + rest;
        phone_.advance(end);
        EXPECT_THAT(phone_.announced, IsEmpty());
        phone_.advance(end + 6s);
        EXPECT_THAT(std::exchange(phone_.announced, {}), ElementsAre(title));
    };
    game_.openOption(barracks, BTN_TRAIN);
    game_.tapThrough({"btn_train"});
    expectAtTheEnd(barracks, "Reinforcements ready");
    game_.setUp("tech 1 5");
    session().send(msg::techUpLevel(TechnologyId(1), 6, college));
    game_.pass(1s);
    expectAtTheEnd(college, "Research finished");
}

TEST_F(Notifications, WhatIsOverOrSwitchedOffIsNotAnnounced)
{
    const Millis planned = beginBuilding();
    game_.setUp("finish");
    game_.comeBack(planned + 1min);

    openSettings(game_);
    game_.tapThrough(
        {"Button_msg", "Panel_selectCell2/Button_effect", "notificationSelectView/Button_close"});
    game_.comeBack();
    game_.restart(beginBuilding(BUILDING_TYPE_BARRACK) + 1min);
    EXPECT_THAT(phone_.announced, IsEmpty());
}

} // namespace
