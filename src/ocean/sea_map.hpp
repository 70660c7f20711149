// The sea under fingers and mouse, with a floor for all that stands or sails on it.
#pragma once

#include "data/config/ocean.hpp"
#include "engine/map/map_view.hpp"
#include "kit/form.hpp"

namespace ocean {

// A finger has come down on the sea, or on something in it.
struct SeaTouched
{};

[[nodiscard]] inline Vec2 placeOf(Tile point)
{
    return {float(point.x), float(point.y)};
}

class SeaMap : public MapView
{
public:
    SeaMap();

    // lookAt and travelTo for a place of the sea, which lies within a rim of the land.
    void centreOn(Vec2 place);
    void glideTo(Vec2 place);

    [[nodiscard]] Image& waterOf(SeaAreaId area) const;
    [[nodiscard]] Image& overlayOf(SeaAreaId area) const;
    [[nodiscard]] Node& floor() const { return floor_; }
    // A layout on the floor, with its middle on that place.
    Panel& put(std::string_view layout, Vec2 place) const;

private:
    Panel& layer_;
    Node& floor_;
};

// On the floor, what stands further down hides what is behind it.
void standAt(Node& thing, Vec2 place);

} // namespace ocean
