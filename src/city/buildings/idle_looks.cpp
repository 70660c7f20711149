// What is seen on buildings besides their work: those that could be busy doze now and then, and the town
// centre burns for a while after a lost defence.
#include "city/building_pictures.hpp"
#include "city/city_view.hpp"
#include "data/player/army.hpp"
#include "game/actors/effects.hpp"
#include "kit/chance.hpp"
#include "model/city.hpp"
#include "model/map.hpp"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view SLEEP = "scene_uild_sleep", FIRE = "gongji_huo_zhucheng";
constexpr std::string_view SLEEPERS[] = {BUILDING_TYPE_BARRACK, BUILDING_TYPE_RANGE,   BUILDING_TYPE_HORSE,
                                         BUILDING_TYPE_SIEGE,   BUILDING_TYPE_COLLEGE, BUILDING_TYPE_DOCK,
                                         BUILDING_TYPE_WONDER};
constexpr Vec2 SLEEP_AT{0.4f, 0.6f}, FIRE_AT{0.5f, 0.5f}; // in shares of the picture

bool isSleepy(PlotId plot, const BuildingRow& building)
{
    const bool couldWork = building.type == BUILDING_TYPE_ABBEY
                               ? !session().user.get<ArmyPart>().desableSoldiers.empty()
                               : std::ranges::count(SLEEPERS, building.type) > 0;
    return couldWork && workAt(plot).state == BuildingState::BUILDINGSTATE_NORMAL;
}

Seconds aWhile()
{
    const int seconds = getRandom(20);
    return Seconds(seconds < 5 ? 10 : seconds);
}

// After the pause it plays whole rounds, and then pauses again.
void doze(Armature& sleep, Seconds pause)
{
    const Seconds round = std::max<Seconds>(sleep.length() / CitySleep.speed, 1s);
    sleep.setVisible(false);
    sleep.run(act::sequence(act::delay(pause), act::call([&sleep] { playEffect(sleep, CitySleep); }),
                            act::delay(round * std::ceil(aWhile() / round)),
                            act::call([&sleep] { doze(sleep, aWhile()); })));
}

// Keeps an effect on a picture for as long as it is wanted; gives it back when it is new.
Armature* keepEffect(Node& picture, std::string_view name, const EffectPlay& play, Vec2 where, bool wanted)
{
    Node* effect = picture.find(name);
    if (effect && !wanted)
        effect->remove();
    if (!wanted)
        return nullptr;
    Armature* const added = effect ? nullptr : &picture.add(createAnimation(name, play));
    if (added) {
        effect = added;
        added->setName(name);
        added->setZOrder(1);
    }
    effect->setPosition({picture.size().width * where.x, picture.size().height * where.y});
    return added;
}

void showLooks()
{
    const bool burns = !session().user.get<WorldPart>().cityBurns.over(session().device.clock);
    for (const auto& [plot, building] : session().user.city.building) {
        const BuildingRow& row = session().config[building.defid];
        Node* const picture = buildingPicture(plot);
        if (!picture)
            continue;
        if (row.type == BUILDING_TYPE_CENTER)
            keepEffect(*picture, FIRE, CityCenter, FIRE_AT, burns);
        else if (Armature* const sleep =
                     keepEffect(*picture, SLEEP, CitySleep, SLEEP_AT, isSleepy(plot, row)))
            doze(*sleep, Seconds(getRandom(10)));
    }
}

class IdleLooks : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh(showLooks);
        every(1s, showLooks); // the fire ends with time
    }
};
const InCity<IdleLooks> idleLooks;

} // namespace
