// A downloaded update, and how it becomes the folder in which the game looks for its files first.
// tools/makeupdate makes and signs one.
//
// The new folder is put together beside the old one, and then takes its place in one step: whenever the game
// is ended, it finds one of the two whole.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// What the holder of the build's key vouches for.
struct UpdateManifest
{
    std::string edition; // that it is for
    std::string from;    // versions
    std::string to;
    std::int64_t size = 0; // of the package
    std::string packageHash;
    std::string deletionsHash;
};
// Nothing unless that key has signed it.
[[nodiscard]] std::optional<UpdateManifest> readManifest(std::string_view text, std::string_view key);

struct UpdatePackage
{
    UpdateManifest manifest;
    std::string archive;
    std::string deletions; // files of earlier updates, parted by commas; "del_all" for all of them
};

// Gives what is wrong, or nothing; `folder` is then as it was. `begin` fills a folder that starts anew.
[[nodiscard]] std::string installUpdate(const UpdatePackage& package, const std::filesystem::path& folder,
                                        const std::function<void(const std::filesystem::path&)>& begin);

// To which version that folder leads; empty if no update lies there.
[[nodiscard]] std::string packageVersionIn(const std::filesystem::path& folder);
