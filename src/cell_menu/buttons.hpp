// Which buttons a tile has, and how they look.
#pragma once

#include "cell_menu/facts.hpp"

namespace cell_menu {

// In their order, each with the key of its caption; an empty one where it has its usual caption.
using Buttons = std::map<CellButton, std::string_view>;

// Whether or not a feature has brought their actions yet.
[[nodiscard]] Buttons initOptBtns(const Facts& facts);

struct ButtonLook
{
    CellButton button;
    std::string_view name; // of its widget
    std::string_view icon;
    std::string_view caption; // a text's key
    int weight = 0;           // of those in the column, the weightiest is gold
};
[[nodiscard]] const ButtonLook& lookOf(CellButton button);

[[nodiscard]] constexpr bool standsInColumn(CellButton button)
{
    return button < CellButton::Sign;
}

} // namespace cell_menu
