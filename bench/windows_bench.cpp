// What the windows cost when they open, the first time and later, what their pictures take, and what ten
// tours through all windows and scenes leave behind.
#include "engine/base/log.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/ui/button.hpp"
#include "game/open/city.hpp"
#include "kit/screen.hpp"
#include "played.hpp"
#include "tests/play/ways.hpp"

#include <map>
#include <set>

namespace {

constexpr int TOURS = 10;
constexpr double FIRST_TIME = 50, LATER = 16; // milliseconds
constexpr Millis FRAME = 16ms;
// Frames that follow each action: 40 of 16 ms are 640 ms on the game's clock.
constexpr int UNTIL_IT_STANDS = 40;

// By window: the longest frame of each opening, in their order.
std::map<std::string, std::vector<double>> openings;

// Plays one game from a preset and follows those WAYS that belong to it. Each visit starts from
// comeHome(), so that windows don't pile up, and run() times what follows. The times go into
// openings, which all tourists share: a window that an earlier preset has opened is no first
// opening for a later one.
class Tourist
{
public:
    explicit Tourist(std::string_view preset) : game_(preset), preset_(preset) {}

    // Windows of the city are timed by lookInto(); other scenes are only visited, for what they
    // leave in memory.
    void seeEverything()
    {
        for (const Way& way : WAYS)
            if (way.preset == preset_)
                way.scene == GameState::GAME_STATE_CITY ? lookInto(way) : travel(way);
    }
    // The windows that the buttons of others lead to.
    void tryAllButtons()
    {
        for (const Way& way : WAYS) {
            if (way.preset != preset_ || way.scene != GameState::GAME_STATE_CITY)
                continue;
            comeHome();
            run(way.open);
            // Names are kept rather than nodes, because the window is closed and opened anew
            // before each tap. So every button is tried on a window that no earlier tap has
            // changed.
            for (const std::string& button : buttonsOfTopScreen()) {
                comeHome();
                run(way.open);
                const std::size_t before = screens().size();
                // run() makes a new finger before it calls this, so the tap goes through a driver
                // for the present stage.
                const double longest = run([&] { std::ignore = finger_->tap(button); });
                // A tap counts as an opening only if it leaves more screens than before. One that
                // closes a window, or swaps it for another, records nothing.
                if (const auto now = screens(); now.size() > before)
                    openings[now.back()].push_back(longest);
            }
        }
    }

    // What pictures take on the graphics card, also some minutes after the last window has closed.
    void weighPictures()
    {
        constexpr int WINDOWS = 15;
        constexpr Seconds LATER_ON = 6min;
        const auto print = [](const char* when) {
            std::printf("  pictures %-44s %8.1f MB\n", when, double(textures().bytes()) / (1024 * 1024));
        };
        comeHome();
        game_.frame();
        print("in the city");
        int seen = 0;
        // Because && stops at the first false, seen goes up only for this preset's windows in the
        // city, and the first 15 of them are opened.
        for (const Way& way : WAYS)
            if (way.preset == preset_ && way.scene == GameState::GAME_STATE_CITY && seen++ < WINDOWS)
                lookInto(way);
        comeHome();
        game_.frame();
        print("after 15 windows");
        // One frame for each second, 360 in all, rather than a single jump, so that whatever is
        // cleared away during frames gets its turns.
        for (Seconds passed{0}; passed < LATER_ON; passed += 1s) {
            game_.clock.pass(1s);
            game_.frame();
        }
        print("six minutes later");
    }

private:
    // The time is booked under the topmost screen, whatever the way is called. A way that opens no
    // screen is listed by its own name with "(nothing)".
    void lookInto(const Way& way)
    {
        comeHome();
        const double longest = run(way.open);
        const auto opened = screens();
        openings[opened.empty() ? concat(way.name, " (nothing)") : opened.back()].push_back(longest);
        game_.frame(); // pictures too are to be given back
    }
    void travel(const Way& way)
    {
        comeHome();
        run(way.open);
        // Asked between frames, when no session is running, so it has to make the game's session
        // the running one itself.
        const auto arrived = [&] {
            const RunningSession running(game_.client().session());
            return currentGameState() == way.scene;
        };
        // The limit turns a scene that never comes into a failed require() instead of an endless
        // loop.
        for (int frames = 0; frames < 1000 && !arrived(); ++frames)
            game_.frame();
        require(arrived(), way.name);
        for (int frames = 0; frames < 50; ++frames)
            game_.frame();
    }
    // Wherever a button has led.
    void comeHome()
    {
        // Each round does what the present state allows, be it closing windows, switching to the
        // city or tapping away a message, and then gives it 50 frames to take effect. It ends only
        // in an opened city, and after the windows have been closed.
        for (;;) {
            {
                // The inner braces end this before the frames below are run.
                const RunningSession running(game_.client().session());
                if (isInGameState())
                    closeScreens();
                if (mainCity() && mainCity()->opened())
                    break;
                if (isInGameState() && !mainCity())
                    doSceneSwitch(enterCity, CityEntry::Return);
                for (const std::string_view way : {"msgBox/btn_ok", "Button_begin"})
                    if (game_.driver().shows(way))
                        finger_->tap(way);
            }
            for (int frames = 0; frames < 50; ++frames)
                game_.frame();
        }
        // One painted frame whose time is dropped, so that drawing the city again isn't charged to
        // the window that opens next.
        frame();
    }

