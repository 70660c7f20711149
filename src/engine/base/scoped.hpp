// What ends with its owner: a listener, a timer, a lock. Ending it twice does nothing.
#pragma once

#include <functional>
#include <utility>
#include <vector>

class [[nodiscard]] Scoped
{
public:
    Scoped() = default;
    explicit Scoped(std::function<void()> end) : end_(std::move(end)) {}
    Scoped(Scoped&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
    Scoped& operator=(Scoped&& other) noexcept
    {
        if (this != &other) {
            reset();
            end_ = std::exchange(other.end_, nullptr);
        }
        return *this;
    }
    ~Scoped() { reset(); }

    void reset()
    {
        if (auto end = std::exchange(end_, nullptr))
            end();
    }
    [[nodiscard]] explicit operator bool() const { return end_ != nullptr; }

private:
    std::function<void()> end_;
};
