#include "engine/base/log.hpp"

#include <cstdio>
#include <cstdlib>
#include <mutex>

namespace {

std::mutex guard;
LogSink listener;

} // namespace

void setLogSink(LogSink sink)
{
    const std::lock_guard lock(guard);
    listener = std::move(sink);
}

void declaredTwice(std::string_view what)
{
    // The log itself may not be made yet.
    std::fprintf(stderr, "error: declared twice: %.*s\n", int(what.size()), what.data());
    std::_Exit(EXIT_FAILURE);
}

void writeLog(LogLevel level, std::string_view message)
{
    const std::lock_guard lock(guard);
    if (listener) {
        listener(level, message);
        return;
    }
    constexpr const char* NAMES[] = {"info", "warning", "error"};
    std::fprintf(stderr, "%s: %.*s\n", NAMES[int(level)], int(message.size()), message.data());
}
