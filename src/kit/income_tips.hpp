// Tips that tell what has come in, and what land brings its lord.
#pragma once

#include "data/income_kinds.hpp"

#include <string>
#include <vector>

struct IncomeEntry // something that land brings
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
