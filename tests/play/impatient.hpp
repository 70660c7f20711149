// A player who taps whatever leads into the city, and there talks with the realm: for tests in which things
// go wrong.
#pragma once

#include "engine/io/files.hpp"
#include "engine/ui/driver.hpp"
#include "game/scenes.hpp"
#include "net/msg/chat.hpp"
#include "start/client.hpp"

class Impatient
{
public:
    Impatient(const Clock& clock, Network& network, const std::filesystem::path& folder, int port)
        : clock_(clock), network_(network),
          options_{.folder = folder, .profile = profileFor(port), .language = "en", .silent = true}
    {
        start();
    }

    // One frame. A game that has ended is started again.
    void goOn()
    {
        act();
        const bool goesOn = client_->frame([](Stage& stage) {
            stage.advance();
            return true;
        });
        if (!goesOn)
            start();
    }
    void tap(Vec2 place)
    {
        const RunningSession running(client_->session());
        driver_->tap(place);
    }
    // Whether the realm has answered in the city since that was last asked.
    [[nodiscard]] bool wasAnswered() { return std::exchange(answered_, false); }
    [[nodiscard]] std::string sees() const { return driver_->tree(); }

private:
    static BuildProfile profileFor(int port)
    {
        BuildProfile profile = loadProfile(resources(), "desktop").value();
        profile.http_ip = concat("http://127.0.0.1:", port);
        return profile;
    }

    void start()
    {
        question_.reset();
        client_.emplace(clock_, network_, options_);
        client_->session().device.random.seed(1); // the way is the test's to choose
        driver_.emplace(client_->stage());
    }

    void act()
    {
        const RunningSession running(client_->session());
        for (const char* way : {"btn_ok", "enterGame", "c1", "Button_fastRegister", "Button_begin"})
            if (driver_->shows(way)) {
                driver_->tap(way);
                return;
            }
        if (isInGameState() && !question_)
            question_ = client_->session().send(msg::getChatRecord(), {.ended = [this](Outcome outcome) {
                                                   question_.reset();
                                                   answered_ = answered_ || outcome == Outcome::Answered;
                                               }});
    }

    const Clock& clock_;
    Network& network_;
    const ClientOptions options_;
    std::optional<Client> client_;
    std::optional<Driver> driver_;
    Scoped question_;
    bool answered_ = false;
};
