// What has changed an amount, as the servers number it. The client has a word for some of these gains; the
// others it knows from messages of their own.
#pragma once

#include "engine/base/json.hpp"

enum class Process
{
    Usual = 0,
    Spent = 1,
    Refunded = 2,
    Lost = 4, // to an enemy or to upkeep
    Mailed = 9,
    ItemUsed = 11,
    Purchased = 12,
    SpedUp = Purchased, // work in the city: its list of speed-ups follows both
    PaidFor = 13,
    Forged = 14,         // or taken out of a chest
    GatheredInCity = 33, // from a grove or a mine
    Harvested = 34,      // from a building
    Taxed = 35,
    Carted = 37,
    BroughtHome = 40,
    DugUp = 48,
    HealedAtOnce = 51,
    Recovered = 58, // a point of energy, by itself
    Reward = 107,
    Hurried = 136, // a march: its list of speed-ups follows this one
    Dismissed = 143,
    HandedOver = 220,
    Traded = 2801,
    WonByHeroes = 2811
};

// News of items name it otherwise than all others.
[[nodiscard]] inline Process causeOf(const Json& news)
{
    return Process(news[news.has("processValue") ? "processValue" : "process"].toInt());
}
