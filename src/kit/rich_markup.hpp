// Texts of the configuration and of the server bring their own colours, pictures and links:
//
//     <txt0018,ffd34b>You found &<img0000,000000>icon/gold&
//
// An element is kind, two hexadecimal fields and a colour, then its contents up to "&". "#n" begins a line.
// What players write never passes through here: it is filled in after the reading, and stays plain.
#pragma once

#include "data/config/items.hpp"
#include "engine/ui/rich_text.hpp"
#include "kit/map_geometry.hpp"

#include <optional>
#include <span>

struct MarkupRun
{
    enum class Kind
    {
        Text,
        Picture,
        Item,
        Armature
    };
    Kind kind = Kind::Text;
    std::string text; // or a name of a picture or an armature
    float size = 20;  // of a text
    Colour colour = WHITE;
    Vec2 scale{1, 1}; // of a picture or an item cell
    ItemId item{};
    std::optional<std::int64_t> count{}; // of the item
    bool link = false;                   // a text that can be tapped
    std::optional<Tile> place{};         // on the map, where such a text names one
};

// So much is read of a text: a longer one would hold up the game, and nobody could read it.
inline constexpr std::size_t LONGEST_MARKUP = 10'000; // bytes

// A text without any element is one white run.
[[nodiscard]] std::vector<MarkupRun> parseRichText(std::string_view text,
                                                   std::size_t longest = LONGEST_MARKUP);
// A template in its pieces, with `values` between them.
[[nodiscard]] std::vector<MarkupRun> fillRichText(std::span<const std::string> pieces,
                                                  std::span<const std::string> values);
// The first text that names a place, best as "(12,34)", gets a link of that colour there. It stays as
// written: "5,500 wood" may be an amount.
[[nodiscard]] std::vector<MarkupRun> parsePosition(std::vector<MarkupRun> runs, Colour link);
// An invisible sign keeps a name such as "12,34" from passing for a place.
[[nodiscard]] std::string asName(std::string name);
// Markup names no counts: the first item cell gets the first of these, and so on.
void giveCounts(std::span<MarkupRun> runs, const ItemAmounts& counts);
[[nodiscard]] MarkupRun plainRun(std::string_view text, Colour colour = WHITE, float size = 20);
// Without pictures and colours.
[[nodiscard]] std::string plainText(std::span<const MarkupRun> runs);

// Ready for RichText::show. `tap` hears the place of a link, if it names one.
using LinkTap = std::function<void(std::optional<Tile>)>;
[[nodiscard]] std::vector<RichRun> richRuns(std::span<const MarkupRun> runs, const LinkTap& tap = {});

// The colour of a mail's title, from a style such as "color:255,0,0"; white if it names none.
[[nodiscard]] Colour parseMaillExtParam(std::string_view style);
