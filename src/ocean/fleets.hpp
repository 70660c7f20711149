// The ships on the sea: the player's own, at anchor or under sail, and those of his force.
#pragma once

#include "kit/owner.hpp"
#include "model/ocean.hpp"
#include "ocean/sea_map.hpp"

class Actor;

namespace ocean {

struct Bearing
{
    Vec2 place;
    Vec2 ahead; // the end of the leg; the same once the voyage is over
};
// Where a fleet is that has `share` of its time behind it. The route has a point at least.
[[nodiscard]] Bearing bearingOn(std::span<const Tile> route, float share);

class Fleets : public Owner
{
public:
    explicit Fleets(SeaMap& map);
    // Of the player's ship; none while it is at home.
    [[nodiscard]] std::optional<Vec2> ownPlace() const;

private:
    struct Ship
    {
        const ShipRow* kind = nullptr;
        Panel* node = nullptr;
        Actor* hull = nullptr;
    };
    struct Member
    {
        Ship ship;
        SeaAreaId area;
        std::optional<std::size_t> berth; // among the area's points; none while all are taken
    };
    [[nodiscard]] Ship createShip(const ShipRow& kind, std::string_view name) const;
    void showMembers();
    [[nodiscard]] std::optional<std::size_t> freeBerthIn(SeaAreaId area) const;
    void showShip();
    void setPath(std::vector<Tile> route);
    void moveOnPath();

    SeaMap& map_;
    std::map<PlayerId, Member> members_;
    Ship own_;
    std::vector<Tile> route_; // empty unless it sails
    Node* trail_ = nullptr;
};

} // namespace ocean
