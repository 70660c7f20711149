// Where workers can be sent: a building, or a queue of builders.
#pragma once

#include "model/city.hpp"

namespace workers {

enum Job : int
{
    JOB_NONE,
    JOB_FARMER,
    JOB_TIMBERJACK,
    JOB_HEWER,
    JOB_COLLECTER,
    JOB_MILITARY,
    JOB_TECH,
    JOB_BUILDER
};
[[nodiscard]] Job getJobByType(std::string_view buildingType);

// As the record has it when it is made.
struct Workplace
{
    Job job = JOB_NONE;
    Staff staff;
    PlotId plot;   // the building, or the site of the builders; none for idle ones
    int queue = 0; // of builders
    std::string picture;

    [[nodiscard]] bool yields() const { return job >= JOB_FARMER && job <= JOB_HEWER; }
    // In percent of what the fewest would do without any bonus.
    [[nodiscard]] int efficiency(int count) const;
};
// One stands there.
[[nodiscard]] Workplace workplaceAt(PlotId building);
[[nodiscard]] Workplace workplaceOf(const BuildingQueue& queue);

// `done` hears by how many the number has changed.
void openAllotPopOver(const Workplace& place, std::function<void(int change)> done = {});

} // namespace workers
