// An alliance's research: the members donate until a level has its points, and then a leader has it studied.
// What is finished improves the properties of all.
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "rules/alliance_research.hpp"

namespace realm::alliance {
namespace {

// Runs the research that an alliance shares. Donations add points to a technology's row in
// alliance_tech until the next level's price is met; then a member with the right to study begins
// a study, which ends by the realm timer of this name or at once for diamonds. These ways meet in
// reachLevel, which stores the new level, and grant turns the stored levels into properties. An
// alliance has one study at a time. Neighbours take part by sending the same requests as clients,
// so the same refusals hold for them.
constexpr std::string_view STUDY_ENDS = "alliance's study ends";
constexpr Millis COOLDOWN = 10min; // of one donation
constexpr std::int64_t CLEARING_PRICE = 50, DONATED_DIAMONDS = 10;
constexpr int SLOT_OPENS_ONE_IN = 3, DOUBLED_ONE_IN = 8;
constexpr int NEIGHBOURS_DONATIONS = 2; // of each, after a person's

// A technology as an alliance has it: a row of alliance_tech or, where there is none, the defaults
// with level 0. It is a copy, so a change lasts only once keepTech has stored it.
struct Tech
{
    int techid = 0;
    int level = 0;
    std::int64_t points = 0; // towards the next one
    Millis ends{0};          // of its study; 0 without one

