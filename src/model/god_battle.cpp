#include "model/god_battle.hpp"

#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

GodBattlePart& battleOf(Session& session)
{
    return session.user.get<GodBattlePart>();
}

void heroFightInfo(Session& session, const Content& c)
{
    GodBattlePart& battle = battleOf(session);
    battle.fight = c["list"].size() > 0 ? session.config.find(GodFightId(c["num"].toInt())) : nullptr;
    battle.isEnd = c["isEnd"].toBool(true);
    if (!battle.runs())
        battle.hosts.clear();
}

GodGeneralHost readHost(const Json& entry)
{
    GodGeneralHost host{
        MarchId(entry["tid"].toInt()), SoldierId(entry["hid"].toInt()), entry["num"].toInt(), {}};
    for (const Json told : entry["list"]) {
        GodGeneralHost::Army& army = host.list.emplace_back();
        take(told["fsn"], army.fsn);
        take(told["na"], army.na);
        take(told["flag"], army.flag);
        for (const Json stack : told["ls"])
            army.ls.emplace_back(SoldierId(stack.at(0).toInt()), stack.at(1).toInt());
    }
    return host;
}

// A host that isn't named stands as it was.
void heroFightAddArmy(Session& session, const Content& c)
{
    GodBattlePart& battle = battleOf(session);
    for (const Json entry : c["list"])
        if (const SoldierId god(entry["hid"].toInt()); battle.fight && battle.fight->sideOf(god)) {
            std::erase_if(battle.hosts, [god](const GodGeneralHost& host) { return host.hid == god; });
            battle.hosts.push_back(readHost(entry));
        }
}

void heroFightBattle(Session& session, const Content& c)
{
    const std::int64_t status = c["list"].at(0)["st"].toInt();
    if (status == HERO_FIGHT_TEAM_END)
        battleOf(session).isEnd = true;
    if (status == HERO_FIGHT_TEAM_END || status == HERO_FIGHT_TEAM_SLEEP || status == HERO_FIGHT_TEAM_NORMAL)
        battleOf(session).hosts.clear();
}

void takeSupport(Session& session, const Content& c)
{
    battleOf(session).heroId = SoldierId(c["heroId"].toInt());
}

const Handles godBattle({{MsgCode::HERO_FIGHT_FORT_IDS, heroFightInfo},
                         {MsgCode::HERO_FIGHT_SOLIDER_NUM, heroFightAddArmy},
                         {MsgCode::HERO_FIGHT_WAR, heroFightBattle},
                         {MsgCode::HERO_FIGHT_ADD, takeSupport},
                         {MsgCode::ROLE_INFO,
                          [](Session& s, const Content& c) { take(c["heroId"], battleOf(s).heroId); }}});

} // namespace

const GodGeneralHost* GodBattlePart::godGeneralArmyList() const
{
    const auto found = std::ranges::find(hosts, heroId, &GodGeneralHost::hid);
    return found == hosts.end() ? nullptr : &*found;
}
