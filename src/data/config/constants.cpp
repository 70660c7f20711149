/*
 * Looks up constants by key and reads them as a single number, a list, a map or a scale of prices.
 * A missing row counts as an empty list, for which each of these functions returns 0.
 */
#include "data/config/constants.hpp"

#include "data/config_row.hpp"

namespace {

const std::vector<std::pair<double, double>>& valuesOf(const Config& config, ConstKey key)
{
    // Static because the function returns a reference, which must outlive the call.
    static const std::vector<std::pair<double, double>> NONE;
    const ConstRow* row = config.all<ConstRow>().find(key);
    return row ? row->param : NONE;
}

} // namespace

const Table<ConstRow> ConstRow::TABLE("const");

void ConstRow::read(ConfigRow& in)
{
    in("id", id)("data", param);
}

double constant(const Config& config, ConstKey key)
{
    const auto& values = valuesOf(config, key);
    return values.empty() ? 0 : values.front().first;
}

std::int64_t constantAt(const Config& config, ConstKey key, std::int64_t place)
{
    const auto& values = valuesOf(config, key);
    // For a list 5, 8, 12, place 1 gives 8 and place 7 gives 12. Any fraction is cut off.
    return values.empty() ? 0 : std::int64_t(values[std::min(std::size_t(place), values.size() - 1)].first);
}

double constantFor(const Config& config, ConstKey key, double first)
{
    for (const auto& [name, value] : valuesOf(config, key))
        if (name == first)
            return value;
    return 0;
}

double getXresPrice(const Config& config, ConstKey key, double amount)
{
    const auto& steps = valuesOf(config, key);
    if (amount <= 0 || steps.empty())
        return 0;
    // Limits have to rise, since the first that reaches the amount decides. With 100:3,500:2 an
    // amount of 100 has the price 3, and 101 or 900 the price 2.
    for (const auto& [limit, price] : steps)
        if (amount <= limit)
            return price;
    return steps.back().second;
}
