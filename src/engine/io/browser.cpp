#include "engine/io/browser.hpp"

#include <algorithm>
#include <SDL.h>
#include <string>

bool isWebAddress(std::string_view address)
{
    const auto colon = address.find("://");
    if (colon == address.npos || address.size() == colon + 3)
        return false;
    std::string scheme(address.substr(0, colon));
    std::ranges::transform(scheme, scheme.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return (scheme == "http" || scheme == "https") &&
           std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 127; });
}

bool openInBrowser(std::string_view address)
{
    return isWebAddress(address) && SDL_OpenURL(std::string(address).c_str()) == 0;
}
