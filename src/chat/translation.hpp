// A typed line in the player's language, by the service that the build names.
#pragma once

#include "kit/owner.hpp"
#include "model/chat.hpp"

namespace chat {

[[nodiscard]] bool offersTranslation(const MsgData& line);

// Turns the line into its translation, or back. The service is asked once for each line.
void translate(Owner& asker, MsgData& line, const std::function<void(const MsgData&)>& turned);

} // namespace chat
