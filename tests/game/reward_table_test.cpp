#include "game/reward_table.hpp"

#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "tests/play/game.hpp"

TEST(RewardTable, ShowsRanksThatAServerWritesAsAListOrByNumber)
{
    Game game;
    game.enterCity();
    constexpr std::string_view FIRST = R"({"bg":1,"ed":1,"rw":[[9001,5]]})",
                               OTHERS = R"({"bg":2,"ed":9,"rw":[]})";
    for (const std::string& award :
         {concat('[', FIRST, ',', OTHERS, ']'), concat(R"({"2":)", OTHERS, R"(,"1":)", FIRST, '}')}) {
        game.relay().answer(MsgCode::CROSS_SEVER_REWARD, MsgCode::CROSS_SEVER_REWARD,
                            concat(R"({"type":11,"award":)", award, '}'));
        showRewardTable(MUMBOCOMINGREWARDS);
        game.pass(1s);
        const std::string rows = game.text("Panel_table");
        EXPECT_LT(rows.find('1'), rows.find("2-9")) << rows;
        closeScreens();
        game.pass(1s);
    }
}
