/*
 * Reads the cross-server war's tables and finds a fort on either map.
 */
#include "data/config/cross.hpp"

#include "data/config_row.hpp"

const Table<CrossFortRow> CrossFortRow::TABLE("crossFort");
const Table<CrossRoundRow> CrossRoundRow::TABLE("crossRound");

const FortRow* GFortData(const Config& config, FortId id)
{
    const FortRow* const atHome = config.find(id);
    // The id's type leads to the home map's table, so the other has to be named here.
    return atHome ? atHome : config.all<CrossFortRow>().find(id);
}

void CrossRoundRow::read(ConfigRow& in)
{
    in("id", id).text("name", name).text("des", des);
}
