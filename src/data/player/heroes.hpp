// The heroes whom a lord has summoned. What their levels and stages are worth is in rules/heroes.hpp.
#pragma once

#include "data/end_time.hpp"
#include "data/ids.hpp"
#include "engine/base/json.hpp"

#include <map>

enum class ServantState
{
    SERVANT_STATE_FREE = 1,
    SERVANT_STATE_MOVE = 2,
    SERVANT_STATE_WAIT = 3,
    SERVANT_STATE_SEARCH = 4,
    SERVANT_STATE_ARCH = 5,    // digs
    SERVANT_STATE_EXPED = 6,   // marches with an army
    SERVANT_STATE_WORKING = 99 // in a building of the city
};

struct ServantData
{
    ServantData() = default;
    explicit ServantData(const Json& c);

    HeroId id;
    std::int64_t exp = 0;
    int lv = 1;
    int step = 1; // the stage
    ServantState state = ServantState::SERVANT_STATE_FREE;
};

// What draws for heroes cost.
struct DrawCardData
{
    bool isFree = false;   // the next single plain one
    EndTime callCountDown; // until then
    int lastFreeNum = 0;   // free ones that are left today, and all
    int freeDrawCardNum = 0;
    std::int64_t oneCost = 0; // plain ones, in diamonds
    std::int64_t tenCost = 0;
    std::int64_t oneSenior = 0; // grand ones, in tickets
    std::int64_t tenSenior = 0;
    std::int64_t callRoll = 0; // tickets held, as the server counts
};

struct HeroesPart
{
    std::map<HeroId, ServantData> servant;
    DrawCardData drawCardData;
    Json heroDatas; // as the server lists them

    // nullptr for a hero whom the lord doesn't have.
    [[nodiscard]] ServantData* find(HeroId hero);
};
