// One march as the map shows it: whoever walks, the arrows of its way with its lord's name, and the flag on
// its target. All of it moves by itself and leaves the map with the sprite. The figures exist only near the
// window.
#pragma once

#include "game/exped_path.hpp"
#include "kit/owner.hpp"

class WorldMapView;

struct MarchLook
{
    // Makes the figures, looking from the first place to the second. Without it there is no flag either.
    std::function<NodePtr(Vec2 from, Vec2 to)> figures{};
    std::optional<PathStyle> path{};
    bool hasFlag = true;
};

class TroopMartix : private Owner
{
public:
    TroopMartix(WorldMapView& world, const MarchLine& line, MarchLook look);
    ~TroopMartix();

    // It arrives at another time. A small difference it makes up for as it walks; else it jumps to its place.
    void retime(const EndTime& end);
    // Leaves the figures to other marches.
    void purge();

private:
    void move();
    // The name goes to the middle of what is seen of the way.
    void updatePos();
    [[nodiscard]] Vec2 getToopPosition() const;
    void addFlag(MarchRelation occ);
    [[nodiscard]] Vec2 placeOfName(const std::vector<Vec2>& dots) const;

    WorldMapView& world_;
    const MarchLook look_;
    const std::string name_;
    const Vec2 ori_;
    const Vec2 tag_;
    Vec2 from_;   // where it was when `leg_` began
    EndTime leg_; // up to the target
    Weak<Node> figures_;
    Weak<ExpedPath> path_;
    Weak<Node> plate_;
    Weak<Node> flag_;
};
