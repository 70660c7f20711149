#include "data/player/recharge.hpp"

#include "data/item_amounts.hpp"
#include "engine/base/find.hpp"

RechargeData::RechargeData(const Json& c)
    : id(c["id"].toInt()), limit(int(c["limit"].toInt())), type(int(c["type"].toInt())),
      rmb(c["rmb"].toInt()), diamond(c["diamond"].toInt()), give(c["give"].toInt()),
      limitGive(c["limitGive"].toInt()), icon(c["icon"].toText()), gid(c["gid"].toText()),
      items(readItemAmounts(c["items"])), originPrice(c["originPrice"].toInt()),
      pricePercent(c["pricePercent"].toNumber())
{}

MonthWeekData::MonthWeekData(const Json& c)
    : id(c["id"].toInt()), type(Kind(c["type"].toInt(int(Kind::Week)))),
      status(Status(c["status"].toInt(int(Status::NotBought)))), title(c["title"].toText()),
      content(c["content"].toText()), buyNum(c["buyNum"].toInt()), items(readItemAmounts(c["items"])),
      day(int(c["day"].toInt())), total(int(c["total"].toInt())), rnm(int(c["rnm"].toInt())),
      limit(int(c["limit"].toInt()))
{}

const RechargeData* RechargePart::find(std::int64_t product) const
{
    return findIn(recharge, product);
}
