// A route as a row of arrows on the ground. It has no nodes for them and draws only those in the window, so a
// way across the world costs what a short one does.
//
//     world().groundLayer().make<ExpedPath>(std::vector{world().placeOf(from), world().placeOf(to)},
//     PathStyle{});
#pragma once

#include "data/map/marches.hpp"
#include "engine/draw/sprite.hpp"

#include <functional>

struct PathStyle
{
    enum Drawing : int
    {
        Ordinary,
        Planned, // of a rally that still gathers: it blinks
        Workers, // in the city: small arrows that stream along
        Fleet    // at sea: they stand closer
    };

    MarchRelation occ = MARCH_OWN;
    MarchStatus status = EXPED_STATE_OCC;
    Drawing drawing = Ordinary;
};
// "own", "ally", "enemy" or "other": the colour of a march's signs.
[[nodiscard]] std::string_view sideOf(MarchRelation occ);

class ExpedPath : public Node
{
public:
    // The points lie in its parent's space.
    ExpedPath(const std::vector<Vec2>& points, const PathStyle& style);

    // Segment by segment, each from its end back to its start.
    [[nodiscard]] std::vector<Vec2> dotsIn(const Rect& area) const;

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    struct Segment
    {
        Vec2 end;
        Vec2 step; // from one dot to the next, towards the end
        int dots;
    };
    void forDotsIn(const Rect& area, const std::function<void(Vec2 dot, Vec2 step)>& visit) const;

    std::vector<Segment> segments_;
    Sprite dot_;         // in no tree: drawn at every place
    float streamed_ = 0; // the share of a step that all dots have gone
};
