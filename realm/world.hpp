// The other side of the game: accounts, players and what they own, and the time that goes on for them while
// nobody is signed in. It knows no sockets: a server or a test hands it what clients send. One thread.
#pragma once

#include "data/config.hpp"
#include "engine/base/clock.hpp"
#include "engine/io/database.hpp"
#include "engine/io/local_network.hpp"
#include "realm/feature.hpp"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

namespace realm {

struct Announcement
{
    std::int64_t id = 0; // a client shows each once by itself; newer ones have larger ids
    std::string text;
};

struct WorldOptions
{
    std::filesystem::path file = ":memory:";
    std::string serverName = "Cairnhold";
    int port = 0;         // where clients on this machine find the game server
    std::string hotFix{}; // a signed text, or empty
    Announcement announcement{};
    std::uint64_t seed = 0;          // of everything that is left to chance
    bool simulatesPlatforms = false; // lets in whoever another platform is said to know
    bool quickPasswords = false;     // tests don't wait for a hash that is slow on purpose
    // Hears of what no client of this version does. A test fails then; without it, it goes into the log.
    std::function<void(std::string_view)> onFault{};
};

class World
{
public:
    // Nothing where the file can't be read or made. The configuration and the clock outlive the world.
    [[nodiscard]] static std::unique_ptr<World> open(WorldOptions options, const Config& config,
                                                     const Clock& clock, std::string* problem);

    // Login server and game server, for whatever carries them. They end before the world does.
    [[nodiscard]] ServerHandlers handlers();

    // Carries out all that is due by now, and tells how long until more is.
    Millis advance();

    // What follows is for features, within a request or a timer.

    [[nodiscard]] const WorldOptions& options() const { return options_; }
    [[nodiscard]] const Config& config() const { return config_; }
    [[nodiscard]] Database& db() const { return *db_; }
    // Since 1970. It never goes back, even where the device's date does.
    [[nodiscard]] Millis now() const { return now_; }
    // Goes out when the transaction has succeeded, if the player is signed in.
    void send(std::int64_t player, MsgCode code, const JsonWriter& content);
    [[nodiscard]] int random(int below);
    // Refuses a request for diamonds that only repeats the last one, as a finger does that taps twice.
    void refuseDoubleTap();

private:
    struct Session
    {
        std::shared_ptr<ServerSocket> socket;
        std::int64_t account = 0; // 0 until signed in
        std::int64_t player = 0;  // 0 until a country is chosen
        std::string paidRequest;  // the last one that cost diamonds
        Millis paidAt{0};
    };
    struct Letter
    {
        std::shared_ptr<ServerSocket> to;
        MsgCode code;
        std::string text;
    };
    struct DueTimer
    {
        Millis due;
        std::string name;
        std::int64_t player;
        std::int64_t subject;
    };

    World(WorldOptions options, std::unique_ptr<Database> db, const Config& config, const Clock& clock);
    [[nodiscard]] bool prepareTables();

    [[nodiscard]] HttpReply get(std::string_view target);
    void accept(std::shared_ptr<ServerSocket> socket);
    void received(ServerSocket* socket, std::string_view text);
    void handle(Session& session, const MsgInfo& info, const Json& content);
    void answer(const Session& session, const MsgInfo& info);
    void signIn(Session& session, MsgCode code, const Json& content);
    void chooseCountry(Session& session, CountryId country);
    void endOtherSessions(const Session& newest);
    void fault(std::string_view what) const;

    [[nodiscard]] std::optional<DueTimer> firstTimer() const;
    [[nodiscard]] bool carryOut(const DueTimer& timer);
    void settle(Player& player) const;
    // Everything that `work` does, or nothing and the reason.
    [[nodiscard]] std::optional<Refusal> transact(const std::function<void()>& work);

    WorldOptions options_;
    std::unique_ptr<Database> db_;
    const Config& config_;
    const Clock& clock_;
    Millis wallAtStart_{0}, elapsedAtStart_{0}, now_{0}, notedTime_{0};
    std::mt19937_64 chance_;

    std::map<ServerSocket*, Session> sessions_;
    std::vector<Letter> outbox_; // of the transaction under way
    Session* asking_ = nullptr;  // whose request is being handled, and which
    std::string request_;

    std::map<std::string_view, Page> pages_;
    std::map<MsgCode, Request> requests_;
    std::map<std::string_view, Timer> timers_;
};

} // namespace realm
