// The phone tells when building, training or research is over, also while the game sleeps.
#pragma once

#include "data/config/notices.hpp"

namespace settings {

enum PushKind : int // rows of PushRow
{
    TRAINNING_COMPLETED = 1,
    BUILDING_COMPLETED = 2,
    RESEARCH_COMPLETED = 3
};

// Whether the lord wants those of that switch's type. None, until the server has told his choice.
[[nodiscard]] bool isOpened(int type);

} // namespace settings
