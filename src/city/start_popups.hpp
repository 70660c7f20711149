// What pops up by itself when the city's clouds have parted: at most one thing, and each once a day. A
// feature says what its flag opens, and arms it when there is something to show:
//
//     const StartPopup workersGone(&EventPopAction::farmerBuff, [] { open<BuffOverShow>(); });
//     armStartPopup(&EventPopAction::farmerBuff);
#pragma once

#include "data/settings_records.hpp"

struct StartPopup
{
    using Flag = int EventPopAction::*;
    // What was armed may be over when its turn comes: then the next one has it.
    StartPopup(
        Flag flag, void (*open)(), bool (*stillDue)() = [] { return true; });

    Flag flag;
    void (*open)();
    bool (*stillDue)();
};

// What greets a player once in his life. It goes before the others, which follow when it closes.
class FirstPopup
{
public:
    // `open` says whether it has shown anything.
    explicit FirstPopup(bool (*open)());
};

void armStartPopup(StartPopup::Flag flag);
