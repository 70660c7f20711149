// The deeds of people that everybody hears of.
#include "data/config/heroes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/reports.hpp"

namespace realm::chat {
namespace {

constexpr NoticeId ALLIANCE_FOUNDED{502}, ANIMAL_FOUND{510}, HERO_SUMMONED{2006};
constexpr int FAMOUS_QUALITY = 3;

void spreadNews(const Player& lord, const Deed& deed)
{
    if (deed.kind == "foundAlliance" && !isNeighbour(lord)) {
        if (const std::optional<Alliance> founded = alliance::of(lord))
            broadcast(lord.world(), ALLIANCE_FOUNDED, {nameOf(lord), founded->name});
    } else if (deed.kind == "summon") {
        const HeroRow* const hero = lord.config().all<HeroRow>().find(HeroId(deed.subject));
        if (hero && hero->quality >= FAMOUS_QUALITY)
            broadcast(lord.world(), HERO_SUMMONED, {nameOf(lord), concat(deed.subject)});
    }
}

void spreadFinds(World& world, const war::HaulReport& haul)
{
    for (const auto& [item, count] : haul.goods)
        if (haul.kind == war::HaulReport::Found && world.config()[item].useType == ITEM_USE_TYPE_ANIMAL)
            broadcast(world, ANIMAL_FOUND,
                      {nameOf({world, haul.lord}), concat(item.number()), concat(count)});
}

const Feature feature({.name = "news", .hooks = {Hears{spreadNews}, war::HearsOfWar{.haul = spreadFinds}}});

} // namespace
} // namespace realm::chat
