// A lord on the world map, with the forts and the throne in his reach.
#pragma once

#include "data/config/map.hpp"
#include "kit/screen.hpp"
#include "world/world_view.hpp"

#include "tests/play/game.hpp"

inline constexpr Tile HARROWGATE{150, 750}; // the fort of the first god-general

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

// As a finger does it: the server is asked before the menu opens.
inline void tapThrone(Game& game)
{
    game.session();
    closeScreens();
    pWorldMap()->lookMapAt(THRONE_POINT);
    game.pass(2s);
    closeScreens();
    bool taken = false;
    session().signals.raise(TileTapped{THRONE_POINT, taken});
    game.pass(1500ms);
}
