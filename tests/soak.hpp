// For tests that meet chance: each run has a seed of its own, which a failure names. SOAK_SEED runs it again,
// and SOAK_SECONDS lets such tests run longer than in a usual check. Where chance may well find what nobody
// has looked into yet, a usual check takes the same way each time.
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
    explicit Soak(std::chrono::milliseconds usually, std::optional<std::uint64_t> usualSeed = {})
        : seed_(chooseSeed(usualSeed))
    {
        if (const char* const seconds = std::getenv("SOAK_SECONDS"))
            usually = std::chrono::seconds(std::atoi(seconds));
        end_ = std::chrono::steady_clock::now() + usually;
    }

    [[nodiscard]] bool goesOn() const { return std::chrono::steady_clock::now() < end_; }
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
    [[nodiscard]] static std::uint64_t chooseSeed(std::optional<std::uint64_t> usual)
    {
        if (const char* const wanted = std::getenv("SOAK_SEED"))
            return std::strtoull(wanted, nullptr, 10);
        return usual && !std::getenv("SOAK_SECONDS") ? *usual : std::random_device()();
    }

    std::uint64_t seed_;
    std::mt19937_64 numbers_{seed_};
    std::chrono::steady_clock::time_point end_;
};
