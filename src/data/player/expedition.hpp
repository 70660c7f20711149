// What one expedition leaves for the next.
#pragma once

struct ExpeditionPart
{
    bool isLoginNoAllianceTips = true; // the lord without an alliance is still to be warned
};
