// Alliances and their members. The part holds what other features read of the lord's own; lists to browse,
// applications and helps are the alliance screens' alone.
#pragma once

#include "data/end_time.hpp"
#include "data/ids.hpp"
#include "engine/base/json.hpp"

#include <map>

// Messages tell more or less of an alliance; what they leave out keeps the value that stands here.
struct FamilyData
{
    FamilyData() = default;
    FamilyData(const Json& c, const Clock& clock);

    AllianceId uid;
    std::string name;
    std::string ownerName;
    std::string notice;
    int familyFlag = 1;
    int freeFlagNum = 0; // changes of the flag that cost nothing
    int level = 0;
    std::int64_t exp = 0;
    std::int64_t levelExp = 0; // that the next level needs
    std::int64_t power = 0;
    int memberNumber = 0;
    int maxMember = 0;
    std::int64_t nowActive = 0;
    std::int64_t maxActive = 0;
    int recruit = 0;  // 1: open to all
    int minLevel = 0; // of those who join
    std::int64_t minPower = 0;
    bool needBuyPackage = false;
    int buyPackageLevelLimit = 5; // from this level on the leader may ask for that
    Json packageInfo;             // the packs that it offers, as sent
    int appalyStatus = 0;         // of the lord's application
    int sort = 0;
    Seconds quitTime{0};                     // how long one waits after leaving
    std::optional<EndTime> startDissolution; // while it is being dissolved
};

// A member, or a lord who could be invited.
struct FamilyMemberData
{
    FamilyMemberData() = default;
    // Each message has another place for the state of the invitation.
    FamilyMemberData(const Json& c, const Json& invitation);

    PlayerId uid;
    std::string name;
    int level = 0;
    std::int64_t power = 0;
    int degree = 0; // 1 leader, 2 deputy, 3 officer, 4 member
    int x = 0;      // of their city
    int y = 0;
    int helpNumber = 0; // helps given today, and the most
    int maxHelp = 0;
    std::int64_t contribution = 0;
    Millis offlineTime{0}; // when they left the game, on the server's clock; 0 while they play
    int inviteStatus = 0;  // 1: invited
};

struct AlliancePart
{
    std::optional<FamilyData> famliyInit;
    std::optional<FamilyMemberData> familyMember; // the lord
    std::map<PlayerId, FamilyMemberData> familyMemberList;
};
