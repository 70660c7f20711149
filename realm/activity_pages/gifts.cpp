// What a lord only has to come for: the gifts of the days, of his first purchase, and of codes; and the
// newcomer's pack.
#include "data/config_row.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"

#include <cctype>

namespace realm {
namespace {

using namespace calendar;

// The one step of an activity that has no more.
const ActivityStepRow& onlyStepOf(const Player& player, const Run& run)
{
    return *stepsOf(player.config(), run.id).at(0);
}

JsonWriter describeDay(const ActivityStepRow& day, int status)
{
    return JsonWriter()
        .member("defId", day.place())
        .member("status", status)
        .member("items", asPairs(day.items));
}

// --- The first purchase ---

bool hasRecharged(const Player& player)
{
    return tally(player, payment::PURCHASED) > 0;
}

void describeFirst(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("items", asPairs(onlyStepOf(player, run).items))
        .member("status", int(hasRecharged(player) ? ACTIVITY_STATUS_1 : ACTIVITY_STATUS_3));
}

ItemAmounts claimFirst(Player& player, const Run& run, const Json&, JsonWriter& reply)
{
    if (!hasRecharged(player))
        throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
    reply.member("status", int(ACTIVITY_STATUS_2));
    return claimOnce(player, run, 0, onlyStepOf(player, run).items);
}

bool isUnclaimed(const Player& player, const Run& run)
{
    return !isClaimed(player, run);
}

// --- The newcomer's pack: what its step needs is its price ---

void describePack(const Player& player, const Run& run, JsonWriter& detail)
{
    const ActivityStepRow& pack = onlyStepOf(player, run);
    detail.member("price", pack.need)
        .member("items", asPairs(pack.items))
        .member("time", run.secondsLeft(player.now()))
        .member("status", int(isClaimed(player, run) ? ACTIVITY_STATUS_2 : ACTIVITY_STATUS_1));
}

ItemAmounts buyPack(Player& player, const Run& run, const Json&, JsonWriter& reply)
{
    const ActivityStepRow& pack = onlyStepOf(player, run);
    if (isClaimed(player, run))
        throw Refusal{"THAN_LIMIT_SHOP"};
    payDiamonds(player, pack.need);
    reply.member("status", int(ACTIVITY_STATUS_2));
    return claimOnce(player, run, 0, pack.items);
}

// --- The first seven days: each gift waits from its day on ---

int statusOfDay(const Player& player, const Run& run, const ActivityStepRow& day)
{
    constexpr int NOT_YET = 4;
    const ClaimState state = stateOf(player, run, day, run.dayAt(player.now()));
    return state == ClaimState::Claimed     ? int(ACTIVITY_STATUS_2)
           : state == ClaimState::Claimable ? int(ACTIVITY_STATUS_1)
                                            : NOT_YET;
}

void describeWeek(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const day : stepsOf(player.config(), run.id))
        list.push_back(describeDay(*day, statusOfDay(player, run, *day)));
    detail.member("list", list);
}

ItemAmounts claimDay(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const std::int64_t day = asked["defid"].toInt();
    reply.member("id", day).member("status", int(ACTIVITY_STATUS_2));
    return claimStep(player, run, day, run.dayAt(player.now()));
}

// --- Signing in: a round goes on with the next day on which he comes, and then begins anew ---

constexpr std::string_view DAYS_SIGNED = "days";

struct Round
{
    std::vector<const ActivityStepRow*> days;
    int today = 1;
    bool isSigned = false;
};

Round roundOf(const Player& player, const Run& run)
{
    Round round{stepsOf(player.config(), run.id)};
    round.isSigned = isClaimed(player, run, dayOf(player.now()));
    round.today = int((noted(player, run, DAYS_SIGNED) - round.isSigned) % std::ssize(round.days)) + 1;
    return round;
}

void describeRound(const Player& player, const Run& run, JsonWriter& detail)
{
    const Round round = roundOf(player, run);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const day : round.days) {
        const bool waits = day->place() == round.today && !round.isSigned;
        list.push_back(describeDay(*day, waits                         ? ACTIVITY_STATUS_1
                                         : day->place() <= round.today ? ACTIVITY_STATUS_2
                                                                       : ACTIVITY_STATUS_3));
    }
    detail.member("currentDay", round.today).member("list", list);
}

ItemAmounts signIn(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const Round round = roundOf(player, run);
    if (asked["defid"].toInt() != round.today)
        throw Refusal{"EVENT_NOT_REWARD"};
    note(player, run, DAYS_SIGNED, 0, noted(player, run, DAYS_SIGNED) + 1);
    reply.member("id", round.today).member("status", int(ACTIVITY_STATUS_2));
    return claimOnce(player, run, dayOf(player.now()), round.days[std::size_t(round.today - 1)]->items);
}

// --- Codes: each holds once in a run of its activity ---

struct GiftCodeRow
{
    static const Table<GiftCodeRow> TABLE;

    Id<GiftCodeRow> id;
    std::string code; // in capitals
    ActivityId activity;
    ItemAmounts goods;

    void read(ConfigRow& in) { in("id", id)("code", code)("activity", activity)("goods", goods); }
};
const Table<GiftCodeRow> GiftCodeRow::TABLE("giftCode");

const GiftCodeRow& codeTyped(const Config& config, std::string_view typed)
{
    std::string code(trim(typed));
    for (char& letter : code)
        letter = char(std::toupper(static_cast<unsigned char>(letter)));
    for (const GiftCodeRow& row : config.all<GiftCodeRow>())
        if (row.code == code)
            return row;
    throw Refusal{"GIFT_CODE_ERR_CHAR"};
}

void redeem(Player& player, const Json& content)
{
    const GiftCodeRow& row = codeTyped(player.config(), content["code"].toText());
    const Run run = runOf(player, row.activity);
    if (run.state == ACTIVITY_OPEN_STATE_WILL_OPEN)
        throw Refusal{"ACTIVITY_NO_OPEN"};
    if (!run.isOpen())
        throw Refusal{"GIFT_CODE_OVER_TIME"};
    if (isClaimed(player, run, row.id.number()))
        throw Refusal{"GIFT_CODE_USE_CODE"};
    if (row.goods.empty())
        throw Refusal{"GIFT_CODE_ERR_CONFIG"};
    tellReward(player, row.activity, claimOnce(player, run, row.id.number(), row.goods));
}

const Feature feature({
    .name = "activity gifts",
    .requests = {{MsgCode::ACTIVITY_REDEEM, redeem}},
    .hooks = {Activity{.id = ACTIVITY_ID_FIRST,
                       .describe = describeFirst,
                       .claim = claimFirst,
                       .isOffered = isUnclaimed},
              Activity{.id = ACTIVITY_ID_NEWCOMER, .describe = describePack, .claim = buyPack},
              Activity{.id = ACTIVITY_ID_SEVENTHLOGIN,
                       .describe = describeWeek,
                       .claim = claimDay,
                       .isOffered = hasStepLeft},
              Activity{.id = ACTIVITY_ID_SIGNIN, .describe = describeRound, .claim = signIn},
              Activity{.id = ACTIVITY_ID_GIFT_EXCHANGE}, Activity{.id = ACTIVITY_ID_NEWREDEEM}},
});

} // namespace
} // namespace realm
