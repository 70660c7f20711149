// One player's game: the stage, what the device keeps, and the session, which begins anew with each log-out. It
// needs neither a window nor a real network: tests run several in one process.
#pragma once

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "engine/io/audio.hpp"
#include "engine/scene/stage.hpp"
#include "model/session.hpp"

struct ClientOptions
{
    std::filesystem::path folder; // for settings
    BuildProfile profile{};
    std::string language{}; // empty: the player's choice, or the device's
    Size stageSize = DESIGN_SIZE;
    bool silent = false;
};

class Client
{
public:
    Client(const Clock& clock, Network& network, ClientOptions options);

    // One frame. `show` hands the stage its input, lets it move on and draws it. False when the game is to end.
    bool frame(const std::function<bool(Stage&)>& show);

    [[nodiscard]] Stage& stage() { return stage_; }
    [[nodiscard]] Session& session() { return *session_; }

private:
    void beginSession();

    Network& network_;
    ClientOptions options_;
    Stage stage_;
    Settings settings_;
    Audio audio_;
    std::mt19937 random_{std::random_device()()};
    Device device_;
    std::unique_ptr<Session> session_;
    Scoped ending_;
    bool ended_ = false;
};
