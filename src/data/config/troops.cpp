#include "data/config/troops.hpp"

#include "data/config_row.hpp"

const Table<SoldierRow> SoldierRow::TABLE("soldier");

void SoldierRow::read(ConfigRow& in)
{
    in("id", id)("bigType", bigType)("icon", icon)("level", level);
    in.text("name", name).text("desc", desc);
    in("attack", attack)("defense", defense)("hp", hp)("speed", speed)("carry", carry)("power", power);
    in("costFood", costFood)("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold);
    in("traintime", traintime)("traintime2", traintime2);
    in.optional("miracleSoldier", miracleSoldier).optional("special", special);
}
