// A page that tells of today asks anew when the server's day ends (getEventTimeMark), also after the game has
// slept.
#pragma once

#include "kit/owner.hpp"

Started whenDayTurns(Owner& owner, std::function<void()> call);
