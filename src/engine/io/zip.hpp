// Archives in the zip format, as far as update packages need it: stored or deflated, and below 4 GB.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ZipEntry
{
    std::string_view name; // as the archive has it: it may lead anywhere
    std::size_t size = 0;  // unpacked
    std::string_view packed;
    bool deflated = false;

    // Nothing unless it has exactly the size that it claims.
    [[nodiscard]] std::optional<std::string> unpack() const;
};

// Its files, without the folders; they look into `archive`. Nothing where it is damaged.
[[nodiscard]] std::optional<std::vector<ZipEntry>> listZip(std::string_view archive);
