// The system's browser.
#pragma once

#include <string_view>

// http and https only, without blanks or control characters.
[[nodiscard]] bool isWebAddress(std::string_view address);
// False for any other address, and where there is no browser. No shell is involved.
bool openInBrowser(std::string_view address);
