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
    bool state_down = false; // the login server has said so since

    [[nodiscard]] bool open() const { return status > ServerStatus::Maintenance; }
};

class ServerList : private Owner
{
public:
    // Asks for the list until it is there; the player hears of it when that takes several tries. Ends with
    // this object.
    void load(std::function<void()> arrived);

    [[nodiscard]] const std::vector<GameServer>& all() const { return servers_; }
    [[nodiscard]] GameServer* find(std::int64_t sid);

    // The device remembers the choice.
    [[nodiscard]] GameServer* chosen();
    void choose(const GameServer& server);
    void chooseDefault();

private:
    void ask();
    void failed();

    std::vector<GameServer> servers_;
    std::function<void()> arrived_;
    int failures_ = 0;
};
