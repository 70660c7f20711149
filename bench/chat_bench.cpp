// What a long ranking and a busy chat cost: from the server's message to the end of the frame that shows it.
#include "data/rank_kinds.hpp"
#include "game/open/chat.hpp"
#include "net/codes.hpp"
#include "realm/ranks/ranks.hpp"
#include "screens.hpp"

namespace {

constexpr int RANKED = 300;
constexpr int LINES_A_FRAME = 2; // at 60 frames, 120 a second
constexpr Limit BUSY_CHAT{.milliseconds = 2};

// Both kinds get the same rows under another typeId. What is taken from 9'000'000 falls as uid
// rises, 8,999,999 for lord 1 and 8,999,700 for lord 300, so the rows go out already in falling
// order.
std::string ranking(rankView::Kind kind)
{
    std::vector<JsonWriter> list;
    for (int uid = 1; uid <= RANKED; ++uid)
        list.push_back(JsonWriter().member("item", realm::rankItem(uid, 9'000'000 - uid, concat("Lord", uid),
                                                                   25, 10001020, 812'400 - uid, 7000, 900, 12,
                                                                   613'707, 100 + uid, 700)));
    return frameOf(MsgCode::WORLD_RANK_LIST, JsonWriter().member("typeId", int(kind)).member("list", list));
}

// The number serves as uid, name and date at once, so two lines with different numbers share none
// of these.
std::string chatLine(int number)
{
    JsonWriter line;
    line.member("uid", number).member("name", concat("Lord", number)).member("date", number);
    line.member("familyName", "Oakwardens")
        .member("degree", 4)
        .member("familyFlag", 1)
        .member("faceIcon", 101);
    line.member("content",
                concat("Meet me at ", number, ",455 and bring all the catapults that you can spare"));
    return frameOf(MsgCode::WORLD_CHAT_INFO, line);
}

} // namespace

int main()
{
    const auto window = openQuietWindow();
    if (!window)
        return 1;
    MeasuredScreens game;
    std::printf("\nChat and ranks: from the message to the end of its frame, outside of the GL calls\n");
    for (const auto& [what, kind] : {std::pair{"300 lords by their battles", rankView::PVPSCORE},
                                     std::pair{"300 lords by their plunder", rankView::PLUNDER}}) {
        // Made here, before either lambda runs, so that the answer is a finished text and no JSON
        // is put together while it is given.
        const std::string list = ranking(kind);
        const auto ask = [&game, typeId = kind] {
            game.clear();
            openRankOf(typeId, {});
        };
        measure(what, ask, [&] { game.answer(list); });
    }

    // Counts on through fill and talk alike, so no line comes twice: the first fill says 30 × 2 =
    // 60 lines, and the next talk goes on with 61 and 62.
    int said = 0;
    const auto talk = [&] {
        for (int i = 0; i < LINES_A_FRAME; ++i)
            game.stream.deliver(chatLine(++said));
        game.frames(1);
    };
    game.clear();
    showWeChat();
    const auto fill = [&] {
        for (int frame = 0; frame < 30; ++frame)
            talk();
    };
    measure("the open chat at 120 lines a second, each frame", fill, talk, BUSY_CHAT);
}
