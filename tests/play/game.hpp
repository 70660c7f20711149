// The whole game in one process: a client and the realm, on a clock that the test moves. It is played through
// its screens, as a finger would.
//
//     TEST(Play, …)
//     {
//         Game game;
//         game.enterCity();
//         game.tap("Button_build");
//         game.pass(1s);
//         EXPECT_EQ(game.text("Text_name"), "Farm");
#pragma once

#include "engine/io/files.hpp"
#include "engine/ui/driver.hpp"
#include "realm/world.hpp"
#include "start/client.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

// The game's own tables, as the realm reads them.
[[nodiscard]] const Config& realmConfig();

class Game
{
public:
    Game();
    ~Game();

    // A new player, from the login screen until the clouds have parted.
    void enterCity();
    // The client ends and starts anew, as when the player quits and comes back `later`.
    void restart(Millis later = 0ms);

    // Time goes by on both sides, in frames; a long time in longer ones.
    void pass(Millis time);
    // Until a widget can be tapped; the test fails if that takes too long.
    void wait(std::string_view name, Millis longest = 20s);

    // They fail the test where a finger couldn't do it.
    void tap(std::string_view name);
    void type(std::string_view name, std::string_view text);
    [[nodiscard]] bool shows(std::string_view name) const { return driver_->shows(name); }
    [[nodiscard]] std::string text(std::string_view name) const { return driver_->text(name); }

    // What runs here while the test looks at it: session(), config, the player's record.
    [[nodiscard]] Session& session() { return client_->session(); }
    [[nodiscard]] const Player& user() { return session().user; }
    [[nodiscard]] Stage& stage() { return client_->stage(); }
    [[nodiscard]] realm::World& world() { return *world_; }
    [[nodiscard]] LocalNetwork& network() { return network_; }
    // The realm's process ends at once and starts again from what it has saved.
    void killRealm();
    void startRealm();

private:
    void startClient();
    void frame(Millis time);

    const TestFolder folder_;
    ManualClock clock_;
    LocalNetwork network_{clock_};
    std::unique_ptr<realm::World> world_;
    Scoped served_;
    std::unique_ptr<Client> client_;
    std::unique_ptr<Driver> driver_;
};
