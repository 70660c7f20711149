// What a program in a process of its own logs counts as if the test had: see expected_log.hpp.
#pragma once

#include <cstdio>

class ChildLog
{
public:
    ChildLog();
    // Passes the lines on; the process must have ended.
    ~ChildLog();
    ChildLog(const ChildLog&) = delete;
    ChildLog& operator=(const ChildLog&) = delete;

    // In the child, before it starts its program.
    void takeStandardError() const;

private:
    std::FILE* const file_;
};
