// All that the client knows about the player who is signed in. The server's messages fill it, screens read
// it, and logging out is `user = Player()`.
//
// What only some features need is a part of its own, found by its type: `user.get<ArmyPart>()`. It is defined
// in data/player/ if several features read it, else in its feature.
#pragma once

#include "data/parts.hpp"
#include "data/player/city.hpp"
#include "data/stock.hpp"
#include "engine/base/geometry.hpp"

#include <map>
#include <optional>
#include <string>

struct LordPart
{
    PlayerId uid;
    std::string name;
    std::string faceIcon;
    int lv = 1;
    std::int64_t exp = 0;
    CountryId countryId{1};
    std::int64_t grade = 110; // power
    std::int64_t prestige = 0;
    int updateName = 1; // free changes of the name
    std::string sid;    // the game server, and where the account is from: for purchases
    std::string source;
    Millis roleCreateTime{0};   // on the server's clock
    bool isNewRole = false;     // has just been created
    Millis serverTimeOffset{0}; // of its time zone from Greenwich
    int IDCertification = 0;
    int invitedNum = 0;
    int beenInvited = 1; // as long as he may still enter a friend's code

    std::map<std::string, double, std::less<>> propertyValue; // by `PROPERTYVALUE_…`
};

struct VipPart
{
    int vip = 0;
    std::int64_t vipExp = 0;
    std::int64_t todayExp = 0;
    EndTime vipTime;
};

struct WealthPart
{
    Stock stock{.food = 1000, .wood = 220, .stone = 5530, .gold = 440}; // until the server tells
    Stock max{.food = 1000, .wood = 220, .stone = 5530, .gold = 440};
    Stock perHour;
    std::int64_t diamond = 110;

    int maxfarmer = 0; // workers: room for, owned, busy
    int curfarmer = 0;
    int workfarmer = 0;
    [[nodiscard]] int idlefarmer() const { return curfarmer - workfarmer; }

    int currentPower = 0; // energy, and when it grows by one
    int maxPower = 0;
    EndTime recover;
};

enum class ProtectedType
{
    PROTECTED_TYPE_COUNT_TIME = -2, // no shield can be raised again yet
    PROTECTED_TYPE_NONE = -1,
    PROTECTED_TYPE_NEWPLAYER = 0,
    PROTECTED_TYPE_CAPTIVE = 1, // after the city has fallen
    PROTECTED_TYPE_MINE = 2     // raised by the player
};

struct ProtectionPart // the city's shield
{
    ProtectedType protectedType = ProtectedType::PROTECTED_TYPE_NONE;
    EndTime protectedTime;
};

struct Domain // the lord's city and land on the map of one server
{
    [[nodiscard]] Tile city() const { return {x, y}; }

    int x = 0;
    int y = 0;
    int lansize = 0; // land held
};

struct HomePart : Domain
{
    AllianceId familyUid; // none without an alliance
    std::string familyName;
    std::optional<int> degree; // the rank there: 1 leader to 4 member
};

struct Player : Parts
{
    LordPart lord;
    VipPart vip;
    WealthPart wealth;
    ProtectionPart protection;
    HomePart home;
    CityPart city;
};
