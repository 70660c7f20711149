// Miracle soldiers are trained at the forts of the lord's alliance, one order at a time, and join his city
// one by one. What is paid for is delivered, also when the fort is lost.
#include "net/codes.hpp"
#include "realm/army/training.hpp"
#include "realm/city/buildings.hpp"
#include "realm/city/speed_up.hpp"
#include "realm/god_generals/friendship.hpp"
#include "rules/price.hpp"

namespace realm::gods {
namespace {

constexpr std::string_view NEXT_RECRUIT = "miracle recruit";

struct Training
{
    const MiracleRecruitRow* row = nullptr; // never null
    Millis each{0};
    std::int64_t total = 0;
    std::int64_t left = 0;
    Millis since{0}; // when the present soldier was begun

    [[nodiscard]] Millis ends() const { return since + each * left; }
};

std::optional<Training> trainingOf(const Player& player)
{
    for (const DbRow& kept : player.db().query(
             "SELECT soldier, each_takes, total, to_come, since FROM god_recruit WHERE player = ?",
             player.id()))
        return Training{&player.config()[Id<MiracleRecruitRow>(kept.integer(0))], Millis(kept.integer(1)),
                        kept.integer(2), kept.integer(3), Millis(kept.integer(4))};
    return {};
}

Training requireTraining(const Player& player)
{
    const std::optional<Training> training = trainingOf(player);
    if (!training)
        throw Refusal{"GOD_RECRUITS_NONE"};
    return *training;
}

JsonWriter describeTraining(const Player& player, const Training& training)
{
    return JsonWriter()
        .member("type", training.row->type)
        .member("defId", training.row->id)
        .member("num", training.left)
        .member("totalnum", training.total)
        .member("time", training.each.count())
        .member("ptime", training.left > 0 ? (player.now() - training.since).count() : 0);
}

// Enlists who is ready, with so much time saved, and tells of the rest under that code.
void advance(const Player& player, Training training, Millis saved, MsgCode code)
{
    training.since -= saved;
    if (const std::int64_t ready = std::min(training.left, (player.now() - training.since) / training.each);
        ready > 0) {
        training.left -= ready;
        training.since += training.each * ready;
        army::recruit(player, training.row->soldier(), ready);
    }
    if (training.left > 0) {
        player.db().run("INSERT OR REPLACE INTO god_recruit VALUES (?, ?, ?, ?, ?, ?)", player.id(),
                        training.row->id.number(), training.each.count(), training.total, training.left,
                        training.since.count());
        player.setTimer(NEXT_RECRUIT, 0, training.since + training.each);
    } else {
        player.db().run("DELETE FROM god_recruit WHERE player = ?", player.id());
        player.stopTimer(NEXT_RECRUIT, 0);
    }
    player.send(code, describeTraining(player, training));
}

void showTypes(Player& player, const Json&)
{
    const std::optional<Training> training = trainingOf(player);
    std::vector<JsonWriter> list;
    for (int type = 1; type <= GOD_GENERAL_TYPES; ++type)
        if (const bool trains = training && training->row->type == type; trains || holdsFortOf(player, type))
            list.emplace_back(trains ? describeTraining(player, *training) : JsonWriter())
                .member("recruitType", type);
    player.send(MsgCode::FORT_MIRACLE_RECRUIT_LIST, JsonWriter().member("list", list));
}

void train(Player& player, const Json& content)
{
    const Config& config = player.config();
    const MiracleRecruitRow* const row = config.find(Id<MiracleRecruitRow>(content["defId"].toInt()));
    const std::int64_t count = content["num"].toInt();
    if (!row || count < 1 || count > MOST_MIRACLE_RECRUITS)
        throw Refusal{"UNKNOWN_DEFTYPE"};
    requireFortOf(player, row->type);
    if (centreLevel(player) < row->level)
        throw Refusal{"LEVEL_NOT_ENOUGH"};
    if (trainingOf(player))
        throw Refusal{"GOD_RECRUITS_BUSY"};
    const SoldierRow& soldier = config[row->soldier()];
    const Training training{row, soldier.traintime, count, count, player.now()};
    const bool atOnce = content["quick"].toInt() == 1;
    if (atOnce)
        army::payToTrainAtOnce(player, soldier, count, training.each);
    else
        take(player, army::priceOf(soldier, count), Process::Spent);
    advance(player, training, atOnce ? training.each * count : 0ms, MsgCode::FORT_MIRACLE_RECRUIT_TRAN);
}

// The present soldier counts in full.
void finishNow(Player& player, const Json&)
{
    const Training training = requireTraining(player);
    const Millis time = training.each * training.left;
    payDiamonds(player, getGemCost(player.config(), {.kind = WorkKind::Training, .time = time}, {}));
    advance(player, training, time, MsgCode::FORT_MIRACLE_RECRUIT_DIAMOND_SPEED);
}

void speedUp(Player& player, const Json& content)
{
    const Training training = requireTraining(player);
    const Millis saved = useSpeedUps(player, content["itemDefId"], content["itemNum"], USETYPE_TRAIN,
                                     training.ends() - player.now());
    advance(player, training, saved, MsgCode::FORT_MIRACLE_RECRUIT_PROP_SPEED);
}

void deliver(Player& player, std::int64_t)
{
    advance(player, requireTraining(player), 0ms, MsgCode::FORT_MIRACLE_RECRUIT_SINGLE_TRANED);
}

const Feature feature({
    .name = "miracle recruits",
    .tables = {"CREATE TABLE god_recruit (player INTEGER PRIMARY KEY, soldier INTEGER, each_takes INTEGER,"
               " total INTEGER, to_come INTEGER, since INTEGER)"},
    .requests = {{MsgCode::FORT_MIRACLE_RECRUIT_LIST, showTypes},
                 {MsgCode::FORT_MIRACLE_RECRUIT_TRAN, train},
                 {MsgCode::FORT_MIRACLE_RECRUIT_DIAMOND_SPEED, finishNow},
                 {MsgCode::FORT_MIRACLE_RECRUIT_PROP_SPEED, speedUp}},
    .timers = {{NEXT_RECRUIT, deliver}},
});

} // namespace
} // namespace realm::gods
