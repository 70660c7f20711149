/*
 * Serves pages and WebSockets on the loopback address. A Visit reads one request and answers it,
 * or hands its stream and its seat to an OpenSocket. All of them share one House without locks,
 * because their handlers run on the thread that is in WebServer::run; only a SlowWork's work goes
 * to the helper thread. Connections are kept alive by the handlers of their pending operations,
 * which hold a shared pointer. Each WebSocket message and each posted task is followed by the
 * server's own work, which also says when it wants to run next.
 */
#include "engine/io/web_server.hpp"

#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/url.hpp"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>
#include <set>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using tcp = asio::ip::tcp;
using boost::system::error_code;

namespace {

// What one client may ask. Those who want more are cut off.
constexpr std::uint32_t LONGEST_HEADER = 8 * 1024;
constexpr std::size_t LONGEST_FRAME = 64 * 1024;
constexpr std::size_t MOST_UNREAD = 16 * 1024 * 1024; // bytes that a client leaves lying
constexpr int MOST_CONNECTIONS = 500;
constexpr std::size_t MOST_STRANGERS = 50; // that are silent, and as many that have asked for a WebSocket
constexpr Millis STRANGERS_STAY = 10s;
// That wait for their SlowWork. Further ones are refused at once, or a crowd would keep all others waiting.
constexpr std::size_t MOST_SLOW_PAGES = 20;
constexpr std::size_t MOST_FOR_ONE = 4; // who taps again asks while his last page is still under way

// How much of the server's time one client gets, whatever it asks for.
class TimeBudget
{
public:
    // Gives how long the client then has to wait for its next turn.
    [[nodiscard]] Seconds spend(Seconds time)
    {
        const auto now = Clock::now();
        // Time is earned at a fifth of the clock's pace, up to one second. With 0.5 s left, a
        // message that takes 0.7 s earns 0.14 s meanwhile and leaves -0.06 s, so the client waits
        // 0.3 s.
        left_ = std::min(SAVED, left_ + Seconds(now - last_) * SHARE) - std::max(time, LEAST);
        // The debt ends at 0.2 s. After an answer of 5 s the client rests for 1 s, not for 20.
        left_ = std::max(left_, -LONGEST_REST * SHARE);
        last_ = now;
        return std::max(Seconds(0), -left_ / SHARE);
    }

private:
    using Clock = std::chrono::steady_clock;
    static constexpr double SHARE = 0.2;
    static constexpr Seconds SAVED = 1s;        // a client that opens the game asks for much at once
    static constexpr Seconds LEAST = 1ms;       // of each frame, for what isn't measured
    static constexpr Seconds LONGEST_REST = 1s; // one slow answer, such as a first sign-in's, is no flood

    Seconds left_ = SAVED;
    Clock::time_point last_ = Clock::now();
};

// Whoever is connected.
class Guest
{
public:
    virtual ~Guest() = default;
    virtual void cutOff() = 0;
};

// For who hasn't said yet who he is, or is to leave. The longest there makes room for the next one.
class WaitingRoom
{
public:
    void receive(const std::shared_ptr<Guest>& stranger)
    {
        // Those who have gone are dropped first, so that nobody is cut off for the sake of a place
        // that is free.
        std::erase_if(strangers_, [](const std::weak_ptr<Guest>& guest) { return guest.expired(); });
        if (strangers_.size() == MOST_STRANGERS) {
            if (const std::shared_ptr<Guest> first = strangers_.front().lock())
                first->cutOff();
            strangers_.pop_front();
        }
        strangers_.push_back(stranger);
    }
    void forget(const Guest& guest)
    {
        // Removes each entry of this guest. A socket that is closed before it was admitted stands
        // here twice.
        std::erase_if(strangers_,
                      [&](const std::weak_ptr<Guest>& stranger) { return stranger.lock().get() == &guest; });
    }

private:
    std::deque<std::weak_ptr<Guest>> strangers_; // who came first stands first
};

// What all connections share.
struct House
{
    ServerHandlers handlers{};
    std::function<void()> afterMessage{};
    int visitors = 0;
    std::multiset<std::string> slowPages{}; // for whom
    WaitingRoom silent{}, asking{};         // a crowd of silent ones keeps nobody from signing in
};

// Counts the connections that are open.
class Seat
{
public:
    // A Visit passes its seat on to the OpenSocket by shared pointer. The connection therefore
    // counts once, and its place is free when the last holder goes.
    explicit Seat(int& taken) : taken_(taken) { ++taken_; }
    ~Seat() { --taken_; }
    Seat(const Seat&) = delete;
    Seat& operator=(const Seat&) = delete;

private:
    int& taken_;
};

// One WebSocket. Once ending_ is set it never goes back: further texts are dropped and no new read
// is begun after a message. Frames that already wait are still sent after close, but not after
// cutOff.
class OpenSocket : public ServerSocket, public Guest, public std::enable_shared_from_this<OpenSocket>
{
public:
    OpenSocket(beast::tcp_stream stream, std::shared_ptr<Seat> seat, House& house)
        : stream_(std::move(stream)), rest_(stream_.get_executor()), patience_(stream_.get_executor()),
          seat_(std::move(seat)), house_(house)
    {}

