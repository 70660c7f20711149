// What it costs to apply a message to the player's record, reading it included, beside parsing the same text
// alone.
#include "client.hpp"
#include "compare.hpp"
#include "engine/io/files.hpp"
#include "net/codes.hpp"

namespace {

// Compares two ways of handling the same message text: parsing it alone, and delivering it to a
// client that writes it into the player's record. A Sample holds the label, how often the text is
// handled in one run, and the text itself, built once beforehand so that building it is not timed.
// Both ways repeat it equally often, which makes their times comparable.
struct Sample
{
    const char* name;
    int messages;
    std::string text;
};

template<class Make>
JsonWriter listOf(int count, Make make)
{
    std::vector<JsonWriter> list;
    for (int i = 0; i < count; ++i)
        list.push_back(make(i));
    return JsonWriter().member("list", list);
}

std::vector<Sample> samples()
{
    const auto stack = [](int i) {
        // These uids need more than 32 bits, so reading them takes the wide path.
        return JsonWriter().member("uid", 5'000'000'000 + i).member("defId", 1200 + i).member("count", i);
    };
    const auto building = [](int i) {
        return JsonWriter()
            .member("index", 40001 + i)
            .member("defId", 10101 + i)
            .member("data", 0)
            .member("farmer", 3);
    };
    const JsonWriter food = JsonWriter().member("value", 12345).member("process", 34);
    // The repeats even out the work: 20,000 single values, 500 times 59 = 29,500 buildings and 100
    // times 300 = 30,000 stacks.
    return {{"one resource", 20'000, frameOf(MsgCode::ROLE_FOOD_UPDATE, food)},
            {"a city of 59 buildings", 500, frameOf(MsgCode::CITY_BUILDING_INIT, listOf(59, building))},
            {"a bag of 300 stacks", 100, frameOf(MsgCode::ROLE_BACKPACK_ITEM, listOf(300, stack))}};
}

} // namespace

int main()
{
    setLogSink([](LogLevel, std::string_view) {});
    MeasuredClient client;
    if (!client.session.config.loadAll(resources(), "en"))
        return 1;
    std::size_t parsed = 0;
    for (const Sample& sample : samples()) {
        const auto parse = [&] {
            for (int i = 0; i < sample.messages; ++i)
                parsed += Json::parse(sample.text)->size();
        };
        // One client serves all the samples and runs, so after the first delivery a message meets
        // a record that already holds the same entries.
        const auto apply = [&] {
            for (int i = 0; i < sample.messages; ++i)
                client.stream.deliver(sample.text);
        };
        compare(
            concat("Applying ", sample.messages, " times ", sample.name, ", ", sample.text.size(), " bytes"),
            {{"parsing alone", parse}, {"read and applied to the record", apply, {.ratio = 2}}});
    }
}
