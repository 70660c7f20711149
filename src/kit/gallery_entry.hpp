// A button on the gallery's page of screens, for what no player's button leads to. A feature declares it in
// the screen's own file:
//
//     const GalleryEntry oldMarket("Old market", [] { open<OldMarket>(sampleWares()); });
//
// `./play --gallery` has the tables and a blank player, but no server. A test opens every entry.
#pragma once

#include <map>
#include <string_view>

class GalleryEntry
{
public:
    using Open = void (*)();
    GalleryEntry(std::string_view title, Open open);

    // By their titles.
    [[nodiscard]] static const std::map<std::string_view, Open>& all();
};