    void open(const http::request<http::empty_body>& request)
    {
        beast::get_lowest_layer(stream_).expires_never(); // from here on the WebSocket has its own time-outs
        stream_.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
        // A longer message makes the read fail, which ends the connection.
        stream_.read_message_max(LONGEST_FRAME);
        treatAsStranger();
        stream_.async_accept(request, [self = shared_from_this()](error_code error) {
            if (error || self->ending_)
                return;
            // The server gets the socket before the first read, so it can set onMessage before a
            // message arrives.
            self->house_.handlers.accept(self);
            self->read();
        });
    }

    void admit() override
    {
        // Cancelling gives the waiting handler an error, and with an error it cuts nobody off.
        patience_.cancel();
        house_.asking.forget(*this);
    }

    void send(std::string text) override
    {
        if (ending_)
            return;
        unread_ += text.size();
        // Adding at the end of a deque leaves the other strings where they are, so the write under
        // way can go on reading the first one.
        frames_.push_back(std::move(text));
        // Refusing reaches end, so onClose may run before send returns. Otherwise a write starts
        // only for a lone frame: the stream takes one write at a time, and a running one fetches
        // the next frame itself.
        if (unread_ > MOST_UNREAD)
            refuse();
        else if (frames_.size() == 1)
            write();
    }

    void close() override
    {
        // Who closes the socket himself isn't told that it closed.
        onClose = nullptr;
        ending_ = true;
        treatAsStranger(); // or whoever doesn't go would keep his place
        if (frames_.empty())
            sayGoodbye();
    }

    void cutOff() override
    {
        beast::get_lowest_layer(stream_).close();
        end();
    }

private:
    void treatAsStranger()
    {
        house_.asking.receive(shared_from_this());
        // Setting the time again cancels the earlier wait, so a socket that is closed gets a full
        // ten seconds to take its last frames.
        patience_.expires_after(STRANGERS_STAY);
        // The timer holds the socket only weakly, or it would keep one that has gone alive until
        // the time is up.
        patience_.async_wait([weak = weak_from_this()](error_code error) {
            if (const auto self = weak.lock(); self && !error)
                self->cutOff();
        });
    }

    void read()
    {
        stream_.async_read(buffer_, [self = shared_from_this()](error_code error, std::size_t) {
            if (error) {
                self->end();
                return;
            }
            const auto bytes = self->buffer_.data();
            const std::string text(static_cast<const char*>(bytes.data()), bytes.size());
            // Emptied before the next read, which would otherwise append its message to this one.
            self->buffer_.clear();
            if (!self->stream_.got_text())
                return self->refuse();
            const auto begin = std::chrono::steady_clock::now();
            if (self->onMessage)
                self->onMessage(text);
            // Only the client's own message is charged to it, not the server's work that follows.
            const Seconds wait = self->budget_.spend(std::chrono::steady_clock::now() - begin);
            self->house_.afterMessage();
            self->readAfter(wait);
        });
    }

    void readAfter(Seconds wait)
    {
        if (ending_)
            return;
        if (wait == Seconds(0))
            return read();
        // Rounded up, so that a rest of less than a millisecond doesn't become none. No read is
        // pending meanwhile, and what the client sends has to wait.
        rest_.expires_after(std::chrono::ceil<Millis>(wait));
        rest_.async_wait([self = shared_from_this()](error_code) {
            if (!self->ending_)
                self->read();
        });
    }

