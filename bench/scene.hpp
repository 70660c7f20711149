// A measured client with the game's tables, whose frames are drawn as far as the GL calls.
#pragma once

#include "client.hpp"
#include "engine/draw/window.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/canvas.hpp"

// For the pictures to be loaded to. Without one, it says why.
[[nodiscard]] inline auto openQuietWindow()
{
    setLogSink([](LogLevel, std::string_view) {});
    std::string problem;
    auto window = Window::open({.size = DESIGN_SIZE}, &problem);
    if (!window)
        std::printf("%s\n", problem.c_str());
    return window;
}

struct MeasuredScene : MeasuredClient
{
    MeasuredScene() { session.config.loadAll(resources(), "en"); }
    // A scene ends before its session.
    ~MeasuredScene()
    {
        stage.play(std::make_unique<Node>());
        frame();
    }
    void frame(Millis time = 16ms)
    {
        clock.pass(time);
        session.update();
        stage.advance();
        canvas.begin({0, 0, stage.size().width, stage.size().height});
        stage.draw(canvas);
    }

    Canvas canvas;
};
