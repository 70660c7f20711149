// For tests that meet chance. A usual check takes the same way each time, so many rounds long. With
// SOAK_SECONDS they go on for that long, each run with a seed of its own, which a failure names; SOAK_SEED
// runs it again.
#pragma once

#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <random>
#include <string>

class Soak
{
public:
    explicit Soak(int rounds) : roundsLeft_(rounds)
    {
        if (const char* const seconds = std::getenv("SOAK_SECONDS"))
            end_ = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(seconds));
    }

    // Asked before each round.
    [[nodiscard]] bool goesOn()
    {
        return end_ ? std::chrono::steady_clock::now() < *end_ : roundsLeft_-- > 0;
    }
    [[nodiscard]] std::string name() const { return "SOAK_SEED=" + std::to_string(seed_); }

    [[nodiscard]] std::int64_t below(std::int64_t limit)
    {
        return std::int64_t(numbers_() % std::uint64_t(limit));
    }
    // A message as it never should be: with an odd value in place of a number, or with bytes that are
    // changed, doubled or missing.
    [[nodiscard]] std::string damaged(std::string text)
    {
        constexpr const char* ODD[] = {"0",  "-1", "9223372036854775807", "1e99", "0.5", "null", "\"x\"",
                                       "[]", "{}"};
        constexpr const char* DIGITS = "-0123456789";
        for (std::int64_t i = below(3); i >= 0 && !text.empty(); --i) {
            const std::size_t at = std::size_t(below(std::int64_t(text.size())));
            const std::size_t number = text.find_first_of(DIGITS, at);
            if (below(2) == 0 && number != text.npos)
                text.replace(number, text.find_first_not_of(DIGITS, number) - number,
                             ODD[below(std::size(ODD))]);
            else if (const std::int64_t kind = below(8); kind == 0)
                text.resize(at);
            else if (kind < 4)
                text.insert(at, text.substr(std::size_t(below(std::int64_t(text.size())))));
            else
                text[at] = char(below(256));
        }
        return text;
    }

private:
    [[nodiscard]] static std::uint64_t chooseSeed()
    {
        if (const char* const wanted = std::getenv("SOAK_SEED"))
            return std::strtoull(wanted, nullptr, 10);
        return std::getenv("SOAK_SECONDS") ? std::random_device()() : 1;
    }

    int roundsLeft_;
    std::optional<std::chrono::steady_clock::time_point> end_{};
    std::uint64_t seed_ = chooseSeed();
    std::mt19937_64 numbers_{seed_};
};
