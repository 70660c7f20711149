#include "engine/base/log.hpp"

#include <cstdio>
#include <cstdlib>
#include <mutex>

namespace {

std::mutex guard;
LogSink listener;

// Some of it comes from servers: that must neither command a terminal nor pass for a line of its own.
std::string withoutControls(std::string_view message)
{
    std::string text(message);
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        const bool inTwoBytes = i > 0 && text[i - 1] == '\xC2' && byte >= 0x80 && byte < 0xA0;
        if (byte < ' ' || byte == 0x7F || inTwoBytes)
            text[i] = ' ';
    }
    return text;
}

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
    const std::string line = withoutControls(message);
    const std::lock_guard lock(guard);
    if (listener) {
        listener(level, line);
        return;
    }
    constexpr const char* NAMES[] = {"info", "warning", "error"};
    std::fprintf(stderr, "%s: %.*s\n", NAMES[int(level)], int(line.size()), line.data());
}
