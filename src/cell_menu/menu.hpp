// The menu around a tapped tile: its title above, what it holds at the left, what can be done at the right.
// It shows the tile as it was at that moment; touches beside its parts reach the map.
#pragma once

#include "cell_menu/buttons.hpp"
#include "kit/screen.hpp"

namespace cell_menu {

class MapOptMenuLayer : public Screen
{
public:
    // `middle`: of the tile, on the stage.
    MapOptMenuLayer(const Facts& facts, Vec2 middle);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void showTitle(const Facts& facts);
    void showPanel(const Facts& facts);
    void showButtons(const Facts& facts);
    void addButton(const CellAction& action, std::string_view caption, bool likeliest);
    void adjust(const Facts& facts, Vec2 middle);

    const Tile cp_;
};

// In place of the one that is open. The first fort, city-state and event are explained instead.
void initOptMenu(Tile tile, Vec2 middle, bool fortRank = false);
void hideOptMenu();

} // namespace cell_menu
