#include "data/player/buffs.hpp"

std::optional<EndTime> BoostsPart::endAt(PlotId plot, const Clock& clock) const
{
    if (const auto found = resbuildbuffdatalist.find(plot); found != resbuildbuffdatalist.end())
        for (const RunningBuff& boost : found->second)
            if (!boost.countDown.over(clock))
                return boost.countDown;
    return std::nullopt;
}
