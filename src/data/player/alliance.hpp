// Alliances and their members. Which one the lord is in stands in `user.home`; model/alliance.hpp has the
// usual questions.
#pragma once

#include "data/degree.hpp"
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
    std::string shorName; // its tag; not every server tells it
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
    Millis revTime{0};            // when this came, on the device's clock: the packs' times count from then
    int appalyStatus = 0;         // of the lord's application
    int sort = 0;
    Seconds quitTime{0};                     // how long one waits after leaving
    std::optional<EndTime> startDissolution; // while it is being dissolved
};

// A member, a lord who could be invited, or one who applies.
struct FamilyMemberData
{
    FamilyMemberData() = default;
    // Each message has another place for the state of the invitation.
    FamilyMemberData(const Json& c, const Json& invitation);

    PlayerId uid;
    std::string name;
    HeroId face{}; // the hero whose head stands for them
    int level = 0;
    std::int64_t power = 0;
    Degree degree = DEGREE_NONE;
    int x = 0; // of their city
    int y = 0;
    int helpNumber = 0; // helps given today, and the most
    int maxHelp = 0;
    std::int64_t contribution = 0;
    Millis offlineTime{0}; // when they left the game, on the server's clock; 0 while they play
    int inviteStatus = 0;  // 1: invited
};

// A call for help with some work.
struct FamilyHelpData
{
    enum Kind : int
    {
        Research = 0,
        Upgrade = 1,
        Construction = 2,
        Healing = 3,
        Repair // of a ship, which servers call healing too
    };
    struct Key
    {
        PlotId uid;
        BuildingId defId;
        PlayerId roleUid; // who calls

        friend auto operator<=>(const Key&, const Key&) = default;
    };

    FamilyHelpData() = default;
    explicit FamilyHelpData(const Json& c);

    Key key;
    std::string name;
    Kind ptype = Research;
    int helpNumber = 0; // helps so far, and the most
    int countHelpNumber = 0;
};
using FamilyHelps = std::map<FamilyHelpData::Key, FamilyHelpData>;

// A lord whose city has fallen to the alliance.
struct CaptiveData
{
    explicit CaptiveData(const Json& c);

    std::string name;
    std::string fname; // of his own alliance
    BuildingId clv;    // his town centre
    int landSize = 0;
    Tile home;
};

// The area into which the members may follow their leader's city.
struct AllianceMoveData
{
    EndTime tm; // over while there is none
    Tile centre;
    int value = 0; // the length of its side
    int huan = 0;  // the ring
};

// Rallies that wait for an answer.
struct AllianceConvergeHint
{
    int attack = 0;
    int defener = 0;

    [[nodiscard]] bool any() const { return attack + defener > 0; }
};

// A technology that the server has told of.
struct AllianceTechData
{
    enum Status : int
    {
        TECH_UNUSED = 1,       // what it builds on is missing
        TECH_USED = 2,         // its row is reached; donations go to the next one
        TECH_UNLOCKED = 3,     // nothing has been donated yet
        TECH_GIVEN = 5,        // donations go to its first level
        TECH_TECHING_UNSED = 6 // its row is being studied
    };

    Id<struct AllianceTechRow> defid;
    Status lockStatus = TECH_UNUSED;
    std::int64_t point = 0;
    EndTime end{}; // of the study
};

// What the lord knows of his own alliance. It is dropped as a whole when he is out of it.
struct AlliancePart
{
    std::optional<FamilyData> famliyInit;
    std::optional<FamilyMemberData> familyMember; // the lord
    std::map<PlayerId, FamilyMemberData> familyMemberList;
    std::optional<EndTime> familyabdicatetime;                    // while the leader hands the alliance over
    std::map<PlayerId, FamilyMemberData> familyRequestMemberInit; // who could be invited
    std::vector<FamilyMemberData> familyInviteMemberInit;         // who has applied, the latest last
    std::vector<CaptiveData> capticesList;

    FamilyHelps familyHelpList;          // the other members' calls that the lord can still answer
    FamilyHelps familyBeHelpList;        // his own
    std::vector<PlotId> familyHelpedBid; // where he has called

    std::map<int, AllianceTechData> familyTechServerDatas; // by technology
    EndTime donationCooldown;

    AllianceMoveData allianceMoveData;
    bool allianceBounshint = false; // a salary waits
    AllianceConvergeHint allianceConvergeHint;
    AllianceConvergeHint crossConvergeHint; // on the cross-server map
};

// What a lord without an alliance looks at.
struct AlliancesPart
{
    std::map<AllianceId, FamilyData> familyList;
    std::map<AllianceId, FamilyData> familyRequestList; // those that invite him
};

// The lord's own city has fallen.
struct MasterInfo
{
    std::string name;          // who holds it; may be empty
    EndTime time;              // of the revolt
    std::int64_t resource = 0; // points paid for it so far, and those needed
    std::int64_t maxResource = 0;
};
struct CaptivePart // of each map: `gameMap().lasting<CaptivePart>()`
{
    std::optional<MasterInfo> masterInfo;

    [[nodiscard]] bool isCaptured() const { return masterInfo.has_value(); }
};
