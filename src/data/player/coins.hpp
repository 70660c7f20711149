// What shops take besides diamonds and prestige, as last told. Screens read it through game/shops.hpp.
#pragma once

#include <cstdint>

struct CoinsPart
{
    std::int64_t gongxian = 0;     // contribution to the alliance
    bool gongxianIsTold = false;   // some servers do so only with the research
    std::int64_t silverCoin = 0;   // of the sea war
    std::int64_t sacredEmblem = 0; // of the god-generals' battle
    std::int64_t moonCake = 0;     // of the mid-autumn festival
    std::int64_t heroSoul = 0;
    std::int64_t drawCardIntegrall = 0; // points for recruiting heroes
};
