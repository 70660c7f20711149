// Bytes as plain text, in the usual alphabet and with padding.
#pragma once

#include <optional>
#include <string>
#include <string_view>

[[nodiscard]] std::string toBase64(std::string_view bytes);
// Nothing where the text is none.
[[nodiscard]] std::optional<std::string> fromBase64(std::string_view text);
