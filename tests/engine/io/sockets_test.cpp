// The real network, on this machine alone.
#include "engine/io/files.hpp"
#include "engine/io/system_network.hpp"
#include "engine/io/url.hpp"
#include "engine/io/web_server.hpp"
#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/ssl.hpp>
#include <openssl/x509.h>

#include <map>
#include <thread>

namespace asio = boost::asio;
using asio::ip::tcp;

namespace {

// Serves one visitor after another, each in the way that the test asks for, on a thread of its own.
class Server
{
public:
    explicit Server(std::vector<std::function<void(tcp::socket)>> visits)
        : thread_([this, visits = std::move(visits)] {
              for (const auto& visit : visits) {
                  boost::system::error_code error;
                  tcp::socket visitor = door_.accept(error);
                  if (!error)
                      visit(std::move(visitor));
              }
          })
    {}
    ~Server()
    {
        ::shutdown(door_.native_handle(), SHUT_RDWR); // visitors that never came aren't waited for
        thread_.join();
    }
    [[nodiscard]] std::string address() const
    {
        return "127.0.0.1:" + std::to_string(door_.local_endpoint().port());
    }

private:
    asio::io_context context_;
    tcp::acceptor door_{context_, {asio::ip::address_v4::loopback(), 0}};
    std::thread thread_;
};

void pollUntil(Network& network, const std::function<bool()>& done)
{
    const auto end = std::chrono::steady_clock::now() + 1min;
    while (!done() && std::chrono::steady_clock::now() < end) {
        network.poll();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_TRUE(done());
}

std::function<void(tcp::socket)> answer(const std::string& head, const std::string& body)
{
    return [head, body](tcp::socket visitor) {
        boost::system::error_code error;
        char request[4096];
        visitor.read_some(asio::buffer(request), error);
        asio::write(visitor, asio::buffer("HTTP/1.1 " + head + "\r\nConnection: close\r\n\r\n" + body),
                    error);
    };
}

// A server whose certificate nobody vouches for.
void showOwnCertificate(tcp::socket visitor)
{
    EVP_PKEY* const key = EVP_RSA_gen(2048);
    X509* const certificate = X509_new();
    X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* const name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_sign(certificate, key, EVP_sha256());
    asio::ssl::context context(asio::ssl::context::tls_server);
    SSL_CTX_use_certificate(context.native_handle(), certificate);
    SSL_CTX_use_PrivateKey(context.native_handle(), key);
    X509_free(certificate);
    EVP_PKEY_free(key);
    asio::ssl::stream<tcp::socket> stream(std::move(visitor), context);
    boost::system::error_code error;
    stream.handshake(asio::ssl::stream_base::server, error);
}

// Answers with what it hears, until it hears "end".
class EchoServer
{
public:
    ~EchoServer()
    {
        server_->stop();
        thread_.join();
    }
    [[nodiscard]] std::string address() const { return "127.0.0.1:" + std::to_string(server_->port()); }

private:
    static HttpReply get(std::string_view target)
    {
        const HttpReply reply{200, std::string(target)};
        if (target.starts_with("/slow"))
            throw SlowWork{.work = [] { std::this_thread::sleep_for(30ms); },
                           .then = [reply] { return reply; },
                           .forWhom = std::string(target.substr(5))};
        return reply;
    }
    static void accept(const std::shared_ptr<ServerSocket>& link)
    {
        link->onMessage = [back = link.get()](std::string_view text) {
            if (text != "end")
                return back->send(std::string(text));
            back->admit();
            back->close();
        };
    }

    std::string problem_;
    std::unique_ptr<WebServer> server_ = WebServer::listen(0, &problem_);
    std::thread thread_{[this] { server_->run({.get = get, .accept = accept}, [] { return Millis(1s); }); }};
};

tcp::endpoint doorOf(const std::string& address)
{
    return {asio::ip::address_v4::loopback(),
            std::uint16_t(std::stoi(address.substr(address.find(':') + 1)))};
}

// A client in no hurry to hear its answer. It takes one open file, for many systems allow only some thousand.
class Visit
{
public:
    Visit(const std::string& address, std::string_view target, std::string_view headers)
    {
        socket_.connect(doorOf(address));
        send(concat("GET ", target, " HTTP/1.1\r\n", headers, "\r\n"));
    }
    Visit(const std::string& address, std::string_view target)
        : Visit(address, target, concat("Host: ", address, "\r\n"))
    {}
    [[nodiscard]] int status()
    {
        std::string answer;
        asio::read_until(socket_, asio::dynamic_buffer(answer), "\r\n");
        return int(parseInt(split(answer, ' ').at(1)).value_or(0));
    }
    void send(std::string_view bytes) { asio::write(socket_, asio::buffer(bytes)); }

private:
    static asio::io_context& context()
    {
        static asio::io_context shared;
        return shared;
    }

    tcp::socket socket_{context()};
};

} // namespace

TEST(SystemNetwork, HttpRepliesComeOnce)
{
    Server server({answer("200 OK", R"({"rs":1})"), answer("206 Partial", "ab"), answer("404 No", "?"),
                   answer("200 OK\r\nContent-Length: 100", "cut off"),
                   answer("200 OK", std::string(20'000'000, 'x')), answer("200 OK", "cancelled")});
    SystemNetwork network;
    std::vector<HttpReply> replies;
    const auto ask = [&] {
        const std::size_t before = replies.size();
        const Scoped request = network.get("http://" + server.address() + "/a?b=c",
                                           [&](const HttpReply& reply) { replies.push_back(reply); });
        pollUntil(network, [&] { return replies.size() > before; });
    };
    for (int i = 0; i < 5; ++i)
        ask();
    EXPECT_EQ(replies[0].json()["rs"].toInt(), 1);
    EXPECT_TRUE(replies[1].ok());
    EXPECT_EQ(replies[2].status, 404);
    EXPECT_FALSE(replies[2].json().exists());
    EXPECT_FALSE(replies[3].ok());
    EXPECT_FALSE(replies[4].ok()) << "more than anybody needs";

    Scoped cancelled = network.get("http://" + server.address(), [](const HttpReply&) { ADD_FAILURE(); });
    network.poll();
    cancelled.reset();
    Scoped unreachable;
    unreachable = network.get("http://127.0.0.1:1/", [&](const HttpReply& reply) {
        replies.push_back(reply);
        unreachable.reset();
    });
    pollUntil(network, [&] { return replies.size() == 6; });
    EXPECT_EQ(replies[5].status, 0);
}

TEST(SystemNetwork, NoProxyStandsBetweenTheGameAndThisMachine)
{
    Server server({answer("200 OK", "here")});
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    SystemNetwork network;
    HttpReply reply;
    const Scoped request =
        network.get("http://" + server.address(), [&](const HttpReply& came) { reply = came; });
    pollUntil(network, [&] { return reply.status != 0; });
    unsetenv("http_proxy");
    EXPECT_EQ(reply.body, "here");
}

TEST(SystemNetwork, ADownloadAppearsOnlyWhenItIsWhole)
{
    const std::string body(3'000'000, 'x');
    Server server({answer("200 OK\r\nContent-Length: 3000000", body),
                   answer("200 OK\r\nContent-Length: 9", "half"), answer("404 No", "not here")});
    SystemNetwork network;
    const TestFolder folder("downloads");
    const std::filesystem::path file = folder / "package";
    std::int64_t received = 0;
    for (const int size : {3'000'000, 0, 0}) {
        int done = 0;
        const Scoped request = network.download(
            "http://" + server.address(), file,
            [&](std::int64_t sofar, std::int64_t) { received = std::max(received, sofar); },
            [&](const HttpReply& reply) { done += reply.ok() ? 1 : 2; });
        pollUntil(network, [&] { return done > 0; });
        EXPECT_EQ(done, size > 0 ? 1 : 2);
        EXPECT_EQ(std::filesystem::exists(file) ? int(std::filesystem::file_size(file)) : 0, size);
        std::filesystem::remove(file);
    }
    EXPECT_EQ(received, 3'000'000);
    network.poll(); // what has ended is put away
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

TEST(SystemNetwork, WebSocketsTalkAndEnd)
{
    EchoServer server;
    SystemNetwork network;
    std::string heard;
    const SocketEvents events{.onOpen = [&] { heard += "open "; },
                              .onMessage = [&](std::string_view text) { heard += concat(text.size(), ' '); },
                              .onError = [&](const std::string&) { heard += "error "; },
                              .onClose = [&] { heard += "close "; }};
    auto socket = network.connect("ws://" + server.address() + "/", events);
    socket->send("too early");
    pollUntil(network, [&] { return socket->isOpen(); });
    socket->send("a");
    socket->send(std::string(60'000, 'b'));
    socket->send("end");
    pollUntil(network, [&] { return heard.ends_with("close "); });
    EXPECT_EQ(heard, "open 1 60000 close ");

    heard.clear();
    socket = network.connect("ws://" + server.address() + "/", events);
    pollUntil(network, [&] { return socket->isOpen(); });
    socket->send("a");
    socket.reset();
    for (int i = 0; i < 20; ++i) {
        network.poll();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(heard, "open "); // nothing after its end
}

TEST(WebServer, WhoAsksForMuchWaitsWhileTheOthersAreServed)
{
    constexpr int ASKED = 5000, BEFORE_A_REST = 1000;
    EchoServer server;
    SystemNetwork network;
    int answers = 0, closed = 0;
    const SocketEvents events{.onOpen = {},
                              .onMessage = [&](std::string_view) { ++answers; },
                              .onError = {},
                              .onClose = [&] { ++closed; }};
    const auto greedy = network.connect("ws://" + server.address() + "/", events);
    pollUntil(network, [&] { return greedy->isOpen(); });
    for (int i = 0; i < ASKED; ++i)
        greedy->send("x");
    pollUntil(network, [&] { return answers >= BEFORE_A_REST / 2; });
    std::string heard;
    const Scoped request = network.get("http://" + server.address() + "/a?b=c",
                                       [&](const HttpReply& reply) { heard = reply.body; });
    pollUntil(network, [&] { return heard == "/a?b=c"; });
    EXPECT_LT(answers, ASKED);

    const auto wordy = network.connect("ws://" + server.address() + "/", events);
    pollUntil(network, [&] { return wordy->isOpen(); });
    wordy->send(std::string(70'000, 'x'));
    pollUntil(network, [&] { return closed == 1; });
    EXPECT_TRUE(greedy->isOpen());
}

// They say nothing, and there are more of them than the server has room for.
TEST(WebServer, SilentClientsMakeRoomForNewOnes)
{
    EchoServer server;
    asio::io_context context;
    std::vector<tcp::socket> silent;
    for (int i = 0; i < 600; ++i)
        silent.emplace_back(context).connect(doorOf(server.address()));
    SystemNetwork network;
    std::string heard;
    const Scoped request =
        network.get("http://" + server.address() + "/a", [&](const HttpReply& reply) { heard = reply.body; });
    pollUntil(network, [&] { return heard == "/a"; });
}

TEST(WebServer, WhoIsToLeaveAndStaysKeepsNobodyOut)
{
    constexpr std::string_view END("\x81\x83\0\0\0\0end", 9);
    EchoServer server;
    std::vector<Visit> leaving;
    for (int i = 0; i < 600; ++i) {
        Visit& visit = leaving.emplace_back(server.address(), "/",
                                            concat("Host: ", server.address(),
                                                   "\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
                                                   "Sec-WebSocket-Version: 13\r\n"
                                                   "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n"));
        ASSERT_EQ(visit.status(), 101) << i;
        visit.send(END);
    }
    EXPECT_EQ(Visit(server.address(), "/a").status(), 200);
}

TEST(WebServer, SlowPagesAreAnsweredOrRefusedWhoeverComesMeanwhile)
{
    constexpr int ASKED = 40, SILENT = 60;
    EchoServer server;
    std::vector<Visit> visits;
    for (int i = 0; i < ASKED; ++i)
        visits.emplace_back(server.address(), "/slow");
    asio::io_context context;
    std::vector<tcp::socket> silent;
    for (int i = 0; i < SILENT; ++i)
        silent.emplace_back(context).connect(doorOf(server.address()));
    std::map<int, int> answers;
    for (Visit& visit : visits)
        ++answers[visit.status()];
    EXPECT_GE(answers[200], ASKED / 2);
    EXPECT_GT(answers[503], 0);
    EXPECT_EQ(answers[200] + answers[503], ASKED);
}

TEST(WebServer, WhoAsksForSlowPagesWithoutEndLeavesRoomForOthers)
{
    EchoServer server;
    std::vector<Visit> greedy;
    for (int i = 0; i < 40; ++i)
        greedy.emplace_back(server.address(), "/slow/greedy");
    EXPECT_EQ(Visit(server.address(), "/slow/other").status(), 200);
}

TEST(WebServer, WhoAsksAgainForASlowPageIsAnswered)
{
    EchoServer server;
    Visit first(server.address(), "/slow/ann"), second(server.address(), "/slow/ann");
    EXPECT_EQ(second.status(), 200);
    EXPECT_EQ(first.status(), 200);
}

TEST(WebServer, APortThatIsTakenIsToldInWordsForWhoRunsIt)
{
    std::string problem;
    const auto first = WebServer::listen(0, &problem);
    ASSERT_TRUE(first) << problem;
    EXPECT_FALSE(WebServer::listen(first->port(), &problem));
    EXPECT_EQ(problem, concat("port ", first->port(), ": Address already in use"));
}

TEST(WebServer, PagesOfOtherPlacesAreTurnedAway)
{
    EchoServer server;
    const auto statusFor = [&](const std::string& headers) {
        return Visit(server.address(), "/a", headers).status();
    };
    const std::string host = "Host: " + server.address() + "\r\n";
    EXPECT_EQ(statusFor(host), 200);
    EXPECT_EQ(statusFor(host + "Origin: http://" + server.address() + "\r\n"), 200);
    EXPECT_EQ(statusFor(host + "Origin: http://elsewhere.example\r\n"), 403);
    EXPECT_EQ(statusFor(host + "Sec-Fetch-Site: cross-site\r\n"), 403);
    EXPECT_EQ(statusFor("Host: elsewhere.example\r\n"), 403);
}

TEST(SystemNetwork, ALinkThatCannotBeMadeSaysSo)
{
    Server server({showOwnCertificate});
    SystemNetwork network;
    for (const std::string& url :
         {std::string("ws://127.0.0.1:1/"), std::string("no address"), "wss://" + server.address()}) {
        std::string heard;
        const auto socket = network.connect(url, {.onOpen = [&] { heard += "open "; },
                                                  .onMessage = {},
                                                  .onError = [&](const std::string&) { heard += "error "; },
                                                  .onClose = [&] { heard += "close "; }});
        pollUntil(network, [&] { return heard.ends_with("close "); });
        EXPECT_EQ(heard, "error close ") << url;
    }
}

TEST(Url, OnlyAnEncryptedWayOrThisMachineKeepsSecrets)
{
    for (const char* good :
         {"https://host", "wss://host/", "http://127.0.0.1:80", "ws://[::1]:1", "http://localhost"})
        EXPECT_TRUE(keepsSecrets(*parseUrl(good))) << good;
    for (const char* bad :
         {"http://host", "ws://127.0.0.1.host", "http://128.0.0.1", "http://localhost.host"})
        EXPECT_FALSE(keepsSecrets(*parseUrl(bad))) << bad;
}

TEST(Url, AddressesComeApart)
{
    const auto url = parseUrl("wss://[::1]:81/a?b");
    ASSERT_TRUE(url);
    EXPECT_EQ(concat(url->scheme, ' ', url->host, ' ', url->port, ' ', url->target), "wss ::1 81 /a?b");
    EXPECT_EQ(parseUrl("https://host")->port, "443");
    for (const char* bad :
         {"", "host:80", "file:///etc/passwd", "ws://:80/", "ws://h:0/", "ws://h:99999/", "ws://h:x"})
        EXPECT_FALSE(parseUrl(bad)) << bad;
    EXPECT_EQ(withoutValues("http://h/p?pwd=x&sid="), "http://h/p?pwd&sid");
}
