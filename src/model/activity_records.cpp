#include "model/activity_records.hpp"

#include "model/session.hpp"
#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "rules/wheel.hpp"

#include <algorithm>

namespace {

// Without a key, they go by their places.
std::vector<StatusEntry> readEntries(const Json& list, std::string_view key = {})
{
    std::vector<StatusEntry> entries;
    for (const Json entry : list)
        entries.push_back({key.empty() ? std::int64_t(entries.size()) + 1 : entry[key].toInt(),
                           int(entry["status"].toInt()), entry});
    return entries;
}

void setStatus(std::vector<StatusEntry>& entries, const Json& key, const Json& status)
{
    for (StatusEntry& entry : entries)
        if (entry.key == key.toInt())
            take(status, entry.status);
}

bool hasStatus(const std::vector<StatusEntry>& entries, int status)
{
    return std::ranges::count(entries, status, &StatusEntry::status) > 0;
}

template<class Entry>
void addWinners(std::deque<Entry>& queue, const Json& list)
{
    for (const Json winner : list)
        queue.emplace_back(winner);
}

// Winners are also told while no wheel is open to take them.
template<class Entry>
void keepLatest(std::deque<Entry>& queue)
{
    constexpr std::size_t LONGEST_FEED = 8;
    while (queue.size() > LONGEST_FEED)
        queue.pop_front();
}

std::shared_ptr<ActivityDetail> readElection(const Json& c, const Clock& clock)
{
    const std::int64_t open = c["open"].toInt();
    if (open == ACTIVITY_OPEN_STATE_WILL_OPEN)
        return readDetail<TimeLimitData>(c, clock);
    return open == ACTIVITY_OPEN_STATE_OPENING ? readDetail<TimeLimitDetailData>(c, clock) : nullptr;
}

const KeepsDetails RECORDS[]{
    {{ACTIVITY_ID_RECHARGE}, readDetail<RechargeRebateData>},
    {{ACTIVITY_ID_TURNPLATE}, readDetail<TurnplateData>},
    {{ACTIVITY_ID_ALLIANCEATTACK}, readDetail<AttackSHData>},
    {{ACTIVITY_ID_FOUNDATION}, readDetail<FoundatonData>},
    {{ACTIVITY_ID_GIFT}, readDetail<GiftData>},
    {{ACTIVITY_ID_LINGZHUXUANJU}, readElection},
    {{ACTIVITY_ID_VIPTIMEL}, readDetail<VipTimelData>},
    {{ACTIVITY_ID_DIAMOND_BONUS}, readDetail<DiamondBonus>},
    {{ACTIVITY_ID_RECHARGE_REWARD, ACTIVITY_ID_SPEND_REWARD}, readDetail<RechargeReward>},
    {{ACTIVITY_ID_RECHARGE_RANK}, readDetail<RechargeRank>},
    {{ACTIVITY_ID_ARCHAEOLOGY_BONUS}, readDetail<ArchaeologyBonus>},
    {{ACTIVITY_ID_DAILY_RECHARGE}, readDetail<DailyRecharge>},
    {{ACTIVITY_ID_INVADE}, readDetail<InvadeData>},
    {{ACTIVITY_ID_TIMELIMIT}, readDetail<TimeLimitDetailData>},
};

void addTurnplateWinner(Session& session, const Content& c)
{
    if (auto* const wheel = session.user.get<ActivitiesPart>().find<TurnplateData>(ACTIVITY_ID_TURNPLATE)) {
        wheel->rewardersQueue.emplace_back(c);
        keepLatest(wheel->rewardersQueue);
    }
}

void keepTurntable(Session& session, const Content& c)
{
    auto& wheel = session.user.get<DimondTurnData>();
    wheel = {.known = true,
             .free = c["free"].toInt(),
             .oneprice = c["one"].toInt(),
             .tenprice = c["ten"].toInt(),
             .activityNum = c["activityNum"].toInt(),
             .list = c["list"],
             .ranklist = c["rank"]["list"],
             .rewardersQueue = {},
             .jackrewardersQueue = {},
             .activityId = ActivityId(c["activityId"].toInt()),
             .end = {}};
    if (c["endTime"].exists())
        wheel.end = endInMillis(c["endTime"], session.device.clock);
    addWinners(wheel.rewardersQueue, c["rewarder"]);
    addWinners(wheel.jackrewardersQueue, c["dlist"]);
}

void updateTurntable(Session& session, const Content& c)
{
    auto& wheel = session.user.get<DimondTurnData>();
    if (!wheel.known)
        return;
    if (c.code() == MsgCode::TURNTABLE_START)
        take(c["free"], wheel.free);
    else if (c.code() == MsgCode::TURNTABLE_PRIX)
        addWinners(wheel.jackrewardersQueue, c["list"]);
    else
        addWinners(wheel.rewardersQueue, c["list"]);
    keepLatest(wheel.rewardersQueue);
    keepLatest(wheel.jackrewardersQueue);
}

void keepJackpot(Session& session, const Content& c)
{
    take(c["jackpot"], session.user.get<JackpotPart>().jackpot);
}

const Handles wheels({{MsgCode::ACTIVITY_DARW_RECORD, addTurnplateWinner},
                      {MsgCode::DIMOND_TURNTABLE, keepTurntable},
                      {MsgCode::TURNTABLE_START, updateTurntable},
                      {MsgCode::TURNTABLE_REWARD, updateTurntable},
                      {MsgCode::TURNTABLE_PRIX, updateTurntable},
                      {MsgCode::DIAMONDS_JACKPOT, keepJackpot}});

} // namespace

