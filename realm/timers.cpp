// The realm's time, and what is due in it.
#include "realm/catalog.hpp"
#include "realm/player.hpp"

#include <algorithm>
#include <stdexcept>

namespace realm {
namespace {

constexpr Millis NOTED_EVERY = 1min;  // how often the realm notes how far its time has come
constexpr Millis LONGEST_WAIT = 1min; // until the next look at the timers
constexpr Millis RETRY_AFTER = 1min;

} // namespace

struct World::DueTimer
{
    Millis due;
    std::string name;
    std::int64_t lord; // 0 for the realm's own
    std::int64_t subject;
};

void World::setTimer(std::string_view name, std::int64_t subject, Millis at, std::int64_t lord)
{
    if (lord == 0 ? !catalog_->realmTimers.contains(name) : !catalog_->timers.contains(name))
        throw std::logic_error(
            concat("no feature has '", name, "' among its ", lord ? "timers" : "realmTimers"));
    db_->run("INSERT INTO timer VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET due = excluded.due"
             " WHERE due <> excluded.due",
             at.count(), name, lord, subject);
}

void World::stopTimer(std::string_view name, std::int64_t subject, std::int64_t lord)
{
    db_->run("DELETE FROM timer WHERE name = ? AND player = ? AND subject = ?", name, lord, subject);
}

Millis World::present() const
{
    return wallAtStart_ + clock_.elapsed() - elapsedAtStart_;
}

Millis World::advance()
{
    const Millis present = this->present(), before = now_;
    auto timer = firstTimer();
    const auto isDue = [&] { return timer && timer->due <= present; };
    // Each succeeds or fails alone, but the disk is waited for only once. The time is noted with them, or the
    // next start would go on from before them, and begin and end again what is over.
    const auto catchUp = [&] {
        for (; isDue(); timer = firstTimer()) {
            now_ = std::max(now_, timer->due); // it happens at its own moment, however late anybody looks
            if (!carryOut(*timer, present))
                return;
        }
        db_->run("INSERT OR REPLACE INTO realm_time VALUES (?1 / ?2, ?3, ?1)", clock_.wall().count(),
                 Millis(1h).count(), present.count()); // the last one of each hour that the device has shown
        notedTime_ = present;
    };
    if ((isDue() || present - notedTime_ >= NOTED_EVERY) && transact(catchUp)) {
        now_ = before; // none has happened yet
        return LONGEST_WAIT;
    }
    now_ = present;
    return timer ? std::min(timer->due - now_, LONGEST_WAIT) : LONGEST_WAIT;
}

std::optional<World::DueTimer> World::firstTimer() const
{
    DbRows rows = db_->query("SELECT due, name, player, subject FROM timer ORDER BY due LIMIT 1");
    const DbRow* row = rows.first();
    if (!row)
        return std::nullopt;
    return DueTimer{Millis(row->integer(0)), std::string(row->text(1)), row->integer(2), row->integer(3)};
}

// A timer goes together with what it does. One that fails is put off, never dropped: a march would not come
// home. False where not even that can be saved.
bool World::carryOut(const DueTimer& timer, Millis present)
{
    const auto refusal = transact([&] {
        stopTimer(timer.name, timer.subject, timer.lord);
        if (timer.lord == 0)
            return catalog_->realmTimers.at(timer.name)(*this, timer.subject);
        Player player(*this, timer.lord);
        runFor(timer.lord, [&] { catalog_->timers.at(timer.name)(player, timer.subject); });
    });
    if (!refusal)
        return true;
    fault(concat("the timer '", timer.name, "' failed and will be tried again: ", refusal->alert));
    return db_->run("UPDATE timer SET due = ? WHERE name = ? AND player = ? AND subject = ?",
                    (present + RETRY_AFTER).count(), timer.name, timer.lord, timer.subject);
}

} // namespace realm
