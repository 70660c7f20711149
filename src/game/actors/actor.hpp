// Whoever walks, rides, sails or flies on a map: an armature with a drawing for each way it looks, that goes
// along points at an even pace. What it does by itself is in behaviour.hpp.
//
//     Actor& worker = layer.make<Actor>("nongminAni");
//     worker.moveOnPaths({gate, square}, [&worker] { worker.doAction(MANI_STATE_BUILD); });
#pragma once

#include "engine/anim/armature.hpp"
#include "game/actors/facing.hpp"

#include <deque>
#include <string>

inline constexpr std::string_view MANI_STATE_IDLE = "idle";
inline constexpr std::string_view MANI_STATE_MOVE = "move";
inline constexpr std::string_view MANI_STATE_MOVE_HERO = "moveHero";
inline constexpr std::string_view MANI_STATE_BUILD = "build";
inline constexpr std::string_view MANI_STATE_GATHER = "collect";
inline constexpr std::string_view MANI_STATE_MINING = "mining";
inline constexpr std::string_view MANI_STATE_PLANT = "plant";
inline constexpr std::string_view MANI_STATE_WOOD = "wood";
inline constexpr std::string_view MANI_STATE_CARRY = "cgold";
inline constexpr std::string_view MANI_STATE_ATTACK = "attack_";

class Actor : public Armature
{
public:
    using Path = std::deque<Vec2>;

    explicit Actor(std::string_view armature);

    [[nodiscard]] Facing direction() const { return direction_; }
    [[nodiscard]] const std::string& state() const { return state_; } // the action played last
    void setWalkingSpeed(float pixels) { walkingSpeed_ = pixels; }    // a second

    // Plays the action's drawing for that way to look; without one the actor keeps its own.
    void doAction(std::string_view action, std::optional<Facing> direction = {});
    void dirToPoint(Vec2 point);

    // Walking replaces a walk under way. Who gives no `arrived` leaves the actor standing idle.
    using Arrived = std::function<void()>;
    void moveToPoint(Vec2 point, Arrived arrived = {}, std::string_view action = MANI_STATE_MOVE);
    // An empty path does nothing.
    void moveOnPaths(Path path, Arrived arrived = {}, std::string_view action = MANI_STATE_MOVE);
    // Out with a load, back without.
    void carryToBuilding(Path out, Path back, Arrived arrived = {});

protected:
    Actor(const Actor&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Actor(*this)); }

private:
    Facing direction_ = DIR_BOTTOM;
    std::string state_{MANI_STATE_IDLE};
    float walkingSpeed_ = 50;
};
