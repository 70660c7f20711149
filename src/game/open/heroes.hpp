// The lord's heroes.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> showServantInfoView;
// Where heroes are summoned.
inline constinit Opener<> openDrawCard;
