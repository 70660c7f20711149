#include "data/config/marches.hpp"

#include "data/config_row.hpp"

const Table<PetRow> PetRow::TABLE("pet");

void PetRow::read(ConfigRow& in)
{
    in("id", id)("useEffect", useEffect);
}

const Table<BookSpeedRow> BookSpeedRow::TABLE("bookSpeed");

void BookSpeedRow::read(ConfigRow& in)
{
    in("id", id)("dist1", dist1)("dist2", dist2)("time", time);
}
