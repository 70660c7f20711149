// A session with a stage, a game server that says what the test tells it, and a clock that the test moves.
#pragma once

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "data/texts.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/files.hpp"
#include "engine/io/local_network.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/driver.hpp"
#include "engine/ui/services.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

class KitTest : public testing::Test
{
protected:
    explicit KitTest(bool silent = true) : audio_(silent)
    {
        setTexts(Texts::load("en"));
        uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
        session_->config.loadAll(resources(), "en");
    }
    ~KitTest() override { stage_.play(std::make_unique<Node>()); } // screens end before their session

    // A layout that exists only for tests.
    void addLayout(const std::string& name, const std::string& contents)
    {
        addFile(concat("layout/", name, ".layout"), contents);
    }
    // Any other file, as if it lay in res/.
    void addFile(const std::string& path, const std::string& contents)
    {
        ASSERT_TRUE(writeFile(folder_ / path, contents));
        const std::filesystem::path& folder = folder_;
        if (resources().folders().front() != folder)
            resources().addInFront(folder);
    }

    // Time in frames, as it passes in the game.
    void pass(Millis time)
    {
        static constexpr Millis FRAME = 20ms;
        for (Millis passed{0}; passed < time; passed += FRAME) {
            clock_.pass(FRAME);
            network_.poll();
            session_->update();
            stage_.advance();
        }
    }
    // Taps as a finger would; the answer says why something hidden, covered or gone can't be tapped.
    std::string tap(std::string_view name)
    {
        const std::string problem = driver_.tap(name);
        pass(20ms);
        return problem;
    }
    [[nodiscard]] std::string text(std::string_view name) const { return driver_.text(name); }
    [[nodiscard]] Node* find(std::string_view name) { return stage_.scene().find(name); }

    // --- The game server ---
    void connect()
    {
        session_->game.connect("ws://127.0.0.1:4000");
        pass(100ms);
        ASSERT_TRUE(server_);
    }
    void say(MsgCode code, const JsonWriter& content = {})
    {
        server_->send(JsonWriter().member("t", int(code)).member("c", content).text());
        pass(60ms);
    }
    [[nodiscard]] int asked(MsgCode code) const { return int(std::ranges::count(asked_, code)); }

    ManualClock clock_;
    LocalNetwork network_{clock_};
    Stage stage_{clock_};
    const TestFolder folder_{"kit"};
    Settings settings_{folder_, nullptr};
    BuildProfile profile_;
    Audio audio_;
    std::mt19937 random_{7};
    NativeBridge bridge_{clock_, {}};
    Device device_{clock_, network_, stage_, settings_, profile_, audio_, random_, bridge_, folder_};
    std::unique_ptr<Session> session_ = std::make_unique<Session>(device_);
    RunningSession running_{*session_};
    Driver driver_{stage_};

private:
    std::shared_ptr<ServerSocket> server_;
    std::vector<MsgCode> asked_;
    Scoped served_ = network_.serve(
        "127.0.0.1:4000", {.get = {}, .accept = [this](std::shared_ptr<ServerSocket> link) {
                               link->onMessage = [this, back = link.get()](std::string_view text) {
                                   asked_.push_back(MsgCode((*Json::parse(text))["t"].toInt()));
                                   if (asked_.back() == MsgCode::PING)
                                       back->send(concat(R"({"t":)", int(MsgCode::PONG), R"(,"c":{}})"));
                               };
                               server_ = std::move(link);
                           }});
};
