#include "realm/gear/finds.hpp"

#include "net/codes.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "rules/gear.hpp"

namespace realm::gear {
namespace {

std::vector<Attribute> unpackAttributes(std::string_view text)
{
    const std::optional<Json> list = Json::parse(text);
    return list ? readAttributes((*list)["list"]) : std::vector<Attribute>();
}

std::string packAttributes(const std::vector<Attribute>& attributes)
{
    return attributes.empty() ? "" : JsonWriter().member("list", describe(attributes)).text();
}

// Those whose rows have left the tables stay in the save, unseen.
std::vector<Find> select(const Player& player, std::string_view column, std::int64_t value)
{
    std::vector<Find> finds;
    for (const DbRow& row :
         player.db().query(concat("SELECT uid, def, count, place, slot, holes, magic, rolled"
                                  " FROM find WHERE player = ? AND ",
                                  column, " = ? ORDER BY uid"),
                           player.id(), value))
        if (const ItemRow* const item = player.config().find(ItemId(row.integer(1))))
            finds.push_back({row.integer(0), item, row.integer(2), int(row.integer(3)), int(row.integer(4)),
                             int(row.integer(5)), unpackAttributes(row.text(6)),
                             unpackAttributes(row.text(7))});
    return finds;
}

std::vector<Find> wornBy(const Player& player)
{
    return select(player, "place", FIND_WORN);
}

Find insert(const Player& player, const ItemRow& item, std::int64_t count, int place = FIND_IN_BAG)
{
    player.db().run("INSERT INTO find (player, def, count, place) VALUES (?, ?, ?, ?)", player.id(),
                    item.id.number(), count, place);
    return {.uid = player.db().integer("SELECT last_insert_rowid()"),
            .item = &item,
            .count = count,
            .place = place};
}

JsonWriter recordOf(const Find& find)
{
    return JsonWriter()
        .member("uid", find.uid)
        .member("defId", find.item->id)
        .member("count", find.count)
        .member("locValue", find.place)
        .member("holeNum", find.holes)
        .member("pro", describe(find.magic));
}

void tell(const Player& player, MsgCode code, const Find& find, Process process)
{
    player.send(code, JsonWriter().member("processValue", int(process)).member("iteminfo", recordOf(find)));
}

std::vector<JsonWriter> heroEquips(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const Find& find : wornBy(player))
        if (find.slot != 0)
            list.push_back(JsonWriter().member("defId", find.item->id).member("index", find.slot));
    return list;
}

void move(const Player& player, Find find, FindPlace place, int slot)
{
    find.place = place;
    find.slot = slot;
    keep(player, find);
    tell(player, MsgCode::ROLE_BOOK_ITEM_CHANGE, find, Process::Usual);
    if (find.item->useType == ITEM_USE_TYPE_HERO)
        player.send(MsgCode::HERO_EQUIP_CHANGE, JsonWriter().member("equip", heroEquips(player)));
}

void addToStack(const Player& player, const ItemRow& item, std::int64_t change, Process process)
{
    std::vector<Find> stacks = select(player, "def", item.id.number());
    if (stacks.empty())
        return tell(player, MsgCode::ROLE_BOOK_ITEM_ADD, insert(player, item, change), process);
    Find& stack = stacks.front();
    if ((stack.count += change) <= 0)
        return discard(player, stack, process);
    keep(player, stack);
    tell(player, MsgCode::ROLE_BOOK_ITEM_CHANGE, stack, process);
}

// Those on which the least work has been spent.
void removePieces(const Player& player, const ItemRow& item, std::int64_t count, Process process)
{
    std::vector<Find> pieces = select(player, "def", item.id.number());
    std::ranges::stable_sort(pieces, {}, &Find::holes);
    for (const Find& piece : pieces)
        if (!piece.isWorn() && count-- > 0)
            discard(player, piece, process);
}

// --- The feature ---

void equip(Player& player, const Json& content)
{
    wear(player, findNamed(player, content["uid"]),
         int(std::clamp<std::int64_t>(content["index"].toInt(), 0, 99)));
}

void unequip(Player& player, const Json& content)
{
    Find find = findNamed(player, content["uid"]);
    if (find.isWorn())
        changeProperties(player, [&] { move(player, find, FIND_TAKEN_OFF, 0); });
}

void tellFinds(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Find& find : findsOf(player))
        list.push_back(recordOf(find));
    player.send(MsgCode::ROLE_BOOK_ITEM,
                JsonWriter().member("list", list).member("equip", heroEquips(player)));
}

// Without the plainest tool of each kind nobody could dig up what the others are made of.
void handOutTools(Player& player)
{
    for (const int kind : {TOOL_SHOVEL, TOOL_HOE, TOOL_SAW, TOOL_PICK}) {
        const ItemRow* plainest = nullptr;
        for (const ItemRow& item : player.config().all<ItemRow>())
            if (isWearable(item) && item.useType == kind && (!plainest || item.quality < plainest->quality))
                plainest = &item;
        if (plainest)
            insert(player, *plainest, 1, FIND_WORN);
    }
}

void grantAttributes(Player& player, Properties& properties)
{
    for (const Find& find : wornBy(player)) {
        if (const auto& [name, value] = find.item->attribute; !name.empty())
            properties[name] += value;
        addTo(properties, find.magic);
    }
}

