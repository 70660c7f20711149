// The link to one server: messages in both directions, requests that wait for their answers, and a heartbeat
// that notices when the server has fallen silent.
#pragma once

#include "engine/io/network.hpp"
#include "net/content.hpp"
#include "net/request.hpp"

// How the wait for an answer ended. It always does, and once.
enum class Outcome
{
    Answered,
    Refused,
    Lost,
    TimedOut
};

// What a sender leaves with its request.
struct Waiting
{
    Scoped lock{}; // held meanwhile: a button, the wait layer
    std::function<void(Outcome)> ended{};
    std::function<void(const Content&)> answered{}; // gets the answer itself, after `ended`
};

class Connection
{
public:
    enum class State
    {
        Disconnected,
        Connecting,
        Connected
    };

    struct Events
    {
        std::function<void(const Content&)> message;
        // An open link has ended, and not by close(); its server is silent; or a message met no link. It is
        // told again until somebody closes the link or connects anew.
        std::function<void()> lost;
    };

    Connection(Server server, const Clock& clock, Network& network, Events events);

    // Ends the old link first. `then` hears once whether the new one has opened.
    void connect(const std::string& url, std::function<void(bool open)> then = {});
    // Nothing of the link is heard after this; waiting requests end as lost.
    void close();

    // What meets no open link is lost, and nothing sends it again. An order that the player repeats while it
    // still waits, because nothing seems to come of it, goes out once: both times he hears the same answer.
    void send(const Request& request);
    // The handle belongs to whoever waits: when it ends, so does the interest in the answer.
    [[nodiscard]] Scoped send(const Request& request, Waiting waiting);

    // Asks the server for a sign of life at once; without one, the link counts as dead within seconds.
    void check();
    void update(); // once a frame

    [[nodiscard]] State state() const { return state_; }
    // The player should see that the game waits for this server.
    [[nodiscard]] bool waiting() const { return waiting_; }
    void logFrames(bool on) { logsFrames_ = on; } // with their secrets masked

private:
    struct Sent
    {
        Request request;
        Millis deadline;
        std::vector<std::shared_ptr<Waiting>> waiting{}; // of each time it was sent
        int echo = 0;                                    // the pong that ends it, where no message answers it
        bool overtaken = false;                          // a later one was answered before it
        std::optional<Outcome> outcome{};                // until the next update tells the sender
    };

    void opened();
    void ended();
    void received(std::string_view text);
    std::shared_ptr<Sent> takeAnswered(MsgCode code, const Json& content);
    [[nodiscard]] static bool isAwaited(const Sent& request);
    static void finish(Sent& request, Outcome outcome, const Content* answer = nullptr);
    void finishWhatHasEnded(Millis now);
    void loseAll();
    [[nodiscard]] std::shared_ptr<Sent> sameOrder(const Request& request) const;
    [[nodiscard]] bool transmit(const Request& request);
    void awaitNextBeat();
    void ping();
    template<class... Parts>
    void log(const Parts&... parts) const;

    const Server server_;
    const Clock& clock_;
    Network& network_;
    const Events events_;

    State state_ = State::Disconnected;
    bool waiting_ = false;
    bool logsFrames_ = false;
    std::function<void(bool)> connectEnded_;
    std::vector<std::shared_ptr<Sent>> sent_; // oldest first

    bool beating_ = false; // from the opening until close(), also when the link has ended by itself
    Millis nextPing_{};
    Millis nextCheck_{};
    int unanswered_ = 0;        // pings since the last frame
    int pings_ = 0, pongs_ = 0; // on this link

    std::unique_ptr<Socket> socket_; // the first to go: it reports to all the others
};
