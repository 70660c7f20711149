// One player, as a feature handles them within a transaction: a light handle, everything lasting is in the
// database.
#pragma once

#include "realm/feature.hpp"
#include "realm/world.hpp"

namespace realm {

class Player
{
public:
    Player(World& world, std::int64_t id, Link link = Link::Game) : world_(world), id_(id), link_(link) {}

    [[nodiscard]] std::int64_t id() const { return id_; }
    [[nodiscard]] World& world() const { return world_; }
    [[nodiscard]] Database& db() const { return world_.db(); }
    [[nodiscard]] const Config& config() const { return world_.config(); }
    [[nodiscard]] Millis now() const { return world_.now(); }

    // The connection on which the player asks, and is answered.
    [[nodiscard]] Link link() const { return link_; }
    [[nodiscard]] Player on(Link link) const { return {world_, id_, link}; }

    // Reaches the client if the player is signed in, and only if the transaction succeeds.
    void send(MsgCode code, const JsonWriter& content = {}) const { world_.send(id_, code, content, link_); }
    // For badges, which `settle` tells after every change: only where the last of that code said otherwise.
    void sendIfNew(MsgCode code, const JsonWriter& content) const
    {
        world_.sendIfNew(id_, code, content, link_);
    }

    // Goods, deeds or properties have changed: the features' `settle` runs before the transaction ends.
    void changed() const { world_.changed(id_); }

    // The feature's timer of that name runs at that moment, whoever is signed in. There is one for a subject:
    // setting it again moves it.
    void setTimer(std::string_view name, std::int64_t subject, Millis at) const
    {
        world_.setTimer(name, subject, at, id_);
    }
    void stopTimer(std::string_view name, std::int64_t subject) const
    {
        world_.stopTimer(name, subject, id_);
    }

private:
    World& world_;
    std::int64_t id_;
    Link link_;
};

} // namespace realm
