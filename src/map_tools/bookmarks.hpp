// Tiles that the player wants to find again. The device keeps them for each account, with the names that he
// has given to them and to his other places.
#pragma once

#include "model/map.hpp"

namespace map_tools {

inline constexpr int PLAIN_BOOKMARK = 1; // a kind of place, beside the types of points

// A line of the bookmarks' panel.
struct MarkedPlace
{
    Tile tile;
    std::string name;
    int types = PLAIN_BOOKMARK;
    std::string picture = "icon/bookmark";
    std::optional<bool> ep{}; // where the heroes' task is given or done: whether its reward waits
    bool isBookmark = false;
};

// All of the shown map.
[[nodiscard]] bool isMarked(Tile tile);
void setMapPoint(Tile tile, std::string name);
void removeMapPoint(Tile tile);
// The heroes' task and its city-states, the lord's strongholds, then the bookmarks from the newest on.
[[nodiscard]] std::vector<MarkedPlace> markedPlaces();
// False if a bookmark has that name already.
[[nodiscard]] bool renameMapPoint(const MarkedPlace& place, std::string_view name);
// As much as a name may have: eight letters, or four wide ones.
[[nodiscard]] std::string cutString(std::string_view name);

void showSignLayer();

} // namespace map_tools
