#pragma once

#include <string_view>

// Whether the holder of the secret key has signed exactly this text. Key and signature (Ed25519) are written
// in hexadecimal; an empty key fits nothing.
[[nodiscard]] bool isSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
