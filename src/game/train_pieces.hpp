// What all screens that train soldiers have in common.
#pragma once

#include "data/config/troops.hpp"
#include "kit/form.hpp"

// Fills a Node_trainItem, but for its Text_lock.
void showTrainItem(const Form& cell, const SoldierRow& kind, bool isOpen, bool isChosen);
// As many as the lord can pay for, up to `most`, and at least one.
[[nodiscard]] std::int64_t affordable(const SoldierRow& soldier, std::int64_t most);