    // The longest frame from there until all stands.
    double run(const std::function<void()>& act)
    {
        double longest = 0;
        // What the action itself takes is added to the first frame, since a player waits for both.
        // With 12 ms for the action and 5 ms for the first frame, that frame counts as 17;
        // exchange() then leaves 0 for the others.
        double begun = cpuMillisecondsOf([&] {
            const RunningSession running(game_.client().session());
            finger_.emplace(game_.client().stage());
            act();
        });
        for (int frames = 0; frames < UNTIL_IT_STANDS; ++frames)
            longest = std::max(longest, frame() + std::exchange(begun, 0));
        return longest;
    }
    // Moves the clock by one frame, then advances and draws the stage.
    double frame()
    {
        game_.clock.pass(FRAME);
        return game_.frame([this](Stage& stage) {
            stage.advance();
            canvas_.begin({0, 0, stage.size().width, stage.size().height});
            stage.draw(canvas_);
            return true;
        });
    }

    // From the bottom to the top: callers take the last one for the window just opened.
    [[nodiscard]] std::vector<std::string> screens()
    {
        const RunningSession running(game_.client().session());
        std::vector<std::string> names;
        for (const Screen* const screen : openScreens())
            names.emplace_back(screen->name());
        return names;
    }
    // A set, so buttons that share a name are tried once, and in the same order each time. A
    // hidden node hides all below it, as those buttons can't be tapped either.
    [[nodiscard]] std::vector<std::string> buttonsOfTopScreen()
    {
        const RunningSession running(game_.client().session());
        std::set<std::string> names;
        const std::function<void(const Node&)> collect = [&](const Node& node) {
            if (!node.visible())
                return;
            if (dynamic_cast<const Button*>(&node))
                names.emplace(node.name());
            for (const NodePtr& child : node.children())
                collect(*child);
        };
        if (const auto open = openScreens(); !open.empty())
            collect(*open.back());
        return {names.begin(), names.end()};
    }

    Played game_;
    // Only a view: the text must outlive the tourist, as the literals in main do.
    const std::string_view preset_;
    std::optional<Driver> finger_;
    Canvas canvas_;
};

// Sorted as pairs, the longest time first and equal times by name. The list is the function's own
// copy.
void printSlowest(const char* what, std::vector<std::pair<double, std::string>> times, double limit)
{
    constexpr std::size_t SHOWN = 5;
    std::ranges::sort(times, std::greater());
    std::printf("\n%s: %zu windows, outside of the GL calls\n", what, times.size());
    for (std::size_t i = 0; i < std::min(SHOWN, times.size()); ++i) {
        std::printf("  %-52s %9.2f ms", times[i].second.c_str(), times[i].first);
        printLimit("  at most %.3g ms", limit, times[i].first);
        std::printf("\n");
    }
}

// The first time of each window stands alone; of the others the middle one is taken, so a single
// hiccup doesn't decide. Of four later times, sorted, that is the third. A window opened just once
// is missing from the later ones. The first times are erased from openings on the way, so this can
// run only once.
void printOpenings()
{
    std::vector<std::pair<double, std::string>> first, later;
    for (auto& [name, times] : openings) {
        first.emplace_back(times.front(), name);
        times.erase(times.begin());
        if (times.empty())
            continue;
        std::ranges::sort(times);
        later.emplace_back(times[times.size() / 2], name);
    }
    printSlowest("The first opening", first, FIRST_TIME);
    printSlowest("Later ones", later, LATER);
}

} // namespace

int main()
{
    setLogSink([](LogLevel, std::string_view) {});
    for (const std::string_view preset : {"leader", "fleet", "cross", "captive"}) {
        Tourist tourist(preset);
        std::printf("\nTours through all that a lord can open who began as \"%s\"\n", preset.data());
        // Before the tours, while few pictures have been loaded. The windows opened here already
        // count as first openings.
        if (preset == "leader")
            tourist.weighPictures();
        for (int tour = 1; tour <= TOURS; ++tour) {
            tourist.seeEverything();
            // The first two tours still fill caches; what grows between the second and the tenth
            // is what tours leave behind.
            if (tour < 3 || tour == TOURS)
                std::printf("  memory in use after tour %-2d %38.1f MB\n", tour, megabytesInUse());
        }
        // Three rounds, so that windows reached only through buttons have later openings too.
        for (int time = 0; time < 3; ++time)
            tourist.tryAllButtons();
    }
    printOpenings();
}
