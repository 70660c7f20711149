// Questions about the lord's heroes. All answers follow from the record and the tables.
#pragma once

#include "data/config/heroes.hpp"
#include "data/player/heroes.hpp"

// nullptr for a hero whom the lord doesn't have.
[[nodiscard]] const ServantData* ownHero(HeroId hero);
// The lord's own, or else as he would begin.
[[nodiscard]] ServantData heroAsShown(HeroId hero);
// The best first: by quality, then by power.
[[nodiscard]] std::vector<HeroId> ownHeroes();
[[nodiscard]] std::vector<HeroId> freeHeroes(); // in the same order
// False and 0 for a hero whom the lord doesn't have.
[[nodiscard]] bool isHeroFree(HeroId hero);
[[nodiscard]] std::int64_t powerOfHero(HeroId hero);

// Fragments and the materials of stages: in the backpack, and among the finds of archaeology.
[[nodiscard]] std::int64_t heroMaterialsHeld(ItemId item);
[[nodiscard]] bool hasFragmentsFor(HeroId hero);
// The next stage, or at the highest that one. nullptr for a hero without stages.
[[nodiscard]] const HeroStageRow* stageInView(const ServantData& hero);
// The materials of that stage are there.
[[nodiscard]] bool canUpStep(const ServantData& hero);
// Also it is a higher one, and the hero has its level.
[[nodiscard]] bool canStageUp(const ServantData& hero);

// The first by id; none if there is none.
[[nodiscard]] HeroId getServantWhoCanSummon();
[[nodiscard]] HeroId getServantWhoCanLevelUp();
[[nodiscard]] HeroId getServantWhoCanStageUp();
