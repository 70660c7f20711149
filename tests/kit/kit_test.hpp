// A session with a stage, a network without a server, and a clock that the test moves.
#pragma once

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "data/texts.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/files.hpp"
#include "engine/io/local_network.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/driver.hpp"
#include "engine/ui/services.hpp"
#include "kit/screen.hpp"

#include <filesystem>
#include <gtest/gtest.h>

class KitTest : public testing::Test
{
protected:
    KitTest()
    {
        setTexts(Texts::load("en"));
        uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
        ConfigProblems problems;
        session_->config.loadAll(resources(), "en", problems);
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
    // Taps as a finger would; what is hidden, covered or gone can't be tapped.
    std::string tap(std::string_view name)
    {
        const std::string problem = driver_.tap(name);
        pass(20ms);
        return problem;
    }
    [[nodiscard]] std::string text(std::string_view name) const { return driver_.text(name); }
    [[nodiscard]] Node* find(std::string_view name) { return stage_.scene().find(name); }

    ManualClock clock_;
    LocalNetwork network_{clock_};
    Stage stage_{clock_};
    Settings settings_{std::filesystem::path(testing::TempDir()) / "kit-settings", nullptr};
    BuildProfile profile_;
    Audio audio_{true};
    std::mt19937 random_{7};
    Device device_{clock_, network_, stage_, settings_, profile_, audio_, random_};
    std::unique_ptr<Session> session_ = std::make_unique<Session>(device_);
    RunningSession running_{*session_};
    Driver driver_{stage_};
};
