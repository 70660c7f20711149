// The details of the activities that are about money, points and ranks. Lists that no update touches stay as
// they came, for their pages to read.
#pragma once

#include "data/claim_state.hpp"
#include "data/config/items.hpp"
#include "model/activities.hpp"

#include <deque>

// An entry of a list whose `status` updates change.
struct StatusEntry
{
    std::int64_t key = 0; // by which they name it
    int status = 0;
    Json content;
};

// Its `open`; any number beside 0 and 1 means that it has ended.
[[nodiscard]] ActivityOpenState openStateOf(const Json& detail);
// The entries of a list, by a number that each has.
[[nodiscard]] std::vector<Json> sortedBy(const Json& list, std::string_view key);
// Of the chests of events and the days of recharging: 0 is claimed, 1 can be.
[[nodiscard]] ClaimState claimStateOf(std::int64_t status);
// Of gifts for days and for recharges: 1 can be claimed, 2 has been.
[[nodiscard]] ClaimState giftStateOf(std::int64_t status);

struct RechargeRebateData : ActivityDetail
{
    RechargeRebateData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;

    std::string startTime, closeTime; // to be shown as they are
    std::vector<StatusEntry> list;    // by their places, from 1
};

struct AttackSHData : ActivityDetail
{
    AttackSHData(const Json& c, const Clock& clock);

    std::int64_t time;
    Json list;
};

struct FoundatonData : ActivityDetail
{
    FoundatonData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;

    std::int64_t chargeNum, chargeLimit;
    std::vector<StatusEntry> dlist; // by `lv`
    std::optional<std::int64_t> addDiamond, addPercent;
};

struct GiftData : ActivityDetail
{
    struct Pack
    {
        std::int64_t id = 0;
        std::int64_t value = 0;
        Json content;
    };

    GiftData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;

    std::vector<Pack> rewards;
    Millis startTime; // when they came, on the device's elapsed time
};

// The election of a lord before it has begun; `end` is its beginning.
struct TimeLimitData : ActivityDetail
{
    TimeLimitData(const Json& c, const Clock& clock);

    Json rewards;
};

// An event in stages; `end` is that of the stage.
struct TimeLimitDetailData : ActivityDetail
{
    static constexpr int CLAIMED = 0, CLAIMABLE = 1, NOT_REACHED = 2;

    TimeLimitDetailData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;
    [[nodiscard]] bool hasClaim() const override;

    std::vector<StatusEntry> rewards; // by `key`, the points that they need
    std::int64_t stageID, stage, allstage, number, nm, singleRanking, totalRanking;
};

struct VipTimelData : ActivityDetail
{
    VipTimelData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;

    Json gls;                       // an entry for each stage that is bought
    std::vector<std::int64_t> list; // their products
    std::string Diamond;            // "diamonds,bonus"
};

struct InvadeData : ActivityDetail
{
    InvadeData(const Json& c, const Clock& clock);

    ActivityOpenState open;
    Json joinReward, rankReward;
    std::int64_t record, rank;
};

// --- Recharging and spending; `end` is the beginning while one will open ---

struct RechargeDetail : ActivityDetail
{
    RechargeDetail(const Json& c, const Clock& clock);
    [[nodiscard]] bool hasClaim() const override;
    // Of an entry of its list, where those can be claimed.
    [[nodiscard]] virtual ClaimState stateOf(const Json& /*entry*/) const { return ClaimState::Locked; }

    ActivityOpenState open;
    Json list; // offers, tiers or days
};
using DiamondBonus = RechargeDetail;
using ArchaeologyBonus = RechargeDetail;

struct RechargeReward : RechargeDetail
{
    RechargeReward(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;
    [[nodiscard]] ClaimState stateOf(const Json& tier) const override;

    Json gls; // the tiers that are claimed
    std::int64_t num;
};

struct RechargeRank : RechargeDetail
{
    RechargeRank(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;

    Json rank, reward;
    std::int64_t num;
};

struct DailyRecharge : RechargeDetail
{
    DailyRecharge(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;
    [[nodiscard]] ClaimState stateOf(const Json& day) const override;

    bool today;         // the day after `index` is within reach
    std::int64_t index; // the days with a recharge
};

// --- Wheels ---

struct Winner
{
    explicit Winner(const Json& c);

    ItemId itemId;
    std::int64_t itemNumber;
    std::string name;
};

struct JackpotWinner
{
    explicit JackpotWinner(const Json& c);

    std::string name;
    std::string shorName;                // of his alliance
    std::int64_t familyFlag;             // 0 without one
    std::optional<std::int64_t> winTiem; // ms ago
    std::int64_t winningSum;
};

struct TurnplateData : ActivityDetail
{
    TurnplateData(const Json& c, const Clock& clock);
    void update(const Json& c, const Clock& clock) override;
    [[nodiscard]] bool hasClaim() const override;

    Json list;
    std::int64_t activityNum; // the player's points
    std::deque<Winner> rewardersQueue;
    std::optional<EndTime> countdown; // of the double prizes
};

// The wheel for diamonds is no activity: `session().user.get<DimondTurnData>()`.
struct DimondTurnData
{
    bool known = false;
    std::int64_t free = 0, oneprice = 0, tenprice = 0, activityNum = 0;
    Json list, ranklist;
    std::deque<Winner> rewardersQueue;
    std::deque<JackpotWinner> jackrewardersQueue;
    ActivityId activityId;
    std::optional<EndTime> end; // not every server tells it
};

struct JackpotPart
{
    std::int64_t jackpot = 0;
};
