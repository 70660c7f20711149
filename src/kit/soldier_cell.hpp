// Soldiers wherever they are listed: picture, name, level and number, and a mark on those that the player's
// people is famous for.
//
//     <use layout="soldierCell" name="Panel_soldier"/>          showSoldier(the("Panel_soldier"), id, 1200);
//     <grid name="Panel_army" columns="3" gap="8"/>             showSoldiers(the("Panel_army"), army);
//
// A row with more in it, such as a slider, uses the layout as its left part: <use layout="soldierCell"
// look="bare"/>.
#pragma once

#include "data/config/troops.hpp"

#include <optional>

class Node;

enum class Whose
{
    Own,
    Others // who have bonuses of their own, so that none is marked
};
// Without a count none is shown.
void showSoldier(Node& cell, SoldierId soldier, std::optional<std::int64_t> count = {},
                 Whose whose = Whose::Own);
// Fills a row, column or grid with cells.
void showSoldiers(Node& holder, const std::vector<std::pair<SoldierId, std::int64_t>>& army);

// Whether the player's people is famous for that kind of soldiers, or for this one.
[[nodiscard]] bool isSpecialUnit(SoldierKind bigType);
[[nodiscard]] bool isSpecialUnit(const SoldierRow& soldier);
