// Files: what ships with the game is found by name, what the game keeps is written whole or not at all.
#pragma once

#include "engine/base/scoped.hpp"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The whole file. `problem` says in words why there is nothing.
[[nodiscard]] std::optional<std::string> readFile(const std::filesystem::path& path,
                                                  std::string* problem = nullptr);

enum class FileAccess
{
    Everybody,
    OwnerOnly
};
// Writes a new file beside the old one and then takes its place, so that a reader, a crash or a power cut
// meets either the old text or the new one. Folders on the way are made.
[[nodiscard]] bool writeFile(const std::filesystem::path& path, std::string_view content,
                             FileAccess access = FileAccess::Everybody, std::string* problem = nullptr);

// Whether a name that came from outside stays inside the folder it is looked up in: "icon/food.png" does,
// "../x", "/x", "C:/x" and "a\\b" don't.
[[nodiscard]] bool staysInside(std::string_view name);

// For one process at a time, until the handle ends; a killed process lets go too. Empty while another holds
// it, or where there can be no such file.
[[nodiscard]] Scoped lockFile(const std::filesystem::path& path);

// Folders that are searched in order for files by their relative names.
class SearchPath
{
public:
    SearchPath() = default;
    explicit SearchPath(std::vector<std::filesystem::path> folders) : folders_(std::move(folders)) {}

    // An update lies before what was installed.
    void addInFront(std::filesystem::path folder) { folders_.insert(folders_.begin(), std::move(folder)); }

    // Names that don't stay inside are found nowhere.
    [[nodiscard]] std::optional<std::filesystem::path> find(std::string_view name) const;
    [[nodiscard]] std::optional<std::string> read(std::string_view name,
                                                  std::string* problem = nullptr) const;
    // The names, without the ending, of all files with that ending in `folder`; sorted, each once.
    [[nodiscard]] std::vector<std::string> list(std::string_view folder, std::string_view ending) const;
    // The whole names, such as "layout/kit/itemCell.layout", of all such files in `folder` and below it.
    [[nodiscard]] std::vector<std::string> listBelow(std::string_view folder, std::string_view ending) const;
    [[nodiscard]] const std::vector<std::filesystem::path>& folders() const { return folders_; }

private:
    std::vector<std::filesystem::path> folders_;
};

// The game's own files: "config/item.json", "text/en.txt", "art/index.txt". They lie in `res` beside the
// program or in the project around its build folder; built ones lie beside the program itself.
// Start-up may add folders; from then on it is only read, also by other threads.
[[nodiscard]] SearchPath& resources();

// Where this user's data of a program lies on this platform, such as ~/.local/share/NAME. It is made if
// needed.
[[nodiscard]] std::filesystem::path userFolder(const std::string& program);
