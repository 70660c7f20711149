// Short messages that need no answer. They float up in the middle of the scene, one after the other, and
// fade.
#pragma once

#include "data/income_kinds.hpp"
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
struct IncomeEntry // something that land brings its lord
{
    [[nodiscard]] bool isHourly() const { return kind && kind->way == IncomeKind::Collect; }
    [[nodiscard]] std::string rate() const; // "0.5%", "120/h"

    const IncomeKind* kind = nullptr; // none for another property of the lord
    std::string name;
    std::string amount; // "0.5%", "120"
};
[[nodiscard]] std::vector<IncomeEntry>
initIncomeTipsData(const std::vector<std::pair<std::string, double>>& land);

void showIncomeTips(const Stock& received);
// First the output, then what is collected.
void showIncomeTips(const std::vector<IncomeEntry>& land);
