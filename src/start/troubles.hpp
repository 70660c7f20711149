// What has gone wrong before there was a window, told in the window: nobody who plays reads the terminal.
#pragma once

#include "engine/base/clock.hpp"

#include <optional>
#include <string_view>

// The realm's save was damaged, and now lies aside under that name. The game goes on from a copy of that
// moment, or from nothing.
void tellOfDamagedSave(std::string_view keptAs, std::optional<Millis> copiedAt);
// In place of the login screen. The game ends with the answer.
void tellWhyNothingStarts(std::string_view problem);
