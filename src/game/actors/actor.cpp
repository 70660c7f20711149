#include "game/actors/actor.hpp"

#include "engine/base/text.hpp"

static constexpr int WALK = 1; // the key of the action that moves the actor

Actor::Actor(std::string_view armature) : Armature(armature)
{
    play("move1");
}

void Actor::doAction(std::string_view action, std::optional<Facing> direction)
{
    direction_ = direction.value_or(direction_);
    state_ = action;
    setMirrored(isMirrored(direction_));
    play(concat(action, drawingOf(direction_)));
}

void Actor::dirToPoint(Vec2 point)
{
    direction_ = getDirPTP(position(), point).value_or(direction_);
}

void Actor::moveToPoint(Vec2 point, Arrived arrived, std::string_view action)
{
    dirToPoint(point);
    const Seconds time(distance(position(), point) / walkingSpeed_);
    if (!arrived)
        arrived = [this] { doAction(MANI_STATE_IDLE); };
    run(act::sequence(act::moveTo(time, point), act::call(std::move(arrived))), WALK);
    doAction(action);
}

void Actor::moveOnPaths(Path path, Arrived arrived, std::string_view action)
{
    if (path.empty())
        return;
    const Vec2 next = path.front();
    path.pop_front();
    if (path.empty())
        return moveToPoint(next, std::move(arrived), action);
    const auto goOn = [this, path = std::move(path), arrived = std::move(arrived),
                       name = std::string(action)] { moveOnPaths(path, arrived, name); };
    moveToPoint(next, goOn, action);
}

void Actor::carryToBuilding(Path out, Path back, Arrived arrived)
{
    const auto goBack = [this, back = std::move(back), arrived = std::move(arrived)] {
        moveOnPaths(back, arrived);
    };
    moveOnPaths(std::move(out), goBack, MANI_STATE_CARRY);
}
