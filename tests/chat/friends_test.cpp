#include "data/player/platform.hpp"
#include "game/open/chat.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

struct Phone : NativeSide
{
    std::optional<std::string> call(std::string_view method, std::string_view json) override
    {
        if (method != "gameMakeFriend")
            return std::nullopt;
        friends.push_back(Json::parse(json).value()["fopenid"].toText());
        return "";
    }
    std::vector<std::string> friends;
};

class ChatFriends : public KitTest
{
protected:
    void tapThrough(std::initializer_list<std::string_view> names)
    {
        for (const std::string_view name : names) {
            pass(500ms);
            ASSERT_EQ(tap(name), "");
        }
    }
    Phone phone_;
};

TEST_F(ChatFriends, TheQQEditionAsksForAFriendshipOnceInTwentySeconds)
{
    profile_.platform = Platform::Android;
    profile_.QGSDK_INTEGRATION = true;
    std::destroy_at(&bridge_);
    std::construct_at(
        &bridge_, clock_,
        NativeBridge::Build{.platform = Platform::Android, .bundleId = "durevudezozeZivovIzuvuzid"}, &phone_);
    connect();
    say(MsgCode::WORLD_CHAT_INFO,
        JsonWriter().member("uid", 7).member("content", "hi").member("openId", "bo"));
    showWeChat();
    tapThrough({"Button_item", "Image_23", "btn_cancel"}); // not bound yet
    session().user.get<PlatformPart>().QQ_OpenId = "ann";
    tapThrough({"Image_23", "Button_item", "Image_23"});
    EXPECT_EQ(phone_.friends, std::vector<std::string>{"bo"});
    pass(20s);
    tapThrough({"Image_23"});
    EXPECT_EQ(phone_.friends.size(), 2u);
    closeScreens();
}

} // namespace
