/*
 * Loads the tables of the throne and of the kingdom under it. Rows refer to each other by id: an
 * officer lists the buffs of his post, and a policy the posts that may publish it. Most columns
 * are copied as they stand, while a strategy's price is first checked for its length.
 */
#include "data/config/kingdom.hpp"

#include "data/config_row.hpp"

const Table<ThroneRow> ThroneRow::TABLE("throne");
const Table<StrategyRow> StrategyRow::TABLE("throneStrategy");
const Table<KingdomBuffRow> KingdomBuffRow::TABLE("kingdomBuff");
const Table<OfficerRow> OfficerRow::TABLE("kingdomOfficer");
const Table<DonationRow> DonationRow::TABLE("kingdomDonate");
const Table<PolicyRow> PolicyRow::TABLE("kingdomPolicy");

void ThroneRow::read(ConfigRow& in)
{
    in("id", id).text("name", name).text("preDes", preDes).text("fightDes", fightDes);
    in("npc", npc)("npclv", npclv)("morale", morale)("moraleTime", moraleTime)("term", term);
    // This is the time that one point of morale takes, so zero or less would give no usable pace.
    if (moraleTime.count() <= 0)
        in.report("moraleTime", "must be above 0");
}

void StrategyRow::read(ConfigRow& in)
{
    // Goes through a list, because a list can show a wrong number of amounts before they become a
    // Stock.
    std::vector<std::int64_t> price;
    in("id", id).text("name", name).text("desc", desc);
    in("icon", icon)("schedule", schedule)("resource", price);
    in("wounds", wounds)("morale", morale)("coldtime", coldtime);
    // Exactly four, passed on in the order of the column. With any other number, resource keeps
    // its default.
    if (price.size() == 4)
        resource = {price[0], price[1], price[2], price[3]};
    else
        in.report("resource", "needs four amounts");
}

void KingdomBuffRow::read(ConfigRow& in)
{
    in("id", id).text("desc", desc)("icon", icon)("effect", effect);
}

void OfficerRow::read(ConfigRow& in)
{
    in("id", id).text("name", name)("seal", seal)("buffId", buffId);
}

void DonationRow::read(ConfigRow& in)
{
    in("id", id)("nationCoin", nationCoin)("playerCon", playerCon);
}

void PolicyRow::read(ConfigRow& in)
{
    in("id", id)("type", type).text("name", name).text("desc", desc)("icon", icon);
    // Only lasttime may be left out, and then stays 0; coinExpend and coldtime are required.
    in("coinExpend", coinExpend)("coldtime", coldtime).optional("lasttime", lasttime);
    // A policy has to name its posts, but can do without effects on properties.
    in("office", office).optional("effect", effect);
}
