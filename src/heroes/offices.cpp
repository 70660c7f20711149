#include "heroes/offices.hpp"

#include "data/texts.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "rules/hero_offices.hpp"

#include <array>

namespace heroes {
namespace {

// From the civil tab, the second half comes first.
constexpr std::array FILLING_ORDER{BUILDING_TYPE_DOOR,   BUILDING_TYPE_WONDER,  BUILDING_TYPE_BARRACK,
                                   BUILDING_TYPE_RANGE,  BUILDING_TYPE_HORSE,   BUILDING_TYPE_SIEGE,
                                   BUILDING_TYPE_CENTER, BUILDING_TYPE_COLLEGE, BUILDING_TYPE_ABBEY,
                                   BUILDING_TYPE_FOOD,   BUILDING_TYPE_LUMBER,  BUILDING_TYPE_STONE};

const HeroOfficeRow& rowOf(const Office& office)
{
    return *session().config.all<HeroOfficeRow>().find(office.def->type);
}

// Nothing answers the set, so a question follows it: who has answered that has had the set too.
class Courier : private Owner
{
public:
    void send(const Appointments& appointments)
    {
        again_.stop();
        session().send(msg::heroenterdatasend(appointments));
        const auto ended = [this, appointments](Outcome outcome) {
            if (outcome == Outcome::Answered || outcome == Outcome::Refused)
                return;
            showTips(tr("APPOINTMENTS_WAIT"), Tip::Red);
            // The list of heroes comes with every entry.
            again_ = on(MsgCode::SERVANT_LIST,
                        [appointments](const Content&) { saveAppointments(Appointments(appointments)); });
        };
        asking_ = keep(session().send(msg::heroenterinitdata(), {.ended = ended}));
    }

private:
    Started asking_;
    Started again_;
};

} // namespace

Offices::Offices(const Appointments& appointments)
{
    std::vector<OfficeSeat> buildings;
    for (const auto& [plot, building] : session().user.city.building)
        if (const BuildingRow* const row = buildingAt(plot))
            buildings.push_back({plot, row});
    for (const OfficeSeat& seat : seatsAmong(session().config, buildings)) {
        const auto slots = std::size_t(slotsOf(session().config, *seat.row));
        Office& office =
            offices_.emplace_back(Office{seat.row, workAt(seat.plot).state, std::vector<HeroId>(slots)});
        const auto told = appointments.find(seat.row->type);
        for (std::size_t slot = 0; told != appointments.end() && slot < std::min(slots, told->second.size());
             ++slot)
            if (ownHero(told->second[slot]))
                appoint(told->second[slot], office, slot);
    }
}

std::vector<Office*> Offices::ofTab(int militaryOrInter)
{
    std::vector<Office*> listed;
    for (Office& office : offices_)
        if (rowOf(office).militaryOrInter == militaryOrInter)
            listed.push_back(&office);
    std::ranges::sort(listed, {}, [](const Office* office) { return rowOf(*office).sort; });
    return listed;
}

Office* Offices::officeOf(HeroId hero)
{
    for (Office& office : offices_)
        if (hero && std::ranges::count(office.heros, hero) > 0)
            return &office;
    return nullptr;
}

std::vector<HeroId> Offices::freeHeroes()
{
    std::vector<HeroId> heroes = ownHeroes();
    std::erase_if(heroes, [this](HeroId hero) { return officeOf(hero); });
    return heroes;
}

Appointments Offices::sendList() const
{
    Appointments appointments;
    for (const Office& office : offices_)
        appointments[office.def->type] = office.heros;
    return appointments;
}

void Offices::appoint(HeroId hero, Office& office, std::size_t slot)
{
    dismiss(hero);
    office.heros.at(slot) = hero;
}

void Offices::dismiss(HeroId hero)
{
    for (Office& office : offices_)
        std::ranges::replace(office.heros, hero, HeroId());
}

void Offices::dismissAll()
{
    for (Office& office : offices_)
        if (!office.isBusy())
            std::ranges::fill(office.heros, HeroId());
}

void Offices::appointAll(Office* first, int militaryOrInter)
{
    const std::vector<HeroId> heroes = freeHeroes();
    auto next = heroes.begin();
    const auto fill = [&](Office& office) {
        for (HeroId& slot : office.heros)
            if (!slot && !office.isBusy() && next != heroes.end())
                slot = *next++;
    };
    if (first)
        fill(*first);
    auto order = FILLING_ORDER;
    if (militaryOrInter == INTER)
        std::ranges::rotate(order, order.begin() + order.size() / 2);
    for (const std::string_view type : order)
        for (Office& office : offices_)
            if (office.def->type == type)
                fill(office);
}

void saveAppointments(const Appointments& appointments)
{
    session().part<Courier>().send(appointments);
}

} // namespace heroes
