/*
 * Checks a downloaded package against its manifest, builds the new folder as a draft beside the
 * old one, and swaps the two with a single rename. The helpers throw a runtime_error at the first
 * thing that is wrong, and installUpdate turns that into the text it returns. The hashes come from
 * the manifest, so readManifest has to accept that before there is anything to install.
 */
#include "start/update_package.hpp"

#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "engine/io/signature.hpp"
#include "engine/io/zip.hpp"

#include <fcntl.h>

#include <algorithm>
#include <cstdio>

namespace fs = std::filesystem;

namespace {

// This is 268,435,456 bytes. The shift is done in int, where 2048 << 20 would no longer fit.
constexpr std::size_t LARGEST_UNPACKED = 256 << 20; // several times the whole game
constexpr std::string_view VERSION_FILE = "package-version", DELETE_ALL = "del_all";

void require(bool right, std::string_view otherwise)
{
    if (!right)
        throw std::runtime_error(std::string(otherwise));
}

// The hash is compared before listZip reads the archive, so other bytes than the signed ones are
// never parsed.
std::vector<ZipEntry> checkedFiles(const UpdatePackage& package)
{
    require(sha256Of(package.archive) == package.manifest.packageHash,
            "it isn't the package that was signed");
    const auto files = listZip(package.archive);
    require(files.has_value(), "the package is damaged");
    // Sizes are summed as the archive states them, before anything is unpacked. Two files of 200
    // and 100 MiB would each pass alone, but are refused together.
    std::size_t unpacked = 0;
    for (const ZipEntry& file : *files) {
        require(staysInside(file.name), "a file leaves the folder");
        unpacked += file.size;
    }
    require(unpacked <= LARGEST_UNPACKED, "it is too large when unpacked");
    return *files;
}

// The names are views into package.deletions, which must outlive them. From "a, b,," come "a" and
// "b": an empty name has to go, because draft / "" is the draft itself and would be removed whole.
std::vector<std::string_view> checkedDeletions(const UpdatePackage& package)
{
    require(sha256Of(package.deletions) == package.manifest.deletionsHash,
            "it isn't the delete list that was signed");
    std::vector<std::string_view> names;
    for (const std::string_view entry : split(package.deletions, ','))
        if (const std::string_view name = trim(entry); !name.empty())
            names.push_back(name);
    require(std::ranges::all_of(names, staysInside), "the delete list leaves the folder");
    return names;
}

void write(const fs::path& file, std::string_view content)
{
    std::string problem;
    if (!writeFile(file, content, FileAccess::Everybody, &problem))
        throw std::runtime_error(problem);
}

// Both checks come before the disk is touched. Errors of the fs calls are runtime_errors too, so
// they reach installUpdate in the same way.
void assemble(const UpdatePackage& package, const fs::path& folder, const fs::path& draft,
              const std::function<void(const fs::path&)>& begin)
{
    const std::vector<ZipEntry> files = checkedFiles(package);
    const std::vector<std::string_view> deletions = checkedDeletions(package);
    fs::remove_all(draft); // of a run that was cut short
    fs::create_directories(draft);
    // The folder may not exist before the first update, but copying needs it, and so does the
    // exchange, which works only between two existing paths.
    fs::create_directories(folder);
    if (std::ranges::count(deletions, DELETE_ALL) > 0)
        begin(draft);
    else // links will do: a file is only ever replaced, never written into
        fs::copy(folder, draft, fs::copy_options::recursive | fs::copy_options::create_hard_links);
    // Deletions go before the new files, so a name that is in both ends up present. A name that
    // doesn't exist, such as "del_all" itself, is no error for remove_all.
    for (const std::string_view name : deletions)
        fs::remove_all(draft / name);
    for (const ZipEntry& file : files) {
        const std::optional<std::string> content = file.unpack();
        require(content.has_value(), "a file isn't as large as it says");
        write(draft / file.name, *content);
    }
    write(draft / VERSION_FILE, package.manifest.to);
}

} // namespace

std::optional<UpdateManifest> readManifest(std::string_view text, std::string_view key)
{
    const std::optional<std::string_view> body = signedPart(text, key);
    const std::optional<Json> json = body ? Json::parse(*body) : std::nullopt;
    if (!json)
        return std::nullopt;
    return UpdateManifest{.edition = (*json)["edition"].toText(),
                          .from = (*json)["from"].toText(),
                          .to = (*json)["to"].toText(),
                          .size = (*json)["size"].toInt(),
                          .packageHash = (*json)["update.zip"].toText(),
                          .deletionsHash = (*json)["del.txt"].toText()};
}

std::string installUpdate(const UpdatePackage& package, const fs::path& folder,
                          const std::function<void(const fs::path&)>& begin)
{
    // "x/zox_update" gets the draft "x/zox_update.new". As neighbours they can share hard links
    // and change places, neither of which works across file systems.
    const fs::path draft = folder.string() + ".new";
    std::string problem;
    try {
        assemble(package, folder, draft, begin);
        require(renameat2(AT_FDCWD, draft.c_str(), AT_FDCWD, folder.c_str(), RENAME_EXCHANGE) == 0,
                "the folders can't change places");
    } catch (const std::runtime_error& failure) {
        problem = failure.what();
    }
    std::error_code ignored; // the next update tries again
    // After the exchange the old folder lies under the draft's name; after a failure it is the
    // unfinished draft. Either way this is what has to go.
    fs::remove_all(draft, ignored);
    return problem;
}

std::string packageVersionIn(const fs::path& folder)
{
    return readFile(folder / VERSION_FILE).value_or("");
}