std::int64_t powerOfGear(const Player& player)
{
    constexpr std::int64_t PIECE = 40, HOLE = 10, MAGIC = 15; // times the square of the quality
    std::int64_t power = 0;
    for (const Find& find : wornBy(player))
        if (!find.item->attribute.first.empty())
            power += find.item->quality * find.item->quality *
                     (PIECE + HOLE * find.holes + MAGIC * std::ssize(find.magic));
    return power;
}

void setUpWorn(Player& player, Words& words)
{
    const ItemRow& item = words.row<ItemRow>(player.config());
    if (!isWearable(item) || item.useType == ITEM_USE_TYPE_HERO)
        throw SetupMistake{"that is neither gear nor a tool"};
    give(player, {{item.id, 1}}, Process::Reward);
    Find piece = select(player, "def", item.id.number()).back();
    piece.holes = int(std::min<std::int64_t>(words.numberOr(0), MOST_HOLES));
    wear(player, piece);
}

const Feature feature({
    .name = "finds",
    // A uid is never used again: a late request must not reach another piece.
    .tables = {"CREATE TABLE find (uid INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, def INTEGER,"
               " count INTEGER, place INTEGER, slot INTEGER DEFAULT 0, holes INTEGER DEFAULT 0,"
               " magic TEXT DEFAULT '', rolled TEXT DEFAULT '')",
               "CREATE INDEX find_by_player ON find (player, def)",
               // The plain names went to what land brings in an hour.
               "UPDATE find SET magic = replace(magic, 'MapOutTypeFood', 'MapOutTypeFoodPct'),"
               " rolled = replace(rolled, 'MapOutTypeFood', 'MapOutTypeFoodPct')",
               "UPDATE find SET magic = replace(magic, 'MapOutTypeWood', 'MapOutTypeWoodPct'),"
               " rolled = replace(rolled, 'MapOutTypeWood', 'MapOutTypeWoodPct')",
               "UPDATE find SET magic = replace(magic, 'MapOutTypeStone', 'MapOutTypeStonePct'),"
               " rolled = replace(rolled, 'MapOutTypeStone', 'MapOutTypeStonePct')",
               "UPDATE find SET magic = replace(magic, 'MapOutTypeGold', 'MapOutTypeGoldPct'),"
               " rolled = replace(rolled, 'MapOutTypeGold', 'MapOutTypeGoldPct')"},
    .requests = {{MsgCode::BOOK_EQUIP, equip},
                 {MsgCode::EQUIP_UN_LOAD, unequip},
                 {MsgCode::BOOK_UN_EQUIP, unequip}},
    .hooks = {Setup{"wear", "ITEM [HOLES]", "gives a piece of gear or a tool, and puts it on", setUpWorn}},
    .found = handOutTools,
    .tell = tellFinds,
    .grant = grantAttributes,
    .power = powerOfGear,
});

} // namespace

std::vector<Find> findsOf(const Player& player)
{
    return select(player, "player", player.id());
}

Find findNamed(const Player& player, const Json& uid)
{
    const std::vector<Find> finds = select(player, "uid", uid.toInt());
    if (finds.empty())
        throw Refusal{"EQUIP_IS_GONE"};
    return finds.front();
}

void keep(const Player& player, const Find& find)
{
    player.db().run(
        "UPDATE find SET count = ?, place = ?, slot = ?, holes = ?, magic = ?, rolled = ? WHERE uid = ?",
        find.count, find.place, find.slot, find.holes, packAttributes(find.magic),
        packAttributes(find.rolled), find.uid);
    player.changed();
}

void discard(const Player& player, const Find& find, Process process)
{
    player.db().run("DELETE FROM find WHERE uid = ?", find.uid);
    player.send(MsgCode::ROLE_BOOK_ITEM_REMOVE,
                JsonWriter().member("processValue", int(process)).member("uid", find.uid));
}

std::vector<JsonWriter> describe(const std::vector<Attribute>& attributes)
{
    std::vector<JsonWriter> list;
    for (const auto& [name, value] : attributes)
        list.push_back(JsonWriter().member("type", name).member("value", value));
    return list;
}

void wear(const Player& player, Find find, int slot)
{
    const bool forHeroes = find.item->useType == ITEM_USE_TYPE_HERO;
    if (!isWearable(*find.item) || (forHeroes && (slot < 1 || slot > HERO_SLOTS)))
        throw Refusal{"EQUIP_ITEM_NOT_MATCHING"};
    if (!forHeroes)
        slot = 0;
    changeProperties(player, [&] {
        for (const Find& worn : wornBy(player))
            if (worn.uid != find.uid && worn.item->useType == find.item->useType && worn.slot == slot)
                move(player, worn, FIND_TAKEN_OFF, 0);
        move(player, find, FIND_WORN, slot);
    });
}

bool hasToolFor(const Player& player, const LandRow& land)
{
    return !land.toolId || std::ranges::any_of(findsOf(player), [&](const Find& find) {
        return servesAs(*find.item, player.config()[land.toolId]);
    });
}

std::int64_t countUnworn(const Player& player, ItemId item)
{
    std::int64_t count = 0;
    for (const Find& find : select(player, "def", item.number()))
        count += find.isWorn() ? 0 : find.count;
    return count;
}

void addFinds(const Player& player, ItemId id, std::int64_t change, Process process)
{
    const ItemRow& item = player.config()[id];
    if (!isWearable(item))
        return addToStack(player, item, change, process);
    if (change < 0)
        return removePieces(player, item, -change, process);
    for (std::int64_t piece = 0; piece < change; ++piece)
        tell(player, MsgCode::ROLE_BOOK_ITEM_ADD, insert(player, item, 1), process);
}

} // namespace realm::gear
