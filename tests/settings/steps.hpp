#pragma once

#include "engine/ui/button.hpp"
#include "tests/play/game.hpp"

inline void openSettings(Game& game)
{
    game.tapThrough({"userInfoBtn", "Button_setting"});
}

// From the city, by way of the login screen, into the city again.
inline void changeLanguage(Game& game, std::string_view code)
{
    openSettings(game);
    game.tapThrough(
        {"Button_Language", concat("Cell_", code, "/Button_choose"), "button_OK", "Button_begin"});
    game.wait("buildBtn/Button_open", 60s);
}

inline bool isActive(Game& game, std::string_view button)
{
    return game.shows(button) && game.stage().scene().find<Button>(button)->enabled();
}

// The login server's answer to whoever asks.
inline Json askPage(Game& game, std::string_view url)
{
    return game.world().handlers().get(url.substr(url.find("/g-uc"))).json();
}
