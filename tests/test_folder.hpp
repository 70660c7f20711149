// A folder for one test: empty when the test begins, gone when it has ended. Each program has its own, so
// that several may run at the same time.
#pragma once

#include "engine/base/text.hpp"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

class TestFolder
{
public:
    explicit TestFolder(std::string_view name)
        : path_(std::filesystem::path(testing::TempDir()) / concat("cairnhold-", name, '-', getpid()))
    {
        remove();
        std::filesystem::create_directories(path_);
    }
    ~TestFolder() { remove(); }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    operator const std::filesystem::path&() const { return path_; }
    friend std::filesystem::path operator/(const TestFolder& folder, const std::filesystem::path& inside)
    {
        return folder.path_ / inside;
    }

private:
    void remove()
    {
        std::error_code ignored; // what isn't there needn't go
        std::filesystem::remove_all(path_, ignored);
    }
    const std::filesystem::path path_;
};
