// The game servers that the login server offers, and the one that the player has chosen.
#pragma once

#include "kit/owner.hpp"

enum class ServerStatus
{
    Maintenance = 0,
    Normal = 1,
    Crowded = 2,
    Full = 3
};

struct GameServer
{
    std::int64_t sid = 0;
    std::string ip; // the whole address of its socket
    std::string name;
    bool isNew = false;
    ServerStatus status = ServerStatus::Maintenance;

    [[nodiscard]] bool open() const { return status > ServerStatus::Maintenance; }
};

class ServerList : private Owner
{
public:
    // Asks for the list until it is there or the server refuses it; the player hears of that, and when it
    // takes several tries. Ends with this object.
    void load(std::function<void()> arrived, std::function<void()> refused = {});

    [[nodiscard]] const std::vector<GameServer>& all() const { return servers_; }
    [[nodiscard]] const GameServer* find(std::int64_t sid) const;

    // The device remembers the choice.
    [[nodiscard]] const GameServer* chosen() const;
    void choose(const GameServer& server);
    void chooseDefault();

private:
    void ask();
    void failed();

    std::vector<GameServer> servers_;
    std::function<void()> arrived_;
    std::function<void()> refused_;
    Started request_;
    int failures_ = 0;
};