    void write()
    {
        stream_.text(true);
        // The buffer only points at the string, so the frame stays in the queue until it has been
        // written.
        stream_.async_write(asio::buffer(frames_.front()),
                            [self = shared_from_this()](error_code error, std::size_t) {
                                if (error) {
                                    self->end();
                                    return;
                                }
                                self->unread_ -= self->frames_.front().size();
                                self->frames_.pop_front();
                                if (!self->frames_.empty())
                                    self->write();
                                else if (self->ending_)
                                    self->sayGoodbye();
                            });
    }

    void refuse()
    {
        logWarning("a client that asks too much is cut off");
        cutOff();
    }

    void sayGoodbye()
    {
        // The empty handler holds the socket until the closing handshake is over.
        stream_.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) {});
    }

    void end()
    {
        ending_ = true;
        // Several ways lead here for one connection, such as cutOff and then the read that it
        // aborts. Taking onClose out first means that it is called once at most.
        if (const auto heard = std::exchange(onClose, nullptr))
            heard();
    }

    websocket::stream<beast::tcp_stream> stream_;
    asio::steady_timer rest_, patience_;
    std::shared_ptr<Seat> seat_;
    House& house_;
    TimeBudget budget_;
    beast::flat_buffer buffer_;
    std::deque<std::string> frames_; // the first is on its way
    std::size_t unread_ = 0;
    bool ending_ = false;
};

// Pages of other places, which a browser on this machine may show, have no business here.
bool comesFromHere(const http::request<http::empty_body>& request)
{
    const std::string_view host = request[http::field::host], origin = request[http::field::origin],
                           site = request["Sec-Fetch-Site"];
    // A page from elsewhere whose name leads to this machine still sends that name as its host.
    // Programs other than browsers leave out the other two headers, so empty ones pass.
    // "localhost:8080" is compared as "localhost".
    return isThisMachine(host.substr(0, host.rfind(':'))) &&
           (origin.empty() || origin == concat("http://", host)) &&
           (site.empty() || site == "same-origin" || site == "none");
}

// One HTTP request, which may turn out to ask for a WebSocket.
class Visit : public Guest, public std::enable_shared_from_this<Visit>
{
public:
    Visit(tcp::socket socket, std::shared_ptr<Seat> seat, House& house, asio::thread_pool& helper)
        : stream_(std::move(socket)), seat_(std::move(seat)), house_(house), helper_(helper)
    {
        parser_.header_limit(LONGEST_HEADER);
        error_code ignored;                                        // the client may have gone already
        stream_.socket().set_option(tcp::no_delay(true), ignored); // an answer is often several small frames
    }

    // Apart from the constructor, because shared_from_this needs a shared pointer that already
    // owns the object. If reading fails, nothing holds the visit any longer, and the connection
    // closes without an answer.
    void begin()
    {
        house_.silent.receive(shared_from_this());
        stream_.expires_after(STRANGERS_STAY);
        http::async_read(stream_, buffer_, parser_,
                         [self = shared_from_this()](error_code error, std::size_t) {
                             if (!error)
                                 self->answer(self->parser_.get());
                         });
    }

    void cutOff() override { stream_.close(); }

private:
    void answer(const http::request<http::empty_body>& request)
    {
        house_.silent.forget(*this); // nobody who comes later takes its answer away
        if (!comesFromHere(request))
            return reply({403, ""});
        if (websocket::is_upgrade(request)) {
            // The stream moves out, so this visit must not touch it afterwards. It has nothing
            // pending and goes when its handler returns.
            std::make_shared<OpenSocket>(std::move(stream_), seat_, house_)->open(request);
            return;
        }
        if (request.method() != http::verb::get)
            return reply({405, ""});
        // The references are good enough, since the function is called before replyWith returns.
        // After slow work `then` is called in its place.
        replyWith([this, &request] { return house_.handlers.get(request.target()); });
    }

    // A handler that needs long throws SlowWork. Its work runs on the helper thread, then its
    // `then` gives the reply here, and that may throw SlowWork once more.
    void replyWith(const std::function<HttpReply()>& answer)
    {
        try {
            reply(answer());
        } catch (const SlowWork& slow) {
            // Pages for nobody in particular count only towards the common limit.
            const bool hasHisShare =
                !slow.forWhom.empty() && house_.slowPages.count(slow.forWhom) == MOST_FOR_ONE;
            if (hasHisShare || house_.slowPages.size() == MOST_SLOW_PAGES)
                return reply({503, ""});
            house_.slowPages.insert(slow.forWhom);
            // The exception is copied, for it doesn't outlast the catch block.
            asio::post(helper_, [self = shared_from_this(), slow] {
                slow.work();
                // Back to the thread of the connections, the only one that may touch the House.
                asio::post(self->stream_.get_executor(), [self, slow] {
                    // Takes out one entry, where erasing by key would free all pages of this
                    // person. It goes before the next step, so that a second round of slow work
                    // isn't counted on top of the first.
                    self->house_.slowPages.extract(slow.forWhom);
                    self->replyWith(slow.then);
                });
            });
        }
    }

