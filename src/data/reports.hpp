// Reports of battles and of scouts, whether they come with a mail, are pushed after a fight or were shared.
#pragma once

#include "data/config/items.hpp"
#include "data/map/cells.hpp"
#include "data/stock.hpp"
#include "engine/base/json.hpp"

// `rType`: the part that the report's owner had. Scouts and carriage raids know the first two.
enum class ReportRole
{
    None = 0,
    Attack = 1,
    Defence = 2,
    RallyAttack = 3,
    RallyDefence = 4
};

// `ft`: what was fought over.
enum class FightKind
{
    Wilds = 0, // bandits, a carriage
    Land = 1,
    Fort = 2, // or a throne
    City = 3,
    Stronghold = 4,
    GodTrial = 5,
    Boss = 6,
    GodBattle = 8, // between the hosts of two god-generals
    GodStruck = 9, // by the other's host
    Nameless = 10  // against what may have no level
};

// `pt`: why there was no battle.
enum class NoFight
{
    Fought = 0,
    Shielded = 1, // a shield went up while the attackers were on their way
    Undefended = 2
};

using PropertyList = std::vector<std::pair<std::string, double>>; // a lord's, in the server's order

struct TroopLine
{
    std::int64_t kind = 0; // a soldier's id, or minus a building's
    std::int64_t remaining = 0;
    std::int64_t dead = 0;
    std::int64_t kills = 0;
    std::int64_t wounded = 0;
    std::optional<int> step{}; // of a hero
    std::optional<int> level{};
};

struct ReportMember
{
    std::string name;
    std::vector<TroopLine> army;

    [[nodiscard]] std::int64_t kills() const;
};

struct ReportSide
{
    std::string name; // for getNPCNameByType
    int lv = 0;
    FlagId familyFlag;
    int members = 0;

    // From the summary.
    Tile place;
    std::int64_t kill = 0;
    std::int64_t lose = 0;
    std::int64_t disabled = 0;
    std::int64_t alive = 0;
    std::optional<std::int64_t> loseAtkTrap;
    PropertyList property;

    std::vector<ReportMember> fullinfo; // one, unless it was a rally
};

// It comes in three parts. Reports of scouts and of carriage raids have the first one too.
struct BattleReport
{
    void readHead(const Json& head);
    void readSummary(const Json& index1);
    void readTroops(const Json& index2);
    // Nothing where `share`, `index1` or `index2` is missing.
    [[nodiscard]] static std::optional<BattleReport> whole(const Json& record);

    [[nodiscard]] bool attacked() const
    {
        return rType == ReportRole::Attack || rType == ReportRole::RallyAttack;
    }
    [[nodiscard]] bool isRally() const { return rType > ReportRole::Defence; }
    [[nodiscard]] bool isHeroFight() const
    {
        return fighType == FightKind::GodBattle || fighType == FightKind::GodStruck;
    }
    [[nodiscard]] const ReportSide& own() const { return attacked() ? attacker : defender; }
    [[nodiscard]] const ReportSide& other() const { return attacked() ? defender : attacker; }

    Tile place;
    std::string name; // of the place; may be empty
    int landLv = 0;
    ReportRole rType = ReportRole::None;
    FightKind fighType = FightKind::Wilds;
    NoFight fightType = NoFight::Fought;
    bool won = false;
    bool belong = false; // the place has changed hands
    bool npc = false;
    std::int64_t durable = 0; // that the place has lost
    std::int64_t acnm = 0;    // recruit points
    ReportSide attacker;
    ReportSide defender;

    Stock resources; // won by the attacker, lost by the defender
    ItemAmounts itemList;
};

// What scouts have seen, or what a raided carriage had.
struct Findings
{
    struct Goods
    {
        ItemId item;
        std::int64_t total = 0;
        std::int64_t amount = 0; // that can be plundered
    };
    struct Force
    {
        std::vector<std::pair<SoldierId, std::int64_t>> kinds;
        std::optional<std::int64_t> num; // where only their number is known
    };
    struct Tower
    {
        BuildingId building;
        std::int64_t attack = 0;
        std::int64_t attacks = 0;
    };

    Findings() = default;
    explicit Findings(const Json& c);

    std::vector<Goods> item;
    std::int64_t allResource = 0;
    std::int64_t plunderingResource = 0;
    double punishment = 0;
    Force trap;
    Force army;
    std::optional<Tower> tower;
    PropertyList property;
    std::int64_t fightPower = 0;
    bool npc = false;
};
