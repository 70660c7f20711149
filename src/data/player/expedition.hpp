// What one expedition leaves for the next.
#pragma once

#include "data/ids.hpp"

struct ExpeditionPart
{
    ItemId dressPetId;
    bool isLoginNoAllianceTips = true; // the lord without an alliance is still to be warned
};
