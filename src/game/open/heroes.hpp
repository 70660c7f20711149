// The lord's heroes.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> showServantInfoView;
