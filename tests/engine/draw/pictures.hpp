// Pictures made for tests, and the look of a stage as pixels.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/draw/window.hpp"

#include <gtest/gtest.h>

// What each pixel of the small sheet is meant to catch stands where it is drawn.
void makeTestPictures();

class DrawTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { makeTestPictures(); }

    // One pixel for each unit, unless the window is another one.
    [[nodiscard]] Bitmap shot()
    {
        std::string problem;
        const std::optional<Bitmap> taken = window_->takeShot(stage_, &problem);
        EXPECT_TRUE(taken) << problem;
        return taken.value_or(Bitmap{});
    }
    // Counted from the lower left, as nodes are.
    [[nodiscard]] static Colour pixel(const Bitmap& image, int x, int y)
    {
        const std::uint8_t* found = image.at(x, image.height - 1 - y);
        return {found[0], found[1], found[2], found[3]};
    }
    template<class Kind>
    static Kind& at(Kind& node, float x, float y)
    {
        node.setPosition({x, y});
        return node;
    }

    ManualClock clock_;
    std::unique_ptr<Window> window_ = Window::open({.headless = true});
    Stage stage_{clock_};
    Node& scene_ = stage_.scene();
};
