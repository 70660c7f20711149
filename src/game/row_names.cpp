#include "game/row_names.hpp"

#include "data/config/buildings.hpp"
#include "data/config/cross.hpp"
#include "data/config/heroes.hpp"
#include "data/config/lord.hpp"
#include "data/config/map.hpp"
#include "data/config/ocean.hpp"
#include "data/config/research.hpp"
#include "data/config/troops.hpp"
#include "engine/base/text.hpp"

namespace {

RowName nameOfCrossFort(std::int64_t id, std::string_view)
{
    const FortRow* const fort = GFortData(session().config, FortId(id));
    return fort ? RowName(fort->name) : std::nullopt;
}

auto& namers()
{
    static std::map<CfgType, RowName (*)(std::int64_t, std::string_view)> all{
        {CfgType::ETC, nameIn<ItemRow>},
        {CfgType::COUNTRY, nameIn<CountryRow>},
        {CfgType::BUILDING, nameIn<BuildingRow>},
        {CfgType::TECH_UPDATE, nameIn<TechRow>},
        {CfgType::CFG_SOLDIER, nameIn<SoldierRow>},
        {CfgType::MAP_EVENT_DATA, nameIn<LandRow>},
        {CfgType::MAP_RAND_EVENT_DATA, nameIn<MapEventRow>},
        {CfgType::FORTDATA, nameIn<FortRow>},
        {CfgType::NETBATTLE_FORTDATA, nameOfCrossFort},
        {CfgType::SERVANT_BOOK, nameIn<HeroRow>},
        {CfgType::BOSS_DATA, nameIn<BossRow>},
        {CfgType::SHIP_NPC_DATA, nameIn<ShipNpcRow>}};
    return all;
}

constexpr std::pair<std::string_view, CfgType> FIGHTERS[] = {{"npc_fort", CfgType::FORTDATA},
                                                             {"npc_point", CfgType::MAP_EVENT_DATA},
                                                             {"npc_ship", CfgType::SHIP_NPC_DATA},
                                                             {"npc_boss", CfgType::BOSS_DATA},
                                                             {"npc_hero", CfgType::HERO},
                                                             {"npc_throne", CfgType::THRONE_DEF},
                                                             {"npc_fort_even", CfgType::MAP_RAND_EVENT_DATA},
                                                             {"npc_fort_cross", CfgType::NETBATTLE_FORTDATA},
                                                             {"npc_magic_god", CfgType::BOSS_DATA}};

RowName nameOfFighter(const std::vector<std::string_view>& fields)
{
    if (fields.size() == 3 && fields[0] == "npc_hero_fight")
        return rowName(CfgType::GODGENERAL_FIGHT, fields[2], fields[1]);
    for (const auto& [kind, table] : FIGHTERS)
        if (fields.size() >= 2 && fields[0] == kind)
            return rowName(table, fields[1]);
    return std::nullopt;
}

} // namespace

NamesRows::NamesRows(CfgType table, RowName (*name)(std::int64_t, std::string_view))
{
    namers()[table] = name;
}

RowName rowName(CfgType table, std::string_view id, std::string_view detail)
{
    const auto namer = namers().find(table);
    const std::optional<std::int64_t> number = parseInt(id);
    return namer != namers().end() && number ? namer->second(*number, detail) : std::nullopt;
}

std::string getNPCNameByType(std::string_view fighter)
{
    return nameOfFighter(split(fighter, ':')).value_or(std::string(fighter));
}
