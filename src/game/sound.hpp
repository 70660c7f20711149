// Music and sound effects, as far as the player wants to hear them. Buttons sound by themselves.
//
//     playMusic(MUSIC_BACK_CITY);
//     playEffect(MUSIC_EFFECT_CITY_END_STUDY);
#pragma once

#include <string_view>

// Goes round and round until another track comes. While music is off, the track is only remembered.
void playMusic(std::string_view track);
void playEffect(std::string_view sound);
// For what comes again and again, such as taps on a building: the same sound isn't heard twice within two
// seconds.
void playUnlessFresh(std::string_view sound);
// So that the first tap on a building doesn't wait for its sound.
void preloadEffects();

// The player's switches, which the device keeps for the account.
[[nodiscard]] bool musicIsOn();
[[nodiscard]] bool effectsAreOn();
void switchMusic();
void switchEffects();

// --- Tracks ---
inline constexpr std::string_view MUSIC_BACK_LOGIN = "1000_loginmusic";
inline constexpr std::string_view MUSIC_BACK_CITY = "1001_citymusic";
inline constexpr std::string_view MUSIC_BACK_MAP = "1002_mapmusic";

// --- Effects ---
inline constexpr std::string_view MUSIC_EFFECT_BUTTON = "2000";
// How a country greets the player who chooses it.
inline constexpr std::string_view MUSIC_EFFECT_N_EUROPE = "2001";
inline constexpr std::string_view MUSIC_EFFECT_W_EUROPE = "2002";
inline constexpr std::string_view MUSIC_EFFECT_ARAB = "2003";
inline constexpr std::string_view MUSIC_EFFECT_ASIAN = "2004";
inline constexpr std::string_view MUSIC_EFFECT_AMERICA = "2005";
// Buildings, when tapped.
inline constexpr std::string_view MUSIC_EFFECT_CITY_CENTER = "2006";
inline constexpr std::string_view MUSIC_EFFECT_CITY_HOUSE = "2007";
inline constexpr std::string_view MUSIC_EFFECT_CITY_DOOR = "2008";
inline constexpr std::string_view MUSIC_EFFECT_CITY_TOWER = "2009";
inline constexpr std::string_view MUSIC_EFFECT_CITY_BARRACK = "2010";
inline constexpr std::string_view MUSIC_EFFECT_CITY_RANGE = "2011";
inline constexpr std::string_view MUSIC_EFFECT_CITY_HORSE = "2012";
inline constexpr std::string_view MUSIC_EFFECT_CITY_SIGIE = "2013";
inline constexpr std::string_view MUSIC_EFFECT_CITY_BLACKSMIT = "2014";
inline constexpr std::string_view MUSIC_EFFECT_CITY_ABBEY = "2015";
inline constexpr std::string_view MUSIC_EFFECT_CITY_CASTLE = "2016";
inline constexpr std::string_view MUSIC_EFFECT_CITY_COLLEGE = "2017";
inline constexpr std::string_view MUSIC_EFFECT_CITY_FOOD = "2018";
inline constexpr std::string_view MUSIC_EFFECT_CITY_LUMBER = "2019";
inline constexpr std::string_view MUSIC_EFFECT_CITY_STONE = "2020";
inline constexpr std::string_view MUSIC_EFFECT_CITY_MARKET = "2021";
inline constexpr std::string_view MUSIC_EFFECT_CITY_WONDER = "2022";
inline constexpr std::string_view MUSIC_EFFECT_CITY_REST = "2023"; // any other
// The same while work is under way there.
inline constexpr std::string_view MUSIC_EFFECT_CITY_BUILD_UPGRADE = "2024";
inline constexpr std::string_view MUSIC_EFFECT_CITY_BUILF_TRAIN = "2025"; // under construction
inline constexpr std::string_view MUSIC_EFFECT_CITY_BUILD_STUDY = "2025";
// Something has arrived or is done.
inline constexpr std::string_view MUSIC_EFFECT_CITY_NEWMAIL = "2027";
inline constexpr std::string_view MUSIC_EFFECT_CITY_WORKER = "2028";
inline constexpr std::string_view MUSIC_EFFECT_CITY_INFANTRY = "2029";
inline constexpr std::string_view MUSIC_EFFECT_CITY_SAPPER = "2030";    // archers
inline constexpr std::string_view MUSIC_EFFECT_CITY_SOWAR = "2031";     // cavalry
inline constexpr std::string_view MUSIC_EFFECT_CITY_V_SOLDIER = "2032"; // siege troops
inline constexpr std::string_view MUSIC_EFFECT_CITY_END_UPGRADE = "2033";
inline constexpr std::string_view MUSIC_EFFECT_CITY_END_STUDY = "2035";
inline constexpr std::string_view MUSIC_EFFECT_WORKER_YES = "2036"; // a worker's answer
inline constexpr std::string_view MUSIC_EFFECT_WOOD_HARVEST = "4001";
inline constexpr std::string_view MUSIC_EFFECT_FOOD_HARVEST = "4002";
inline constexpr std::string_view MUSIC_EFFECT_STONE_HAVREST = "4003";
inline constexpr std::string_view MUSIC_EFFECT_GOLD_HAVREST = "4004";
