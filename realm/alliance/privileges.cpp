// What the three leading ranks have of their alliance's level: bonuses, and a salary each day.
#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"

namespace realm::alliance {
namespace {

// Gives the three leading ranks what their alliance's level grants: bonuses, added to their
// properties by grant, and a salary that claimSalary pays once a day. Both pass through
// privilegesOf, which yields nullptr for whoever has none. A claim is recorded as a deed, which
// isPaidToday looks up, and tellHint reports from the two whether a salary waits. showLevel reads
// the level table directly, so a member can view a level other than his alliance's.
enum SalaryState
{
    UNCLAIMED = 1,
    CLAIMED = 2
};

// In whichever alliance and rank.
bool isPaidToday(const Player& player)
{
    return tally(player, "claimSalary", ANY_SUBJECT, today(player)) > 0;
}

void showLevel(Player& player, const Json& content)
{
    const Alliance alliance = require(player);
    // levelOf takes an alliance, so the level asked about is wrapped in an otherwise default one.
    // The activity below is that of the player's own alliance.
    const Alliance asked{.level = int(content["level"].toInt())};
    std::vector<JsonWriter> list;
    for (const Privileges& rank : levelOf(player.world(), asked).privileges)
        list.push_back(
            JsonWriter().member("list", describeBonuses(rank)).member("rewards", asPairs(rank.salary)));
    player.send(MsgCode::ALLIANCE_BOUNS,
                JsonWriter()
                    .member("list", list)
                    .member("active", alliance.activity)
                    .member("maxActive", levelOf(player.world(), alliance).maxActive)
                    .member("state", int(isPaidToday(player) ? CLAIMED : UNCLAIMED)));
}

void claimSalary(Player& player, const Json&)
{
    const Privileges* const privileges = privilegesOf(player);
    if (!privileges)
        throw Refusal{"FAMILY_NOT_DEGREE"};
    if (isPaidToday(player))
        throw Refusal{"FAMILY_SALARY_TAKEN"};
    give(player, privileges->salary, Process::Reward);
    // isPaidToday counts this deed; without it the salary could be claimed again the same day.
    did(player, "claimSalary");
    player.send(MsgCode::ALLIANCE_GETBOUNS, JsonWriter().member("rewards", asPairs(privileges->salary)));
}

void tellHint(const Player& player)
{
    const bool waits = privilegesOf(player) && !isPaidToday(player);
    player.sendIfNew(MsgCode::ALLIANCE_BOUNSREDHINT, JsonWriter().member("type", int(waits)));
}

void tellMember(Player& player)
{
    // Left calls tellHint directly, because this check would keep the news from a lord who no
    // longer has an alliance.
    if (idOf(player) != 0)
        tellHint(player);
}

void grant(Player& player, Properties& properties)
{
    if (const Privileges* const privileges = privilegesOf(player))
        addTo(properties, privileges->bonuses);
}

const Feature feature({
    .name = "alliance privileges",
    .requests = {{MsgCode::ALLIANCE_BOUNS, showLevel}, {MsgCode::ALLIANCE_GETBOUNS, claimSalary}},
    .hooks = {Left{[](const Player& player, std::int64_t) { tellHint(player); }}},
    .tell = tellMember,
    .grant = grant,
    .settle = tellMember,
});

} // namespace

const Privileges* privilegesOf(const Player& player)
{
    const Degree degree = degreeOf(player);
    if (degree < DEGREE_LEADER || degree > DEGREE_OFFICER)
        return nullptr;
    const AllianceLevelRow& level = levelOf(player.world(), require(player));
    if (level.id < constant(player.config(), ConstKey::CK_STARTALLIANCEBOUNS_LEVEL))
        return nullptr;
    // The check of the rank keeps the index within the three leading ranks, the leader's being 0.
    // The pointer leads into the level's row, which the caller doesn't own.
    return &level.privileges[std::size_t(degree - DEGREE_LEADER)];
}

std::vector<JsonWriter> describeBonuses(const Privileges& privileges)
{
    std::vector<JsonWriter> bonuses;
    for (const auto& [property, value] : privileges.bonuses)
        bonuses.push_back(JsonWriter().member("propertyType", property).member("value", value));
    return bonuses;
}

} // namespace realm::alliance
