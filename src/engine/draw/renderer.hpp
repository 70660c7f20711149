// Draws a canvas with OpenGL ES 3 into whatever frame the current context has.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/scene/canvas.hpp"

// Begins to read all textures that are still on the disk, side by side.
void startReading(const Canvas& canvas);

// Brings them to the card as far as the time allows; true when none is missing.
[[nodiscard]] bool loadTextures(const Canvas& canvas, Millis budget);

// What becomes of quads whose texture isn't on the card.
enum class Unloaded
{
    Wait,
    LeaveOut
};
void drawCanvas(const Canvas& canvas, int pixelWidth, int pixelHeight, Unloaded unloaded = Unloaded::Wait);
