// The levels of an alliance, and what its log can tell.
#pragma once

#include "data/config.hpp"

struct AllianceLevelRow
{
    static const Table<AllianceLevelRow> TABLE;

    int id = 0;           // the level, from 1 without gaps
    std::int64_t exp = 0; // that leads to the next level
    int maxMember = 0;
    std::int64_t maxActive = 0;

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
