#include "game/actors/behaviour.hpp"

#include "kit/chance.hpp"

static constexpr Size MEADOW{100, 100}; // how far about their place they walk

void graze(Actor& actor, Vec2 centre)
{
    actor.moveToPoint(randInRect(centre, MEADOW), [&actor, centre] { graze(actor, centre); });
}

void standby(Actor& actor, Vec2 centre, std::string_view walk)
{
    const auto stand = [&actor] {
        actor.setSpeed(0.5f);
        actor.doAction(MANI_STATE_IDLE);
    };
    const auto maybeWalk = [&actor, centre, stand, walk] {
        if (actor.state() != MANI_STATE_IDLE || getRandom(2) != 1)
            return;
        actor.setSpeed(1);
        actor.moveToPoint(randInRect(centre, MEADOW), stand, walk);
    };
    stand();
    const Seconds pause(15 + getRandom(15));
    actor.run(act::forever(act::sequence(act::delay(pause), act::call(maybeWalk))));
}

void patrol(Actor& actor, const Actor::Path& path)
{
    actor.moveOnPaths(path, [&actor, path] { patrol(actor, path); });
}
