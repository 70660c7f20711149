#pragma once

#include <string>

// By the `era` of a town centre's row; what is no era counts as the first.
[[nodiscard]] std::string eraText(int era);
[[nodiscard]] std::string eraIcon(int era);
