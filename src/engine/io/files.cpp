/*
 * Reads whole files, replaces them by way of a synced draft and a rename, holds lock files, and
 * looks up relative names in an ordered list of folders. Failed system calls leave their reason in
 * errno, which `report` turns into words, so nothing may overwrite it in between. `find` and
 * `read` check a name with `staysInside` before they touch a folder. The list behind `resources`
 * is shared and built on its first use.
 */
#include "engine/io/files.hpp"

#include "engine/base/text.hpp"

#include <fcntl.h>
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <memory>
#include <set>

namespace fs = std::filesystem;

namespace {

void report(std::string* problem, const fs::path& path, int error)
{
    if (problem)
        *problem = concat(path.string(), ": ", std::strerror(error));
}

// Owns one file descriptor and closes it on every way out of a scope. A negative number stands for
// a failed open.
class Descriptor
{
public:
    explicit Descriptor(int number) : number_(number) {}
    ~Descriptor()
    {
        if (number_ >= 0)
            close(number_);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    [[nodiscard]] explicit operator bool() const { return number_ >= 0; }
    [[nodiscard]] int operator*() const { return number_; }

private:
    int number_;
};

bool writeAll(int file, std::string_view content)
{
    while (!content.empty()) {
        const ssize_t count = write(file, content.data(), content.size());
        if (count < 0 && errno != EINTR)
            return false;
        // After a short write just the rest remains: of 10 bytes with 4 written, 6 go into the
        // next round. An interrupted call returns -1, which counts as 0 here, so the same bytes
        // are tried again.
        content.remove_prefix(std::size_t(std::max<ssize_t>(count, 0)));
    }
    return true;
}

// Leaves the reason in errno.
bool replaceFile(const fs::path& path, std::string_view content, mode_t mode)
{
    std::string draft = path.string() + ".XXXXXX"; // a name of its own, as two threads may write one file
    {
        // mkostemp puts the real name into `draft` itself, which unlink and rename use later. The
        // draft lies in the target's folder because rename can't cross file systems.
        const Descriptor file(mkostemp(draft.data(), O_CLOEXEC));
        if (!file)
            return false;
        // mkostemp makes a file for its owner alone, so the mode is set here, whatever the umask.
        // Without the sync before the rename, a power cut could leave the final name on missing
        // content.
        if (!writeAll(*file, content) || fchmod(*file, mode) != 0 || fsync(*file) != 0) {
            const int reason = errno;
            unlink(draft.c_str());
            errno = reason;
            return false;
        }
    }
    if (rename(draft.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        unlink(draft.c_str());
        errno = reason;
        return false;
    }
    // The new name is safe only once the folder is on the disk too.
    const Descriptor folder(
        open(path.has_parent_path() ? path.parent_path().c_str() : ".", O_RDONLY | O_CLOEXEC));
    return folder && fsync(*folder) == 0;
}

SearchPath findResources()
{
    char* base = SDL_GetBasePath();
    const fs::path program = base ? fs::path(base).parent_path() : fs::current_path();
    SDL_free(base);
    return SearchPath({program / "res", program});
}

} // namespace

std::optional<std::string> readFile(const fs::path& path, std::string* problem)
{
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat about
    {};
    if (!file || fstat(*file, &about) != 0) {
        report(problem, path, errno);
        return std::nullopt;
    }
    // For 10 bytes the buffer has 11: the first read brings 10, the second returns 0 and ends the
    // loop without growing.
    std::string content(std::size_t(about.st_size) + 1, '\0'); // one more, to notice the end at once
    std::size_t length = 0;
    for (;;) {
        const ssize_t count = read(*file, content.data() + length, content.size() - length);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0) {
            report(problem, path, errno);
            return std::nullopt;
        }
        length += std::size_t(count);
        if (count == 0)
            break;
        // A full buffer must grow before the next read: with no room left, read would return 0,
        // which looks like the end.
        if (length == content.size())
            content.resize(2 * length);
    }
    content.resize(length);
    return content;
}

bool writeFile(const fs::path& path, std::string_view content, FileAccess access, std::string* problem)
{
    std::error_code error;
    if (path.has_parent_path())
        fs::create_directories(path.parent_path(), error);
    if (error) {
        report(problem, path, error.value());
        return false;
    }
    if (replaceFile(path, content, access == FileAccess::OwnerOnly ? 0600 : 0644))
        return true;
    report(problem, path, errno);
    return false;
}

Scoped lockFile(const fs::path& path)
{
    std::error_code ignored; // opening the file tells what is wrong
    fs::create_directories(path.parent_path(), ignored);
    const auto file = std::make_shared<Descriptor>(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644));
    if (!*file || flock(**file, LOCK_EX | LOCK_NB) != 0)
        return {};
    // The call-back does nothing but own the descriptor. The lock belongs to the open file and
    // goes when the last copy of `file` closes it.
    return Scoped([file] {});
}

bool staysInside(std::string_view name)
{
    constexpr std::string_view FORBIDDEN("\\:\0", 3);
    if (name.empty() || name.find_first_of(FORBIDDEN) != name.npos)
        return false;
    // A leading slash shows as an empty part. It is refused because `folder / "/x"` would be just
    // "/x".
    for (const std::string_view part : split(name, '/'))
        if (part.empty() || part == "." || part == "..")
            return false;
    return true;
}

std::optional<fs::path> SearchPath::find(std::string_view name) const
{
    if (!staysInside(name))
        return std::nullopt;
    std::error_code ignored;
    // The first folder that has the name wins, so one added in front can replace single files.
    for (const fs::path& folder : folders_)
        if (fs::is_regular_file(folder / name, ignored))
            return folder / name;
    return std::nullopt;
}

std::optional<std::string> SearchPath::read(std::string_view name, std::string* problem) const
{
    if (const auto path = find(name))
        return readFile(*path, problem);
    if (problem)
        *problem = concat("There is no file ", name);
    return std::nullopt;
}

std::vector<std::string> SearchPath::list(std::string_view folder, std::string_view ending) const
{
    std::set<std::string> names;
    std::error_code ignored;
    // With the error code, a missing folder gives an empty iteration instead of an exception.
    // `ending` includes the dot, as extension() does.
    for (const fs::path& around : folders_)
        for (const fs::directory_entry& entry : fs::directory_iterator(around / folder, ignored))
            if (entry.path().extension() == ending)
                names.insert(entry.path().stem().string());
    return {names.begin(), names.end()};
}

std::vector<std::string> SearchPath::listBelow(std::string_view folder, std::string_view ending) const
{
    std::set<std::string> names;
    std::error_code ignored;
    // Names are relative to the search folder, not to `folder`, so they can be given to `find`.
    for (const fs::path& around : folders_)
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(around / folder, ignored))
            if (entry.path().extension() == ending)
                names.insert(entry.path().lexically_relative(around).generic_string());
    return {names.begin(), names.end()};
}

SearchPath& resources()
{
    static SearchPath folders = findResources();
    return folders;
}

fs::path userFolder(const std::string& program)
{
    char* folder = SDL_GetPrefPath(nullptr, program.c_str());
    const fs::path path = folder ? fs::path(folder) : fs::path(program); // there may be no home folder
    SDL_free(folder);
    return path;
}
