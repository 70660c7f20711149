#include "realm/draws.hpp"

#include <algorithm>
#include <stdexcept>

namespace realm {
namespace {

const Feature draws({
    .name = "draws",
    .tables = {"CREATE TABLE drawn (player INTEGER, pool TEXT, times INTEGER,"
               " PRIMARY KEY (player, pool)) WITHOUT ROWID"},
});

} // namespace

std::vector<const DrawRow*> rowsOfPool(const Config& config, std::string_view pool)
{
    std::vector<const DrawRow*> rows;
    for (const DrawRow& row : config.all<DrawRow>())
        if (row.pool == pool)
            rows.push_back(&row);
    std::ranges::sort(rows, {}, &DrawRow::place);
    return rows;
}

const DrawRow& draw(const Player& player, std::string_view pool,
                    const std::function<bool(const DrawRow&)>& allowed)
{
    std::vector<const DrawRow*> rows = rowsOfPool(player.config(), pool);
    std::erase_if(rows, [&](const DrawRow* row) { return allowed && !allowed(*row); });
    std::int64_t weights = 0;
    for (const DrawRow* const row : rows)
        weights += row->weight;
    if (weights == 0)
        throw std::invalid_argument(concat("there is nothing to draw from the pool ", pool));

    const std::int64_t times = timesDrawn(player, pool);
    player.db().run("INSERT OR REPLACE INTO drawn VALUES (?, ?, ?)", player.id(), pool, times + 1);
    auto left =
        std::int64_t(player.world().dice(concat("draw ", pool), player.id(), times) % std::uint64_t(weights));
    return **std::ranges::find_if(rows, [&](const DrawRow* row) { return (left -= row->weight) < 0; });
}

std::int64_t timesDrawn(const Player& player, std::string_view pool)
{
    return player.db().integer("SELECT times FROM drawn WHERE player = ? AND pool = ?", player.id(), pool);
}

} // namespace realm
