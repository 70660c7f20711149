#include "engine/io/web_server.hpp"

#include "engine/base/log.hpp"
#include "engine/base/text.hpp"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <deque>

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
constexpr double FRAMES_A_SECOND = 200,
                 FRAMES_AT_ONCE = 500; // a client whose clock skips hours sends many pings
constexpr int MOST_CONNECTIONS = 500;
constexpr Millis VISIT_TIMEOUT = 30s; // for an HTTP request and its answer

// Counts the connections that are open.
class Seat
{
public:
    explicit Seat(int& taken) : taken_(taken) { ++taken_; }
    ~Seat() { --taken_; }
    Seat(const Seat&) = delete;
    Seat& operator=(const Seat&) = delete;

private:
    int& taken_;
};

class OpenSocket : public ServerSocket, public std::enable_shared_from_this<OpenSocket>
{
public:
    OpenSocket(beast::tcp_stream stream, std::shared_ptr<Seat> seat, std::function<void()> afterMessage)
        : stream_(std::move(stream)), seat_(std::move(seat)), afterMessage_(std::move(afterMessage))
    {}

    void open(const http::request<http::empty_body>& request,
              const std::function<void(std::shared_ptr<ServerSocket>)>& accept)
    {
        beast::get_lowest_layer(stream_).expires_never(); // from here on the WebSocket has its own time-outs
        stream_.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
        stream_.read_message_max(LONGEST_FRAME);
        stream_.async_accept(request, [self = shared_from_this(), accept](error_code error) {
            if (error)
                return;
            accept(self);
            self->read();
        });
    }

    void send(std::string text) override
    {
        if (ending_)
            return;
        unread_ += text.size();
        frames_.push_back(std::move(text));
        if (unread_ > MOST_UNREAD)
            cutOff();
        else if (frames_.size() == 1)
            write();
    }

    void close() override
    {
        onClose = nullptr;
        ending_ = true;
        if (frames_.empty())
            sayGoodbye();
    }

private:
    void read()
    {
        stream_.async_read(buffer_, [self = shared_from_this()](error_code error, std::size_t) {
            if (error) {
                self->end();
                return;
            }
            const auto bytes = self->buffer_.data();
            const std::string text(static_cast<const char*>(bytes.data()), bytes.size());
            self->buffer_.clear();
            if (!self->isPatient() || !self->stream_.got_text()) {
                self->cutOff();
                return;
            }
            if (self->onMessage)
                self->onMessage(text);
            self->afterMessage_();
            if (!self->ending_)
                self->read();
        });
    }

    void write()
    {
        stream_.text(true);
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

    void sayGoodbye()
    {
        stream_.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) {});
    }

    void cutOff()
    {
        logWarning("a client that asks too much is cut off");
        beast::get_lowest_layer(stream_).close();
        end();
    }

    void end()
    {
        ending_ = true;
        if (const auto heard = std::exchange(onClose, nullptr))
            heard();
    }

    // A bucket that refills: bursts are fine, a flood isn't.
    [[nodiscard]] bool isPatient()
    {
        const auto now = std::chrono::steady_clock::now();
        allowance_ =
            std::min(FRAMES_AT_ONCE, allowance_ + Seconds(now - lastFrame_).count() * FRAMES_A_SECOND);
        lastFrame_ = now;
        return --allowance_ >= 0;
    }

    websocket::stream<beast::tcp_stream> stream_;
    std::shared_ptr<Seat> seat_;
    std::function<void()> afterMessage_;
    beast::flat_buffer buffer_;
    std::deque<std::string> frames_; // the first is on its way
    std::size_t unread_ = 0;
    bool ending_ = false;
    double allowance_ = FRAMES_AT_ONCE;
    std::chrono::steady_clock::time_point lastFrame_ = std::chrono::steady_clock::now();
};

// One HTTP request, which may turn out to ask for a WebSocket.
class Visit : public std::enable_shared_from_this<Visit>
{
public:
    Visit(tcp::socket socket, std::shared_ptr<Seat> seat, const ServerHandlers& handlers,
          std::function<void()> afterMessage)
        : stream_(std::move(socket)), seat_(std::move(seat)), handlers_(handlers),
          afterMessage_(std::move(afterMessage))
    {
        parser_.header_limit(LONGEST_HEADER);
        error_code ignored;                                        // the client may have gone already
        stream_.socket().set_option(tcp::no_delay(true), ignored); // an answer is often several small frames
    }

    void begin()
    {
        stream_.expires_after(VISIT_TIMEOUT);
        http::async_read(stream_, buffer_, parser_,
                         [self = shared_from_this()](error_code error, std::size_t) {
                             if (!error)
                                 self->answer(self->parser_.get());
                         });
    }

private:
    void answer(const http::request<http::empty_body>& request)
    {
        if (websocket::is_upgrade(request)) {
            std::make_shared<OpenSocket>(std::move(stream_), seat_, afterMessage_)
                ->open(request, handlers_.accept);
            return;
        }
        HttpReply reply{405, ""};
        if (request.method() == http::verb::get)
            reply = handlers_.get({request.target().data(), request.target().size()});
        response_.result(unsigned(reply.status));
        response_.keep_alive(false);
        if (!reply.contentType.empty())
            response_.set(http::field::content_type, reply.contentType);
        response_.body() = std::move(reply.body);
        response_.prepare_payload();
        http::async_write(stream_, response_, [self = shared_from_this()](error_code, std::size_t) {
            error_code ignored; // the client may have gone first
            self->stream_.socket().shutdown(tcp::socket::shutdown_send, ignored);
        });
    }

    beast::tcp_stream stream_;
    std::shared_ptr<Seat> seat_;
    const ServerHandlers& handlers_;
    std::function<void()> afterMessage_;
    beast::flat_buffer buffer_;
    http::request_parser<http::empty_body> parser_;
    http::response<http::string_body> response_;
};

} // namespace

struct WebServer::State
{
    int visitors = 0;
    ServerHandlers handlers{};
    std::function<Millis()> work{};
    asio::io_context io{1}; // holds visitors
    tcp::acceptor acceptor{io};
    asio::steady_timer alarm{io};

    void listen(int port)
    {
        const tcp::endpoint here(asio::ip::address_v4::loopback(), std::uint16_t(port));
        acceptor.open(here.protocol());
        acceptor.set_option(asio::socket_base::reuse_address(true));
        acceptor.bind(here);
        acceptor.listen();
    }

    void welcome()
    {
        acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (error == asio::error::operation_aborted)
                return;
            if (!error && visitors < MOST_CONNECTIONS)
                std::make_shared<Visit>(std::move(socket), std::make_shared<Seat>(visitors), handlers,
                                        [this] { workInTime(); })
                    ->begin();
            welcome();
        });
    }

    void workInTime()
    {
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
        *problem = concat("port ", port, ": ", error.what());
        return nullptr;
    }
    return std::unique_ptr<WebServer>(new WebServer(std::move(state)));
}

WebServer::WebServer(std::unique_ptr<State> state) : state_(std::move(state)) {}
WebServer::~WebServer() = default;

int WebServer::port() const
{
    return state_->acceptor.local_endpoint().port();
}

void WebServer::run(ServerHandlers handlers, std::function<Millis()> work)
{
    state_->handlers = std::move(handlers);
    state_->work = std::move(work);
    state_->welcome();
    state_->workInTime();
    state_->io.run();
}

void WebServer::post(std::function<void()> task)
{
    asio::post(state_->io, [this, task = std::move(task)] {
        task();
        state_->workInTime();
    });
}

void WebServer::stop()
{
    state_->io.stop();
}
