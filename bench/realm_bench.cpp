// How soon the realm answers while 200 clients play. They come over real connections and ask about once a
// second for what windows ask for, build, march and chat.
#include "compare.hpp"
#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/system_network.hpp"
#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/chat.hpp"
#include "net/msg/city.hpp"
#include "net/msg/mail.hpp"
#include "net/msg/marches.hpp"
#include "net/msg/session.hpp"
#include "net/msg/world.hpp"
#include "realm/server.hpp"

#include <random>
#include <thread>
#include <unistd.h>

namespace {

using SteadyClock = std::chrono::steady_clock;

// Signs in 200 clients over real connections, lets them ask at random for 30 seconds and prints
// how long the answers took. One loop drives them: play() sends a request when a client is due,
// and poll() brings the answers to hear(), which puts the time in answerTimes. A client has one
// request open at most, marked by asked_. The constructor uses the same send() and hear() but
// blocks until each answer is there, so its times are thrown away before play begins.
constexpr int CLIENTS = 200;
constexpr Seconds PLAYS = 30s;
constexpr double MOST = 50; // milliseconds, of 99 % of the answers
constexpr PlotId CENTRE(40001001);

// The fixed seed gives the same row of numbers in each run. Which client draws which number still
// depends on when the answers come.
std::mt19937 chance(1);
// Gives 0 to limit - 1; the limit must be above 0.
int below(int limit)
{
    return int(chance() % unsigned(limit));
}

std::vector<double> answerTimes; // in milliseconds, while all play

// Must stay where it was made, since the socket's callbacks hold its address; measure() therefore
// keeps each one in a unique_ptr.
class PlayingClient
{
public:
    // Registers an account, logs in over HTTP, then opens the socket and enters the game. Each
    // step needs the reply of the one before: the login takes the account and password just given
    // out, and the sign-in takes the token of the login.
    PlayingClient(Network& network, int port) : network_(network), address_(concat("127.0.0.1:", port))
    {
        const Json account = get("/g-uc/autoReg?source=");
        const Json reply = get(concat("/g-uc/login?account=", account["account"].toText(),
                                      "&pwd=", account["pwd"].toText(), "&sid=&source="));
        socket_ = network_.connect(concat("ws://", address_, "/"),
                                   {.onOpen = [this] { open_ = true; },
                                    .onMessage = [this](std::string_view text) { hear(text); },
                                    .onError = {},
                                    .onClose = [this] { open_ = false; }});
        waitUntil([this] { return open_; });
        wait(msg::signLogin({.pid = reply["pid"].toInt(),
                             .gid = reply["gid"],
                             .sid = reply["sid"].toInt(),
                             .time = reply["time"],
                             .token = reply["token"].toText(),
                             .account = reply["account"].toText()},
                            {}));
        wait(msg::selectCountryMsg({}, CountryId(1 + below(4))));
        const Json lord = wait(msg::loadDataMsg(false, ""));
        // The lord's own tile, around which anything() picks its targets.
        home_ = {int(lord["x"].toInt()), int(lord["y"].toInt())};
    }

    void play()
    {
        const auto now = SteadyClock::now();
        // A client that still waits for an answer asks nothing new, so a slow realm gets fewer
        // questions, not a growing queue.
        if (!open_ || asked_ || now < next_)
            return;
        // The first call finds next_ unset and merely draws a delay, which spreads the clients
        // out.
        if (next_ != SteadyClock::time_point()) // they don't begin all at once
            send(anything());
        // The pause is 500 to 1499 ms, about a second on average, so 200 clients ask up to about
        // 200 times a second.
        next_ = now + Millis(500 + below(1000));
    }
    [[nodiscard]] bool isOpen() const { return open_; }

private:
    [[nodiscard]] Request anything() const
    {
        // Up to 6 tiles from home in each direction, as below(13) gives 0 to 12.
        const Tile near{home_.x - 6 + below(13), home_.y - 6 + below(13)};
        // Numbers 11 to 13 fall to the default, so the map is asked for three times as often as
        // anything else. Its centre lies 40 tiles before to 39 after the near tile.
        switch (below(14)) {
        case 0:
            return msg::buildingUpLevel(CENTRE, 0);
        case 1:
            return msg::buildingCancel(CENTRE);
        case 2:
            return msg::worldMapArmyDp({.from = home_, .to = near, .army = {{SoldierId(101), 50}}});
        case 3:
            return msg::worldChat("Who rides with me?");
        case 4:
            return msg::mailList(1 + below(3));
        case 5:
            return msg::activityList(ActivityGroup::Centre);
        case 6:
            return msg::rankList(1 + below(4));
        case 7:
            return msg::taxInfo();
        case 8:
            return msg::getChatRecord();
        case 9:
            return msg::roleLandInfo();
        case 10:
            return msg::loadDateLineDataMsg();
        default:
            return msg::worldMapView({near.x - 40 + below(80), near.y - 40 + below(80)});
        }
    }

