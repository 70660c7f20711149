// A lord's name and face.
#include "realm/profile.hpp"

#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "rules/typed_text.hpp"

namespace realm {
namespace {

constexpr std::string_view RENAMED = "changeName";

int freeRenames(const Player& player)
{
    return tally(player, RENAMED) == 0 ? 1 : 0;
}

// "Lord" with a number, in whatever case, is kept for lords who are yet to come.
bool isKept(std::string_view name)
{
    constexpr std::string_view LORD = "lord";
    return isSameName(name.substr(0, LORD.size()), LORD) && isPureNumber(name.substr(LORD.size()));
}

// Reports name the computer's sides with ":" and "@", alliances stand in brackets, and commas part the fields
// of many lists.
bool isFitName(std::string_view name)
{
    return !name.empty() && !isKept(name) && withPlainCommas(name).find_first_of(":@[],") == name.npos &&
           !hasUnseenCharacter(name);
}

// With a letter of name where the bag holds one.
void payForName(const Player& player)
{
    for (const ItemRow& item : player.config().all<ItemRow>())
        if (item.useType == ITEM_USE_TYPE_RENAME && owned(player, item.id) > 0)
            return take(player, {{item.id, 1}}, Process::Spent);
    const auto price = std::int64_t(constant(player.config(), ConstKey::CK_PLAYER_CHANGE_NAME_COST));
    if (owned(player, DIAMOND_GET) < price)
        throw Refusal{"CHANGENAME_DIAMOND"};
    payDiamonds(player, price);
}

void rename(Player& player, const Json& content)
{
    const std::string name(trim(content["name"].toText()));
    if (!isFitName(name))
        throw Refusal{"CHANGENAME_ERROR"};
    if (isTooShort(name, SHORTEST_LORD_NAME) || getStringLength(name) > LONGEST_LORD_NAME)
        throw Refusal{"CHANGENAME_LENGTH"};
    if (player.db().has("SELECT 1 FROM lord WHERE name = ?1 OR (name = ?1 COLLATE NOCASE AND id != ?2)", name,
                        player.id()))
        throw Refusal{"CHANGENAME_EXIST"};

    if (freeRenames(player) > 0)
        give(player,
             {{DIAMOND_GET, std::int64_t(constant(player.config(), ConstKey::CK_FIRST_CHANGE_NAME_REWARDS))}},
             Process::Reward);
    else
        payForName(player);
    player.db().run("UPDATE lord SET name = ? WHERE id = ?", name, player.id());
    did(player, RENAMED);
    showCell(player.world(), {homeOf(player)});
    player.send(MsgCode::LORD_RENAME,
                JsonWriter().member("name", name).member("updateName", freeRenames(player)));
}

void changeFace(Player& player, const Json& content)
{
    const HeroId hero(content["defId"].toInt());
    if (hero && !heroes::find(player, hero))
        throw Refusal{"FACE_NOT_OWNED"};
    player.db().run("REPLACE INTO face VALUES (?, ?)", player.id(), hero.number());
    player.send(MsgCode::MSG_LOARDCHANGE_ICON, JsonWriter().member("faceIcon", hero));
}

void describeProfile(Player& player, JsonWriter& record)
{
    record.member("updateName", freeRenames(player)).member("faceIcon", faceOf(player));
}

void writeFace(const Player& speaker, JsonWriter& line)
{
    if (const HeroId face = faceOf(speaker))
        line.member("faceIcon", face);
}

const Feature profile({
    .name = "profile",
    .tables = {"CREATE TABLE face (player INTEGER PRIMARY KEY, hero INTEGER)"},
    .requests = {{MsgCode::LORD_RENAME, rename}, {MsgCode::MSG_LOARDCHANGE_ICON, changeFace}},
    .hooks = {chat::InLine{writeFace}},
    .describe = describeProfile,
});

} // namespace

HeroId faceOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT hero FROM face WHERE player = ?", player.id());
    return rows.first() ? HeroId(rows.first()->integer(0)) : faceOfNeighbour(player);
}

} // namespace realm
