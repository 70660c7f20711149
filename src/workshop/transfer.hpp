// Jobs that hand control to one another instead of returning it. Whoever gets it goes on where he last gave
// it away, with the value that comes along.
//
//     Transfers::Run answer(Transfers& all, std::any question)
//     {
//         for (;;) {
//             co_await all.handOver(all.main, reply(question));
//             question = all.received();
//         }
//     }
//     Transfers all;
//     auto answering = Transfers::create(answer);
//     const std::any reply = all.transfer(answering, question); // in the main program
#pragma once

#include <any>
#include <coroutine>
#include <optional>
#include <utility>

namespace workshop {

class Transfers
{
public:
    // What the function of a party returns.
    class Run
    {
    public:
        struct promise_type
        {
            Run get_return_object() { return Run(std::coroutine_handle<promise_type>::from_promise(*this)); }
            std::suspend_always initial_suspend() noexcept { return {}; }
            std::suspend_always final_suspend() noexcept { return {}; }
            void return_void() {}
            void unhandled_exception() { throw; }
        };
        Run(Run&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
        Run& operator=(Run&&) = delete;
        ~Run()
        {
            if (handle_)
                handle_.destroy();
        }

    private:
        friend class Transfers;
        explicit Run(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
        std::coroutine_handle<promise_type> handle_;
    };
    using Work = Run (*)(Transfers&, std::any first);

    struct Party
    {
        Work work = nullptr; // none: the main program
        std::optional<Run> run{};
    };

    [[nodiscard]] static Party create(Work work) { return {work}; }
    Party main;
    [[nodiscard]] const Party& current() const { return *current_; }

    // In the main program: returns what is handed back to it. Throws if a job ends without handing over.
    std::any transfer(Party& target, std::any value);
    // In a job.
    [[nodiscard]] std::suspend_always handOver(Party& target, std::any value);
    [[nodiscard]] const std::any& received() const { return value_; }

private:
    void resume(Party& party);

    Party* current_ = &main;
    Party* target_ = nullptr;
    std::any value_;
};

} // namespace workshop
