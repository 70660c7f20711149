// What the lord has of the god-generals: their book, their active skills, and their soldiers in training.
#pragma once

#include "data/config/god_gifts.hpp"
#include "data/end_time.hpp"

struct FortIdentifyData
{
    const HeroBookRow* row = nullptr; // never null
    HeroBookStatus herobookStatus = Hero_NoEnough;
    double progress = 0; // percent
    EndTime countTime{}; // the progress is lost then
    std::int64_t diamondCost = 0;
};

struct GodSkillTime
{
    GodSkillId id;
    EndTime end;
};

// There is one at a time.
struct MiracleTraining
{
    int type = 0;
    SoldierId defId;
    std::int64_t num = 0; // still to come
    Millis time{0};       // of one
    EndTime present;      // of the one who is trained now
    EndTime end;

    [[nodiscard]] bool runsFor(int recruitType) const { return type == recruitType && num > 0; }
};

// `session().user.get<GodBookPart>()`
struct GodBookPart
{
    std::vector<FortIdentifyData> heroList;  // one for each god-general, in the book's order
    std::vector<GodSkillTime> heroSkillList; // until they are ready
    std::vector<GodSkillTime> heroBuffList;
    bool heroSkillStatus = false;  // he has an active skill
    std::vector<int> recruitTypes; // that are open to him
    MiracleTraining trainData;

    // nullptr where the book has no entry at that level.
    [[nodiscard]] FortIdentifyData* entryAt(HeroBookId level);
};
