// What the game has downloaded since it was installed, and whether there is more.
#pragma once

#include "kit/owner.hpp"

#include <filesystem>

[[nodiscard]] std::filesystem::path updateFolder();
// The game's files are looked for in the updates of that device's folder first. Call it before other threads
// read any.
void searchUpdatesOf(const std::filesystem::path& deviceFolder);
// Before a session shows anything: an update that doesn't fit the app goes, and what is loaded of another
// version is forgotten.
void takeUpUpdate();
// Back to the version that was installed; holds from the next start on.
void delUpdate();
// For a build whose own files ship as a package.
void unzipResourcePackage(const std::filesystem::path& folder);

// A file in this edition's folder on the download server.
[[nodiscard]] std::string downloadUrlOf(std::string_view file);
// Whether that version is above the one in use. They compare as numbers: 2.95 is above 2.9.
[[nodiscard]] bool isNewerVersion(std::string_view version);

// What the login server says of this version of the app; absent where it doesn't answer.
void checkWhite(Owner& owner, std::function<void(const Json& reply)> then);
// The current version, for everybody or for those on the white list; nothing where a server doesn't answer.
void checkUpdate(Owner& owner, std::function<void(const std::optional<std::string>&)> then);

// The first screen of a phone: it offers what is new, and hands over to the login screen.
void openUpdateLayer();
