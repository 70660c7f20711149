// The other side of the game: accounts, players and what they own, and the time that goes on for them while
// nobody is signed in. It knows no sockets: a server or a test hands it what clients send. One thread.
#pragma once

#include "data/config.hpp"
#include "engine/base/clock.hpp"
#include "engine/io/database.hpp"
#include "engine/io/local_network.hpp"
#include "net/message.hpp"
#include "realm/refusal.hpp"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace realm {

struct Announcement
{
    std::int64_t id = 0; // a client shows each once by itself; newer ones have larger ids
    std::string text;
};

inline constexpr std::string_view NEWCOMER = "tutorial"; // the preset of a realm that people play in

struct WorldOptions
{
    std::filesystem::path file = ":memory:";
    std::string serverName = "Cairnhold";
    int port = 0;         // where clients on this machine find the game server
    std::string path{};   // such as "/k7x2": its pages lie below, and whoever doesn't know it finds none
    std::string hotFix{}; // a signed text, or empty
    Announcement announcement{};
    std::string ownerKey{}; // who shows it gets back into the cities of quick starts; empty: nobody does
    std::string preset{};   // that every new lord begins with, see setups.hpp
    std::uint64_t seed = 0; // of a new save: of all that is left to chance
    bool simulatesPlatforms = false; // lets in whoever another platform is said to know
    bool quickPasswords = false;     // tests don't wait for a hash that is slow on purpose
    int accountsAnHour = 30;         // no more are made, whoever asks
    bool hasHelper = false; // whoever asks for pages does SlowWork elsewhere; else it is done at once
    // Hears of what neither the realm nor a client of this version should do. A test fails then; without it,
    // it goes into the log.
    std::function<void(std::string_view)> onFault{};
};

// A lord's two connections: to the game server, and to the cross server while away there.
enum class Link
{
    Game,
    Cross
};

// A message that waits for its transaction to succeed.
struct Letter
{
    std::int64_t lord = 0;
    Link link = Link::Game;
    MsgCode code{};
    std::string text;
    bool onlyIfNew = false; // not where it repeats the last of its code on that connection
};

struct Catalog;
class Gate;

class World
{
public:
    // Nothing where the file can't be read or made, or is of a newer version. The configuration and the clock
    // outlive the world.
    [[nodiscard]] static std::unique_ptr<World> open(WorldOptions options, const Config& config,
                                                     const Clock& clock, std::string* problem);
    ~World();

    // Login server and game server, for whatever carries them. They end before the world does.
    [[nodiscard]] ServerHandlers handlers();

    // Carries out all that is due by now, and tells how long until more is.
    Millis advance();

    // Everything that `work` does, or nothing and the reason. The lords that it has changed are settled, and
    // then its messages go out. Within another transaction it fails alone, but succeeds only with that one.
    [[nodiscard]] std::optional<Refusal> transact(const std::function<void()>& work);
    // A request as if that lord's client had sent it; a transaction like the above.
    [[nodiscard]] std::optional<Refusal> act(std::int64_t lord, MsgCode code, const JsonWriter& content = {},
                                             Link link = Link::Game);

    // Set-up commands (setups.hpp), one a line or parted by ";", each a transaction. Gives what went wrong
    // with the first that fails, and leaves out the rest.
    [[nodiscard]] std::string setUp(std::int64_t lord, std::string_view commands);
    [[nodiscard]] static std::string setUpHelp();
    void beginLordsWith(std::string_view preset) { options_.preset = preset; }

    // What follows is for features, within a transaction.

    [[nodiscard]] const WorldOptions& options() const { return options_; }
    [[nodiscard]] const Config& config() const { return config_; }
    [[nodiscard]] Database& db() const { return *db_; }
    // Since 1970. It never goes back, even where the device's date does.
    [[nodiscard]] Millis now() const { return now_; }
    // Later than now() while a timer is made up for, which happens at the moment when it was due.
    [[nodiscard]] Millis present() const;
    [[nodiscard]] Millis foundedAt() const { return foundedAt_; }

