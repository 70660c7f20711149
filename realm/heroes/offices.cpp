// Heroes in the offices of the city's buildings. They serve there also while they are away.
#include "net/msg/heroes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "rules/hero_offices.hpp"

namespace realm::heroes {
namespace {

std::vector<OfficeSeat> seatsOf(const Player& player)
{
    std::vector<OfficeSeat> buildings;
    for (const Building& building : buildingsOf(player))
        buildings.push_back({building.plot, building.row});
    return seatsAmong(player.config(), buildings);
}

// With all slots that the city has, also the empty ones.
Appointments appointmentsOf(const Player& player)
{
    Appointments appointments;
    for (const OfficeSeat& seat : seatsOf(player))
        appointments[seat.row->type].resize(std::size_t(slotsOf(player.config(), *seat.row)));
    for (const DbRow& row :
         player.db().query("SELECT building, slot, hero FROM hero_office WHERE player = ?", player.id())) {
        const auto slots = appointments.find(row.text(0));
        if (slots != appointments.end() && row.integer(1) < std::ssize(slots->second))
            slots->second[std::size_t(row.integer(1))] = HeroId(row.integer(2));
    }
    return appointments;
}

// What isn't named becomes empty. Refuses a hero in a slot that the city lacks.
Appointments fitted(const Appointments& wanted, Appointments slots)
{
    for (auto& [type, heroes] : slots)
        std::ranges::fill(heroes, HeroId());
    for (const auto& [type, heroes] : wanted)
        for (std::size_t slot = 0; slot < heroes.size(); ++slot) {
            if (!heroes[slot])
                continue;
            if (!slots.contains(type) || slot >= slots.at(type).size())
                throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
            slots.at(type)[slot] = heroes[slot];
        }
    return slots;
}

void putInOffice(const Player& player, HeroId hero, const std::string& type, std::size_t slot)
{
    if (!find(player, hero))
        throw Refusal{"HERO_NOT_FOUND"};
    if (player.db().has("SELECT 1 FROM hero_office WHERE player = ? AND hero = ?", player.id(),
                        hero.number()))
        throw Refusal{"SERVANT_BUSY"};
    player.db().run("INSERT INTO hero_office VALUES (?, ?, ?, ?)", player.id(), hero.number(), type,
                    std::int64_t(slot));
}

void appoint(const Player& player, const Appointments& wanted)
{
    const Appointments before = appointmentsOf(player);
    const Appointments after = fitted(wanted, before);
    for (const OfficeSeat& seat : seatsOf(player))
        if (after.at(seat.row->type) != before.at(seat.row->type) && workAt(player, seat.plot))
            throw Refusal{"HERO_OFFICE_IS_BUSY"};
    changeProperties(player, [&] {
        player.db().run("DELETE FROM hero_office WHERE player = ?", player.id());
        for (const auto& [type, heroes] : after)
            for (std::size_t slot = 0; slot < heroes.size(); ++slot)
                if (heroes[slot])
                    putInOffice(player, heroes[slot], type, slot);
    });
    if (after != before)
        did(player, "heroEnter");
}

void tellAppointments(Player& player, const Json&)
{
    player.send(MsgCode::HEROENTER_INITDATA,
                JsonWriter().member("list", msg::listOf(appointmentsOf(player))));
}

void grantBonuses(Player& player, Properties& properties)
{
    for (const DbRow& row : player.db().query(
             "SELECT hero.id, hero.level, office.building FROM hero_office AS office JOIN hero"
             " ON hero.player = office.player AND hero.id = office.hero WHERE office.player = ?",
             player.id()))
        for (const OfficeBonus& bonus :
             bonusesInOffice(player.config()[HeroId(row.integer(0))], int(row.integer(1)), row.text(2)))
            properties[bonus.property] += bonus.value;
}

void setUpOffice(Player& player, Words& words)
{
    const HeroId hero = words.row<HeroRow>(player.config()).id;
    Appointments appointments = appointmentsOf(player);
    std::vector<HeroId>& slots = appointments[std::string(words.word())];
    const auto empty = std::ranges::find(slots, HeroId());
    if (empty == slots.end())
        throw SetupMistake{"that kind of building has no empty slot"};
    *empty = hero;
    appoint(player, appointments);
}

const Feature feature({
    .name = "offices",
    .tables = {"CREATE TABLE hero_office (player INTEGER, hero INTEGER, building TEXT, slot INTEGER,"
               " PRIMARY KEY (player, hero)) WITHOUT ROWID"},
    .requests = {{MsgCode::HEROENTER_INITDATA, tellAppointments},
                 {MsgCode::HEROENTER_DATASEND,
                  [](Player& player, const Json& content) {
                      appoint(player, readAppointments(content["enterData"]));
                  }}},
    .hooks = {Setup{"appoint", "HERO TYPE", "puts one of the lord's heroes in office", setUpOffice}},
    .grant = grantBonuses,
});

} // namespace

std::vector<ServantData> onTheWall(const Player& player)
{
    std::vector<ServantData> defenders;
    Appointments appointments = appointmentsOf(player);
    for (const HeroId id : appointments[std::string(BUILDING_TYPE_DOOR)])
        if (const auto hero = find(player, id); hero && hero->state == ServantState::SERVANT_STATE_FREE)
            defenders.push_back(*hero);
    return defenders;
}

} // namespace realm::heroes
