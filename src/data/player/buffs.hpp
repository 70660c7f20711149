// The buffs that work for the lord just now.
#pragma once

#include "data/config/buffs.hpp"
#include "data/end_time.hpp"

struct RunningBuff
{
    BuffId id;
    EndTime countDown;
};

struct BuffsPart
{
    std::vector<RunningBuff> list; // in the server's order
};
