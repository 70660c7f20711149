// One player's game: the stage, what the device keeps, and the session, which begins anew with each log-out.
// It needs neither a window nor a real network: tests run several in one process.
#pragma once

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/scene/stage.hpp"
#include "model/session.hpp"

struct ClientOptions
{
    std::filesystem::path folder; // for settings
    BuildProfile profile{};
    std::string language{}; // empty: as the player has chosen before, or the device's own
    bool silent = false;
    NativeSide* phone = nullptr;
};

class Client
{
public:
    Client(const Clock& clock, Network& network, ClientOptions options);
    ~Client();
    Client(const Client&) = delete;
    Client& operator=(const Client&) = delete;

    // One frame. `show` hands the stage its input, lets it move on and draws it. False when the game is to
    // end.
    bool frame(const std::function<bool(Stage&)>& show);

    [[nodiscard]] Stage& stage() { return stage_; }
    [[nodiscard]] Session& session() { return *session_; }
    [[nodiscard]] Settings& settings() { return settings_; }

private:
    void beginSession();
    void endSession();
    void noticeSleep();
    void flushNowAndThen();

    Network& network_;
    ClientOptions options_;
    Stage stage_;
    std::string settingsProblem_;
    Settings settings_;
    Millis lastFrame_;
    Millis nextFlush_{0};
    Audio audio_;
    std::mt19937 random_{std::random_device()()};
    NativeBridge bridge_;
    Device device_;
    std::unique_ptr<Session> session_;
    std::vector<Scoped> heard_; // from the session
    const Scoped keys_;         // from the stage
    bool ended_ = false;        // another session begins with the next frame
    bool over_ = false;
};
