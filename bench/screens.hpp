// A client that shows screens, frame by frame. Nothing is drawn: a window only has to exist.
#pragma once

#include "compare.hpp"
#include "engine/ui/driver.hpp"
#include "net/codes.hpp"
#include "scene.hpp"

inline constexpr Limit ONE_FRAME{.milliseconds = 16};

struct MeasuredScreens : MeasuredScene
{
    void clear()
    {
        stream.deliver(frameOf(MsgCode::PONG, {})); // or the server would count as lost
        stage.play(std::make_unique<Node>());
        frames(2);
    }
    void frames(int count)
    {
        for (int i = 0; i < count; ++i)
            frame();
    }
    void answer(const std::string& frame)
    {
        stream.deliver(frame);
        frames(1);
    }
    void tap(std::string_view name)
    {
        if (const std::string problem = driver.tap(name); !problem.empty())
            std::printf("  %s\n", problem.c_str());
    }

    Driver driver{stage, [this](int count) { frames(count); }};
};

// Only the frame of the answer counts, not the way there.
inline void measure(const char* what, const std::function<void()>& prepare,
                    const std::function<void()>& answer, Limit limit = ONE_FRAME)
{
    std::vector<double> times;
    for (int round = 0; round < 11; ++round) {
        prepare();
        times.push_back(millisecondsOf(answer));
    }
    std::ranges::sort(times);
    std::printf("  %-52s %9.2f ms", what, times[times.size() / 2]);
    printLimit("  at most %.3g ms", limit.milliseconds, times[times.size() / 2]);
    std::printf("\n");
}
