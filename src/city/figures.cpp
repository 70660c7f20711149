#include "city/figures.hpp"

#include "engine/base/text.hpp"
#include "kit/chance.hpp"

Actor& addFigure(MapLayer& map, std::string_view armature, Vec2 place)
{
    constexpr float SCALE = 0.72f;
    Actor& figure = map.buildLayer().make<Actor>(armature);
    figure.setScale(SCALE);
    figure.setPosition(place);
    return figure;
}

Actor& addWorker(MapLayer& map, Vec2 place)
{
    constexpr int LOOKS = 5;
    const int look = getRandom(LOOKS);
    return addFigure(map, look == 1 ? "nongminAni" : numbered("worker-", look), place);
}
