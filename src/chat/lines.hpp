// How a line of the chat reads and looks.
#pragma once

#include "kit/form.hpp"
#include "kit/rich_markup.hpp"
#include "model/chat.hpp"

namespace chat {

// In the colours of its bubble. The first place that it names is a link, where a tap `leads` there.
[[nodiscard]] std::vector<MarkupRun> wordsOf(const MsgData& line, bool leads = true);
[[nodiscard]] std::optional<Tile> placeIn(const MsgData& line);
// Whether the player has typed it, or shared it.
[[nodiscard]] bool isMySelf(const MsgData& line);

// Fills a chatLine or chatOwnLine, which becomes as high as its words need.
void showLine(Node& row, const MsgData& line, bool leads);
void showAge(const Form& row, const MsgData& line);

} // namespace chat