    void reply(HttpReply reply)
    {
        response_.result(unsigned(reply.status));
        response_.keep_alive(false);
        if (!reply.contentType.empty())
            response_.set(http::field::content_type, reply.contentType);
        response_.body() = std::move(reply.body);
        // Sets the length header from the body, so the body has to be in place. The response is a
        // member because it must last until it is written.
        response_.prepare_payload();
        http::async_write(stream_, response_, [self = shared_from_this()](error_code, std::size_t) {
            error_code ignored; // the client may have gone first
            self->stream_.socket().shutdown(tcp::socket::shutdown_send, ignored);
        });
    }

    beast::tcp_stream stream_;
    std::shared_ptr<Seat> seat_;
    House& house_;
    asio::thread_pool& helper_;
    beast::flat_buffer buffer_;
    http::request_parser<http::empty_body> parser_;
    http::response<http::string_body> response_;
};

} // namespace

// The order of the members matters, as they are destroyed from last to first. The helper goes
// first and joins its thread, which posts to io. Then io drops the handlers that hold connections,
// and their seats still count down in the house.
struct WebServer::State
{
    House house{};
    std::function<Millis()> work{};
    asio::io_context io{1}; // holds visitors
    tcp::acceptor acceptor{io};
    asio::steady_timer alarm{io};
    asio::thread_pool helper{1}; // for SlowWork

    void listen(int port)
    {
        const tcp::endpoint here(asio::ip::address_v4::loopback(), std::uint16_t(port));
        acceptor.open(here.protocol());
        // Lets the server start again on a port where old connections are still fading out.
        acceptor.set_option(asio::socket_base::reuse_address(true));
        acceptor.bind(here);
        acceptor.listen();
    }

    void welcome()
    {
        acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (error == asio::error::operation_aborted)
                return;
            // With 500 seats taken the new socket is simply dropped, which closes it. Accepting
            // goes on after that and after other errors; only an aborted accept ends it.
            if (!error && house.visitors < MOST_CONNECTIONS)
                std::make_shared<Visit>(std::move(socket), std::make_shared<Seat>(house.visitors), house,
                                        helper)
                    ->begin();
            welcome();
        });
    }

    void workInTime()
    {
        // Setting the alarm cancels the wait before it, so calls after messages and tasks move the
        // one alarm instead of adding further ones.
        alarm.expires_after(work());
        alarm.async_wait([this](error_code error) {
            if (!error)
                workInTime();
        });
    }
};

std::unique_ptr<WebServer> WebServer::listen(int port, std::string* problem)
{
    auto state = std::make_unique<State>();
    try {
        state->listen(port);
    } catch (const boost::system::system_error& error) {
        *problem = concat("port ", port, ": ", error.code().message());
        return nullptr;
    }
    return std::unique_ptr<WebServer>(new WebServer(std::move(state)));
}

WebServer::WebServer(std::unique_ptr<State> state) : state_(std::move(state)) {}
// Stands here because State must be complete where its pointer is destroyed.
WebServer::~WebServer() = default;

int WebServer::port() const
{
    // Asks the system, so port 0 in listen gives the port that was really chosen.
    return state_->acceptor.local_endpoint().port();
}

void WebServer::run(ServerHandlers handlers, std::function<Millis()> work)
{
    // Handlers and work have to be in place before the first visitor is let in. The call then
    // blocks until stop, since an accept is always pending.
    state_->house.handlers = std::move(handlers);
    state_->house.afterMessage = [this] { state_->workInTime(); };
    state_->work = std::move(work);
    state_->welcome();
    state_->workInTime();
    state_->io.run();
}

void WebServer::post(std::function<void()> task)
{
    // May be called from other threads: the task runs on the one that is in run, and waits if that
    // hasn't begun.
    asio::post(state_->io, [this, task = std::move(task)] {
        task();
        state_->workInTime();
    });
}

void WebServer::stop()
{
    // Waiting handlers aren't run any more; they are destroyed with the State, and the connections
    // with them.
    state_->io.stop();
}
