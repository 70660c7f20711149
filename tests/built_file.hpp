// Tests run in the project's folder; what the build has made lies beside their program.
#pragma once

#include <filesystem>

[[nodiscard]] inline std::filesystem::path builtFile(const std::filesystem::path& name)
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}