    void send(const Request& request)
    {
        // Noted before sending, so that hear() knows what to look for, and so that the time
        // includes the sending itself.
        asked_ = &infoOf(request.code());
        askedAt_ = SteadyClock::now();
        socket_->send(concat("{\"t\":", int(request.code()), ",\"v\":1,\"c\":", request.content(), '}'));
    }
    void hear(std::string_view text)
    {
        const Json message = *Json::parse(text);
        const MsgCode code = MsgCode(message["t"].toInt());
        // Lets pass what does not answer the open request, such as messages sent because of other
        // players. An error counts as an answer, as a refused request was answered too.
        if (!asked_ ||
            (code != MsgCode::ERROR_ALERT && std::ranges::count(asked_->answeredWith(), code) == 0))
            return;
        answerTimes.push_back(
            std::chrono::duration<double, std::milli>(SteadyClock::now() - askedAt_).count());
        asked_ = nullptr;
        // Kept for wait(), which returns it once asked_ is null.
        answer_ = message["c"];
    }

    Json wait(const Request& request)
    {
        send(request);
        waitUntil([this] { return !asked_; });
        return answer_;
    }
    Json get(const std::string& target)
    {
        std::optional<HttpReply> reply;
        // The callback writes to a local variable, so the function must not return before the
        // reply is there.
        const Scoped request =
            network_.get(concat("http://", address_, target), [&](const HttpReply& r) { reply = r; });
        waitUntil([&] { return reply.has_value(); });
        return reply->json()["cn"];
    }
    // Polls the network that all clients share, so those signed in earlier are still heard while a
    // new one enters.
    void waitUntil(const std::function<bool()>& done)
    {
        while (!done())
            network_.poll();
    }

    Network& network_;
    const std::string address_;
    std::unique_ptr<Socket> socket_;
    Tile home_{};
    bool open_ = false;
    const MsgInfo* asked_ = nullptr;
    SteadyClock::time_point askedAt_, next_;
    Json answer_;
};

void measure(int port)
{
    // Declared before the clients, so that it outlives the sockets they hold.
    SystemNetwork network;
    std::vector<std::unique_ptr<PlayingClient>> clients;
    while (clients.size() < CLIENTS)
        clients.push_back(std::make_unique<PlayingClient>(network, port));
    // Drops the times of signing in, which hear() has recorded as well.
    answerTimes.clear();
    const auto end = SteadyClock::now() + PLAYS;
    while (SteadyClock::now() < end) {
        for (const auto& client : clients)
            client->play();
        network.poll();
        // Answers are noticed at the next poll, so this short sleep and the round through the
        // clients are part of the measured times.
        std::this_thread::sleep_for(100us);
    }
    std::ranges::sort(answerTimes);
    // Of 6,000 sorted times this is the one at index 5,940, with 59 slower ones behind it.
    const double slow = answerTimes[answerTimes.size() * 99 / 100];
    std::printf("\n%td clients play: %zu answers in %.0f s\n",
                std::ranges::count_if(clients, &PlayingClient::isOpen), answerTimes.size(), PLAYS.count());
    std::printf("  half of them within %41.2f ms\n", answerTimes[answerTimes.size() / 2]);
    std::printf("  99 %% of them within %41.2f ms", slow);
    printLimit("  at most %.3g ms", MOST, slow);
    std::printf("\n  the slowest %49.2f ms\n", answerTimes.back());
}

} // namespace

int main()
{
    setLogSink([](LogLevel, std::string_view) {});
    const auto folder = std::filesystem::temp_directory_path() / concat("cairnhold-realm-", getpid());
    std::string problem;
    {
        // The block ends the server before its folder is removed. Each client registers an account
        // of its own, so the hourly allowance has to be CLIENTS.
        const auto server = realm::Server::start({.file = folder / "realm.db",
                                                  .preset = "town",
                                                  .quickPasswords = true,
                                                  .accountsAnHour = CLIENTS},
                                                 0, &problem);
        if (server)
            measure(server->port());
        else
            std::printf("%s\n", problem.c_str());
    }
    std::filesystem::remove_all(folder);
}
