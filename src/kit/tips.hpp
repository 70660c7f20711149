// Short messages that need no answer. They float up in the middle of the scene, one after the other, and
// fade.
#pragma once

#include "data/stock.hpp"
#include "rules/properties.hpp"

#include <string>
#include <string_view>
#include <vector>

enum class Tip
{
    White,
    Red,
    Orange // a stroke of luck
};
void showTips(std::string_view text, Tip kind = Tip::White);
// A red one that stays until later tips push it off the screen.
void showErrorMsg(std::string_view text);

// --- Income ---
struct IncomeEntry
{
    std::string_view picture; // none for a property
    std::string name;         // of a property
    double value = 0;
};
// What a cell of the map brings: resources once, shares of output, and properties of the lord.
struct CellIncome
{
    std::vector<IncomeEntry> collect;
    std::vector<IncomeEntry> output;
    std::vector<IncomeEntry> properties;
};
[[nodiscard]] CellIncome initIncomeTipsData(const std::vector<std::pair<std::string, double>>& cell);

void showIncomeTips(const Stock& received);
// First the output, then what was collected.
void showIncomeTips(const CellIncome& cell);
