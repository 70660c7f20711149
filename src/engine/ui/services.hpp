// What the widgets need of the game around them. One for each thread, as the running frame sets it.
#pragma once

#include "engine/io/browser.hpp"

#include <functional>
#include <string>

struct UiServices
{
    // The text behind a key of a layout.
    std::function<std::string(std::string_view key)> text;
    // A widget was tapped: plays its sound.
    std::function<void(std::string_view sound)> sound;
    // Opens an address; by default in the system's browser.
    std::function<bool(std::string_view address)> browser = openInBrowser;
    // Shows the address where no browser does.
    std::function<void(std::string_view address)> withoutBrowser;
    // Layouts come with their sample texts and rows: for their authors, never for players.
    bool samples = false;
};
[[nodiscard]] UiServices& uiServices();

// A page from the web, shown in one way or the other. Nothing happens for what is no address.
void openPage(std::string_view address);
