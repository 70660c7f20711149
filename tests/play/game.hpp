// The whole game in one process: clients and their realm, on a clock that the test moves. It is played
// through its screens, as a finger would.
//
//     Game ann("town");            // stands in a city that this preset has made
//     Game bo(ann, "town");        // another lord in the same realm
//     ann.setUp("give 1101 5; build barrack 7");
//     ann.openOption(BUILDING_TYPE_BARRACK, "upgrade");
//     ann.tapThrough({"optBtn_imme", "btn_ok"});
//     EXPECT_EQ(buildingAt(ann.plotOf(BUILDING_TYPE_BARRACK))->level, 8);
//
// In the test's body session() is that of the game that was played last, so openers can be called there.
#pragma once

#include "engine/io/files.hpp"
#include "engine/ui/driver.hpp"
#include "realm/player.hpp"
#include "start/client.hpp"
#include "tests/play/relay.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

// The game's own tables, as the realm reads them.
[[nodiscard]] const Config& realmConfig();

// A lord as founded: no tutorial, no neighbours.
inline constexpr std::string_view NO_PRESET;

class Game
{
public:
    // At the login screen, with a realm of its own.
    Game();
    // In the city of a new lord; see res/preset.
    explicit Game(std::string_view preset);
    // The same on another device, in the realm of `other`. Time goes by for both, whoever is played.
    Game(Game& other, std::string_view preset);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    // A new player, from the login screen until the clouds have parted.
    void enterCity(std::string_view preset = NO_PRESET);
    // The client ends and starts anew, as when the player quits and comes back `later`.
    void restart(Millis later = 0ms);
    // The same, and on into the city.
    void comeBack(Millis later = 0ms);

    // The same with the game in another language, such as "de".
    void comeBackIn(std::string_view language);

    // Set-up commands for this lord, until the client has heard of them. One that fails, fails the test.
    void setUp(std::string_view commands);

    // Time goes by on all sides, in frames; a long time in longer ones. setUp("skip 2d") needs none.
    void pass(Millis time);
    // Until a widget can be tapped or a text shows; the test fails if that takes too long.
    void wait(std::string_view name, Millis longest = 20s);
    void waitUntil(const std::function<bool()>& holds, Millis longest = 20s);

    // They fail the test where a finger couldn't do it.
    void tap(std::string_view name);
    void type(std::string_view name, std::string_view text);
    void drag(std::string_view name, Vec2 way);
    // Waits for each and taps it; then for a second, in which the realm answers and windows open or close.
    void tapThrough(std::initializer_list<std::string_view> names);

    // Of the first building of a kind; the test fails where none stands.
    [[nodiscard]] PlotId plotOf(std::string_view type);
    // The camera goes there, and the building offers its options.
    void visit(PlotId plot);
    void openOption(PlotId plot, std::string_view option);
    void openOption(std::string_view type, std::string_view option) { openOption(plotOf(type), option); }

    [[nodiscard]] bool shows(std::string_view name) const { return driver_->shows(name); }
    [[nodiscard]] std::string text(std::string_view name) const { return driver_->text(name); }
    // Whether these words stand anywhere on the stage, as in a tip or a dialog.
    [[nodiscard]] bool says(std::string_view words) const
    {
        return text("").find(words) != std::string::npos;
    }
    [[nodiscard]] Driver& driver();

    // What runs here while the test looks at it: session(), config, the player's record.
    Session& session();
    [[nodiscard]] const Player& user() { return session().user; }
    [[nodiscard]] Stage& stage() { return client_->stage(); }
    // The other side, as in `owned(game.lord(), DIAMOND_GET)`.
    [[nodiscard]] realm::Player lord() { return {world(), user().lord.uid.number()}; }
    [[nodiscard]] realm::World& world();
    [[nodiscard]] LocalNetwork& network() { return network_; } // of this device
    // Between this client and its realm: what another server would say and do.
    [[nodiscard]] Relay& relay() { return relay_; }
    // The realm's process ends at once and starts again from what it has saved.
    void killRealm();
    void startRealm();

private:
    struct Shared;

    void reachRealm();
    void startClient();
    void stopClient();
    void frame(Millis time);
    [[nodiscard]] bool comesTrue(const std::function<bool()>& holds, Millis longest);

    const std::shared_ptr<Shared> shared_;
    const TestFolder folder_;
    std::string language_ = "en";
    LocalNetwork network_;
    Relay relay_;
    Scoped served_;
    std::unique_ptr<Client> client_;
    std::unique_ptr<Driver> driver_;
};
