// Drawing without a window: a graphics context of its own, and frames in memory. Only for this folder.
#pragma once

#include "engine/draw/bitmap.hpp"
#include "engine/scene/canvas.hpp"

// Makes the context that all windowless drawing of this program shares, and makes it current; false without
// one.
[[nodiscard]] bool useOffscreenContext(std::string* problem = nullptr);

// The canvas as a picture, whatever context is current.
[[nodiscard]] Bitmap drawToMemory(const Canvas& canvas, int width, int height);
