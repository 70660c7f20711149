#include "tests/kit/kit_test.hpp"

#include "start/loading.hpp"

namespace {

class LoadingTest : public KitTest
{
protected:
    static Job step(bool works) { co_return std::move(works); }
    LoadingStep working(bool works, bool essential = true)
    {
        return {.name = "a step", .work = [works] { return step(works); }, .essential = essential};
    }
    void load(LoadingLook look, std::vector<LoadingStep> steps)
    {
        startLoading({.look = look, .steps = std::move(steps), .done = [this] { done_ = true; }});
    }
    bool done_ = false;
};

TEST_F(LoadingTest, ShowsItsProgressAndHandsOverUnderClouds)
{
    const ExpectedLog failed("loading failed at a step");
    load(LoadingLook::Slides, {working(true), working(false, false)});
    pass(60ms);
    EXPECT_EQ(text("info"), "The gates are open");
    EXPECT_FALSE(done_);
    pass(1s);
    EXPECT_TRUE(done_);

    done_ = false;
    load(LoadingLook::Clouds, {});
    pass(40ms);
    EXPECT_TRUE(done_);
}

TEST_F(LoadingTest, WithoutSomethingEssentialThePlayerHearsSoAndStartsAnew)
{
    const ExpectedLog failed("loading failed at a step");
    bool left = false;
    const Scoped hearing = session_->signals.on<SessionEnds>([&](const SessionEnds&) { left = true; });
    load(LoadingLook::Slides, {working(false), working(true)});
    pass(2s);
    EXPECT_FALSE(done_);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_TRUE(left);
}

} // namespace