    // They go out when the transaction has succeeded, to whoever has that connection then.
    void send(std::int64_t lord, MsgCode code, const JsonWriter& content, Link link = Link::Game);
    void sendIfNew(std::int64_t lord, MsgCode code, const JsonWriter& content, Link link = Link::Game);
    void sendToAll(std::span<const std::int64_t> lords, MsgCode code, const JsonWriter& content,
                   Link link = Link::Game);
    [[nodiscard]] std::vector<std::int64_t> signedIn(Link link = Link::Game) const;

    // The features' `settle` runs for this lord before the transaction ends. Whose request or timer has
    // written anything is settled anyway.
    void changed(std::int64_t lord) { unsettled_.insert(lord); }

    // A timer of the realm's own, or with `lord` one of that lord's; see Player::setTimer.
    void setTimer(std::string_view name, std::int64_t subject, Millis at, std::int64_t lord = 0);
    void stopTimer(std::string_view name, std::int64_t subject, std::int64_t lord = 0);

    // Another number each time.
    [[nodiscard]] int random(int below);
    [[nodiscard]] auto& anyOf(auto& things) { return things.at(std::size_t(random(int(things.size())))); }
    // The same number whenever this realm is asked the same, so that what follows from it needn't be kept.
    [[nodiscard]] std::uint64_t dice(std::string_view purpose, std::int64_t a = 0, std::int64_t b = 0) const;

    // Refuses a request for diamonds that only repeats the last one, as a finger does that taps twice.
    void refuseDoubleTap();
    // What `work` gives, for a page. It takes long and needs nothing of the world, such as a hash, so that
    // another thread can do it while all play on: the page is taken back, and begins anew with the result.
    // Where it says for whom, he is refused while he waits for several others.
    [[nodiscard]] std::string slowly(const std::string& name, const std::function<std::string()>& work,
                                     const std::string& forWhom = "");
    // Reports what should never happen.
    void fault(std::string_view what) const;

private:
    friend class Gate;
    struct DueTimer;
    // A request that cost diamonds.
    struct Purchase
    {
        std::string request;
        Millis at{0};
    };
    struct Asking
    {
        std::string request;
        Purchase* last = nullptr; // of the connection; none where no finger asks
    };

    // What a page has waited for, and what it waits for now.
    struct PageWork
    {
        std::map<std::string, std::string> done{};
        std::string name{}, forWhom{};
        std::function<std::string()> next{};
    };

    World(WorldOptions options, std::unique_ptr<Database> db, const Config& config, const Clock& clock);
    [[nodiscard]] std::string start();
    void readOrigins();
    [[nodiscard]] Millis skippedTime() const;
    void catchUpWithSkippedTime();

    [[nodiscard]] std::optional<Refusal> serve(std::int64_t lord, Link link, const MsgInfo& info,
                                               const Json& content, Purchase* last);
    [[nodiscard]] std::optional<Refusal> attempt(const std::function<void()>& work);
    void runFor(std::int64_t lord, const std::function<void()>& work);
    void settle();

    [[nodiscard]] std::optional<DueTimer> firstTimer() const;
    [[nodiscard]] bool carryOut(const DueTimer& timer, Millis present);

    WorldOptions options_;
    std::unique_ptr<Database> db_;
    const Config& config_;
    const Clock& clock_;
    std::unique_ptr<const Catalog> catalog_;
    std::unique_ptr<Gate> gate_;

    Millis wallAtStart_{0}, elapsedAtStart_{0}, now_{0}, notedTime_{0}, foundedAt_{0};
    Millis skipped_{0}; // as much of it as `wallAtStart_` holds
    std::uint64_t seed_ = 0;
    std::mt19937_64 chance_;

    // Of the transaction under way.
    int depth_ = 0;
    std::vector<Letter> outbox_;
    std::set<std::int64_t> unsettled_;
    Asking asking_;
    PageWork* page_ = nullptr;
};

} // namespace realm
