// Forts and the god-general battle.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using HeroBookId = Id<struct HeroBookRow>;
using HeroMaterialId = Id<struct HeroMaterialRow>;

namespace msg {

inline Request fortressInit() { return Request(WORLD_FORTRESS_INIT); }
inline Request worldfortherogeneral(Tile tile) { return Request(WORLD_FORT_HERO_GENERAL).at(tile); }
inline Request worldfortheroopengeneral(Tile tile) { return Request(WORLD_FORT_HERO_OPEN).at(tile); }
inline Request worldfortherorankgeneral(Tile tile) { return Request(WORLD_FORT_HERO_RANK).at(tile); }
inline Request worldfortherohoistoryrankgeneral(int heroType)
{
    return Request(WORLD_FORT_HERO_HOSTORY_GENERAL).with("type", heroType);
}
inline Request worldHeroIdentifyList() { return Request(WORLD_FORT_HERO_IDENTIFY_LIST); }
inline Request worldHeroActivition(HeroBookId heroBookId, int defId)
{
    return Request(WORLD_FORT_HERO_ACTIVITION).with("defId", defId).with("heroBookId", heroBookId);
}
inline Request worldHeroDetail(HeroBookId heroBookId)
{
    return Request(WORLD_FORT_HERO_UPGRADE_DETIAL).with("heroBookId", heroBookId);
}
inline Request worldHeroUpgrade(HeroBookId heroBookId, bool automatic, bool buyMaterials)
{
    return Request(WORLD_FORT_HERO_UPGRADE)
        .with("heroBookId", heroBookId)
        .with("voluntarily", int(automatic))
        .with("autoBuy", int(buyMaterials));
}
inline Request worldHeroExchange(HeroMaterialId buyId, ItemId sellId, int count)
{
    return Request(WORLD_FORT_HERO_EXCHANGE)
        .with("buyId", buyId)
        .with("sellId", sellId)
        .with("number", count);
}
inline Request worldHeroSoldier() { return Request(WORLF_FORT_HERO_SOLDIER); }
inline Request worldSoldierRecurit(int heroType)
{
    return Request(WORLD_FORT_RECURIT_SOLDIER).with("type", heroType);
}
inline Request worldSoldierUpdata(int heroType)
{
    return Request(WORLD_FORT_SOLDIER_UPDATA).with("type", heroType);
}
inline Request worldSoldierBuy(int heroType, int index)
{
    return Request(WORLD_FORT_SOLDIER_BUY).with("type", heroType).with("index", index);
}
inline Request fortMiracleRecruitList(std::optional<int> id = {})
{
    return Request(FORT_MIRACLE_RECRUIT_LIST).with("id", id);
}
inline Request miracleRecruit(SoldierId soldierId, int count, bool quick = false)
{
    return Request(FORT_MIRACLE_RECRUIT_TRAN)
        .with("defId", soldierId)
        .with("num", count)
        .with("quick", int(quick));
}
inline Request fortRecruitPropSpeed(ItemId itemId, int count)
{
    return Request(FORT_MIRACLE_RECRUIT_PROP_SPEED).with("itemDefId", itemId).with("itemNum", count);
}
inline Request fortRecruitDiamondSpeed() { return Request(FORT_MIRACLE_RECRUIT_DIAMOND_SPEED); }
inline Request worldSkillList() { return Request(WORLD_FORT_HERO_SKILL_LIST); }
inline Request worldUseSkill(int skillId) { return Request(WORLD_FORT_HERO_USE_SKILL).with("id", skillId); }
inline Request godGeneralBattle() { return Request(GOD_GENERAL_BATTLE); }
inline Request godGeneralRank(FortId fortId) { return Request(GOD_GENERAL_BATTLE_RANK).with("id", fortId); }
inline Request godGeneralReward() { return Request(GOD_GENERAL_BATTLE_REWORD); }
inline Request godGeneralReceive(int defId)
{
    return Request(GOD_GENERAL_BATTLE_RECEIVE).with("defId", defId);
}
inline Request heroFightAdd(int heroId) { return Request(HERO_FIGHT_ADD).with("heroId", heroId); }
inline Request heroFightFortIds() { return Request(HERO_FIGHT_FORT_IDS); }
inline Request godgeneralFightSpeed(MarchId armyId, MarchSpeedId id)
{
    return Request(GODGENERAL_FIGHT_SPEED).with("armyUid", armyId).with("id", id).answerNames("id", armyId);
}
inline Request godgeneralHomeSpeed(MarchId armyId, MarchSpeedId id)
{
    return Request(GODGENERAL_HOME_SPEED).with("armyUid", armyId).with("id", id).answerNames("id", armyId);
}
inline Request GiveUpCancelFortress(Tile tile) { return Request(GIVEUPL_FORTRESS).at(tile); }

} // namespace msg