    [[nodiscard]] bool isStudied() const { return ends != 0ms; }
    // nullptr at the highest level.
    [[nodiscard]] const AllianceTechRow* next(const Config& config) const
    {
        return findAllianceTech(config, techid, level + 1);
    }
};

// Those that have had a donation.
std::vector<Tech> techsOf(const World& world, std::int64_t id)
{
    std::vector<Tech> techs;
    for (const DbRow& row :
         world.db().query("SELECT tech, level, points, ends FROM alliance_tech WHERE alliance = ?", id))
        techs.push_back({int(row.integer(0)), int(row.integer(1)), row.integer(2), Millis(row.integer(3))});
    return techs;
}

Tech techOf(const World& world, std::int64_t id, std::int64_t techid)
{
    for (const Tech& tech : techsOf(world, id))
        if (tech.techid == techid)
            return tech;
    return {.techid = int(techid)};
}

std::optional<Tech> studyOf(const World& world, std::int64_t id)
{
    for (const Tech& tech : techsOf(world, id))
        if (tech.isStudied())
            return tech;
    return std::nullopt;
}

void keepTech(const World& world, std::int64_t id, const Tech& tech)
{
    world.db().run("INSERT OR REPLACE INTO alliance_tech VALUES (?, ?, ?, ?, ?)", id, tech.techid, tech.level,
                   tech.points, tech.ends.count());
}

bool isUnlocked(const World& world, std::int64_t id, const AllianceTechRow& row)
{
    // Each need is a technology and its least level: (7, 3) is met from level 3 of technology 7
    // on. Without needs all_of is true, so such a row is open from the start.
    return std::ranges::all_of(
        row.needtekId, [&](const auto& need) { return techOf(world, id, need.first).level >= need.second; });
}

Millis cooldownOf(const Player& player)
{
    const Millis ends(player.db().integer("SELECT ends FROM donation_cooldown WHERE lord = ?", player.id()));
    // Never negative, which donate relies on: with a cooldown that ended 3 minutes ago, the next
    // donation sets 10 minutes, not 7.
    return std::max(0ms, ends - player.now());
}

void setCooldown(const Player& player, Millis time)
{
    player.db().run("INSERT OR REPLACE INTO donation_cooldown VALUES (?, ?)", player.id(),
                    (player.now() + time).count());
}

// They change with each of his donations, and not by looking again.
std::array<DonationSlot, 3> slotsOf(const Player& player)
{
    // The roll is keyed by the slot, the lord and his number of donations, so payDonation finds
    // the same slots open that showSlots has shown, until donate records another deed.
    const auto isLucky = [&](std::string_view slot) {
        return player.world().dice(slot, player.id(), tally(player, "donate")) % SLOT_OPENS_ONE_IN == 0;
    };
    // nm names the slot in the client's request and is also the factor for contribution,
    // experience and activity. A gem above 0 means that the slot is paid in diamonds instead of
    // resources.
    return {{{.nm = 1, .isOpen = true},
             {.nm = 2, .isOpen = isLucky("second slot")},
             {.nm = 5, .isOpen = isLucky("third slot"), .gem = DONATED_DIAMONDS}}};
}

// --- Telling ---

JsonWriter describeTech(const Config& config, const Tech& tech)
{
    // Level 0 is described by the row of level 1 with active 0; at level 1 the id is the same and
    // active is 1.
    return JsonWriter()
        .member("id", findAllianceTech(config, tech.techid, std::max(1, tech.level))->id)
        .member("active", int(tech.level > 0))
        .member("point", tech.points);
}

JsonWriter describeStudy(const World& world, const Tech& tech)
{
    const JsonWriter entry = JsonWriter()
                                 .member("id", tech.next(world.config())->id)
                                 .member("countdown", (tech.ends - world.now()).count());
    return JsonWriter().member("list", std::vector{entry});
}

std::vector<JsonWriter> describeSlots(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const DonationSlot& slot : slotsOf(player))
        list.push_back(
            JsonWriter().member("nm", slot.nm).member("st", int(slot.isOpen)).member("gem", slot.gem));
    return list;
}

void tellContribution(const Player& player)
{
    player.on(Link::Game)
        .send(MsgCode::FAMILY_TECH_GIVEN, JsonWriter()
                                              .member("countDown", cooldownOf(player).count())
                                              .member("gongxian", owned(player, CONTRIBUTION)));
}

void showTree(Player& player, const Json&)
{
    const std::int64_t id = require(player).id;
    std::vector<JsonWriter> list;
    for (const Tech& tech : techsOf(player.world(), id))
        list.push_back(describeTech(player.config(), tech));
    player.send(MsgCode::FAMILY_TECH, JsonWriter().member("list", list));
    if (const std::optional<Tech> study = studyOf(player.world(), id))
        player.send(MsgCode::FAMILY_TECH_UPDATING, describeStudy(player.world(), *study));
    tellContribution(player);
}

void showSlots(Player& player, const Json& content)
{
    require(player);
    player.send(
        MsgCode::UNION_CONTRIBUTION,
        JsonWriter().member("techId", content["techId"].toInt()).member("list", describeSlots(player)));
}

// --- Donations ---

// An offer that was made in the last quarter of an hour still holds.
bool isAskedFor(const Player& player, const Resource& resource)
{
    // Compares addresses, not values: both sides must refer to the same shared Resource objects.
    return &resource == &resourceToDonate(player.now()) ||
           &resource == &resourceToDonate(player.now() - 15min);
}

// What the client says of amounts isn't read.
DonationSlot payDonation(const Player& player, const AllianceTechRow& row, const Json& content)
{
    const auto slots = slotsOf(player);
    const auto slot = std::ranges::find(slots, content["number"].toInt(), &DonationSlot::nm);
    const Resource* const resource = findResource(&Resource::item, ItemId(content["resourceId"].toInt()));
    // The diamond slot needs no resource. For the others this check also rules out a null
    // resource, which the payment below dereferences.
    if (slot == slots.end() || !slot->isOpen ||
        (slot->gem == 0 && !(resource && isAskedFor(player, *resource))))
        throw Refusal{"FAMILY_TECH_NO_SLOT"};
    if (slot->gem > 0)
        payDiamonds(player, slot->gem);
    else
        take(player, {{resource->item, row.cost.*resource->amount}}, Process::Spent);
    return *slot;
}

void donate(Player& player, const Json& content)
{
    World& world = player.world();
    const std::int64_t id = require(player).id;
    // Here techId is the id of a level's row, whereas beginStudy and finishAtOnce take the techid
    // that a technology's levels have in common.
    const AllianceTechRow* const row = world.config().find(AllianceTechId(content["techId"].toInt()));
    if (!row || !isUnlocked(world, id, *row))
        throw Refusal{"FAMILY_TECH_UNLOCK"};
    Tech tech = techOf(world, id, row->techid);
    // A donation counts towards the next level alone: at level 2 the row of level 3 is accepted
    // and no other. Once the points are complete, the technology is closed until its level has
    // risen.
    if (tech.isStudied() || tech.next(world.config()) != row || tech.points >= row->point)
        throw Refusal{"FAMILY_TECH_DONATED"};
    // Cooldowns add up, so donations can follow one another: 25 minutes left become 35, and
    // refusal begins at DONATION_WINDOW.
    if (cooldownOf(player) >= DONATION_WINDOW)
        throw Refusal{"FAMILY_TECH_UPRESOURCE_COUNTDOWN"};
    const int times = payDonation(player, *row, content).nm;
    // The bet doubles the technology's points and nothing else; times raises the other rewards but
    // not the points. Slot 5 without luck gives getpoint once and getgongxian five times.
    const int bet = world.random(DOUBLED_ONE_IN) == 0 ? 2 : 1;
    tech.points += row->getpoint * bet;
    keepTech(world, id, tech);
    setCooldown(player, cooldownOf(player) + COOLDOWN);
    // Must come before describeSlots below, since the count of donations decides which slots are
    // open.
    did(player, "donate", 1, row->techid);

    give(player, {{CONTRIBUTION, row->getgongxian * times}}, Process::Reward);
    gainExp(world, id, row->reward.second * times);
    changeActivity(world, id, times);
    JsonWriter news = describeTech(world.config(), tech);
    // Sent before the list is added to news, which changes it in place: the others don't get the
    // donor's slots.
    sendToMembers(world, id, MsgCode::UPDATE_FAMILY_TECH, news, player.id());
    player.send(MsgCode::UPDATE_FAMILY_TECH, news.member("list", describeSlots(player)));
    player.send(MsgCode::FAMILY_TECH_GIVEN_BET,
                JsonWriter().member("bet", bet).member("point", row->getpoint * bet));
}

void clearCooldown(Player& player, const Json&)
{
    require(player);
    if (cooldownOf(player) > 0ms)
        payDiamonds(player, CLEARING_PRICE);
    setCooldown(player, 0ms);
    player.send(MsgCode::FAMILY_TECH_CLEAR_TIME);
}

// --- Studies ---

void reachLevel(World& world, std::int64_t id, Tech tech, const AllianceTechRow& row)
{
    // finishAtOnce comes here while the timer still runs. Left alone it would call finishStudy
    // later, where value() throws if no study is found.
    if (tech.isStudied())
        world.stopTimer(STUDY_ENDS, id);
    tech.level = row.level;
    // Surplus points carry over: 130 at a price of 100 leave 30. setUpTech can arrive with fewer
    // than the price, hence the 0; after the highest level none are kept.
    tech.points = row.nextid ? std::max<std::int64_t>(0, tech.points - row.point) : 0;
    tech.ends = 0ms;
    // Stored inside the callback, because grant reads the level from the table:
    // changePropertiesOfAll has to surround the change.
    changePropertiesOfAll(world, id, [&] { keepTech(world, id, tech); });
    sendToMembers(world, id, MsgCode::FAMILY_FINISH_UPDATING,
                  JsonWriter().member("id", row.id).member("point", tech.points));
}

void finishStudy(World& world, std::int64_t id)
{
    const Tech study = studyOf(world, id).value();
    reachLevel(world, id, study, *study.next(world.config()));
}

void beginStudy(Player& player, const Json& content)
{
    World& world = player.world();
    const std::int64_t id = require(player, AllianceRight::Study).id;
    if (studyOf(world, id))
        throw Refusal{"FAMILY_TECH_UPING"};
    Tech tech = techOf(world, id, content["techId"].toInt());
    // A technology at its highest level, or an unknown one, gives nullptr and gets the same
    // refusal as missing points.
    const AllianceTechRow* const row = tech.next(world.config());
    if (!row || tech.points < row->point)
        throw Refusal{"FAMILY_TECH_POINT_NOT_ENOUGH"};
    log(world, id, AllianceLog::StudyBegun, {nameOf(player), inEachLanguage(row->name), concat(row->level)});
    if (content["quick"].toBool()) {
        payDiamonds(player, studyPrice(world.config(), row->time));
        return reachLevel(world, id, tech, *row);
    }
    // The row and the timer get the same moment. The points stay as they are until reachLevel
    // deducts the price.
    tech.ends = world.now() + row->time;
    keepTech(world, id, tech);
    world.setTimer(STUDY_ENDS, id, tech.ends);
    sendToMembers(world, id, MsgCode::FAMILY_TECH_UPDATING, describeStudy(world, tech));
}

void finishAtOnce(Player& player, const Json& content)
{
    const std::int64_t id = require(player, AllianceRight::Study).id;
    const Tech tech = techOf(player.world(), id, content["techId"].toInt());
    if (!tech.isStudied())
        throw Refusal{"FAMILY_TECH_NOT_UPING"};
    payDiamonds(player, studyPrice(player.config(), tech.ends - player.now()));
    finishStudy(player.world(), id);
}

void grant(Player& player, Properties& properties)
{
    // Adds the row of the reached level and not those below it.
    for (const Tech& tech : techsOf(player.world(), idOf(player)))
        if (const AllianceTechRow* const row = findAllianceTech(player.config(), tech.techid, tech.level))
            properties[row->exttype] += row->ext;
}

void forget(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance_tech WHERE alliance = ?", id);
    // Otherwise finishStudy would run for an alliance whose studies have just been deleted.
    world.stopTimer(STUDY_ENDS, id);
}

// --- The neighbours ---

// The open level that is nearest to its points; nullptr where none takes donations.
const AllianceTechRow* favouriteOf(const World& world, std::int64_t id)
{
    const AllianceTechRow* best = nullptr;
    double bestShare = -1;
    for (const AllianceTechRow& first : world.config().all<AllianceTechRow>()) {
        if (first.level != 1 || !isUnlocked(world, id, first))
            continue;
        const Tech tech = techOf(world, id, first.techid);
        const AllianceTechRow* const row = tech.next(world.config());
        // 60 of 100 points (0.6) beat 100 of 400 (0.25). A share of 1 is left out: the points are
        // complete, perhaps already under study, or there is no next level. At equal shares the
        // first stays, and the start at -1 lets one without points win.
        if (const double share = row ? double(tech.points) / double(row->point) : 1;
            share < 1 && share > bestShare)
            std::tie(best, bestShare) = std::pair(row, share);
    }
    return best;
}

// A person who leads chooses the studies himself.
void joinIn(const Player& person, int donations)
{
    World& world = person.world();
    const std::int64_t id = idOf(person);
    const Resource& resource = resourceToDonate(world.now());
    // The favourite is sought before each donation, because the last one may have completed its
    // points. Slot 1 is chosen since it is open at all times; refusals, as for too long a
    // cooldown, are ignored.
    for (const Player& neighbour : neighboursAlliedWith(person))
        for (int i = 0; i < donations; ++i)
            if (const AllianceTechRow* const row = favouriteOf(world, id))
                std::ignore = world.act(neighbour.id(), MsgCode::FAMILY_TECH_GIVEN,
                                        JsonWriter()
                                            .member("techId", row->id)
                                            .member("resourceId", resource.item)
                                            .member("num", row->cost.*resource.amount)
                                            .member("number", 1));
    // Tries each technology; beginStudy refuses those without enough points and the rest once a
    // study runs, so one begins at most.
    if (const Player leader = leaderOf(world, id); isNeighbour(leader))
        for (const Tech& tech : techsOf(world, id))
            std::ignore = world.act(leader.id(), MsgCode::FAMILY_TECH_UPDATING,
                                    JsonWriter().member("techId", tech.techid).member("quick", 0));
}

void donateWherePeopleAre(Player& neighbour)
{
    // The neighbour serves to reach the world. A round follows for each person signed in, so an
    // alliance with two of them gets two.
    for (const std::int64_t person : neighbour.world().signedIn())
        joinIn({neighbour.world(), person}, 1);
}

void setUpTech(Player& player, Words& words)
{
    const std::int64_t id = require(player).id;
    const Tech tech = techOf(player.world(), id, words.number());
    // ID is read before LEVEL, in two statements, as number() takes the next word. Unlike donate,
    // this skips needs, price and study time; a level already reached changes nothing.
    const AllianceTechRow* const row = findAllianceTech(player.config(), tech.techid, int(words.number()));
    if (!row)
        throw SetupMistake{"there is no such technology or level"};
    if (row->level > tech.level)
        reachLevel(player.world(), id, tech, *row);
}

const Feature feature({
    .name = "alliance research",
    .tables = {"CREATE TABLE alliance_tech (alliance INTEGER, tech INTEGER, level INTEGER, points INTEGER,"
               " ends INTEGER, PRIMARY KEY (alliance, tech)) WITHOUT ROWID",
               "CREATE TABLE donation_cooldown (lord INTEGER PRIMARY KEY, ends INTEGER)"},
    .requests = {{MsgCode::FAMILY_TECH, showTree},
                 {MsgCode::UNION_CONTRIBUTION, showSlots},
                 {MsgCode::FAMILY_TECH_GIVEN, donate},
                 {MsgCode::FAMILY_TECH_CLEAR_TIME, clearCooldown},
                 {MsgCode::FAMILY_TECH_UPDATING, beginStudy},
                 {MsgCode::FAMILY_TECH_UPDATING_SPEED, finishAtOnce}},
    .realmTimers = {{STUDY_ENDS, finishStudy}},
    .hooks = {Purse{.item = CONTRIBUTION,
                    .shortage = {"FAMILY_NOT_ENOUGH"},
                    .tell = [](const Player& player, const ItemAmounts&,
                               Process) { tellContribution(player); }},
              Dissolved{forget},
              Habit{.name = "donate",
                    .turn = donateWherePeopleAre,
                    .answers = "donate",
                    .answer = [](Player& person) { joinIn(person, NEIGHBOURS_DONATIONS); }},
              Setup{"alliance-tech", "ID LEVEL", "raises that technology of the alliance", setUpTech}},
    .tell = [](Player& player) { tellContribution(player); },
    .grant = grant,
});

} // namespace
} // namespace realm::alliance
