// Draws a canvas with OpenGL ES 3 into whatever frame the current context has.
#pragma once

#include "engine/scene/canvas.hpp"

// Begins to read all textures that are still on the disk, side by side.
void startReading(const Canvas& canvas);

void drawCanvas(const Canvas& canvas, int pixelWidth, int pixelHeight);
