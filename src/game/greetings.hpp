// How each people sounds.
#pragma once

#include "data/ids.hpp"
#include "game/sound.hpp"

// An effect; empty for a people that has none.
[[nodiscard]] inline std::string_view greetingOf(CountryId country)
{
    constexpr std::string_view PEOPLES[] = {MUSIC_EFFECT_N_EUROPE, MUSIC_EFFECT_W_EUROPE, MUSIC_EFFECT_ARAB,
                                            MUSIC_EFFECT_ASIAN, MUSIC_EFFECT_AMERICA};
    const std::int64_t place = country.number() - 1;
    return place >= 0 && place < std::ssize(PEOPLES) ? PEOPLES[place] : "";
}
