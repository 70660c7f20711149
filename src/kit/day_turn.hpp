// Whatever tells of today asks anew when the server's day ends, also after the game has slept.
//
//     whenDayTurns(*this, [this] { send(msg::dailyPackInit()); });
#pragma once

#include "kit/owner.hpp"

Started whenDayTurns(Owner& owner, std::function<void()> call);
