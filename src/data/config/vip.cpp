/*
 * Reads VIP levels and privileges, and answers questions about them from the loaded tables.
 */
#include "data/config/vip.hpp"

#include "data/config/lord.hpp"
#include "data/config_row.hpp"

#include <algorithm>

const Table<VipLevelRow> VipLevelRow::TABLE("vipLevel");

void VipLevelRow::read(ConfigRow& in)
{
    in("id", id)("exp", exp);
}

int topVipLevel(const Config& config)
{
    // Levels start at 0, so 11 rows make 10 the top; an empty table gives -1.
    return int(config.all<VipLevelRow>().size()) - 1;
}

const Table<VipPrivilegeRow> VipPrivilegeRow::TABLE("vipPrivilege");

void VipPrivilegeRow::read(ConfigRow& in)
{
    in("id", id)("property", property)("icon", icon)("values", values);
    in.text("name", name);
    // `at` needs at least one value to pick from; the report makes `readTable` drop the row.
    if (values.empty())
        in.report("values", "are missing");
}

double VipPrivilegeRow::at(int level) const
{
    // Past the last value the last one holds: of three values, level 7 gets the third.
    return values[std::size_t(std::clamp(level, 0, int(values.size()) - 1))];
}

int nextVipWithMarchSlot(const Config& config, int level)
{
    for (const VipPrivilegeRow& privilege : config.all<VipPrivilegeRow>())
        if (privilege.property == PROPERTYVALUE_TROOPSADD)
            for (int next = level + 1; next <= topVipLevel(config); ++next)
                if (privilege.at(next) > privilege.at(level))
                    return next;
    return 0;
}
