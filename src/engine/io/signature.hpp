#pragma once

#include <optional>
#include <string>
#include <string_view>

// Whether the holder of the secret key has signed exactly this text. Key and signature (Ed25519) are written
// in hexadecimal; an empty key fits nothing.
[[nodiscard]] bool isSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
// What follows a first line "-- signature HEX", as tools/signhotfix writes it; nothing unless that is right.
[[nodiscard]] std::optional<std::string_view> signedPart(std::string_view text, std::string_view publicKey);

// In hexadecimal.
[[nodiscard]] std::string sha256Of(std::string_view bytes);
