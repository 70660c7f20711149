#include "kit/icons.hpp"

#include "data/config/buildings.hpp"
#include "data/config/heroes.hpp"
#include "data/config/items.hpp"
#include "data/config/research.hpp"
#include "data/config/troops.hpp"
#include "data/resources.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/textures.hpp"
#include "model/session.hpp"

#include <array>

static std::string orUnknown(const std::string& picture)
{
    return textures().has(picture) ? picture : std::string(UNKNOWN_ICON);
}

std::string getItemIcon(ItemId item)
{
    if (session().config[item].useType == ITEM_USE_TYPE_HEROFRAGMENT)
        for (const HeroRow& hero : session().config.all<HeroRow>())
            if (hero.materials.first == item)
                return getServantHeadIcon(hero.id);
    const std::string& icon = session().config[item].icon;
    return textures().has("thing/" + icon) ? "thing/" + icon : orUnknown("icon/" + icon);
}

std::string getGoodsPicture(ItemId item)
{
    const Resource* const resource = findResource(&Resource::item, item);
    return resource ? concat("thing/sack-", resource->key) : getItemIcon(item);
}

std::string getServantHeadIcon(HeroId hero)
{
    return orUnknown("face/" + session().config[hero].icon);
}

std::string getServantImage(HeroId hero)
{
    return orUnknown("portrait/" + session().config[hero].icon);
}

std::string getHeroSkillIcon(const HeroSkillRow& skill)
{
    return "icon/" + skill.skillicon;
}

std::string buildIcon(const BuildingRow& building)
{
    return "building/" + building.icon;
}

std::string_view buildingGround(const BuildingRow& building)
{
    return building.type == BUILDING_TYPE_DOCK ? "stage/sea" : "screen/meadow";
}

std::string buildSmallIcon(const BuildingRow& building)
{
    return "icon_" + building.type;
}

std::string resSmallIcon(const CityResourceRow& resource)
{
    return numbered("icon_res_", resource.type);
}

std::string techIcon(const TechRow& tech)
{
    return "icon/" + tech.icon;
}

std::string soldierIcon(const SoldierRow& soldier)
{
    if (soldier.bigType == SoldierKind::Hero)
        return orUnknown("face/" + soldier.icon);
    const bool isGodGeneral = soldier.bigType == SoldierKind::None && !soldier.icon.empty();
    return (isGodGeneral ? "shengjiang_tou_" : "soldier/") + soldier.icon;
}

std::string heroBgHeadIcon(int icon)
{
    return numbered("shengjiang_quansheng_", icon);
}

std::string heroSmallHeadIcon(int icon)
{
    return numbered("shengjiang_tou_", icon);
}

std::string_view getQuality(int quality)
{
    static constexpr std::array<std::string_view, 7> FRAMES{
        "cell-grey", "cell-lime", "cell-green", "cell-blue", "cell-purple", "cell-orange", "cell-red"};
    return quality >= 1 && quality <= int(FRAMES.size()) ? FRAMES[std::size_t(quality - 1)] : FRAMES[0];
}

std::string_view getHeroQuality(int quality)
{
    constexpr int BEST = 4;
    constexpr int ITEMS_BELOW = 2; // the plainest hero is framed like an item of the third quality
    return getQuality(quality >= 1 && quality <= BEST ? quality + ITEMS_BELOW : ITEMS_BELOW);
}
