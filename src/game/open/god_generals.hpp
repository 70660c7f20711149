// The battles of the god-generals.
#pragma once

#include "kit/opener.hpp"
#include "net/ids.hpp"

// The team that one of the lord's marches waits or fights in.
inline constinit Opener<MarchId> openGodGeneralTeam;
