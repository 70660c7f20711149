// Runs small Lua scripts that come from outside. A script reaches the functions that it is given, and of
// Lua's own those that reckon and write numbers and texts: no files, no system, and little time and memory.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ScriptFunction
{
    const char* name;
    // Arguments come as texts. A text that comes back is a number to the script where it reads as one.
    std::function<std::optional<std::string>(const std::vector<std::string_view>&)> call;
};

// False where the script is none, fails, or needs too much; `problem` then tells.
[[nodiscard]] bool runScript(const std::string& script, const std::vector<ScriptFunction>& functions,
                             std::string* problem);
