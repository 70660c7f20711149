// One player, as a feature handles them within a transaction: a light handle, everything lasting is in the
// database.
#pragma once

#include "realm/world.hpp"

namespace realm {

class Player
{
public:
    Player(World& world, std::int64_t id) : world_(world), id_(id) {}

    [[nodiscard]] std::int64_t id() const { return id_; }
    [[nodiscard]] World& world() const { return world_; }
    [[nodiscard]] Database& db() const { return world_.db(); }
    [[nodiscard]] const Config& config() const { return world_.config(); }
    [[nodiscard]] Millis now() const { return world_.now(); }

    // Reaches the client if the player is signed in, and only if the transaction succeeds.
    void send(MsgCode code, const JsonWriter& content = {}) const { world_.send(id_, code, content); }

    // The feature's timer of that name runs at that moment, whoever is signed in. There is one for a subject:
    // setting it again moves it.
    void setTimer(std::string_view name, std::int64_t subject, Millis at) const
    {
        db().run("INSERT OR REPLACE INTO timer VALUES (?, ?, ?, ?)", at.count(), name, id_, subject);
    }
    void stopTimer(std::string_view name, std::int64_t subject) const
    {
        db().run("DELETE FROM timer WHERE name = ? AND player = ? AND subject = ?", name, id_, subject);
    }

private:
    World& world_;
    std::int64_t id_;
};

} // namespace realm
