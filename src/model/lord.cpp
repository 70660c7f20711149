// Who the lord is: told when the player enters the city, and again after a reconnect. Features whose data
// come with the same message take them in their own files.
#include "model/lord.hpp"

#include "data/config/buildings.hpp"
#include "data/config/lord.hpp"
#include "data/player/army.hpp"
#include "data/player/heroes.hpp"
#include "data/settings_records.hpp"
#include "model/city.hpp"
#include "model/domain.hpp"
#include "model/events.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

void takeLord(const Content& c, LordPart& lord)
{
    take(c["uid"], lord.uid);
    take(c["name"], lord.name);
    take(c["faceIcon"], lord.faceIcon);
    take(c["level"], lord.lv);
    take(c["exp"], lord.exp);
    take(c["country"], lord.countryId);
    take(c["fightPower"], lord.grade);
    take(c["prestige"], lord.prestige);
    take(c["updateName"], lord.updateName);
    take(c["sid"], lord.sid);
    take(c["source"], lord.source);
    lord.serverTimeOffset = Millis(c["offset"].toInt());
    lord.invitedNum = int(c["invitedNum"].toInt());
    lord.beenInvited = int(c["beenInvited"].toInt(1));
}

void takeWealth(const Content& c, const Clock& clock, WealthPart& wealth)
{
    take(c, wealth.stock);
    take(c["gem"], wealth.diamond);
    take(c["farmer"], wealth.curfarmer);
    take(c["power"], wealth.currentPower);
    take(c["maxPower"], wealth.maxPower);
    wealth.recover = endInSeconds(c["updatePowerTime"], clock);
}

void takeVip(const Content& c, const Clock& clock, VipPart& vip)
{
    take(c["vipLevel"], vip.vip);
    take(c["vipExp"], vip.vipExp);
    take(c["todayExp"], vip.todayExp);
    vip.vipTime = endInMillis(c["vipTime"], clock);
}

void takeHome(const Content& c, HomePart& home)
{
    take(c["familyUid"], home.familyUid);
    take(c["familyName"], home.familyName);
    home.degree = numberIn<int>(c["degree"]);
}

ProtectionPart readProtection(const Json& type, const Json& seconds, const Clock& clock)
{
    const std::int64_t number = type.toInt(int(ProtectedType::PROTECTED_TYPE_NONE));
    const bool known = number >= int(ProtectedType::PROTECTED_TYPE_COUNT_TIME) &&
                       number <= int(ProtectedType::PROTECTED_TYPE_MINE);
    constexpr std::int64_t LONGEST = std::numeric_limits<int>::max();
    return {known ? ProtectedType(number) : ProtectedType::PROTECTED_TYPE_NONE,
            EndTime(clock, std::chrono::seconds(std::clamp<std::int64_t>(seconds.toInt(), 0, LONGEST)))};
}

void updateProtected(Session& session, const Content& c)
{
    session.user.protection = readProtection(c["ptype"], c["time"], session.device.clock);
}

void initUserInfo(Session& session, const Content& c)
{
    const Clock& clock = session.device.clock;
    Player& user = session.user;
    takeLord(c, user.lord);
    takeWealth(c, clock, user.wealth);
    takeVip(c, clock, user.vip);
    takeDomain(session, c);
    takeHome(c, user.home);
    user.protection = readProtection(c["protectedType"], c["protectedTime"], clock);
    user.get<ArmyPart>().costFood = c["costFood"].toNumber();
    loadTroopPresets(session.device.settings, user.get<ArmyPart>());

    const std::chrono::seconds created(c["roleCreateTime"].toInt());
    user.lord.roleCreateTime = created != 0s ? Millis(created) : session.serverClock.now();
    if (std::exchange(user.lord.isNewRole, false))
        session.signals.raise(LordReported{LordReported::Created});
    session.signals.raise(LordReported{LordReported::Entered});
}

const Handles lord({
    {MsgCode::ROLE_INFO, initUserInfo},
    {MsgCode::MSG_LOARDCHANGE_ICON,
     [](Session& s, const Content& c) { s.user.lord.faceIcon = c["faceIcon"].toText(); }},
});

const Handles shield({
    {MsgCode::ROLE_PROTECTED, atHome<updateProtected>},
    {MsgCode::ROLE_CLEAN_PROTECTED_COUNTDONW, atHome<updateProtected>},
    {MsgCode::ROLE_CANCEL_PROTECTED, atHome<updateProtected>},
    {MsgCode::ROLE_PROTECTED_INFO, atHome<updateProtected>},
});

} // namespace

int getCenterBuildingTime()
{
    return townCentre() ? townCentre()->era : 0;
}

std::int64_t experienceNeeded()
{
    const auto& levels = session().config.all<LevelRow>();
    const int level = session().user.lord.lv;
    const LevelRow* const goal = levels.find(level + 1) ? levels.find(level + 1) : levels.find(level);
    return std::max<std::int64_t>(1, goal ? goal->exp : 0);
}

HeroId lordsFace()
{
    const HeroId hero(parseInt(session().user.lord.faceIcon).value_or(0));
    return session().user.get<HeroesPart>().servant.contains(hero) ? hero : HeroId();
}
