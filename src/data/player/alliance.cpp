#include "data/player/alliance.hpp"

#include "data/reading.hpp"

FamilyData::FamilyData(const Json& c, const Clock& clock)
    : uid(c["uid"].toInt()), name(c["name"].toText()), shorName(c["shorName"].toText()),
      ownerName(c["ownerName"].toText()), notice(c["notice"].toText()),
      familyFlag(int(c["familyFlag"].toInt(1))), freeFlagNum(int(c["freeFlagNum"].toInt())),
      level(int(c["level"].toInt())), exp(c["exp"].toInt()), levelExp(c["levelExp"].toInt()),
      power(c["power"].toInt()), memberNumber(int(c["memberNumber"].toInt())),
      maxMember(int(c["maxMember"].toInt())), nowActive(c["nowActive"].toInt()),
      maxActive(c["maxActive"].toInt()), recruit(int(c["recruit"].toInt())),
      minLevel(int(c["minLevel"].toInt())), minPower(c["minPower"].toInt()),
      needBuyPackage(c["needBuyPackage"].toInt() == 1),
      buyPackageLevelLimit(int(c["buyPackageLevelLimit"].toInt(5))), packageInfo(c["packageInfo"]),
      revTime(clock.elapsed()), appalyStatus(int(c["appalyStatus"].toInt())), sort(int(c["sort"].toInt())),
      quitTime(c["quitTime"].toNumber())
{
    if (const Millis left(c["time"].toInt(-1)); left >= Millis(0))
        startDissolution = EndTime(clock, left);
}

FamilyMemberData::FamilyMemberData(const Json& c, const Json& invitation)
    : uid(c["uid"].toInt()), name(c["name"].toText()), face(c["faceIcon"].toInt()),
      level(int(c["level"].toInt())), power(c["power"].toInt()), degree(Degree(c["degree"].toInt())),
      x(int(c["x"].toInt())), y(int(c["y"].toInt())), helpNumber(int(c["helpNumber"].toInt())),
      maxHelp(int(c["maxHelp"].toInt())), contribution(c["contribution"].toInt()),
      offlineTime(c["lastlogout"].toInt()), inviteStatus(int(invitation.toInt()))
{}

FamilyHelpData::FamilyHelpData(const Json& c)
    : key{PlotId(c["uid"].toInt()), BuildingId(c["defId"].toInt()), PlayerId(c["roleUid"].toInt())},
      name(c["name"].toText()), ptype(Kind(c["type"].toInt())), helpNumber(int(c["helpNumber"].toInt())),
      countHelpNumber(int(c["countHelpNumber"].toInt()))
{}

CaptiveData::CaptiveData(const Json& c)
    : name(c["name"].toText()), fname(c["fname"].toText()), clv(c["clv"].toInt()),
      landSize(int(c["landSize"].toInt())), home(readTile(c))
{}
