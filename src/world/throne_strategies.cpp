// The strategies that are launched at the throne play over it, one after another.
#include "data/config/map.hpp"
#include "engine/anim/armature.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

#include <deque>

namespace {

constexpr std::string_view THRONE_ANI[]{"lapidation", "BowShoot", "FuleBom", "Destruction"}; // from id 1

class ThroneStrategies : public MapFeature
{
public:
    explicit ThroneStrategies(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::WORLD_THRONE_STRATEGY_START, [this](const Content& c) {
            const std::int64_t id = c["strategyId"].toInt();
            if (id < 1 || id > std::ssize(THRONE_ANI) || !getMapCellData(world().state(), THRONE_POINT))
                return;
            queue_.push_back(THRONE_ANI[id - 1]);
            if (queue_.size() == 1)
                playFirst();
        });
    }

private:
    void playFirst()
    {
        Armature& attack = world().skyLayer().make<Armature>(queue_.front());
        attack.setName(queue_.front());
        attack.setPosition(world().placeOf(THRONE_POINT));
        attack.play("Animation1", Armature::Repeat::Once);
        attack.onEnd([this, &attack] {
            attack.remove();
            queue_.pop_front();
            if (!queue_.empty())
                playFirst();
        });
    }

    std::deque<std::string_view> queue_; // with the one that plays
};
const OnMap<ThroneStrategies> throneStrategies(ON_WORLD_MAP);

} // namespace
