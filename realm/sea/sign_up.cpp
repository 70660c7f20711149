// Choosing a side for the ocean war, the list of the allies who have, and the way in.
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/buttons.hpp"
#include "realm/lord.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "realm/setups.hpp"

namespace realm::sea {
namespace {

constexpr int MOST_OF_AN_ALLIANCE = 20;
constexpr int FROM_THE_ACTIVITIES = 1; // a request's style: it only looks

// He and his allies, as far as they have signed up.
std::vector<Player> crewOf(const Player& player)
{
    const std::int64_t allies = alliance::idOf(player);
    std::vector<Player> crew;
    for (const Player& lord : allies != 0 ? alliance::membersOf(player.world(), allies) : std::vector{player})
        if (findMember(lord))
            crew.push_back(lord);
    return crew;
}

void requireSignUp(const Player& player)
{
    const SeaPhase phase = timetableOf(player.world()).phase;
    if (phase != SeaPhase::SignUp)
        throw Refusal{phase == SeaPhase::War ? "NAVY_SIGN_UP_OVER" : "NAVY_NOT_OPEN"};
}

void tellSide(const Player& player)
{
    player.send(MsgCode::MSG_OCEANWAR_JOINUS, JsonWriter().member("state", int(sideOf(player))));
}

void show(Player& player, const Json& content)
{
    const Timetable times = timetableOf(player.world());
    if (times.phase == SeaPhase::War && content["style"].toInt() != FROM_THE_ACTIVITIES)
        return enter(player);
    player.send(MsgCode::MSG_OCEANVIEW_SIGNUPINIT,
                JsonWriter()
                    .member("type", int(times.phase))
                    .member("state", int(sideOf(player)))
                    .member("countdown", (times.phaseEnds() - player.now()).count())
                    .member("currentNavyNum", std::ssize(crewOf(player)))
                    .member("maxNavyNum", MOST_OF_AN_ALLIANCE));
}

void join(const Player& player, SeaSide side)
{
    if (findMember(player))
        throw Refusal{"NAVY_HAVE_JOIN"};
    if (std::ssize(crewOf(player)) >= MOST_OF_AN_ALLIANCE)
        throw Refusal{"NAVY_NUM_FULL"};
    enrol(player, side);
    did(player, "seaSignUp");
}

void choose(Player& player, const Json& content)
{
    requireSignUp(player);
    if (const auto side = SeaSide(content["type"].toInt()); side != SeaSide::Leave)
        join(player, side);
    else if (findMember(player))
        withdraw(player);
    else
        throw Refusal{"NAVY_NOT_JOIN"};
    tellSide(player);
}

void showCrew(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const Player& lord : crewOf(player))
        list.push_back(JsonWriter()
                           .member("uid", lord.id())
                           .member("name", nameOf(lord))
                           .member("level", levelOf(lord))
                           .member("fightPower", powerOf(lord)));
    const std::optional<Alliance> allies = alliance::of(player);
    const bool mayRemove = allies && hasRight(alliance::degreeOf(player), AllianceRight::Admit) &&
                           timetableOf(player.world()).phase == SeaPhase::SignUp;
    player.send(MsgCode::MSG_SIGNUP_DETAILS, JsonWriter()
                                                 .member("familyName", allies ? allies->name : "")
                                                 .member("list", list)
                                                 .member("authority", mayRemove)
                                                 .member("state", int(sideOf(player))));
}

void remove(Player& player, const Json& content)
{
    requireSignUp(player);
    alliance::require(player, AllianceRight::Admit);
    const Player member(player.world(), content["uid"].toInt());
    if (!findMember(member) || !alliance::areAllies(player, member))
        throw Refusal{"NOT_JOIN_NAVAL_BATTLE"};
    withdraw(member);
    tellSide(member);
    showCrew(player, content);
}

bool isOpenTo(const Player& player)
{
    return timetableOf(player.world()).phase != SeaPhase::Closed && dockOf(player);
}

// --- Setting up ---

void skipTo(const Player& player, Millis moment)
{
    if (moment > player.now())
        skipTime(player.world(), moment - player.now());
}

void setUpSignUp(Player& player, Words& words)
{
    const Timetable times = timetableOf(player.world());
    const Millis next = times.phase == SeaPhase::War
                            ? player.config().all<CalendarRow>().find(ACTIVITY_ID_SEAWAR)->period
                            : 0ms;
    skipTo(player, next + (words.atEnd() ? times.opens : std::max(times.opens, times.begins - words.time())));
}

void setUpWar(Player& player, Words& words)
{
    const std::string_view side = words.atEnd() ? "navy" : words.word();
    if (side != "navy" && side != "pirates")
        throw SetupMistake{"SIDE is navy or pirates"};
    if (!findMember(player))
        enrol(player, side == "navy" ? SeaSide::Navy : SeaSide::Pirates);
    skipTo(player, timetableOf(player.world()).begins);
}

void setUpEnd(Player& player, Words&)
{
    skipTo(player, timetableOf(player.world()).ends);
}

const Feature feature({
    .name = "sea sign-up",
    .requests = {{MsgCode::MSG_OCEANVIEW_SIGNUPINIT, show},
                 {MsgCode::MSG_OCEANWAR_JOINUS, choose},
                 {MsgCode::MSG_SIGNUP_DETAILS, showCrew},
                 {MsgCode::MSG_CANCEL_SIGNUP, remove}},
    .hooks = {calendar::Activity{.id = ACTIVITY_ID_SEAWAR}, Opens{OpenButtonID_OceanViewBtn, isOpenTo},
              Setup{"sea-signup", "[LEFT]", "skips to the sign-up for an ocean war, of which so much is left",
                    setUpSignUp},
              Setup{"sea-war", "[SIDE]",
                    "signs a lord with a ship up as navy or pirates, and skips to the war", setUpWar},
              Setup{"sea-end", "", "skips to the end of the ocean war", setUpEnd}},
});

} // namespace
} // namespace realm::sea
