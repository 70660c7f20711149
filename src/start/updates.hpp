// What the game has downloaded since it was installed.
#pragma once

#include <filesystem>

[[nodiscard]] std::filesystem::path updateFolder();
// Back to the version that was installed; holds from the next start on.
void delUpdate();
