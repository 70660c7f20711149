// Single values and short lists that belong to no other table: prices, limits, rates.
#pragma once

#include "data/config.hpp"

#include <utility>

enum class ConstKey
{
    CK_BUILD_TIME_COST = 1, // diamonds for a second of work
    CK_TRAIN_TIME_COST = 2,
    CK_TECH_TIME_COST = 3,
    CK_FOOD_BUY_PRICE_LIST = 4, // diamonds for one
    CK_WOOD_BUY_PRICE_LIST = 5,
    CK_STONE_BUY_PRICE_LIST = 6,
    CK_GOLD_BUY_PRICE_LIST = 7,
    CK_TREAT_TIME_COST = 8,
    CK_TREAT_COST_PERCENT = 9, // healing against training
    CK_TREAT_TIME_PERCENT = 10,
    CK_BUILDING_QUEUE_ITEMS = 11,       // queue:item that hires it
    CK_SECOND_BUILDING_QUEUE_COST = 12, // item:diamonds
    CK_WONDER_TRANSFER_PERCENT = 13,    // of a wonder's price and time
    CK_SPEED_UP_PACKAGE_SETTING = 14,
    CK_SPECIAL_ITEM_COST = 15, // item:diamonds
    CK_PLAYER_CHANGE_NAME_COST = 20,
    CK_FIRST_CHANGE_NAME_REWARDS = 21,
    CK_ID_CERTIFICATION_REWARDS = 22,
    CK_INVITE_USER_LEVEL = 23,
    CK_ENERGY_RECOVER_CD = 24, // seconds for a point
    CK_PROTECTVIEWTIME = 25,   // seconds
    CK_CT_LEVEL_FOR_RANK_LIST_CHECK = 26,
    CK_CREATE_ALLIANCE_SPEND = 30,
    CK_ALLIANCE_NAME_COST = 31,
    CK_CHANGE_ALLIANCE_FLAG_COST = 32,
    CK_DEFAULT_ALLIANCE_FLAG_ID = 33,
    CK_STARTALLIANCEBOUNS_LEVEL = 34,
    CK_RESOURCE_LOAD = 40, // what one of each resource weighs
    CK_ARCH_LOAD_PER_MAT = 41,
    CK_ARCH_ONE_TIME_COST = 42,
    CK_ATTACK_ROVING_POWER_COST = 43,
    CK_ROVING_BANDITS_COUNT = 44,
    CK_COLLECTING_SPEED_UP_DIAMOND_SPEND = 48,
    CK_COLLECTING_SPEED_UP_HOSTILE = 49,
    CK_COLLECTING_SPEED_UP_PERCENT = 51,
    CK_GATHER_STRIKE_RESOURCE_PERCENT = 52,
    CK_GIVEUP_LAND = 53,
    CK_GIVEUP_LAND_TOTAL_TIME = 54,
    CK_PVE_EXPLORE_TIME = 60,
    CK_HEROATTACKBUFFID = 62,
    CK_REVOLT_RESOURCE = 70,
    CK_ASSIGN_OFFICER_DIAMOND_COST = 72,
    CK_CHANGE_COUNTRY_NOTICE_DIAMOND_COST = 73
};

struct ConstRow
{
    static const Table<ConstRow> TABLE;

    ConstKey id{};
    // Column `data`: "a:b,a:b"; a value alone stands first in its pair.
    std::vector<std::pair<double, double>> param;

    void read(ConfigRow& in);
};

// The value of a row that holds one number.
[[nodiscard]] double constant(const Config& config, ConstKey key);
// A whole number of a list, counted from 0; the last one holds from there on.
[[nodiscard]] std::int64_t constantAt(const Config& config, ConstKey key, std::int64_t place);
// The value that belongs to `first` in a list of pairs; nothing, if it isn't there.
[[nodiscard]] double constantFor(const Config& config, ConstKey key, double first);
// The price of one in a list of "limit:price": all of an amount costs what the first limit that reaches it
// says, or the last one. Nothing costs nothing.
[[nodiscard]] double getXresPrice(const Config& config, ConstKey key, double amount);
