// Compares ways to do the same work. They run in turn, round after round, so that whatever else the machine
// does meets them all; the table shows each one's median, and how it stands to the first one's.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <functional>
#include <malloc.h>
#include <string>
#include <vector>

// What a side is meant to keep to; 0: nothing.
struct Limit
{
    double milliseconds = 0;
    double ratio = 0;
};

struct Side
{
    std::string name;
    std::function<void()> work;
    Limit limit{};
};

[[nodiscard]] inline double millisecondsOf(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// What this thread has worked: for single moments, which a busy machine would stretch.
[[nodiscard]] inline double cpuMillisecondsOf(const std::function<void()>& work)
{
    const auto worked = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    const double start = worked();
    work();
    return worked() - start;
}

[[nodiscard]] inline double megabytesInUse()
{
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd) / (1024 * 1024);
}

inline void printLimit(const char* format, double limit, double value)
{
    if (limit > 0) {
        std::printf(format, limit);
        std::printf(value > limit ? ": missed" : ": kept");
    }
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
        const double median = times[side][std::size_t(rounds) / 2];
        medians.push_back(median);
        const double ratio = median / medians.front();
        std::printf("  %-52s %9.2f ms  %6.2f", sides[side].name.c_str(), median, ratio);
        printLimit("  at most %.3g ms", sides[side].limit.milliseconds, median);
        printLimit("  at most %.2f", sides[side].limit.ratio, ratio);
        std::printf("\n");
    }
    std::fflush(stdout);
    return medians;
}
