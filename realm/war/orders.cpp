#include "realm/war/orders.hpp"

#include "data/config/march_speed.hpp"
#include "data/config_row.hpp"
#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/properties.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"

namespace realm::war {
namespace {

MarchStatus readStatus(const Json& content)
{
    const MarchKind* const kind = findHook<MarchKind>(content["status"].toInt());
    if (!kind || !kind->check || !kind->hasSoldiers)
        throw Refusal{"PROCESS_NOT_OPEN"};
    return kind->status;
}

ItemId readPet(const Player& player, const Json& id)
{
    const ItemId pet(id.toInt());
    const ItemRow* const row = player.config().find(pet);
    if (pet && (!row || row->useType != ITEM_USE_TYPE_ANIMAL || owned(player, pet) == 0))
        throw Refusal{"ITEM_NOT_ENOUGH"};
    return pet;
}

void showPath(Player& player, const Json& content)
{
    const March march = plan(player, readStatus(content), content);
    player.send(MsgCode::WORLD_MAP_PATH,
                entryAt(march.target)
                    .member("ox", march.origin.x)
                    .member("oy", march.origin.y)
                    .member("status", int(march.status))
                    .member("armyType", int(march.armyType()))
                    .member("list", std::vector{entryAt(march.origin), entryAt(march.target)})
                    .member("npc", wildDefendersAt(player, march.place())));
}

void sendArmy(Player& player, const Json& content)
{
    const MarchStatus status = readStatus(content);
    if (const auto send = kindOf({.status = status}).send)
        return send(player, status, content);
    March march = plan(player, status, content);
    march.amount = content["archtime"].toInt();
    equip(player, march, content);
    dispatch(player, march, content["captiveCancel"].toBool());
}

// On the way it takes an item; who has arrived goes for nothing.
void recall(Player& player, const Json& content)
{
    March march = ownMarch(player, content["auid"]);
    const MarchKind::Way way = kindOf(march).way;
    if (way != MarchKind::Staying && !kindOf(march).turnsFreely)
        throw Refusal{way == MarchKind::Home ? "ARMY_RETURNING" : "ARMY_NOT_RETURNING"};
    turnHome(player.world(), march);
}

// --- Speed-ups ---

bool suits(const MarchSpeedRow& row, const March& march)
{
    const MarchKind::Way way = kindOf(march).way;
    if (way == MarchKind::Staying || march.rally != 0)
        return false;
    if (way == MarchKind::Home)
        return row.usetype == MarchSpeedRow::WayHome || row.usetype == MarchSpeedRow::BothWays;
    return (row.usetype == MarchSpeedRow::WayOut || row.usetype == MarchSpeedRow::BothWays) &&
           row.type != (march.armyType() == ARMYTYPEPVP ? "pve" : "pvp");
}

void hurry(Player& player, March march, MarchSpeedId id, bool withDiamonds)
{
    if (const MarchSpeedRow& row = buySpeedUp(player, march, id, withDiamonds); row.isQuickReturn())
        disband(player.world(), march);
    else
        hasten(player.world(), march, row.share);
}

template<MsgCode CODE>
void answerSpeedUp(Player& player, const Json& content)
{
    speedUp(player, content);
    player.send(CODE);
}

void returnAtOnce(Player& player, const Json& content)
{
    hurry(player, ownMarch(player, content["auid"]), QUICK_RETURN, content["useGem"].toBool());
}

const Feature feature({
    .name = "march orders",
    .requests = {{MsgCode::WORLD_MAP_PATH, showPath},
                 {MsgCode::WORLD_ARMY_DP, sendArmy},
                 {MsgCode::WORLD_MAP_ARMY_CALL_BACK, recall},
                 {MsgCode::SPEED_GOHOME_BUFF, answerSpeedUp<MsgCode::SPEED_GOHOME_BUFF>},
                 {MsgCode::SPEED_COMEHOME_BUFF, answerSpeedUp<MsgCode::SPEED_COMEHOME_BUFF>},
                 {MsgCode::WORLD_ARMY_CALL_BACK, returnAtOnce}},
});

} // namespace

Tile readTile(const Json& x, const Json& y)
{
    const auto isOnMap = [](const Json& at) { return at.toInt(-1) >= 0 && at.toInt() < HOME_GRID.width(); };
    if (!isOnMap(x) || !isOnMap(y))
        throw Refusal{"NOT_VAILD_POINT"};
    return {int(x.toInt()), int(y.toInt())};
}

std::vector<HeroId> readHeroes(std::string_view text)
{
    if (text.ends_with(','))
        text.remove_suffix(1);
    std::vector<HeroId> heroes;
    if (!unpack(text, heroes))
        throw Refusal{"HERO_NOT_FOUND"};
    if (heroes.size() > HEROES_IN_A_MARCH)
        throw Refusal{"SERVANT_SELECT_IS_FULL"};
    return heroes;
}

void speedUp(Player& player, const Json& content)
{
    const MarchSpeedId id(content["id"].toInt());
    const MarchSpeedRow* const row = player.config().find(id);
    hurry(player, ownMarch(player, content["armyUid"]), id, row && owned(player, row->itemId) == 0);
}

March plan(const Player& player, MarchStatus status, const Json& content)
{
    cross::checkMayMarch(player);
    March march{.lord = player.id(), .map = mapOf(player), .status = status, .origin = cityOf(player)};
    if (content.has("ox"))
        march.origin = readTile(content["ox"], content["oy"]);
    if (march.origin != cityOf(player) && !land::quartersAt(player, {march.origin, march.map}))
        throw Refusal{"NOT_VAILD_POINT"};
    march.target = cellAt(player.world(), {readTile(content["x"], content["y"]), march.map}).centre;
    march.against = kindOf(march).check(player, march);
    return march;
}

void equip(const Player& player, March& march, const Json& content)
{
    const Config& config = player.config();
    march.soldiers = army::readSoldiers(player, content["army"]);
    march.heroes = readHeroes(content["servants"].toText());
    march.pet = readPet(player, content["petDefId"]);
    const Properties lords = propertiesAtWar(player);
    const Properties skills = skillsOf(config, heroesOf(player.world(), march), march.pet);
    if (sumOf(march.soldiers) > marchLimit(lords) + moreSoldiersBy(skills))
        throw Refusal{"BINGLIADD_FULL"};
    const Cell cell = cellAt(player.world(), march.place());
    march.speed = slowestSpeed(config, march.soldiers);
    march.bonus =
        speedBonus(march.armyType(), lords, skills) +
        carriageBonus(config, cell.event ? cell.event->row : nullptr, relationOf(player, cell.lord));
    march.carry = carryFactor(lords, skills);
    march.way = march.timeThere();
}

void giveUpShield(const Player& player, bool isAgreed)
{
    if (!isShielded(player))
        return;
    if (!isAgreed)
        throw Refusal{"PROTECTED_IN_PVP", {}, Alert::Dialog};
    dropShield(player);
}

void dispatch(const Player& player, March& march, bool endsProtection)
{
    if (march.against != 0)
        giveUpShield(player, endsProtection);
    if (const MarchKind& kind = kindOf(march); kind.depart)
        kind.depart(player, march);
    setOut(player, march);
}

SoldierCounts detach(const Player& lord, double share, std::int64_t most)
{
    SoldierCounts soldiers = army::at(lord, army::Place::Home);
    std::erase_if(soldiers, [&](const auto& some) { return lord.config()[some.first].isTrap(); });
    const std::int64_t all = sumOf(soldiers);
    std::int64_t wanted = std::min({wholePart(double(all) * share), most, marchLimit(propertiesOf(lord))});
    std::int64_t others = all;
    for (auto& [kind, count] : soldiers) {
        const std::int64_t taken = count * wanted / others;
        others -= count;
        wanted -= taken;
        count = taken;
    }
    return soldiers;
}

const MarchSpeedRow& buySpeedUp(const Player& player, const March& march, MarchSpeedId id, bool withDiamonds)
{
    const MarchSpeedRow* const row = player.config().find(id);
    if (!row || !suits(*row, march))
        throw Refusal{kindOf(march).way == MarchKind::Home ? "ARMY_RETURNING" : "ADD_SPEED"};
    if (withDiamonds) {
        payDiamonds(player, row->gem);
    } else {
        take(player, {{row->itemId, 1}}, Process::Hurried);
        did(player, "itemUse", 1, row->itemId.number());
    }
    return *row;
}

std::optional<Refusal> order(const Player& player, MarchStatus status, Tile target,
                             const SoldierCounts& soldiers, int digs, RallyOrder rally)
{
    JsonWriter content = entryAt(target);
    if (status == TEAM_SPY)
        return player.world().act(player.id(), MsgCode::WORLD_MAP_SPY, content.member("army", JsonWriter()),
                                  player.link());
    std::vector<JsonWriter> army;
    for (const auto& [kind, count] : soldiers)
        army.push_back(JsonWriter().member("id", kind).member("num", count));
    const Tile home = cityOf(player);
    content.member("ox", home.x).member("oy", home.y).member("status", int(status)).member("army", army);
    content.member("archtime", digs).member("captiveCancel", true);
    content.member("waitTime", rally.wait.count()).member("teamId", rally.joins);
    content.member("petDefId", 0).member("teamType", 0);
    return player.world().act(player.id(), MsgCode::WORLD_ARMY_DP, content, player.link());
}

} // namespace realm::war
