// Long work cut into slices, so that the screen goes on moving. A job is a function that now and then says
// `co_await nextSlice();` and ends with `co_return true;` or, when it could not do its work, false:
//
//     Job loadAll(std::vector<std::string> files) // arguments by value: the caller has long returned
//     {
//         for (const std::string& file : files) {
//             load(file);
//             co_await nextSlice();
//         }
//         co_return true;
//     }
//     Scoped running = stage.jobs().start(loadAll(files), [](bool done) { … });
//
// The compiler of the target miscompiles some coroutines: keep every co_await a statement of its own, outside
// of conditions, and don't write a job as a lambda with captures.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/scoped.hpp"

#include <coroutine>
#include <functional>
#include <memory>
#include <vector>

class Job
{
public:
    struct promise_type
    {
        bool succeeded = false;
        bool wantsFrame = false; // goes on in the next frame, however much time is left
        Job get_return_object() { return Job(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_value(bool success) { succeeded = success; }
        void unhandled_exception();
    };

    Job(Job&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Job& operator=(Job&&) = delete;
    ~Job()
    {
        if (handle_)
            handle_.destroy();
    }

private:
    friend class Jobs;
    explicit Job(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
    std::coroutine_handle<promise_type> handle_;
};

struct SliceEnd
{
    bool frame;
    [[nodiscard]] bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Job::promise_type> job) const noexcept
    {
        job.promise().wantsFrame = frame;
    }
    void await_resume() const noexcept {}
};
// Goes on at once while this frame has time left, else in the next one.
[[nodiscard]] inline SliceEnd nextSlice()
{
    return {false};
}
[[nodiscard]] inline SliceEnd nextFrame()
{
    return {true};
}

class Jobs
{
public:
    // `done` hears whether the job did its work. Ending the handle stops the job, and `done` hears nothing.
    [[nodiscard]] Scoped start(Job job, std::function<void(bool)> done = {});

    // One frame's share of work: every job gets at least one slice.
    void advance(Millis budget = Millis(6));
    [[nodiscard]] bool any() const { return !running_.empty(); }

private:
    struct Running
    {
        Job job;
        std::function<void(bool)> done;
        bool ended = false;
    };
    static void work(Running& running, std::chrono::steady_clock::time_point until);
    std::vector<std::shared_ptr<Running>> running_;
};