RechargeRebateData::RechargeRebateData(const Json& c, const Clock&)
    : startTime(c["startDate"].toText()), closeTime(c["closeDate"].toText()), list(readEntries(c["list"]))
{}

void RechargeRebateData::update(const Json& c, const Clock&)
{
    setStatus(list, c["id"], c["status"]);
}

AttackSHData::AttackSHData(const Json& c, const Clock&) : time(c["time"].toInt()), list(c["list"]) {}

FoundatonData::FoundatonData(const Json& c, const Clock&)
    : chargeNum(c["changeCount"].toInt()), chargeLimit(c["changeLimit"].toInt()),
      dlist(readEntries(c["list"], "lv")), addDiamond(numberIn(c["multiplying"].at(0))),
      addPercent(numberIn(c["multiplying"].at(1)))
{}

void FoundatonData::update(const Json& c, const Clock&)
{
    setStatus(dlist, c["lv"], c["status"]);
}

GiftData::GiftData(const Json& c, const Clock& clock) : startTime(clock.elapsed())
{
    for (const Json pack : c["rewarder"])
        rewards.push_back({pack["id"].toInt(), pack["value"].toInt(), pack});
}

void GiftData::update(const Json& c, const Clock&)
{
    for (Pack& pack : rewards)
        take(c["gls"][concat(pack.id)], pack.value);
}

TimeLimitData::TimeLimitData(const Json& c, const Clock& clock) : rewards(c["list"])
{
    end = endInSeconds(c["countDown"], clock);
}

TimeLimitDetailData::TimeLimitDetailData(const Json& c, const Clock& clock)
    : rewards(readEntries(c["list"], "key")), stageID(c["smallId"].toInt()), stage(c["stage"].toInt()),
      allstage(c["allstage"].toInt()), number(c["number"].toInt()), nm(c["nm"].toInt()),
      singleRanking(c["singleRanking"].toInt()), totalRanking(c["totalRanking"].toInt())
{
    std::ranges::sort(rewards, {}, &StatusEntry::key);
    end = endInSeconds(c["countDown"], clock);
}

void TimeLimitDetailData::update(const Json& c, const Clock&)
{
    setStatus(rewards, c["stage"], c["status"]);
}

bool TimeLimitDetailData::hasClaim() const
{
    return hasStatus(rewards, CLAIMABLE);
}

VipTimelData::VipTimelData(const Json& c, const Clock&) : gls(c["gls"]), Diamond(c["cd"].toText())
{
    for (const Json product : c["list"])
        list.push_back(product.toInt());
}

void VipTimelData::update(const Json& c, const Clock&)
{
    gls = c["gls"];
}

InvadeData::InvadeData(const Json& c, const Clock& clock)
    : open(openStateOf(c)), joinReward(c["joinReward"]), rankReward(c["rankReward"]),
      record(c["record"].toInt()), rank(c["rank"].toInt())
{
    end = endInMillis(c["countDown"], clock);
}

