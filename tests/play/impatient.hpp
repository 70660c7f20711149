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
        : client_(clock, network,
                  {.folder = folder, .profile = profileFor(port), .language = "en", .silent = true})
    {}

    // One frame.
    void goOn()
    {
        act();
        client_.frame([](Stage& stage) {
            stage.advance();
            return true;
        });
    }
    void tap(Vec2 place)
    {
        const RunningSession running(client_.session());
        driver_.tap(place);
    }
    // Whether the realm has answered in the city since that was last asked.
    [[nodiscard]] bool wasAnswered() { return std::exchange(answered_, false); }
    [[nodiscard]] std::string sees() const { return driver_.tree(); }

private:
    static BuildProfile profileFor(int port)
    {
        BuildProfile profile = loadProfile(resources(), "desktop").value();
        profile.http_ip = concat("http://127.0.0.1:", port);
        return profile;
    }

    void act()
    {
        const RunningSession running(client_.session());
        for (const char* way : {"btn_ok", "enterGame", "c1", "Button_fastRegister", "Button_begin"})
            if (driver_.shows(way)) {
                driver_.tap(way);
                return;
            }
        if (isInGameState() && !question_)
            question_ = client_.session().send(msg::getChatRecord(), {.ended = [this](Outcome outcome) {
                                                   question_.reset();
                                                   answered_ = answered_ || outcome == Outcome::Answered;
                                               }});
    }

    Client client_;
    Driver driver_{client_.stage()};
    Scoped question_;
    bool answered_ = false;
};
