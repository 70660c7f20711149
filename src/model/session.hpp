// Everything of one sign-in: the player's record, the maps, the tables, both connections, and who listens.
// Logging out ends the session and a new one begins; only what the device keeps stays.
#pragma once

#include "data/config.hpp"
#include "data/player.hpp"
#include "engine/base/signals.hpp"
#include "engine/base/weak.hpp"
#include "model/messages.hpp"
#include "net/connection.hpp"
#include "net/server_clock.hpp"

#include <filesystem>
#include <random>

class Audio;
class NativeBridge;
class Settings;
class Stage;
struct BuildProfile;

// What stays when a session ends.
struct Device
{
    const Clock& clock;
    Network& network;
    Stage& stage; // for the screens; what changes data leaves it alone
    Settings& settings;
    const BuildProfile& profile;
    Audio& audio;
    std::mt19937& random;
    NativeBridge& bridge;
    const std::filesystem::path& folder; // for files of its own
    bool iosReviewLayerPopMark = false;  // a build under review has shown its overlay
};

// Raised for the screens by what changes the data.
struct DataChanged // once a frame: whatever shows numbers, badges and red dots looks at them again
{};
struct ServerRefused // an error alert, with its name, its kind and its arguments
{
    const Content& alert;
};
struct ServerAnswers // the game server has given its sign of life
{};
struct ConnectionLost // the link has ended by itself, or its server has fallen silent
{
    Server server;
};

struct GameEnds // and the program with it
{};
struct SessionEnds // whoever runs the session puts a new one in its place after this frame
{};

class Session : public Tracked
{
public:
    explicit Session(Device& device);
    ~Session();
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    void update(); // once a frame
    // For whoever changes the record without a message: DataChanged follows with the next frame.
    void changed() { changed_ = true; }

    // Sends by the request's route. The handle belongs to whoever waits for the answer.
    void send(const Request& request);
    [[nodiscard]] Scoped send(const Request& request, Waiting waiting);

    Device& device;
    Config config;
    Player user;
    bool crossMapShown = false; // the map requests go to the cross server
    ServerClock serverClock;

    Messages messages;
    Signals signals;

    // What the layers above keep for as long as the session lives.
    template<class Part>
    [[nodiscard]] Part& part()
    {
        return parts_.get<Part>();
    }

private:
    template<class Part>
    friend class InEverySession;
    [[nodiscard]] static std::vector<void (*)(Session&)>& companions();

    [[nodiscard]] Connection& connectionFor(Route route);
    [[nodiscard]] Connection::Events eventsOf(Server server);
    void receive(const Content& content);
    Parts parts_;
    bool changed_ = false;

public:
    // The last to be made and the first to go: they report to all of the above.
    Connection game;
    Connection cross;
};

// What accompanies every session, from its beginning to its end: who shows refusals, who signs in again after
// a lost connection. It is a part of the session. Its file declares it, and no list names it:
//
//     const InEverySession<Refusals> refusals;
template<class Part>
class InEverySession
{
public:
    InEverySession()
    {
        Session::companions().push_back([](Session& session) { static_cast<void>(session.part<Part>()); });
    }
};

// The session of the frame that runs on this thread.
[[nodiscard]] Session& session();

// Makes a session the one that runs, for as long as this object lives.
class RunningSession
{
public:
    explicit RunningSession(Session& session);
    ~RunningSession();
    RunningSession(const RunningSession&) = delete;
    RunningSession& operator=(const RunningSession&) = delete;

private:
    Weak<Session> before_; // it may end meanwhile
};
