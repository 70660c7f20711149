// The technologies of the lord's alliance. Those that the server hasn't told of follow from the table.
#pragma once

#include "model/alliance.hpp"
#include "rules/alliance_research.hpp"

struct AllianceTech : AllianceTechData
{
    const AllianceTechRow* first = nullptr; // never null
    const AllianceTechRow* next = nullptr;  // that is donated for or studied; nullptr at the highest level
    int level = 0;

    [[nodiscard]] bool isStudied() const { return lockStatus == TECH_TECHING_UNSED; }
    // The level that screens show: the next one, or else the last.
    [[nodiscard]] const AllianceTechRow& shown() const { return next ? *next : session().config[defid]; }
};

// Of the technology that has this row as its first level.
[[nodiscard]] AllianceTech allianceTechOf(const AllianceTechRow& first);
[[nodiscard]] std::vector<AllianceTech> getFamilyTehcDatas();
// Whether a prerequisite is met. While a technology is studied, it meets none.
[[nodiscard]] bool getUseStatusByTypeAndLv_Alliance(int techid, int level);
