// What the client's receiving path costs (reading the envelope, ending requests, telling whoever listens)
// beside parsing the same text alone.
#include "client.hpp"
#include "compare.hpp"
#include "net/codes.hpp"

namespace {

// A message that no part of the record holds, so that only its way is measured.
std::string ranks(int lords)
{
    std::vector<JsonWriter> list;
    for (int i = 0; i < lords; ++i)
        list.push_back(JsonWriter()
                           .member("uid", 5'000'000'000 + i)
                           .member("name", concat("Lord", i))
                           .member("power", i));
    return frameOf(MsgCode::WORLD_RANK_LIST, JsonWriter().member("list", list));
}

void measure(int lords, int messages)
{
    const std::string text = ranks(lords);
    MeasuredClient client;
    std::size_t parsed = 0, heard = 0;
    const Scoped listener = client.session.messages.on(
        MsgCode::WORLD_RANK_LIST, [&heard](const Content& ranking) { heard += ranking["list"].size(); });
    const auto parse = [&] {
        for (int i = 0; i < messages; ++i)
            parsed += Json::parse(text)->size();
    };
    const auto receive = [&] {
        for (int i = 0; i < messages; ++i)
            client.stream.deliver(text);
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
