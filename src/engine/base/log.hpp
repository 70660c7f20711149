// One line a message, to standard error. Secrets never go in here.
#pragma once

#include "engine/base/text.hpp"

#include <functional>

enum class LogLevel
{
    Info,
    Warning,
    Error
};

using LogSink = std::function<void(LogLevel, std::string_view)>;
// Tests listen in; nullptr brings standard error back.
void setLogSink(LogSink sink);
void writeLog(LogLevel level, std::string_view message);

// For what files register before main(): of two, one would silently never run. Names it and ends the program.
[[noreturn]] void declaredTwice(std::string_view what);

template<class... Parts>
void logInfo(const Parts&... parts)
{
    writeLog(LogLevel::Info, concat(parts...));
}
template<class... Parts>
void logWarning(const Parts&... parts)
{
    writeLog(LogLevel::Warning, concat(parts...));
}
template<class... Parts>
void logError(const Parts&... parts)
{
    writeLog(LogLevel::Error, concat(parts...));
}
