// What the server has told of the throne and of the kingdom.
#pragma once

#include "data/config/kingdom.hpp"
#include "data/end_time.hpp"
#include "net/ids.hpp"

#include <map>

// --- The throne ---

struct Throne_CreateData
{
    ThroneState Thronr_type = THRONE_NORMAL;
    std::string FamilyShorName; // of the holders
    std::string FamilyName;
    std::int64_t PeopleHeart = 0; // their morale, and the full one
    std::int64_t PeopleHeartM = 0;
    std::vector<std::pair<StrategyId, std::int64_t>> Steategy; // how far each is readied
    EndTime ThroneKingTerm;
    std::string ThroneKingdecl;
    std::string KingName;
};

struct Throne_StrategyData
{
    StrategyId defId;
    std::int64_t value = 0;
    EndTime strgCD;
};

struct Throne_Strategy
{
    EndTime countdown; // until the lord's next launch
    std::vector<Throne_StrategyData> Strategy;
};

struct Throne_MorleRankData
{
    std::string FamilyShorName;
    std::string FamilyName;
    std::int64_t PeopleHeart = 0;
};

struct Throne_MorleRank
{
    ThroneState Thronr_type = THRONE_NORMAL;
    std::int64_t PeopleHeartM = 0;
    std::string OccupyFamily;
    std::vector<Throne_MorleRankData> MorleRank;
};

// `session().user.get<ThronePart>()`
struct ThronePart
{
    Throne_CreateData throne_create;
    Throne_Strategy throne_Strategy;
    Throne_MorleRank throne_morleRank;
};

// --- The kingdom ---

struct OfficerData
{
    PlayerId uid;
    std::string name;
    std::string shortName; // of his alliance
    std::int64_t fightPower = 0;
    int level = 0;
};

struct kingdom_officerData
{
    std::map<PostId, OfficerData> list;
    EndTime countDown;       // of the reign
    std::string kingWorlds;  // the motto
    bool updateAble = false; // for nothing
    bool identity = false;   // the lord may name the king
    std::optional<EndTime> autoCountDown;

    // nullptr while the post is vacant.
    [[nodiscard]] const OfficerData* holderOf(PostId post) const;
    [[nodiscard]] PostId postOf(PlayerId lord) const;
};

struct kingdom_foundationData
{
    Stock stock;
    std::int64_t crystal = 0;
    std::int64_t contribute = 0;
    std::vector<std::string> exHistory; // the oldest first
};

struct PolicyData
{
    PolicyId defId;
    EndTime dTime;     // in force
    EndTime countdown; // until it can be published again
};

struct kingdom_policyData
{
    std::int64_t crystal = 0;
    std::optional<std::vector<PolicyData>> list;
};

// `session().user.get<KingdomPart>()`
struct KingdomPart
{
    kingdom_officerData kingdom_OfficerData;
    kingdom_foundationData kingdon_foundationData;
    kingdom_policyData kingdom_policyData_national;
    kingdom_policyData kingdom_policyData_military;

    [[nodiscard]] kingdom_policyData& policies(PolicyRow::Kind kind)
    {
        return kind == PolicyRow::Military ? kingdom_policyData_military : kingdom_policyData_national;
    }
};
