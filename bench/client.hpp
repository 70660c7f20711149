// A client whose server is the measurement itself: frames arrive as fast as they are taken.
#pragma once

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "engine/base/log.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/scene/stage.hpp"
#include "model/session.hpp"

// connect keeps the handlers it is given, and deliver calls onMessage on the spot, in the caller's
// thread; so a connect has to come first, and a second one takes the place of the first.
class Stream : public Network
{
public:
    // Reply is dropped without being called: whoever asks here gets no answer, not even a failure.
    Scoped get(const std::string&, Reply) override { return {}; }
    Scoped download(const std::string&, const std::filesystem::path&, Progress, Reply) override { return {}; }
    std::unique_ptr<Socket> connect(const std::string&, SocketEvents events) override
    {
        struct Open : Socket
        {
            [[nodiscard]] bool isOpen() const override { return true; }
            void send(std::string) override {}
        };
        events_ = std::move(events);
        return std::make_unique<Open>();
    }
    void poll() override {}
    void deliver(std::string_view text) const { events_.onMessage(text); }

private:
    SocketEvents events_;
};

struct MeasuredClient
{
    MeasuredClient() { session.game.connect("ws://127.0.0.1/"); }

    // The order matters: device is made from the members above it, session from device, running
    // from session, and they are destroyed in reverse.
    ManualClock clock;
    Stream stream;
    Stage stage{clock};
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "cairnhold-bench";
    Settings settings{folder, nullptr};
    BuildProfile profile;
    Audio audio{true};
    std::mt19937 random;
    NativeBridge bridge{clock, {}};
    Device device{clock, stream, stage, settings, profile, audio, random, bridge, folder};
    Session session{device};
    RunningSession running{session};
};

// Wraps the content in an envelope: code under "t", content under "c".
[[nodiscard]] inline std::string frameOf(MsgCode code, const JsonWriter& content)
{
    return JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text();
}
