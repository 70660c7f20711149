/*
 * Adds short-lived and lasting effects to nodes of a world map. Most are plain functions that find
 * their own earlier work by a node's name, so they need no state. SpecialLandSigns does keep
 * state: a map from tile to sign, which must change together with the layer, as it holds bare
 * pointers.
 */
#include "world/map_effects.hpp"

#include "data/map/building_type.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/action.hpp"
#include "game/actors/effects.hpp"
#include "kit/chance.hpp"
#include "kit/icons.hpp"

namespace {

constexpr std::string_view FIRE = "gongji_huo_zhucheng";

// Each clash waits first and then rolls its own size and place when it is due, so no two rounds
// look alike by design of the call. A roll of 3 gives a scale of 0.8.
ActionPtr createFightAni(Node& layer, Vec2 place, int clashes, Seconds pause)
{
    const auto clash = [&layer, place] {
        Armature& effect = layer.add(createAnimation("godBattleEffect", playHeroFight));
        effect.setScale(0.5f + float(getRandom(10)) / 10);
        effect.setPosition(place + Vec2{float(260 - getRandom(450)), float(getRandom(550) - 260)});
    };
    return act::repeat(clashes, act::sequence(act::delay(pause), act::call(clash)));
}

void riseNowAndThen(Node& icon)
{
    constexpr Vec2 RISE{0, 40};
    const auto move = [](Vec2 way, float opacity, float scale) {
        return act::parallel(act::moveBy(2s, way), act::fadeTo(2s, opacity), act::scaleTo(2s, scale));
    };
    // The icon starts unseen, rises for 2 s, stays for 5 s and sinks back by the same way, so it
    // does not drift over the rounds. The random part of the pause is rolled once, which gives
    // each sign a rhythm of its own.
    icon.setOpacity(0);
    icon.setScale(0);
    icon.run(act::forever(act::sequence(move(RISE, 0.88f, 0.7f), act::delay(5s), move(-RISE, 0, 0),
                                        act::delay(30s + 1s * getRandom(30)))));
}

bool isBuiltOver(const MapCellData* cell)
{
    // A tile without cell data counts as free.
    const PointType building = cell ? buildingType(cell->pointType) : POINT_NONE;
    return building == POINT_CITY || building == POINT_FORT;
}

} // namespace

Scoped keptOnMap(Node& node)
{
    // The weak pointer lets the node go before the handle does; then nothing is left to remove.
    return Scoped([weak = Weak<Node>(&node)] {
        if (weak)
            weak->remove();
    });
}

void setStarFire(Node& city)
{
    // The name marks a city that burns already, so a second call adds no second fire.
    if (city.find(FIRE))
        return;
    Armature& fire = city.make<Armature>(FIRE);
    fire.setName(FIRE);
    fire.play("idle");
    fire.setScale(1.3f);
    fire.setPosition({0, 110});
    fire.setZOrder(2);
}

void endFire(Node& city)
{
    if (Node* const fire = city.find(FIRE))
        fire->remove();
}

void showPostBuilt(Node& post)
{
    constexpr Vec2 DROP{0, 80};
    constexpr Seconds FALL = 0.3s;
    if (Node* const icon = post.find("icon")) {
        // The icon is lifted by the same way that it then falls, so it ends where it stood.
        icon->setPosition(icon->position() + DROP);
        icon->setScale(1.2f);
        icon->run(act::parallel(act::moveBy(FALL, -DROP, ease::sineIn), act::scaleTo(FALL, 1)));
    }
    post.add(createAnimation("scene_buildStation", MapPostObj)).setScale(0.7f);
}

void addFightAnimation(Node& layer, Vec2 place)
{
    // Fifteen clashes in 1.5 s, then five in 1 s.
    layer.run(act::sequence(createFightAni(layer, place, 15, 0.1s), createFightAni(layer, place, 5, 0.2s)));
}

SpecialLandSigns::SpecialLandSigns(Node& layer, const TilePlaces& places,
                                   std::function<ItemId(Tile)> effectOf)
    : layer_(layer), places_(places), effectOf_(std::move(effectOf))
{}

void SpecialLandSigns::checkSpecialLand(const MapState& map, Tile centre)
{
    // Five tiles to each side make a square of 11 by 11; signs outside it are left as they are.
    constexpr int REACH = 5;
    for (int y = centre.y - REACH; y <= centre.y + REACH; ++y)
        for (int x = centre.x - REACH; x <= centre.x + REACH; ++x) {
            if (!places_.grid.contains(x, y))
                continue;
            if (!isBuiltOver(getMapCellData(map, {x, y})))
                setSpecialItemCell({x, y});
            else if (const auto sign = specialMapSigns_.extract(places_.grid.tile(x, y)))
                sign.mapped()->remove();
        }
}

void SpecialLandSigns::setSpecialItemCell(Tile tile)
{
    constexpr Vec2 RAISED{0, 10};
    const ItemId item = effectOf_(tile);
    if (item.number() <= 0 || specialMapSigns_.contains(places_.grid.tile(tile)))
        return;
    // Glow and icon hang on one node, so removing that node clears away the whole sign.
    Node& sign = layer_.make<Node>("specialLand");
    specialMapSigns_[places_.grid.tile(tile)] = &sign;
    sign.setPosition(places_.convertToScreenCoord(tile) + RAISED);
    Armature& glow = sign.make<Armature>("landAnimation");
    glow.play("AnimationLand");
    glow.setPosition(RAISED);
    glow.setOpacity(0.75f);
    glow.setScale({1, 0.6f});
    Sprite& icon = sign.make<Sprite>(getItemIcon(item));
    icon.setAnchor({0.5f, 0.5f});
    riseNowAndThen(icon);
}
