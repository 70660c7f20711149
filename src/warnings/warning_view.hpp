// The list of the marches that are on their way to the lord's city and land.
#pragma once

namespace warnings {

void openWarningView();

struct WarningsClosed // the player has seen them
{};

} // namespace warnings
