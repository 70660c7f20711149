#include "engine/base/log.hpp"

#include <cstdio>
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
