// The words of what a player has shared. Names in it are never markup.
#pragma once

#include "data/share.hpp"
#include "kit/rich_markup.hpp"

// In colours for parchment, with pictures.
[[nodiscard]] std::vector<MarkupRun> formatShareRichTextString(const Share& share);
[[nodiscard]] std::string plainShareText(const Share& share);
