#include "realm/backup.hpp"

#include "engine/base/log.hpp"
#include "engine/io/database.hpp"
#include "engine/io/files.hpp"

#include <condition_variable>

namespace fs = std::filesystem;

namespace realm {
namespace {

constexpr Millis COPY_EVERY = 5min; // for each so many bytes, or the disk would write nothing else
constexpr std::uintmax_t OF_BYTES = 32 * 1024 * 1024;

fs::path beside(const fs::path& save, std::string_view ending)
{
    return concat(save.string(), ending);
}

fs::path copyOf(const fs::path& save)
{
    return beside(save, ".good");
}

// Whoever may open the lock could hold it, and keep the realm from starting.
void keepPrivate(const fs::path& save)
{
    std::error_code ignored; // the log and its index need not exist; new ones get the rights of the save
    for (const char* part : {"", "-wal", "-shm", ".lock"})
        fs::permissions(beside(save, part), fs::perms::owner_read | fs::perms::owner_write, ignored);
}

// When the copy was made; nothing if there is none, or it is no better.
std::optional<Millis> restore(const fs::path& save)
{
    std::error_code missing;
    const auto made = fs::last_write_time(copyOf(save), missing);
    if (missing || Database::setAsideIfDamaged(copyOf(save)))
        return std::nullopt;
    const auto copy = readFile(copyOf(save));
    if (!copy || !writeFile(save, *copy, FileAccess::OwnerOnly))
        return std::nullopt;
    return std::chrono::floor<Millis>(std::chrono::file_clock::to_sys(made).time_since_epoch());
}

// The copy before stays until the new one is whole. Returns why there is none.
std::string copy(const fs::path& save)
{
    std::string problem;
    const fs::path draft = beside(save, ".draft");
    const auto db = Database::open(save, &problem);
    if (!db || !writeFile(draft, "", FileAccess::OwnerOnly, &problem))
        return problem;
    if (!db->run("VACUUM INTO ?", draft.string()))
        return db->problem();
    std::error_code failure;
    fs::rename(draft, copyOf(save), failure);
    return failure ? failure.message() : "";
}

Millis restAfter(const fs::path& save)
{
    std::error_code missing;
    const std::uintmax_t size = fs::file_size(save, missing);
    return missing ? COPY_EVERY : COPY_EVERY * int(1 + size / OF_BYTES);
}

void copyUntil(const std::stop_token& end, const fs::path& save)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any rest;
    for (bool last = false; !last; rest.wait_for(lock, end, restAfter(save), [] { return false; })) {
        last = end.stop_requested();
        if (const std::string problem = copy(save); !problem.empty())
            logWarning("The realm has no new copy of its save: ", problem);
    }
}

} // namespace

std::optional<Rescue> prepareSave(const fs::path& save)
{
    keepPrivate(save);
    std::optional<Rescue> rescue;
    if (const auto damaged = Database::setAsideIfDamaged(save))
        rescue = {.keptAs = *damaged, .copiedAt = restore(save)};
    std::error_code ignored;
    if (!fs::exists(save, ignored)) {
        // Whoever removes a save wants a new one. If that was a slip, the copy is all that is left of it.
        fs::rename(copyOf(save), beside(save, ".before"), ignored);
        std::ignore = writeFile(save, "", FileAccess::OwnerOnly); // opening it tells what is wrong
    }
    return rescue;
}

Backup::Backup(fs::path save) : thread_(copyUntil, std::move(save)) {}

} // namespace realm
