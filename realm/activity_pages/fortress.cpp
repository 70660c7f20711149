// The race for the forts: in each run, the first alliances to take one are paid by mail. A step is a place,
// and its items are two for each rank, from the leader down.
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"

namespace realm {
namespace {

using namespace calendar;

constexpr MailTemplateId MAIL_OF_THE_RACE{3152};
constexpr std::string_view PAID = "paid";

// With the names of that day.
struct Winner
{
    std::int64_t alliance = 0;
    std::string name;
    std::string leader;
};

std::vector<Winner> winnersOf(const World& world, const Run& run)
{
    std::vector<Winner> winners;
    for (const DbRow& row : world.db().query(
             "SELECT alliance, name, leader FROM fort_race WHERE run = ? ORDER BY place", run.number))
        winners.push_back({row.integer(0), std::string(row.text(1)), std::string(row.text(2))});
    return winners;
}

void describe(const Player& player, const Run& run, JsonWriter& detail)
{
    const std::vector<Winner> winners = winnersOf(player.world(), run);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const place : stepsOf(player.config(), run.id)) {
        JsonWriter card = JsonWriter().member("rewarder", asPairs(place->items));
        if (const std::size_t index = list.size(); index < winners.size())
            card.member("familyName", winners[index].name).member("ownerName", winners[index].leader);
        list.push_back(card);
    }
    detail.member("list", list);
}

ItemAmounts shareOf(const ActivityStepRow& place, Degree degree)
{
    const std::size_t first = 2 * std::size_t(degree - DEGREE_LEADER);
    return {place.items.at(first), place.items.at(first + 1)};
}

void finish(World& world, const FortRow&, std::int64_t, std::int64_t id)
{
    if (id == 0)
        return;
    const Run run = runOf(world, ACTIVITY_ID_BATTLE_FOR_FORTRESS);
    const std::vector<const ActivityStepRow*> places = stepsOf(world.config(), run.id);
    const std::vector<Winner> winners = winnersOf(world, run);
    if (!run.isOpen() || winners.size() >= places.size() ||
        std::ranges::count(winners, id, &Winner::alliance) > 0)
        return;
    const ActivityStepRow& place = *places[winners.size()];
    world.db().run("INSERT INTO fort_race VALUES (?, ?, ?, ?, ?)", run.number, place.place(), id,
                   alliance::find(world, id).value().name, nameOf(alliance::leaderOf(world, id)));
    for (const Player& member : alliance::membersOf(world, id)) {
        if (noted(member, run, PAID) != 0) // in the alliance that he was in before
            continue;
        note(member, run, PAID, 0, 1);
        mail(member, MAIL_OF_THE_RACE, shareOf(place, alliance::degreeOf(member)), {concat(place.place())});
    }
}

const Feature feature({
    .name = "fort race",
    .tables = {"CREATE TABLE fort_race (run INTEGER, place INTEGER, alliance INTEGER, name TEXT, leader TEXT,"
               " PRIMARY KEY (run, place)) WITHOUT ROWID"},
    .hooks = {Activity{.id = ACTIVITY_ID_BATTLE_FOR_FORTRESS, .describe = describe},
              alliance::FortHandedOver{finish}},
});

} // namespace
} // namespace realm
