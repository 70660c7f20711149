// How the nodes of this folder draw pictures; not for others.
#pragma once

#include "engine/draw/textures.hpp"
#include "engine/scene/canvas.hpp"

// Where the pixels of a picture lie when its own rectangle is laid over `where`.
[[nodiscard]] Rect drawnRect(const Picture& picture, const Rect& where);

// A picture that is missing shows its name on a plain tile.
void paintPicture(Canvas& canvas, const Transform& place, const Picture& picture, const Rect& where,
                  Colour colour, Look look);
// Only what lies inside of a rectangle, whose corners may be round.
struct CutOut
{
    Rect rect;
    float radius = 0;
};
void paintCutOut(Canvas& canvas, const Transform& place, const Picture& picture, const Rect& where,
                 const CutOut& cut, Colour colour, Look look);
void paintMissing(Canvas& canvas, const Transform& place, std::string_view name, const Rect& where,
                  Colour colour);
