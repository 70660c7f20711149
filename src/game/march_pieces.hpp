// What the expedition screen and the editor of its presets both show.
#pragma once

#include "rules/marches.hpp"

#include <span>

class Node;

// <use layout="heroSlot"/>. An empty one shows a plus while there is a hero to put in.
void showHeroSlot(Node& slot, HeroId hero, bool canFill);
// <use layout="marchParade"/>: the best of each line that goes along.
void showParade(Node& parade, const SoldierCounts& soldiers);
// What soldiers and heroes strike with, as one short number.
[[nodiscard]] std::string attackFigure(const SoldierCounts& soldiers, std::span<const HeroId> heroes);
[[nodiscard]] std::int64_t getHerosAttack(std::span<const HeroId> heroes);
// Of the lord's heroes in these slots.
[[nodiscard]] Properties skillsOf(std::span<const HeroId> heroes, ItemId pet = {});
