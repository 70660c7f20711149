// Compares ways to do the same work. They run in turn, round after round, so that whatever else the machine
// does meets them all; the table shows each one's median.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

struct Side
{
    std::string name;
    std::function<void()> work;
};

[[nodiscard]] inline double millisecondsOf(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Gives back the medians in milliseconds, in the order of the sides.
inline std::vector<double> compare(const std::string& title, const std::vector<Side>& sides, int rounds = 31)
{
    std::vector<std::vector<double>> times(sides.size());
    for (int round = -3; round < rounds; ++round) { // the first ones warm up
        for (std::size_t side = 0; side < sides.size(); ++side) {
            const double time = millisecondsOf(sides[side].work);
            if (round >= 0)
                times[side].push_back(time);
        }
    }
    std::vector<double> medians;
    std::printf("\n%s\n", title.c_str());
    for (std::size_t side = 0; side < sides.size(); ++side) {
        std::ranges::nth_element(times[side], times[side].begin() + rounds / 2);
        medians.push_back(times[side][std::size_t(rounds) / 2]);
        std::printf("  %-52s %9.2f ms  %6.2f\n", sides[side].name.c_str(), medians.back(),
                    medians.back() / medians.front());
    }
    return medians;
}
