// What pops up by itself when the city's clouds have parted: at most one thing, and each once a day. A
// feature says what its flag opens, and arms it when there is something to show:
//
//     const StartPopup workersGone(&EventPopAction::farmerBuff, [] { open<BuffOverShow>(); });
//     armStartPopup(&EventPopAction::farmerBuff);
#pragma once

#include "data/settings_records.hpp"

class StartPopup
{
public:
    using Flag = int EventPopAction::*;
    StartPopup(Flag flag, void (*open)());
};

// What greets a player once in his life. It goes before the others, which then wait for the next time.
class FirstPopup
{
public:
    // `open` says whether it has shown anything.
    explicit FirstPopup(bool (*open)());
};

void armStartPopup(StartPopup::Flag flag);