RechargeDetail::RechargeDetail(const Json& c, const Clock& clock) : open(openStateOf(c)), list(c["list"])
{
    end = endInMillis(c["endTime"], clock);
}

bool RechargeDetail::hasClaim() const
{
    for (const Json row : list)
        if (stateOf(row) == ClaimState::Claimable)
            return true;
    return false;
}

RechargeReward::RechargeReward(const Json& c, const Clock& clock)
    : RechargeDetail(c, clock), gls(c["gls"]), num(c["num"].toInt())
{}

void RechargeReward::update(const Json& c, const Clock&)
{
    gls = c["gls"];
    take(c["num"], num);
}

ClaimState RechargeReward::stateOf(const Json& tier) const
{
    if (open != ACTIVITY_OPEN_STATE_OPENING)
        return ClaimState::Locked;
    if (num < tier["num"].toInt())
        return ClaimState::BelowTarget;
    return gls[concat(tier["index"].toInt())].exists() ? ClaimState::Claimed : ClaimState::Claimable;
}

RechargeRank::RechargeRank(const Json& c, const Clock& clock)
    : RechargeDetail(c, clock), rank(c["rank"]), reward(c["rewerd"]), num(c["num"].toInt())
{}

void RechargeRank::update(const Json& c, const Clock&)
{
    rank = c["rank"];
    take(c["num"], num);
}

DailyRecharge::DailyRecharge(const Json& c, const Clock& clock)
    : RechargeDetail(c, clock), today(c["today"].toBool()), index(c["index"].toInt())
{}

void DailyRecharge::update(const Json& c, const Clock& clock)
{
    *this = DailyRecharge(c, clock);
    content = c;
}

ClaimState DailyRecharge::stateOf(const Json& day) const
{
    const std::int64_t reachable = index + (today && index < std::int64_t(list.size()) ? 1 : 0);
    if (open != ACTIVITY_OPEN_STATE_OPENING || day["day"].toInt() > reachable)
        return ClaimState::Locked;
    return claimStateOf(day["status"].toInt());
}

ActivityOpenState openStateOf(const Json& detail)
{
    const std::int64_t open = detail["open"].toInt();
    return open == 0 || open == 1 ? ActivityOpenState(open) : ACTIVITY_OPEN_STATE_ENDED;
}

std::vector<Json> sortedBy(const Json& list, std::string_view key)
{
    std::vector<Json> entries;
    for (const Json entry : list)
        entries.push_back(entry);
    std::ranges::stable_sort(entries, {}, [key](const Json& entry) { return entry[key].toInt(); });
    return entries;
}

ClaimState claimStateOf(std::int64_t status)
{
    return status == TimeLimitDetailData::CLAIMED     ? ClaimState::Claimed
           : status == TimeLimitDetailData::CLAIMABLE ? ClaimState::Claimable
                                                      : ClaimState::BelowTarget;
}

ClaimState giftStateOf(std::int64_t status)
{
    return status == ACTIVITY_STATUS_1   ? ClaimState::Claimable
           : status == ACTIVITY_STATUS_2 ? ClaimState::Claimed
                                         : ClaimState::BelowTarget;
}

JackpotWinner::JackpotWinner(const Json& c)
    : name(c["name"].toText()), shorName(c["shorName"].toText()), familyFlag(c["familyFlag"].toInt()),
      winTiem(numberIn(c["winTiem"])), winningSum(c["winningSum"].toInt())
{}

Winner::Winner(const Json& c)
    : itemId(c["itemId"].toInt()), itemNumber(c["itemNumber"].toInt()), name(c["name"].toText())
{}

TurnplateData::TurnplateData(const Json& c, const Clock& clock)
    : list(c["list"]), activityNum(c["activityNum"].toInt())
{
    addWinners(rewardersQueue, c["rewarder"]);
    if (const std::int64_t left = c["countdown"].toInt(-1); left >= 0)
        countdown = EndTime(clock, Millis(left));
}

void TurnplateData::update(const Json& c, const Clock&)
{
    take(c["vigour"], activityNum);
}

bool TurnplateData::hasClaim() const
{
    return activityNum >= POINTS_OF_A_SPIN;
}
