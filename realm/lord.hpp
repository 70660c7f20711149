// Who the lords are. What they own is in goods.hpp.
#pragma once

#include "realm/player.hpp"
#include "realm/properties.hpp"

namespace realm {

// 0 if the account has none yet.
[[nodiscard]] std::int64_t playerOf(const World& world, std::int64_t account);
[[nodiscard]] std::int64_t createLord(World& world, std::int64_t account, CountryId country);
[[nodiscard]] std::vector<Player> allLords(World& world);
// By a name that somebody has typed; 0 if nobody bears it.
[[nodiscard]] std::int64_t findLord(const World& world, std::string_view name);
[[nodiscard]] CountryId countryOf(const Player& player);
[[nodiscard]] std::string nameOf(const Player& player);
[[nodiscard]] int levelOf(const Player& player);
// As it was when the lord was last settled.
[[nodiscard]] std::int64_t powerOf(const Player& player);

// Those whose ids a query finds.
[[nodiscard]] std::vector<Player> lordsFrom(World& world, std::string_view sql, const auto&... values)
{
    std::vector<Player> lords;
    for (const DbRow& row : world.db().query(sql, values...))
        lords.emplace_back(world, row.integer(0));
    return lords;
}

} // namespace realm
