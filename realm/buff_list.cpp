#include "realm/buff_list.hpp"

#include "net/codes.hpp"
#include "realm/buffs.hpp"
#include "realm/city/boosts.hpp"
#include "realm/offers.hpp"

namespace realm {
namespace {

using enum WholeBuffKind;

std::optional<std::int64_t> inMillis(std::optional<Millis> time)
{
    return time ? std::optional(time->count()) : std::nullopt;
}

std::vector<Building> boostable(const Player& player, const BuffListRow& row)
{
    std::vector<Building> buildings = buildingsOf(player);
    std::erase_if(buildings, [&](const Building& building) {
        return building.row->type != player.config()[row.sale].building;
    });
    return buildings;
}

std::vector<JsonWriter> boostOffers(const Player& player, const BuffListRow& row)
{
    const BuffSaleRow& sale = player.config()[row.sale];
    const bool hasItem = owned(player, sale.itemId) > 0;
    std::vector<JsonWriter> list;
    for (const Building& building : boostable(player, row))
        list.push_back(JsonWriter()
                           .member("code", int(BuffCode::Boost))
                           .member("itemId", sale.itemId)
                           .member("useGem", hasItem ? 0 : priceOfBoost(player, sale, building))
                           .member("cd", inMillis(boostLeftAt(player, building.plot)))
                           .member("index", building.plot)
                           .member("saleId", sale.id));
    return list;
}

std::optional<Buff> runningOn(const Player& player, std::string_view property)
{
    for (const Buff& buff : buffsOf(player))
        if (buff.row->property() == property)
            return buff;
    return std::nullopt;
}

std::vector<JsonWriter> shopOffers(const Player& player, const BuffListRow& row)
{
    const std::optional<Buff> running = runningOn(player, row.property);
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), row.shop.number())) {
        const ItemRow& item = player.config()[offer->goods.at(0).first];
        const BuffRow& buff = player.config()[BuffId(std::int64_t(item.useEffect))];
        if (item.useType != ITEM_USE_TYPE_BUFF || buff.property() != row.property)
            continue;
        list.push_back(JsonWriter()
                           .member("code", int(BuffCode::ShopItem))
                           .member("itemId", item.id)
                           .member("useGem", offer->price.at(0).second)
                           .member("shopType", row.shop)
                           .member("shopDefId", offer->id));
        if (running && running->row->type == buff.type)
            list.back().member("cd", (running->ends - player.now()).count());
    }
    return list;
}

std::vector<JsonWriter> offersFor(const Player& player, const BuffListRow& row)
{
    return row.sale ? boostOffers(player, row) : shopOffers(player, row);
}

// Of several boosts the longest.
std::optional<Millis> timeLeft(const Player& player, const BuffListRow& row)
{
    std::optional<Millis> left;
    if (row.sale)
        for (const Building& building : boostable(player, row))
            left = std::max(left, boostLeftAt(player, building.plot));
    else if (const std::optional<Buff> running = runningOn(player, row.property))
        left = running->ends - player.now();
    return left;
}

JsonWriter describeTalent(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const auto& [property, value] : player.config()[countryOf(player)].extPer)
        list.push_back(JsonWriter().member("propertyType", property).member("value", value));
    return JsonWriter()
        .member("code", int(BuffCode::CountryTalent))
        .member("activ", 1)
        .member("state", 0)
        .member("list", list);
}

JsonWriter describe(const Player& player, const BuffListRow& row)
{
    if (!row.sale && row.property.empty())
        return describeTalent(player);
    const std::optional<Millis> left = timeLeft(player, row);
    return JsonWriter()
        .member("code", int(row.sale ? BuffCode::Boost : BuffCode::ShopItem))
        .member("activ", int(left.has_value()))
        .member("state", int(!offersFor(player, row).empty()))
        .member("cd", inMillis(left));
}

void writePersonal(const Player& player, JsonWriter& reply)
{
    std::vector<JsonWriter> list;
    for (const BuffListRow& row : player.config().all<BuffListRow>())
        list.push_back(describe(player, row).member("id", row.id));
    reply.member("list", list);
}

void tellTab(const Player& player, std::int64_t kind)
{
    JsonWriter reply;
    reply.member("type", kind)
        .member("types", std::vector{int(NEWWHOLEBUFF_PERSON), int(NEWWHOLEBUFF_ALLIANCE),
                                     int(NEWWHOLEBUFF_FORT), int(NEWWHOLEBUFF_DEBUFF)});
    if (const BuffTab* const tab = findHook<BuffTab>(kind))
        tab->write(player, reply);
    player.send(MsgCode::ALLIANCEWHOLEBUFF, reply);
}

void tellOffers(const Player& player, const Json& id)
{
    const BuffListRow& row = player.config()[BuffListId(id.toInt())];
    player.send(MsgCode::ALLIANCEWHOLEINFODATA,
                JsonWriter().member("id", row.id).member("list", offersFor(player, row)));
}

const Feature feature({
    .name = "buff list",
    .requests = {{MsgCode::ALLIANCEWHOLEBUFF,
                  [](Player& player, const Json& content) { tellTab(player, content["type"].toInt()); }},
                 {MsgCode::ALLIANCEWHOLEINFODATA,
                  [](Player& player, const Json& content) { tellOffers(player, content["id"]); }}},
    .hooks = {BuffTab{NEWWHOLEBUFF_PERSON, writePersonal}},
});

} // namespace

void refreshBuffList(const Player& player, const Json& purchase)
{
    if (!purchase["isBuffListOpenBuy"].toBool())
        return;
    tellTab(player, int(NEWWHOLEBUFF_PERSON));
    tellOffers(player, purchase["buffListOpenBuyId"]);
}

} // namespace realm
