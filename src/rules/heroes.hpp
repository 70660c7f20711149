// What a hero is worth at a level and stage. The realm fights with the numbers that the client shows.
#pragma once

#include "data/config/heroes.hpp"

struct HeroAttributes
{
    std::int64_t attack = 0;
    std::int64_t defense = 0;
    std::int64_t hp = 0;

    friend bool operator==(const HeroAttributes&, const HeroAttributes&) = default;
};

// nullptr for a stage without a row: it costs and adds nothing.
[[nodiscard]] const HeroStageRow* getStageAttribute(const Config& config, HeroId hero, int stage);
// All 0 for a hero without a row.
[[nodiscard]] HeroAttributes getAttribute(const Config& config, HeroId hero, int level, int stage);
[[nodiscard]] std::int64_t getPower(const HeroAttributes& hero);
