// What the expedition screen shows only for some marches.
#pragma once

#include "expedition/expedition.hpp"
#include "kit/form.hpp"

namespace expedition {

// Opens the counts that the soldiers can carry, and chooses the largest for which the stamina lasts too.
void setArchInfo(const Form& screen, Expedition& march);
// Which count is chosen, and how long it takes.
void showDigs(const Form& screen, const Expedition& march);

// Both ends of a move into a stronghold or out of it, as they will be afterwards.
void setStrongData(const Form& screen, const Expedition& march);

// Without traps.
[[nodiscard]] std::int64_t getCityArmyNum();

} // namespace expedition
