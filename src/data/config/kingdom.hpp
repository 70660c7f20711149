// The throne, and the kingdom that is ruled from it: strategies, posts, donations and policies.
#pragma once

#include "data/config/items.hpp"
#include "data/stock.hpp"

enum ThroneState : int
{
    THRONE_NORMAL = 0, // not fought for yet
    THRONE_CONTESTED = 1,
    THRONE_HELD = 2,
    THRONE_RULED = 3 // won, and safe from attack until the reign ends
};

// The pages of the kingdom's window.
enum KingdomDetail : int
{
    type_officer = 1,
    type_foundation = 2,
    type_nationalPolicy = 3,
    type_militaryPolicy = 4
};

// The lines of the treasury's log: rows of noticeInfo.
enum TreasuryEvent : int
{
    TREASURY_LEVY = 2001,
    TREASURY_GRANT = 2002,
    TREASURY_NEW_KING = 2003
};

using KingdomEffects = std::vector<std::pair<std::string, double>>; // properties, and by how much

using ThroneId = Id<struct ThroneRow>;
inline constexpr ThroneId HOME_THRONE{1};
struct ThroneRow
{
    static const Table<ThroneRow> TABLE;

    ThroneId id;
    std::string name;
    std::string preDes; // its paragraphs are parted by "|"
    std::string fightDes;
    std::int64_t npc = 0; // its guards, while no alliance holds it
    int npclv = 1;
    std::int64_t morale = 0;            // that wins it
    std::chrono::seconds moraleTime{1}; // of holding it, for one point
    std::chrono::seconds term{0};

    void read(ConfigRow& in);
};

using StrategyId = Id<struct StrategyRow>;
struct StrategyRow
{
    static const Table<StrategyRow> TABLE;

    StrategyId id;
    std::string name;
    std::string desc;
    std::string icon;
    std::int64_t schedule = 0; // so many launches of one alliance make it strike
    Stock resource;            // for one
    double wounds = 0;         // a share of the defenders
    std::int64_t morale = 0;   // that the holders lose
    std::chrono::seconds coldtime{0};

    void read(ConfigRow& in);
};

using KingdomBuffId = Id<struct KingdomBuffRow>;
struct KingdomBuffRow
{
    static const Table<KingdomBuffRow> TABLE;

    KingdomBuffId id;
    std::string desc;
    std::string icon;
    KingdomEffects effect;

    void read(ConfigRow& in);
};

using PostId = Id<struct OfficerRow>;
inline constexpr PostId KINGS_POST{1};
struct OfficerRow
{
    static const Table<OfficerRow> TABLE;

    PostId id;
    std::string name;
    std::string seal;    // a picture
    std::vector<KingdomBuffId> buffId;

    void read(ConfigRow& in);
};

// What the treasury takes.
using DonationId = Id<struct DonationRow>;
struct DonationRow
{
    static const Table<DonationRow> TABLE;

    DonationId id;               // that of the item
    std::int64_t nationCoin = 0; // crystals for the treasury
    std::int64_t playerCon = 0;  // contribution for the donor

    void read(ConfigRow& in);
};

using PolicyId = Id<struct PolicyRow>;
inline constexpr PolicyId POLICY_OF_LEVY{1}, POLICY_WITH_NAME{10};
struct PolicyRow
{
    static const Table<PolicyRow> TABLE;
    enum Kind : int
    {
        National = 1, // for all lords
        Military = 2  // for the ruling alliance
    };

    PolicyId id;
    Kind type = National;
    std::string name;
    std::string desc;
    std::string icon;
    std::int64_t coinExpend = 0;
    std::chrono::seconds coldtime{0};
    std::chrono::seconds lasttime{0}; // none: it acts at once
    std::vector<PostId> office;       // who may publish it
    KingdomEffects effect;

    void read(ConfigRow& in);
};

[[nodiscard]] constexpr PolicyRow::Kind policiesOn(KingdomDetail page)
{
    return page == type_militaryPolicy ? PolicyRow::Military : PolicyRow::National;
}

inline constexpr int SHORTEST_MOTTO = 4, LONGEST_MOTTO = 100; // by getStringLength
