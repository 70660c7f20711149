// A lord's own numbers, which every feature spends and gives: resources, diamonds, experience.
#pragma once

#include "data/stock.hpp"
#include "realm/player.hpp"
#include "realm/properties.hpp"

namespace realm {

// Why an amount has changed; the client shows some of these as a gain.
enum class Process
{
    Spent = 1,
    Refunded = 2,
    ItemUsed = 11,
    GatheredInCity = 33,
    Harvested = 34,
    Reward = 107
};

// 0 if the account has none yet.
[[nodiscard]] std::int64_t playerOf(const World& world, std::int64_t account);
[[nodiscard]] std::int64_t createLord(World& world, std::int64_t account, CountryId country);
[[nodiscard]] std::vector<std::int64_t> allLords(const World& world);
[[nodiscard]] CountryId countryOf(const Player& player);

[[nodiscard]] Stock stockOf(const Player& player);
void pay(const Player& player, const Stock& price);
void gain(const Player& player, const Stock& amount, Process process);

[[nodiscard]] std::int64_t diamondsOf(const Player& player);
void payDiamonds(const Player& player, std::int64_t price);
void gainDiamonds(const Player& player, std::int64_t amount, Process process);

void gainExperience(const Player& player, std::int64_t amount);

} // namespace realm
