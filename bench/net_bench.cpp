// What the client's receiving path costs (reading the envelope, ending requests, calling listeners) beside
// parsing the same text alone.
#include "compare.hpp"

#include "engine/base/log.hpp"
#include "net/connections.hpp"

namespace {

// A push as the game server sends many: the goods of a backpack.
std::string backpack(int items)
{
    std::vector<JsonWriter> list;
    for (int i = 0; i < items; ++i)
        list.push_back(
            JsonWriter().member("uid", 5'000'000'000 + i).member("defId", 100 + i).member("num", i));
    return JsonWriter()
        .member("t", int(MsgCode::ROLE_BACKPACK_ITEM))
        .member("v", 1)
        .member("c", JsonWriter().member("list", list))
        .text();
}

// Stands in for the network: frames arrive as fast as they are taken.
class Stream : public Network
{
public:
    Scoped get(const std::string&, Reply) override { return {}; }
    Scoped download(const std::string&, const std::filesystem::path&, Progress, Reply) override { return {}; }
    std::unique_ptr<Socket> connect(const std::string&, SocketEvents events) override
    {
        struct Open : Socket
        {
            [[nodiscard]] bool isOpen() const override { return true; }
            void send(std::string) override {}
        };
        events_ = std::move(events);
        return std::make_unique<Open>();
    }
    void poll() override {}
    void deliver(std::string_view text) const { events_.onMessage(text); }

private:
    SocketEvents events_;
};

void measure(int items, int messages)
{
    const std::string text = backpack(items);
    const ManualClock clock;
    Stream stream;
    Connections client(clock, stream, {}, {});
    client.game().connect("ws://127.0.0.1/");
    std::size_t parsed = 0;
    std::size_t heard = 0;
    const Scoped listener = client.listeners().on(
        MsgCode::ROLE_BACKPACK_ITEM, [&heard](const Content& goods) { heard += goods["list"].size(); });
    const auto parse = [&] {
        for (int i = 0; i < messages; ++i)
            parsed += Json::parse(text)->size();
    };
    const auto receive = [&] {
        for (int i = 0; i < messages; ++i)
            stream.deliver(text);
    };
    const auto medians = compare(concat("Receiving ", messages, " messages of ", text.size(), " bytes"),
                                 {{"parsing alone", parse}, {"the client's receiving path", receive}});
    std::printf("  %.0f messages a second\n", messages / medians[1] * 1000);
    if (parsed == 0 || heard == 0)
        std::printf("  but nothing was received\n");
}

} // namespace

int main()
{
    setLogSink([](LogLevel, std::string_view) {});
    measure(1, 20'000);
    measure(100, 500);
}
