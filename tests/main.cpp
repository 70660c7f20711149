// Runs the tests, and listens to the log meanwhile: see expected_log.hpp.
#include "engine/base/log.hpp"
#include "tests/expected_log.hpp"

#include <gmock/gmock.h>

#include <mutex>

namespace {

std::mutex guard;
std::vector<ToleratedLog*> listening;

void hear(LogLevel level, std::string_view line)
{
    if (ToleratedLog::offer(line))
        return;
    if (level == LogLevel::Info)
        std::fprintf(stderr, "info: %.*s\n", int(line.size()), line.data());
    else
        ADD_FAILURE() << "Logged, and no ExpectedLog awaits it: " << line;
}

} // namespace

ToleratedLog::ToleratedLog(std::string part) : part_(std::move(part))
{
    const std::lock_guard lock(guard);
    listening.push_back(this);
}

ToleratedLog::~ToleratedLog()
{
    const std::lock_guard lock(guard);
    std::erase(listening, this);
}

std::vector<std::string> ToleratedLog::lines() const
{
    const std::lock_guard lock(guard);
    return lines_;
}

bool ToleratedLog::offer(std::string_view line)
{
    const std::lock_guard lock(guard);
    bool taken = false;
    for (ToleratedLog* const log : listening)
        if (line.find(log->part_) != line.npos) {
            log->lines_.emplace_back(line);
            taken = true;
        }
    return taken;
}

ExpectedLog::ExpectedLog(std::string part, std::source_location place)
    : ToleratedLog(std::move(part)), place_(place)
{}

ExpectedLog::~ExpectedLog()
{
    if (lines().empty())
        ADD_FAILURE_AT(place_.file_name(), int(place_.line())) << "Never logged: " << part_;
}

int main(int count, char** arguments)
{
    setLogSink(hear);
    testing::InitGoogleMock(&count, arguments);
    const int failed = RUN_ALL_TESTS();
    if (testing::UnitTest::GetInstance()->test_to_run_count() > 0 || GTEST_FLAG_GET(list_tests))
        return failed;
    std::fprintf(stderr, "No test is called %s\n", GTEST_FLAG_GET(filter).c_str());
    return 1;
}
