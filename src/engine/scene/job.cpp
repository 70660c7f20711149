#include "engine/scene/job.hpp"

#include "engine/base/guard.hpp"

void Job::promise_type::unhandled_exception()
{
    succeeded = false;
    guarded("a job", [] { std::rethrow_exception(std::current_exception()); });
}

Scoped Jobs::start(Job job, std::function<void(bool)> done)
{
    const auto running = std::make_shared<Running>(std::move(job), std::move(done));
    running_.push_back(running);
    return Scoped([handle = std::weak_ptr(running)] {
        if (const auto stopped = handle.lock())
            stopped->ended = true;
    });
}

void Jobs::advance(Millis budget)
{
    const auto until = std::chrono::steady_clock::now() + budget;
    const std::size_t count = running_.size();
    for (std::size_t i = 0; i < running_.size(); ++i) {
        // What the end of another job has started may use what is left of the frame.
        if (i >= count && std::chrono::steady_clock::now() >= until)
            break;
        const auto running = running_[i];
        work(*running, until);
    }
    std::erase_if(running_, [](const auto& running) { return running->ended; });
}

void Jobs::work(Running& running, std::chrono::steady_clock::time_point until)
{
    const auto handle = running.job.handle_;
    while (!running.ended) {
        handle.promise().wantsFrame = false;
        handle.resume();
        if (handle.done()) {
            if (!std::exchange(running.ended, true) && running.done)
                guarded("the end of a job", [&] { running.done(handle.promise().succeeded); });
        } else if (handle.promise().wantsFrame || std::chrono::steady_clock::now() >= until) {
            return;
        }
    }
}
