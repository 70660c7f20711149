#include "data/player/items.hpp"

std::vector<Attribute> readAttributes(const Json& list)
{
    std::vector<Attribute> attributes;
    for (const Json& magic : list)
        attributes.emplace_back(magic["type"].toText(), magic["value"].toNumber());
    return attributes;
}

EtcItemData::EtcItemData(const Json& c)
    : uid(c["uid"].toInt()), defid(c["defId"].toInt()), count(c["count"].toInt()),
      locValue(int(c["locValue"].toInt())), locData(c["locData"].toInt()),
      remateTime(c["remateTime"].toInt()), holeNum(int(c["holeNum"].toInt())), pro(readAttributes(c["pro"]))
{}

ShopItemData::ShopItemData(const Json& c)
    : uid(c["id"].toInt()), defid(c["itemDefId"].toInt()), amount(c["amount"].toInt()),
      itemtype(int(c["itemtype"].toInt())), sellType(SellType(c["sellType"].toInt())),
      buyed(int(c["buyed"].toInt())), limit(int(c["limit"].toInt()))
{
    const Json prices = c["price"];
    if (sellType == SellType::Exchange)
        for (const Json& item : prices)
            gift.emplace_back(item.at(0).toInt(), item.at(1).toInt());
    else
        price = prices.at(0).at(0).toInt();
}

std::int64_t ItemsPart::countOf(ItemId item) const
{
    std::int64_t count = 0;
    for (const auto& [uid, stack] : pkg)
        if (stack.defid == item)
            count += stack.count;
    return count;
}
