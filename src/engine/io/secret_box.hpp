// Protects texts that lie on the device, such as passwords, with a random key made on this device. Who copies
// the file that holds them without the key's file can neither read nor change them.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

class SecretBox
{
public:
    // Makes the key's file if there is none; only its owner may read it. Where that fails the key lasts as
    // long as this object, and `problem` tells.
    SecretBox(const std::filesystem::path& keyFile, std::string* problem);

    // Another text each time, even for the same secret.
    [[nodiscard]] std::string seal(std::string_view secret) const;
    // Nothing if it was sealed with another key or has been changed.
    [[nodiscard]] std::optional<std::string> unseal(std::string_view sealed) const;
    [[nodiscard]] static bool isSealed(std::string_view text);

private:
    std::string key_;
};
