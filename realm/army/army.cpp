#include "realm/army/army.hpp"

#include "net/msg/troops.hpp"
#include "realm/army/upkeep.hpp"
#include "realm/city/buildings.hpp"
#include "realm/setups.hpp"

#include <algorithm>

namespace realm::army {
namespace {

constexpr double FIRST_MARCHES = 1;
constexpr std::int64_t MOST_AT_ONCE = 100'000'000;

void book(const Player& player, Place place, const SoldierCounts& soldiers, int sign)
{
    SoldierCounts there = at(player, place);
    for (const auto& [kind, count] : soldiers) {
        const std::int64_t left = there[kind] + sign * count;
        if (count < 0 || left < 0)
            throw Refusal{"SOLDIER_NOT_ENOUGH"};
        player.db().run("INSERT OR REPLACE INTO soldier VALUES (?, ?, ?, ?)", player.id(), int(place),
                        kind.number(), left);
    }
}

SoldierCounts together(SoldierCounts some, const SoldierCounts& others)
{
    for (const auto& [kind, count] : others)
        some[kind] += count;
    return some;
}

// How many of these kinds there are in all, also where that is none.
SoldierCounts totalsOf(const SoldierCounts& kinds, SoldierCounts all)
{
    SoldierCounts totals;
    for (const auto& [kind, count] : kinds)
        totals[kind] = all[kind];
    return totals;
}

void tellHome(const Player& player, const SoldierCounts& kinds, Process why)
{
    const JsonWriter news = JsonWriter()
                                .member("process", int(why))
                                .member("costFood", upkeepOf(player))
                                .member("list", describe(totalsOf(kinds, at(player, Place::Home))));
    player.on(Link::Game).send(MsgCode::CITY_SOLDIER_UPDATE, news);
}

void tellWhetherWounded(const Player& player)
{
    const bool waiting = !at(player, Place::Wounded).empty();
    player.on(Link::Game).send(MsgCode::ENTER_TOWNNOTICE, JsonWriter().member("isDesableSolider", waiting));
}

bool isFit(std::optional<Place> place)
{
    return place == Place::Home || place == Place::Away;
}

// Without a place they come from nowhere, or are gone.
void change(const Player& player, std::optional<Place> from, std::optional<Place> to,
            const SoldierCounts& soldiers, Process why)
{
    if (sumOf(soldiers) == 0)
        return;
    bankUpkeep(player);
    if (from)
        book(player, *from, soldiers, -1);
    if (to)
        book(player, *to, soldiers, 1);
    player.changed();
    if (isFit(from) || isFit(to))
        tellHome(player, soldiers, why);
    if (from == Place::Wounded || to == Place::Wounded)
        tellWhetherWounded(player);
}

// What all buildings of a kind hold, and a property adds once one stands.
std::int64_t roomIn(const Player& player, std::string_view type, std::string_view property)
{
    std::int64_t room = 0;
    for (const Building& building : buildingsOf(player))
        room += building.row->type == type ? building.row->capacity : 0;
    return room == 0 ? 0 : room + wholePart(propertyOf(propertiesOf(player), property));
}

void showArmy(Player& player, const Json&)
{
    const std::int64_t slots = wholePart(propertyOf(propertiesOf(player), PROPERTYVALUE_TROOPSADD));
    std::int64_t free = slots;
    for (const MarchesOut& marches : hooks<MarchesOut>())
        free -= marches.count(player);
    player.send(MsgCode::CITY_ARMY_INFO, JsonWriter()
                                             .member("soliderNum", sumOf(fit(player)) - traps(player))
                                             .member("atkTrap", traps(player))
                                             .member("totalAtkTrap", roomForTraps(player))
                                             .member("toops", std::max<std::int64_t>(0, free))
                                             .member("totalToops", slots)
                                             .member("desableSoliderNum", sumOf(inHospital(player)))
                                             .member("totalDesableSoliderNum", beds(player)));
}

void dismiss(Player& player, const Json& content)
{
    const SoldierCounts leaving{{SoldierId(content["defId"].toInt()), content["num"].toInt()}};
    const std::int64_t type = content["type"].toInt();
    if (sumOf(leaving) <= 0 || (type != int(Dismissal::Healthy) && type != int(Dismissal::Wounded)))
        throw Refusal{"SOLDIER_NOT_ENOUGH"};
    if (type == int(Dismissal::Healthy))
        return lose(player, Place::Home, leaving, Process::Dismissed);
    lose(player, Place::Wounded, leaving);
    player.send(MsgCode::WOUNDED_SOLDIERS_DISBANDED,
                JsonWriter().member("list", describe(totalsOf(leaving, inHospital(player)))));
}

std::int64_t powerOf(const Player& player)
{
    return powerOf(player.config(), fit(player));
}

void grantBeginnings(Player&, Properties& properties)
{
    properties[std::string(PROPERTYVALUE_TROOPSADD)] += FIRST_MARCHES;
    properties[std::string(PROPERTYVALUE_EDITTROOPS)] += 0;
}

// --- Set-up ---

// Presets serve every people: the first one's ids stand for the lord's own soldiers of that line and tier.
SoldierCounts readWanted(const Player& player, Words& words)
{
    constexpr std::int64_t PER_PEOPLE = 1000;
    const SoldierId named = words.row<SoldierRow>(player.config()).id;
    const std::int64_t country = countryOf(player).number();
    const SoldierId own(country * PER_PEOPLE + named.number());
    const bool translated = country > 1 && named.number() < PER_PEOPLE && player.config().find(own);
    return {{translated ? own : named, std::min(words.number(), MOST_AT_ONCE)}};
}

void addSoldiers(Player& player, Words& words)
{
    if (Words(words).word() != "none")
        return enlist(player, readWanted(player, words));
    std::ignore = words.word();
    for (const Place place : {Place::Home, Place::Wounded})
        lose(player, place, at(player, place));
}

void addWounded(Player& player, Words& words)
{
    const SoldierCounts wanted = readWanted(player, words);
    enlist(player, wanted);
    if (!wound(player, Place::Home, wanted).empty())
        throw SetupMistake{"there are no beds for them"};
}

const Feature feature({
    .name = "army",
    .tables = {"CREATE TABLE soldier (player INTEGER, place INTEGER, kind INTEGER, count INTEGER,"
               " PRIMARY KEY (player, place, kind)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_ARMY_INFO, showArmy}, {MsgCode::WOUNDED_SOLDIERS_DISBANDED, dismiss}},
    .hooks = {GrowsByProperties{bankUpkeep,
                                [](const Player& player) { tellHome(player, {}, Process::Usual); }},
              Setup{"soldiers", "KIND COUNT", "adds soldiers or traps; \"soldiers none\" sends all away",
                    addSoldiers},
              Setup{"wounded", "KIND COUNT", "adds wounded to the abbey", addWounded}},
    .tell = [](Player& player) { tellWhetherWounded(player); },
    .grant = grantBeginnings,
    .power = powerOf,
});

} // namespace

SoldierCounts everAt(const Player& player, Place place)
{
    SoldierCounts soldiers;
    for (const DbRow& row : player.db().query(
             "SELECT kind, count FROM soldier WHERE player = ? AND place = ?", player.id(), int(place)))
        soldiers[SoldierId(row.integer(0))] = row.integer(1);
    return soldiers;
}

SoldierCounts at(const Player& player, Place place)
{
    SoldierCounts soldiers = everAt(player, place);
    std::erase_if(soldiers, [](const auto& some) { return some.second == 0; });
    return soldiers;
}

SoldierCounts fit(const Player& player)
{
    return together(at(player, Place::Home), at(player, Place::Away));
}

SoldierCounts inHospital(const Player& player)
{
    return together(at(player, Place::Wounded), at(player, Place::Healing));
}

void enlist(const Player& player, const SoldierCounts& soldiers, Process why)
{
    change(player, {}, Place::Home, soldiers, why);
}

void sendOut(const Player& player, const SoldierCounts& soldiers)
{
    for (const auto& [kind, count] : soldiers)
        if (player.config()[kind].isTrap())
            throw Refusal{"SOLDIER_NOT_ENOUGH"};
    transfer(player, Place::Home, Place::Away, soldiers);
}

void bringHome(const Player& player, const SoldierCounts& soldiers)
{
    transfer(player, Place::Away, Place::Home, soldiers);
}

SoldierCounts wound(const Player& player, Place from, const SoldierCounts& soldiers)
{
    const Config& config = player.config();
    std::vector<std::pair<SoldierId, std::int64_t>> queue(soldiers.begin(), soldiers.end());
    std::ranges::stable_sort(queue, std::greater(),
                             [&](const auto& some) { return config[some.first].level; });
    std::int64_t free = std::max<std::int64_t>(0, beds(player) - sumOf(inHospital(player)));
    SoldierCounts saved, dead;
    for (const auto& [kind, count] : queue) {
        saved[kind] = config[kind].isTrap() ? 0 : std::min(count, free);
        free -= saved[kind];
        if (count > saved[kind])
            dead[kind] = count - saved[kind];
    }
    transfer(player, from, Place::Wounded, saved);
    lose(player, from, dead);
    return dead;
}

void lose(const Player& player, Place from, const SoldierCounts& soldiers, Process why)
{
    change(player, from, {}, soldiers, why);
}

void transfer(const Player& player, Place from, Place to, const SoldierCounts& soldiers, Process why)
{
    change(player, from, to, soldiers, why);
}

std::int64_t beds(const Player& player)
{
    return roomIn(player, BUILDING_TYPE_ABBEY, PROPERTYVALUE_TREATNUMADD);
}

std::int64_t traps(const Player& player)
{
    std::int64_t sum = 0;
    for (const auto& [kind, count] : at(player, Place::Home))
        sum += player.config()[kind].isTrap() ? count : 0;
    return sum;
}

std::int64_t roomForTraps(const Player& player)
{
    return roomIn(player, BUILDING_TYPE_DOOR, PROPERTYVALUE_TRAPNUMADD);
}

SoldierCounts readSoldiers(const Player& player, const Json& list)
{
    SoldierCounts soldiers;
    for (const Json entry : list) {
        const SoldierId kind(entry["id"].toInt());
        const std::int64_t count = entry["num"].toInt();
        if (count < 0 || count > MOST_AT_ONCE || !player.config().find(kind))
            throw Refusal{"SOLDIER_NOT_ENOUGH"};
        if (count > 0)
            soldiers[kind] += count;
    }
    if (soldiers.empty())
        throw Refusal{"NO_ARMY_TEAM"};
    return soldiers;
}

std::vector<JsonWriter> describe(const SoldierCounts& soldiers)
{
    std::vector<JsonWriter> list;
    for (const auto& [kind, count] : soldiers)
        list.push_back(JsonWriter().member("defId", kind).member("num", count));
    return list;
}

} // namespace realm::army
