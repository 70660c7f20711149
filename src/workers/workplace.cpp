#include "workers/workplace.hpp"

#include "kit/icons.hpp"

#include <algorithm>
#include <cmath>

namespace workers {

Job getJobByType(std::string_view buildingType)
{
    using Entry = std::pair<std::string_view, Job>;
    static constexpr Entry JOBS[] = {
        {BUILDING_TYPE_FOOD, JOB_FARMER},    {BUILDING_TYPE_LUMBER, JOB_TIMBERJACK},
        {BUILDING_TYPE_STONE, JOB_HEWER},    {BUILDING_TYPE_BARRACK, JOB_MILITARY},
        {BUILDING_TYPE_RANGE, JOB_MILITARY}, {BUILDING_TYPE_HORSE, JOB_MILITARY},
        {BUILDING_TYPE_SIEGE, JOB_MILITARY}, {BUILDING_TYPE_WONDER, JOB_MILITARY},
        {BUILDING_TYPE_DOOR, JOB_MILITARY},  {BUILDING_TYPE_COLLEGE, JOB_TECH},
        {BUILDING_TYPE_DOCK, JOB_TECH},
    };
    const auto found = std::ranges::find(JOBS, buildingType, &Entry::first);
    return found == std::end(JOBS) ? JOB_NONE : found->second;
}

int Workplace::efficiency(int count) const
{
    if (!yields())
        return staff.with(count).efficiency();
    constexpr double ROUNDING = 1e-9; // 110.00000000000001 is no 111
    return int(std::ceil(yieldAt(plot, count).hourly / std::max(1, buildingAt(plot)->out1) * 100 - ROUNDING));
}

Workplace workplaceAt(PlotId building)
{
    const BuildingRow& row = *buildingAt(building);
    return {.job = getJobByType(row.type),
            .staff = workersAt(building),
            .plot = building,
            .picture = buildIcon(row)};
}

Workplace workplaceOf(const BuildingQueue& queue)
{
    return {.job = JOB_BUILDER,
            .staff = buildersOf(queue),
            .plot = queue.buildId,
            .queue = queue.queueType,
            .picture = concat("icon/build_queue_", queue.queueType)};
}

} // namespace workers
