// Drawing without a window: a graphics context of its own, and frames in memory. Only for this folder and the
// measurements.
#pragma once

#include "engine/draw/bitmap.hpp"
#include "engine/scene/canvas.hpp"

// Makes the context that all windowless drawing of this program shares, and makes it current; false without
// one.
[[nodiscard]] bool useOffscreenContext(std::string* problem = nullptr);

// A frame that the current context draws into for as long as this lives.
class MemoryFrame
{
public:
    MemoryFrame(int width, int height);
    ~MemoryFrame();
    MemoryFrame(const MemoryFrame&) = delete;
    MemoryFrame& operator=(const MemoryFrame&) = delete;

private:
    unsigned frame_ = 0; // the card's names
    unsigned colours_ = 0;
};

// The canvas as a picture, whatever context is current.
[[nodiscard]] Bitmap drawToMemory(const Canvas& canvas, int width, int height);
