// The help behind a screen's question mark. Its texts are rows of the table `informationTips`.
//
//     onClick("Button_help", [] { showHelp(HELP_HEROES); });
#pragma once

#include "data/ids.hpp"

#include <string>

using HelpId = Id<struct HelpRow>;
inline constexpr HelpId HELP_FORTS{1};
inline constexpr HelpId HELP_HEROES{6};
inline constexpr HelpId HELP_GOD_BATTLE{7}; // has the title "Rules"
inline constexpr HelpId HELP_SEA_WAR{10};
inline constexpr HelpId HELP_CROSS_SERVER{12};

void showHelp(HelpId help);
[[nodiscard]] std::string helpText(HelpId help);

// Tables of help write a line break as the four signs \r\n.
[[nodiscard]] std::string withLineBreaks(std::string text);
