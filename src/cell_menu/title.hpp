// The plate above a tile.
#pragma once

#include "cell_menu/facts.hpp"
#include "data/number_text.hpp"

namespace cell_menu {

struct Title
{
    std::string name{};
    int level = 0;                          // none at 0
    float percent = 100;                    // of its defence, or a boss's health
    std::string defence = percentText(100); // empty where none is shown
};

[[nodiscard]] Title initTitle(const Config& config, const Facts& facts);

} // namespace cell_menu
