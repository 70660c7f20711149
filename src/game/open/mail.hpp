// The lord's mail.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> openMailView;
