// The save's safety: only its owner reads it, for it holds the key of all tokens, and a last good copy lies
// beside it, which takes its place when it is damaged.
#pragma once

#include "engine/base/clock.hpp"

#include <filesystem>
#include <optional>
#include <thread>

namespace realm {

struct Rescue
{
    std::filesystem::path keptAs; // the damaged file
    // Since 1970; nothing if there was no good copy, and the realm begins anew.
    std::optional<Millis> copiedAt;
};

// Before the save is opened. Tells what became of one that was damaged.
[[nodiscard]] std::optional<Rescue> prepareSave(const std::filesystem::path& save);

// Copies the save at once, every few minutes and when it ends, on a thread and a connection of its own, so
// that no player waits. What isn't sound is never copied.
class Backup
{
public:
    explicit Backup(std::filesystem::path save);

private:
    std::jthread thread_;
};

} // namespace realm
