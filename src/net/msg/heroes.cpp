#include "net/msg/heroes.hpp"

#include "engine/base/text.hpp"

Appointments readAppointments(const Json& list)
{
    Appointments appointments;
    for (const Json entry : list) {
        std::vector<HeroId>& slots = appointments[entry["buildType"].toText()];
        for (const Json hero : entry["heros"])
            slots.emplace_back(hero.toInt());
    }
    return appointments;
}

// A hero's place in the list is his slot, so the empty ones are written too, as null.
std::vector<JsonWriter> msg::listOf(const Appointments& appointments)
{
    std::vector<JsonWriter> list;
    for (const auto& [type, heroes] : appointments) {
        std::vector<Json> slots;
        for (const HeroId hero : heroes)
            slots.push_back(hero ? *Json::parse(concat(hero.number())) : Json());
        list.push_back(JsonWriter().member("buildType", type).member("heros", slots));
    }
    return list;
}

std::string msg::heroSlots(std::span<const HeroId> slots)
{
    std::string text;
    for (const HeroId& hero : slots)
        if (hero)
            text += concat(hero.number(), &hero == &slots.back() ? "" : ",");
    return text;
}

std::string msg::heroList(std::span<const HeroId> heroes)
{
    std::string text = heroSlots(heroes);
    if (text.ends_with(','))
        text.pop_back();
    return text;
}
