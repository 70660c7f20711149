// What the overview of the world costs at its largest: from the server's answer to the frame that shows it.
#include "game/open/tasks.hpp"
#include "model/fort_overview.hpp"
#include "net/codes.hpp"
#include "screens.hpp"

namespace {

// Builds the answers that fill the overview of the fortress world and times the client from their
// delivery to the end of one frame. Each round empties FortOverviewPart, opens the view and runs
// two frames untimed, then hands over both messages. The second measurement relies on the first:
// it times plain frames of the view that the last round left open.
constexpr int ALLIANCES = 20, LANDS_OF_EACH = 1000, MEMBERS = 100;

std::string landsOfTheWorld()
{
    std::vector<JsonWriter> list;
    for (int alliance = 0; alliance < ALLIANCES; ++alliance) {
        std::vector<std::vector<int>> points;
        // No two points coincide: the same y means the same land number, and there the alliances
        // lie 50 apart in x.
        for (int land = 0; land < LANDS_OF_EACH; ++land)
            points.push_back({50 * alliance + land % 97, 100 + land});
        list.push_back(JsonWriter().member("fmpoint", points).member("fmcolor", 1 + alliance % 12));
    }
    std::vector<std::vector<int>> cities;
    for (int member = 0; member < MEMBERS; ++member)
        cities.push_back({800 + member, 400 + member % 13, int(member == 0)});
    return frameOf(MsgCode::WORLD_FORTRESS_INIT, JsonWriter().member("mpoint", cities).member("list", list));
}

} // namespace

int main()
{
    const auto window = openQuietWindow();
    if (!window)
        return 1;
    MeasuredScreens client;
    const std::string lands = landsOfTheWorld(), holders = frameOf(MsgCode::WORLD_FORTRESS_FAMILY_INIT, {});
    const auto ask = [&] {
        client.clear();
        client.session.user.get<FortOverviewPart>() = {};
        openFortWorld();
        client.frames(2);
    };
    const auto answer = [&] {
        // Delivered without a frame of its own; answer() then runs the single frame that has to
        // show both messages.
        client.stream.deliver(lands);
        client.answer(holders);
    };
    std::printf("\nForts: from the answer to the end of its frame, outside of the GL calls\n");
    measure("the overview with 20,000 land points", ask, answer, {.milliseconds = 50});
    measure(
        "each frame of it", [] {}, [&] { client.frames(1); });
}
