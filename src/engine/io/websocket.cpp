#include "engine/io/websocket.hpp"

#include "engine/io/url.hpp"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <deque>

namespace asio = boost::asio;
namespace beast = boost::beast;
using boost::system::error_code;

namespace {

using Plain = beast::websocket::stream<beast::tcp_stream>;
using Encrypted = beast::websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

// The part of a link that outlives its socket object, until the operations under way have ended.
class Link : public std::enable_shared_from_this<Link>
{
public:
    explicit Link(SocketEvents events) : events_(std::make_shared<SocketEvents>(std::move(events))) {}
    virtual ~Link() = default;

    virtual void start(const Url& url) = 0;
    virtual void send(std::string text) = 0;
    virtual void end() = 0;
    [[nodiscard]] bool isOpen() const { return open_; }

    void fail(const std::string& problem)
    {
        open_ = false;
        const auto events = std::exchange(events_, nullptr);
        if (events && !problem.empty() && events->onError)
            events->onError(problem);
        if (events && events->onClose)
            events->onClose();
    }

protected:
    std::shared_ptr<SocketEvents> events_; // empty once nobody listens any more
    bool open_ = false;
};

template<class Stream>
class StreamLink : public Link
{
public:
    template<class... Arguments>
    StreamLink(SocketEvents events, asio::io_context& context, Arguments&... arguments)
        : Link(std::move(events)), patience_(context, CONNECT_TIMEOUT), resolver_(context),
          stream_(context, arguments...)
    {}

    void start(const Url& url) override
    {
        url_ = url;
        patience_.async_wait([self = shared_from_this(), this](error_code stopped) {
            if (stopped || open_)
                return;
            fail(error_code(beast::error::timeout).message());
            end();
        });
        resolver_.async_resolve(url.host, url.port, next(&StreamLink::connect));
    }

    void send(std::string text) override
    {
        if (!open_)
            return;
        waiting_.push_back(std::move(text));
        if (waiting_.size() == 1)
            write();
    }

    void end() override
    {
        events_.reset();
        patience_.cancel();
        resolver_.cancel();
        if (!std::exchange(open_, false))
            return tcp().cancel();
        stream_.async_close(beast::websocket::close_code::normal, [self = shared_from_this()](error_code) {});
    }

private:
    // The step that follows an operation; an error, or the socket's end, ends the chain here.
    template<class... Results>
    auto next(void (StreamLink::*step)(Results...))
    {
        return [self = shared_from_this(), this, step](error_code error, Results... results) {
            if (!events_)
                return;
            if (error)
                return fail(error == beast::websocket::error::closed ? "" : error.message());
            (this->*step)(results...);
        };
    }

    beast::tcp_stream& tcp() { return beast::get_lowest_layer(stream_); }

    void connect(asio::ip::tcp::resolver::results_type addresses)
    {
        tcp().async_connect(addresses, next(&StreamLink::secure));
    }

    void secure(asio::ip::tcp::endpoint)
    {
        error_code ignored; // the link may have gone again; the next step notices
        tcp().socket().set_option(asio::ip::tcp::no_delay(true), ignored);
        if constexpr (std::is_same_v<Stream, Encrypted>) {
            auto& tls = stream_.next_layer();
            SSL_set_tlsext_host_name(tls.native_handle(), url_.host.c_str());
            tls.set_verify_callback(asio::ssl::host_name_verification(url_.host));
            tls.async_handshake(asio::ssl::stream_base::client, next(&StreamLink::greet));
        } else {
            greet();
        }
    }

    void greet()
    {
        stream_.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::client));
        stream_.async_handshake(concat(url_.host, ':', url_.port), url_.target, next(&StreamLink::opened));
    }

    void opened()
    {
        open_ = true;
        patience_.cancel();
        stream_.text(true);
        read();
        if (const auto events = events_; events->onOpen)
            events->onOpen();
    }

    void read() { stream_.async_read(received_, next(&StreamLink::arrived)); }
    void arrived(std::size_t)
    {
        const std::string text = beast::buffers_to_string(received_.cdata());
        received_.clear();
        if (const auto events = events_; events->onMessage)
            events->onMessage(text);
        if (events_)
            read();
    }

    void write() { stream_.async_write(asio::buffer(waiting_.front()), next(&StreamLink::written)); }
    void written(std::size_t)
    {
        waiting_.pop_front();
        if (!waiting_.empty())
            write();
    }

    Url url_;
    asio::steady_timer patience_; // for all until the link is open, the search for its name too
    asio::ip::tcp::resolver resolver_;
    Stream stream_;
    beast::flat_buffer received_;
    std::deque<std::string> waiting_;
};

class BeastSocket : public Socket
{
public:
    explicit BeastSocket(std::shared_ptr<Link> link) : link_(std::move(link)) {}
    ~BeastSocket() override { link_->end(); }
    [[nodiscard]] bool isOpen() const override { return link_->isOpen(); }
    void send(std::string text) override { link_->send(std::move(text)); }

private:
    std::shared_ptr<Link> link_;
};

} // namespace

struct WebSocketClient::State
{
    asio::io_context context{1};
    asio::ssl::context certificates{asio::ssl::context::tls_client};
};

WebSocketClient::WebSocketClient() : state_(std::make_unique<State>())
{
    state_->certificates.set_default_verify_paths();
    state_->certificates.set_verify_mode(asio::ssl::verify_peer);
}

WebSocketClient::~WebSocketClient() = default;

std::unique_ptr<Socket> WebSocketClient::connect(const std::string& address, SocketEvents events)
{
    const auto url = parseUrl(address);
    std::shared_ptr<Link> link;
    if (url && url->secure())
        link =
            std::make_shared<StreamLink<Encrypted>>(std::move(events), state_->context, state_->certificates);
    else
        link = std::make_shared<StreamLink<Plain>>(std::move(events), state_->context);
    if (url)
        link->start(*url);
    else
        asio::post(state_->context, [link] { link->fail("this is no address"); });
    return std::make_unique<BeastSocket>(link);
}

void WebSocketClient::poll()
{
    // A flood of frames must not hold up the picture for ever.
    constexpr int MOST = 1000;
    state_->context.restart();
    for (int i = 0; i < MOST && state_->context.poll_one() > 0; ++i) {
    }
}
