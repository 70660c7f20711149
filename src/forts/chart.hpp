// The chart of the shown map: where a tile lies on it, and what is drawn there.
#pragma once

#include "data/map_state.hpp"
#include "engine/draw/sprite.hpp"
#include "net/ids.hpp"

struct FortRow;

namespace forts {

// From the chart's lower left corner.
[[nodiscard]] Vec2 getMapPoint(Tile tile);
// Nothing beside the world's diamond.
[[nodiscard]] std::optional<Tile> getfortPoint(Vec2 point);

// A picture that fits into a square of that side, with its middle on the point.
Sprite& addMark(Node& layer, std::string_view picture, float side, Vec2 point);

// Any number of one small picture, without a node for each.
class Dots : public Node
{
public:
    Dots(std::string_view picture, float side, Colour tint, std::vector<Vec2> points, float degrees = 0);

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    Sprite dot_; // in no tree
    const std::vector<Vec2> points_;
};

// While a god-generals' battle runs: both sides on their ways, and the panel that names them.
void showGodGeneralRoute(Node& overview, const std::function<void(Tile)>& jump);

// The cross-server map in place of the home world: its forts, thrones and land, and the list of its forts.
// What it gives takes the mark off the chosen one, for when another place is.
[[nodiscard]] std::function<void()> showCrossOverview(Node& overview,
                                                      const std::function<void(const FortRow&)>& chosen);

} // namespace forts
