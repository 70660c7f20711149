#include "data/config/lord.hpp"

#include "data/config_row.hpp"

const Table<CountryRow> CountryRow::TABLE("country");

void CountryRow::read(ConfigRow& in)
{
    std::string features, traits;
    in("id", id)("specialTroop", specialTroop)("specialHero", specialHero)("extPer", extPer);
    in("specialUnit", specialUnit);
    in.text("name", name).text("desc", features, '|').text("ext", traits);
    for (const std::string_view feature : split(features, '|')) {
        const auto parts = split(feature, ':');
        if (parts.size() == 3)
            desc.push_back({std::string(parts[0]), std::string(parts[1]), std::string(parts[2])});
        else
            in.report("desc", "needs image:title:text");
    }
    for (const std::string_view trait : split(traits, ':'))
        ext.emplace_back(trait);
}

const Table<LevelRow> LevelRow::TABLE("level");

void LevelRow::read(ConfigRow& in)
{
    in("id", id)("exp", exp).optional("rewards", rewards);
}

const Table<LordInfoRow> LordInfoRow::TABLE("lordInfo");

void LordInfoRow::read(ConfigRow& in)
{
    constexpr int SHARE = 1, SWITCH = 3;
    int format = 0;
    in("key", id)("isPercent", format).optional("id", order).optional("typeId", typeId).text("name", name);
    isPercent = format == SHARE;
    isSwitch = format == SWITCH;
}
