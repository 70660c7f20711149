#include "data/config/offers.hpp"

#include "data/config_row.hpp"

const Table<OfferRow> OfferRow::TABLE("offer");

void OfferRow::read(ConfigRow& in)
{
    std::string period = "life";
    in("id", id)("goods", goods)("price", price);
    in.optional("limit", limit).optional("per", period).optional("needs", needs);
    if (period == "day")
        per = Per::Day;
    else if (period == "run")
        per = Per::Run;
    else if (period != "life")
        in.report("per", "is none of life, day and run");
}

int OfferRow::level() const
{
    return int(parseInt(needs.substr(needs.find_last_of(":|") + 1)).value_or(0));
}

const Table<DrawRow> DrawRow::TABLE("draw");

void DrawRow::read(ConfigRow& in)
{
    in("id", id)("weight", weight)("goods", goods);
    const std::vector<std::string_view> halves = split(id, '/');
    if (halves.size() == 2 && unpack(halves[1], place))
        pool = halves[0];
    else
        in.report("id", "is no pool/place");
    if (weight < 0)
        in.report("weight", "is below 0");
}
