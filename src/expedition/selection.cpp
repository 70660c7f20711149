#include "expedition/selection.hpp"

#include "engine/base/find.hpp"

#include <algorithm>

namespace expedition {

Selection::Selection(const Config& config, const SoldierCounts& army, std::set<SoldierId> leftAtHome)
    : config_(config), leftAtHome_(std::move(leftAtHome))
{
    follow(army);
}

void Selection::follow(const SoldierCounts& army)
{
    const SoldierCounts before = std::exchange(chosen_, {});
    available_.clear();
    for (const auto& [kind, count] : army)
        if (count > 0 && !config_[kind].isTrap() && config_[kind].bigType != SoldierKind::Ship) {
            available_[kind] = count;
            const std::int64_t* const chosen = findIn(before, kind);
            chosen_[kind] = chosen ? std::min(*chosen, count) : 0;
        }
}

void Selection::choose(SoldierId kind, std::int64_t count)
{
    chosen_.at(kind) = std::clamp<std::int64_t>(count, 0, available_.at(kind));
    if (count > 0)
        leftAtHome_.erase(kind);
}

bool Selection::cutBack(SoldierId kind, std::int64_t limit)
{
    const std::int64_t excess = total() - limit;
    if (excess > 0)
        choose(kind, chosen_.at(kind) - excess);
    return excess > 0;
}

void Selection::toggle(SoldierId kind, std::int64_t limit)
{
    if (leftAtHome_.erase(kind) > 0)
        return choose(kind, limit - total());
    choose(kind, 0);
    leftAtHome_.insert(kind);
}

void Selection::fill(std::int64_t limit, std::int64_t load)
{
    clear();
    std::int64_t carried = 0;
    for (auto some = available_.rbegin(); some != available_.rend() && (load == 0 || carried < load);
         ++some) {
        const auto [kind, count] = *some;
        if (!goes(kind))
            continue;
        const int carry = config_[kind].carry;
        const std::int64_t needed = load > 0 && carry > 0 ? (load - carried + carry - 1) / carry : count;
        choose(kind, std::min(needed, limit - total()));
        carried += chosen_[kind] * carry;
    }
}

void Selection::clear()
{
    for (auto& [kind, count] : chosen_)
        count = 0;
}

void Selection::split(std::int64_t limit, std::int64_t marches)
{
    if (marches <= 0)
        return;
    const std::int64_t all = sumOf(available_);
    for (const auto& [kind, count] : available_)
        if (goes(kind))
            choose(kind, all <= limit * marches ? count / marches : count * limit / all);
}

void Selection::apply(const SoldierCounts& preset, std::int64_t limit)
{
    for (const auto& [kind, count] : preset)
        if (available_.contains(kind)) {
            leftAtHome_.erase(kind);
            choose(kind, count);
        }
    for (const auto& [kind, count] : available_)
        if (!preset.contains(kind))
            cutBack(kind, limit);
    trim(limit);
}

void Selection::trim(std::int64_t limit)
{
    for (const auto& [kind, count] : available_)
        cutBack(kind, limit);
}

} // namespace expedition
