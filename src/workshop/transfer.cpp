#include "workshop/transfer.hpp"

#include <stdexcept>

namespace workshop {

std::any Transfers::transfer(Party& target, std::any value)
{
    target_ = &target;
    value_ = std::move(value);
    while (target_ != &main) {
        current_ = std::exchange(target_, nullptr);
        resume(*current_);
        if (!target_) {
            current_ = &main;
            throw std::logic_error("coroutine ended without transfering control...");
        }
    }
    current_ = &main;
    return std::move(value_);
}

std::suspend_always Transfers::handOver(Party& target, std::any value)
{
    target_ = &target;
    value_ = std::move(value);
    return {};
}

void Transfers::resume(Party& party)
{
    if (!party.run)
        party.run.emplace(party.work(*this, value_));
    if (!party.run->handle_.done())
        party.run->handle_.resume();
}

} // namespace workshop
