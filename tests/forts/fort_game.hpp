// A lord on the world map, with the forts in his reach.
#pragma once

#include "kit/screen.hpp"
#include "world/world_view.hpp"

#include "tests/play/game.hpp"

inline void goToMap(Game& game)
{
    game.pass(2s);
    game.session();
    closeScreens(); // those of a new level
    game.tapThrough({"battleBtn/Button_open"});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
}

// The first fort is explained before its menu opens.
inline void openMenuOf(Game& game, Tile tile)
{
    game.session();
    closeScreens();
    pWorldMap()->lookMapAt(tile);
    game.pass(2s);
    for (int tries = 0; tries < 2 && !game.shows("cellName"); ++tries) {
        closeScreens();
        pWorldMap()->doClickEvent(tile);
        game.pass(1500ms);
    }
}
