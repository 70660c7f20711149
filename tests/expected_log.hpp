// A logged error or warning fails the running test, from whichever thread, unless the test has said so:
//
//     const ExpectedLog missing("there is no picture test/nowhere");
#pragma once

#include <source_location>
#include <string>
#include <vector>

// While it lives, lines that hold `part` may be logged. For tests that throw damaged input at the game.
class ToleratedLog
{
public:
    explicit ToleratedLog(std::string part);
    ~ToleratedLog();
    ToleratedLog(const ToleratedLog&) = delete;
    ToleratedLog& operator=(const ToleratedLog&) = delete;

    // Those that came so far, of any level.
    [[nodiscard]] std::vector<std::string> lines() const;

    // Gives a line to all that live; false if none takes it.
    static bool offer(std::string_view line);

protected:
    const std::string part_;

private:
    std::vector<std::string> lines_;
};

// And at least one must be.
class ExpectedLog : public ToleratedLog
{
public:
    explicit ExpectedLog(std::string part, std::source_location place = std::source_location::current());
    ~ExpectedLog();

private:
    const std::source_location place_;
};
