// The rules of a war, above a row of what can be won in it.
#pragma once

#include "kit/help.hpp"

#include <string_view>
#include <vector>

inline constexpr HelpId HELP_SEA_WAR_REWARDS{11};

void showRuleAndReward(std::string_view title, HelpId rules, const std::vector<ItemId>& rewards);
