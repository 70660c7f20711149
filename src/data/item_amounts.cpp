#include "data/item_amounts.hpp"

#include "engine/base/text.hpp"

ItemAmounts readItemAmounts(const Json& list)
{
    const std::string_view text = list.isText() ? list.textView() : "";
    if (text.starts_with('['))
        return readItemAmounts(Json::parse(text).value_or(Json()));

    ItemAmounts items;
    const auto add = [&items](std::int64_t item, std::int64_t count) {
        if (item > 0)
            items.emplace_back(ItemId(item), count);
    };
    for (const std::string_view pair : split(text, ','))
        if (const std::vector<std::string_view> halves = split(pair, ':'); !halves.empty())
            add(parseInt(halves[0]).value_or(0), halves.size() > 1 ? parseInt(halves[1]).value_or(1) : 1);
    if (!list.isText())
        for (const Json pair : list)
            add(pair.at(0).toInt(), pair.at(1).toInt(1));
    return items;
}

std::string writeItemAmounts(const ItemAmounts& items)
{
    return joined(items, ",", [](const auto& item) { return concat(item.first.number(), ':', item.second); });
}

void addTo(ItemAmounts& sum, const ItemAmounts& more)
{
    for (const auto& [item, count] : more) {
        const auto known = std::ranges::find(sum, item, &ItemAmounts::value_type::first);
        if (known != sum.end())
            known->second += count;
        else if (count != 0)
            sum.emplace_back(item, count);
    }
}
