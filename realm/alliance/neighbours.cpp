// The neighbours keep a lone player company. Most live in alliances of their own, which admit, invite and
// promote people; the others look for a person's.
#include "realm/neighbours.hpp"

#include "data/config_row.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"

namespace realm::alliance {
namespace {

// Lets neighbours found, join and lead alliances and answer what people do there. comeHome works
// from the configured rows and founds or joins directly; the habits go through ask, which sends a
// message code to the world in a neighbour's name, so an action can be refused and the code has to
// cope with that. isLedByNeighbour separates the alliances that admit, invite and promote from
// those that neighbours apply to. Tallies of deeds, such as applyToAlliance, keep invitations and
// applications from being repeated.
struct NeighbourAllianceRow
{
    static const Table<NeighbourAllianceRow> TABLE;

    int id = 0;
    Alliance alliance;
    std::vector<std::string> members; // in the order in which they move in, which is that of their ranks

    void read(ConfigRow& in)
    {
        in("id", id)("name", alliance.name)("shortName", alliance.shortName)("flag", alliance.flag);
        in("level", alliance.level)("minLevel", alliance.minLevel);
        in.text("notice", alliance.notice)("members", members);
    }
};
const Table<NeighbourAllianceRow> NeighbourAllianceRow::TABLE("neighbourAlliance");

constexpr int FIRST_APPLICANTS = 3;
// The contribution for which a neighbour promotes a person.
constexpr std::pair<Degree, std::int64_t> MERITS[] = {{DEGREE_DEPUTY, 1000}, {DEGREE_OFFICER, 50}};

// Whether it was granted.
bool ask(const Player& neighbour, MsgCode code, const JsonWriter& content)
{
    return !neighbour.world().act(neighbour.id(), code, content);
}

bool isLedByNeighbour(World& world, const Alliance& alliance)
{
    return isNeighbour(leaderOf(world, alliance.id));
}

// --- Their own alliances ---

// Also after he has been expelled or a save had none; but not into one that a person has come to lead.
void comeHome(Player& neighbour, Words&)
{
    World& world = neighbour.world();
    for (const NeighbourAllianceRow& row : world.config().all<NeighbourAllianceRow>()) {
        const auto place = std::ranges::find(row.members, nameOf(neighbour)) - row.members.begin();
        // The end position means that he isn't in this row. His alliance is looked up afresh for
        // each row, so once he has founded or joined one, the later rows are skipped.
        if (place == std::ssize(row.members) || idOf(neighbour) != 0)
            continue;
        const std::optional<Alliance> home = findByName(world, row.alliance.name);
        // Whichever member comes first founds it, whatever his place in the list. For the others,
        // 1 + place is held between deputy and member, so nobody joins as leader and those far
        // down the list come in as plain members.
        if (!home)
            establish(neighbour, row.alliance);
        else if (isLedByNeighbour(world, *home))
            join(neighbour, home->id,
                 Degree(std::clamp<std::int64_t>(1 + place, DEGREE_DEPUTY, DEGREE_MEMBER)));
    }
}

void admitPeople(Player& asker)
{
    World& world = asker.world();
    for (const Alliance& alliance : all(world))
        if (isLedByNeighbour(world, alliance))
            for (const Player& applicant : applicantsOf(world, alliance.id))
                ask(leaderOf(world, alliance.id), MsgCode::FAMILY_APPLY_INVITE,
                    JsonWriter().member("uid", applicant.id()).member("RefuseAggree", 1));
}

// Who looks for an alliance for the first time gets one invitation.
void invitePerson(Player& person)
{
    World& world = person.world();
    if (tally(person, "invitedByNeighbours") > 0 || tally(person, "applyToAlliance") > 0)
        return;
    // The first granted invitation is recorded and ends the search. Where none is granted nothing
    // is recorded, and the person can still be invited later.
    for (const Alliance& alliance : all(world))
        if (isLedByNeighbour(world, alliance) && alliance.minLevel <= levelOf(person) &&
            ask(leaderOf(world, alliance.id), MsgCode::FAMILY_REQUEST,
                JsonWriter().member("uid", person.id())))
            return did(person, "invitedByNeighbours");
}

void promotePerson(Player& person)
{
    const std::optional<Alliance> alliance = of(person);
    if (!alliance || !isLedByNeighbour(person.world(), *alliance))
        return;
    // Smaller degrees are higher ranks, and degreeOf is read anew each time. With a contribution
    // of 1200 a person is made deputy, and the officer's entry then no longer applies, so it can't
    // demote him; had the first request been refused, he would still be tried as officer. With 60
    // the officer's entry alone applies.
    for (const auto& [degree, merit] : MERITS)
        if (degree < degreeOf(person) && contributionOf(person) >= merit)
            ask(leaderOf(person.world(), alliance->id), MsgCode::FAMILY_SET_DEGREE,
                JsonWriter().member("uid", person.id()).member("degree", int(degree)));
}

// --- People's alliances ---

bool applyTo(const Player& neighbour, std::int64_t id)
{
    return tally(neighbour, "applyToAlliance", id, today(neighbour)) == 0 &&
           ask(neighbour, MsgCode::FAMILY_APPLY, JsonWriter().member("uid", id));
}

void sendApplicants(const Player& member, std::int64_t count)
{
    for (const Player& neighbour : neighboursOf(member.world()))
        if (count > 0 && applyTo(neighbour, idOf(member)))
            --count;
}

void seekAlliance(Player& neighbour)
{
    for (const Alliance& alliance : all(neighbour.world()))
        if (!isLedByNeighbour(neighbour.world(), alliance) && applyTo(neighbour, alliance.id))
            return;
}

void acceptInvitations(Player& host)
{
    // Covers the invitations of all neighbours, whoever the host is. Here uid is the alliance's
    // id, while FAMILY_REQUEST takes a person's.
    for (const Player& neighbour : neighboursOf(host.world()))
        for (const Alliance& alliance : invitationsOf(neighbour))
            ask(neighbour, MsgCode::FAMILY_AGREE,
                JsonWriter().member("uid", alliance.id).member("agree", true));
}

// --- Set-up ---

void setUpApplicants(Player& player, Words& words)
{
    // Called for its check: sendApplicants would take the id 0 of a lord without an alliance as it
    // is.
    require(player);
    sendApplicants(player, words.number());
}

void setUpCompany(Player& player, Words& words)
{
    std::int64_t count = words.number();
    // Those who belong somewhere don't use up the count, because the decrement stands behind the
    // first condition. With a count of 2 and the first neighbour taken, the second and third join.
    for (const Player& neighbour : neighboursOf(player.world()))
        if (idOf(neighbour) == 0 && count-- > 0)
            join(neighbour, require(player).id);
}

const Feature feature({
    .name = "neighbours' alliances",
    .hooks =
        {Lift{[](int) { return std::string("alliance-home"); }},
         Habit{.name = "admit", .turn = admitPeople, .answers = "applyToAlliance", .answer = admitPeople},
         Habit{.name = "invite", .answers = "seekAlliance", .answer = invitePerson},
         Habit{.name = "promote", .answers = "contributeToAlliance", .answer = promotePerson},
         Habit{.name = "apply",
               .turn = seekAlliance,
               .answers = "foundAlliance",
               .answer = [](Player& founder) { sendApplicants(founder, FIRST_APPLICANTS); }},
         Habit{.name = "agree", .answers = "inviteToAlliance", .answer = acceptInvitations},
         Setup{"alliance-home", "", "a neighbour goes into the alliance that he belongs to", comeHome},
         Setup{"alliance-applicants", "COUNT", "so many neighbours apply to the alliance", setUpApplicants},
         Setup{"alliance-company", "COUNT", "so many neighbours join the alliance", setUpCompany}},
});

} // namespace

Wording noticeOf(const World& world, const Alliance& alliance)
{
    // Compares the text and not the alliance: a notice goes out in each language while it equals a
    // configured one, and otherwise just as it is stored.
    for (const NeighbourAllianceRow& row : world.config().all<NeighbourAllianceRow>())
        if (row.alliance.notice == alliance.notice)
            return inEachLanguage(alliance.notice);
    return alliance.notice;
}

std::vector<Player> neighboursAlliedWith(const Player& person)
{
    std::vector<Player> allies;
    for (const Player& member : membersOf(person.world(), idOf(person)))
        if (member.id() != person.id() && isNeighbour(member))
            allies.push_back(member);
    return allies;
}

} // namespace realm::alliance
