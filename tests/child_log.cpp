#include "tests/child_log.hpp"

#include "engine/base/log.hpp"

#include <unistd.h>

ChildLog::ChildLog() : file_(std::tmpfile()) {}

ChildLog::~ChildLog()
{
    std::string text;
    std::rewind(file_);
    for (int letter = std::fgetc(file_); letter != EOF; letter = std::fgetc(file_))
        text += char(letter);
    std::fclose(file_);

    for (const std::string_view line : split(text, '\n'))
        if (line.starts_with("warning: ") || line.starts_with("error: "))
            logError("in another process, ", line);
        else if (!line.empty())
            std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
}

void ChildLog::takeStandardError() const
{
    dup2(fileno(file_), STDERR_FILENO);
}
