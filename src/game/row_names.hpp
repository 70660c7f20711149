// Servers name rows of the tables by number, and the client shows their names. A feature that brings one of
// these tables says how:
//
//     const NamesRows offices(CfgType::KINGDOM_OFFICER, nameIn<OfficerRow>);
#pragma once

#include "model/session.hpp"

#include <optional>

// Servers know the numbers below 200.
enum class CfgType
{
    ETC = 3,
    COUNTRY = 11,
    BUILDING = 12,
    TECH_UPDATE = 15,
    CFG_SOLDIER = 16,
    MAP_EVENT_DATA = 18,
    MAP_RAND_EVENT_DATA = 19,
    ACTIVITY_LIST = 24,
    FORTDATA = 32,
    BOSS_DATA = 114,
    HERO = 200,       // god-generals; the detail "leveltxt" asks for that in place of the name
    GODGENERAL_FIGHT, // the detail is a side: "A", "B", or the id of its god-general
    THRONE_DEF,
    NETBATTLE_FORTDATA,
    KINGDOM_OFFICER,
    PVE_TASK,
    SERVANT_BOOK,
    HERO_SKILL, // of god-generals
    HERO_BOOK_TYPE,
    THRONE_STRATEGY,
    SHIP_NPC_DATA
};

using RowName = std::optional<std::string>; // nothing where there is no such row
[[nodiscard]] RowName rowName(CfgType table, std::string_view id, std::string_view detail = {});

// Who fought: a lord's name as it is, or that of the row which "npc_fort:7" and its like stand for.
[[nodiscard]] std::string getNPCNameByType(std::string_view fighter);

class NamesRows
{
public:
    NamesRows(CfgType table, RowName (*name)(std::int64_t id, std::string_view detail));
};

template<class Row, auto NAME = &Row::name>
[[nodiscard]] RowName nameIn(std::int64_t id, std::string_view)
{
    const Row* const row = session().config.all<Row>().find(decltype(Row::id)(id));
    return row ? RowName(row->*NAME) : std::nullopt;
}
