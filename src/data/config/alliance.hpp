// The levels of an alliance, its research, and what its log can tell.
#pragma once

#include "data/config/items.hpp"
#include "data/stock.hpp"

#include <array>
#include <chrono>

// What one of the three leading ranks enjoys.
struct Privileges
{
    std::vector<std::pair<std::string, double>> bonuses; // by the keys of a lord's properties
    ItemAmounts salary;                                  // of a day
};

struct AllianceLevelRow
{
    static const Table<AllianceLevelRow> TABLE;

    int id = 0;           // the level, from 1 without gaps
    std::int64_t exp = 0; // that leads to the next level
    int maxMember = 0;
    std::int64_t maxActive = 0;
    std::vector<std::string> name;        // of the three leading ranks, the leader's first
    std::array<Privileges, 3> privileges; // of these: columns bonus1, salary1 …

    void read(ConfigRow& in);
};

// One level of a technology that members donate for.
using AllianceTechId = Id<struct AllianceTechRow>;
struct AllianceTechRow
{
    static const Table<AllianceTechRow> TABLE;

    AllianceTechId id;
    int techid = 0; // the technology
    int level = 0;
    AllianceTechId nextid;
    int posi = 0;                               // column of the tree, from 1
    int sort = 0;                               // row: 1 bottom, 2 middle, 3 top
    std::vector<std::pair<int, int>> needtekId; // technologies and their levels
    std::string name;
    std::string desc;
    std::string icon;
    std::string exttype; // the property that it improves for all members, and by how much altogether
    double ext = 0;
    std::string beforetxt; // that effect in words, before and after
    std::string successtxt;
    std::int64_t point = 0; // that its study needs
    std::chrono::seconds time{0};

    // Of one donation.
    Stock cost; // any one of the columns food, wood, stone and gold
    std::int64_t getpoint = 0;
    std::int64_t getgongxian = 0;
    std::pair<std::string, std::int64_t> reward; // "exp:20": experience of the alliance

    void read(ConfigRow& in);
};

// Behind each, the values that go with it. A place is "x,y", a rank its number.
enum class AllianceLog : int
{
    Joined = 1,             // lord
    Left = 2,               // lord
    Promoted = 3,           // who did it, lord, rank
    Demoted = 4,            // who did it, lord, rank
    MemberFreed = 5,        // lord, place
    MemberCaptured = 6,     // lord, place, captor
    CastellanAppointed = 7, // who did it, lord, fort's name
    EnemyCaptured = 8,      // lord, place, captor
    StudyBegun = 9,         // who did it, technology's name, level
    FortTaken = 10,         // fort's id
    Founded = 11,           // lord
    BuffStarted = 12,       // who did it, buff's name, activity spent
    LevelReached = 13,      // level
    Expelled = 14,          // who did it, lord
    Renamed = 15,
    Rallied = 16,  // its leader, lords, soldiers, target's alliance or "", target, place
    FortLost = 17, // fort's name, winner's alliance or "", winner, soldiers
    FlagChanged = 18,
    NoticeChanged = 19,
    HandedOver = 22,  // former leader, new one
    ThroneTaken = 23, // lord, soldiers, anything, former holder
    ThroneLost = 24   // defender, anything, winner
};

struct UnionLogRow
{
    static const Table<UnionLogRow> TABLE;

    AllianceLog id{};
    std::vector<std::string> data; // pieces, with markup; a value follows each

    void read(ConfigRow& in);
};
