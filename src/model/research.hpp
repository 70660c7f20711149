// The lord's research as the server has told it, and the trees that follow from that.
#pragma once

#include "data/end_time.hpp"
#include "rules/research.hpp"

struct Teching
{
    TechId defid; // the level that comes of it
    PlotId index;
    EndTime end;
};

struct ResearchPart
{
    Researched researched;
    std::map<PlotId, Teching> teching;
};

enum class TechStatus
{
    TECH_UNUSED = 1,   // its prerequisites aren't met
    TECH_USED = 2,     // it has a level
    TECH_UNLOCKED = 3, // its first level may be researched
    TECH_TECHING = 4
};

// One technology as it stands.
struct TechData
{
    const TechRow* first = nullptr;   // its first level
    const TechRow* reached = nullptr; // none before the first
    const TechRow* next = nullptr;    // none after the last
    std::optional<Teching> teching{};
    TechStatus lockStatus = TechStatus::TECH_UNUSED;

    [[nodiscard]] int level() const { return reached ? reached->level : 0; }
};

[[nodiscard]] const ResearchPart& lordsResearch();
[[nodiscard]] TechData techDataOf(const TechRow& firstLevel);
// The technologies of one field, for the lord's country.
[[nodiscard]] std::vector<TechData> getTechTypeDatas(int field);
// The research that buildings of that kind share (see schoolOf). nullptr while they have none.
[[nodiscard]] const Teching* techingIn(std::string_view buildingType);
// Where those work who do that building's research (see schoolOf): itself, if it has no other school.
[[nodiscard]] PlotId schoolFor(PlotId plot);
// With the workers who are there now.
[[nodiscard]] Seconds getTechUpgradeTime(const TechRow& tech, PlotId plot);
