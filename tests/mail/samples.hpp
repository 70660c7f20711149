// Mails and reports as any server might send them.
#pragma once

#include "tests/play/receive.hpp"

inline void openTab(Game& game, std::string_view tab)
{
    game.tapThrough({"mailBtn/Button_open", tab});
}

// A rally of Ann and Bo against Cy. Ann's hero is told as in reports of old.
inline constexpr std::string_view RALLY = R"({
    "share": {"x": 12, "y": 34, "rType": 3, "win": 1, "ft": 3, "attacker": "Ann", "defender": "Cy", "acnm": 5},
    "index1": {"food": 500, "itemList": [[9008, 2]],
        "attacker": {"x": 1, "y": 2, "kill": 45, "lose": 3, "disabled": 4, "alive": 900,
                     "property": [["BuildTime", "0.2"], ["Nothing", 1]]},
        "defender": {"x": 12, "y": 34, "kill": 7, "lose": 40, "disabled": 5, "alive": 0, "loseAtkTrap": 6,
                     "property": [["FreeTime", 300]]}},
    "index2": {
        "teamAttacker": [{"name": "Ann", "army": [[101, 400, 1, 10, 2], [5001, 1, 0, 5, 0, 3, 20, 101]]},
                         {"name": "Bo", "army": [[201, 500, 2, 30, 2], [8102, 1, 0, 0, 0, 1, 9]]}],
        "teamDefneder": [{"name": "Cy", "army": [[99999, 0, 40, 7, 5]]}]}})";
