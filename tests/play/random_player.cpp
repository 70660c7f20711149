#include "tests/play/random_player.hpp"

#include "engine/base/text.hpp"
#include "engine/ui/text_input.hpp"
#include "game/scenes.hpp"

#include <csignal>
#include <unistd.h>

// What a sanitizer calls before it ends the process; absent in other builds.
extern "C" void __sanitizer_set_death_callback(void (*call)()) __attribute__((weak));

namespace {

constexpr std::size_t STORY_LENGTH = 30;
constexpr int FINGER = 1;

constexpr std::string_view ODD_TEXTS[] = {"",
                                          "0",
                                          "-1",
                                          "7",
                                          "99999999999999999999",
                                          "Ada",
                                          " ",
                                          "1e9",
                                          "%s %d %n",
                                          "'; DROP TABLE lord; --",
                                          "<img src=x>[color=ff0000]{0}|,;",
                                          "\xe5\x9f\x8e\xe5\xa0\xa1",
                                          "\xf0\x9f\x8f\xb0\xf0\x9f\x91\x91",
                                          "\xff\xfe",
                                          "a\nb\tc"};

const RandomPlayer* playing = nullptr;

void tellStory()
{
    if (!playing)
        return;
    const std::string story = std::exchange(playing, nullptr)->story();
    static_cast<void>(write(STDERR_FILENO, story.data(), story.size()) + 1);
}

void tellAndDie(int signal)
{
    tellStory();
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

void collectTouchables(Node& group, std::vector<Node*>& found)
{
    if (!group.visible() || group.opacity() <= 0)
        return;
    if (group.touchable())
        found.push_back(&group);
    for (const NodePtr& child : group.children())
        collectTouchables(*child, found);
}

std::string pathOf(const Node& node)
{
    std::string path;
    int names = 0;
    for (const Node* place = &node; place && names < 3; place = place->parent())
        if (!place->name().empty()) {
            path = concat(place->name(), names++ > 0 ? "/" : "", path);
        }
    return path;
}

} // namespace

RandomPlayer::RandomPlayer(Game& game, Soak& chance) : game_(game), chance_(chance)
{
    playing = this;
    if (__sanitizer_set_death_callback)
        __sanitizer_set_death_callback(tellStory);
    else
        for (const int deadly : {SIGSEGV, SIGABRT, SIGFPE})
            std::signal(deadly, tellAndDie);
    std::signal(SIGTERM, tellAndDie); // it has hung
    game_.session().device.random.seed(std::uint32_t(chance_.below(INT32_MAX)));
}

RandomPlayer::~RandomPlayer()
{
    playing = nullptr;
}

std::string RandomPlayer::story() const
{
    std::string told = concat(chance_.name(), ", the last steps:\n");
    for (const std::string& step : steps_)
        told += concat("  ", step, '\n');
    return told;
}

void RandomPlayer::note(std::string step)
{
    steps_.push_back(std::move(step));
    if (steps_.size() > STORY_LENGTH)
        steps_.pop_front();
}

// Some buttons end the program, for whoever plays to start it again.
void RandomPlayer::startAgainIfClosed()
{
    if (std::exchange(closed_, false)) {
        note("starts the game again, which has closed");
        game_.restart();
    }
    if (heard_.get() != &game_.session()) {
        heard_ = &game_.session();
        closing_ = heard_->signals.on<GameEnds>([this](const GameEnds&) { closed_ = true; });
    }
}

void RandomPlayer::act()
{
    startAgainIfClosed();
    const std::int64_t choice = chance_.below(100);
    if (choice < 75)
        tap();
    else if (choice < 85)
        drag();
    else if (choice < 87)
        pinch();
    else if (choice < 90)
        suffer();
    else {
        const Millis time = 1s * (1 + chance_.below(30));
        note(concat("waits ", time.count(), " ms"));
        game_.pass(time);
    }
    if (!isInGameState() && chance_.below(2) == 0)
        goOnSigningIn();
}

RandomPlayer::Spot RandomPlayer::anySpot()
{
    constexpr int TRIES = 30; // most of what can be touched is covered
    Stage& stage = game_.stage();
    std::vector<Node*> touchables;
    collectTouchables(stage.scene(), touchables);
    const Rect screen{0, 0, stage.size().width, stage.size().height};
    for (int tries = 0; tries < TRIES && !touchables.empty(); ++tries) {
        Node* const node = touchables[std::size_t(chance_.below(std::int64_t(touchables.size())))];
        const Rect part = node->boundsOnStage().intersection(screen);
        const Vec2 place = part.centre();
        const std::vector<Node*> there = touchablesAt(stage.scene(), place);
        if (!part.empty() && !there.empty() && there.front() == node)
            return {node, place};
    }
    return {nullptr,
            {float(chance_.below(std::int64_t(screen.width))),
             float(chance_.below(std::int64_t(screen.height)))}};
}

Vec2 RandomPlayer::anyWay()
{
    return {float(chance_.below(1200) - 600), float(chance_.below(800) - 400)};
}

void RandomPlayer::tap()
{
    const Spot spot = anySpot();
    note(concat("taps ", spot.node ? pathOf(*spot.node) : "anywhere", " at ", int(spot.place.x), ' ',
                int(spot.place.y)));
    Driver& finger = game_.driver();
    finger.tap(spot.place);
    if (dynamic_cast<TextInput*>(game_.stage().focus())) {
        const std::string_view text = ODD_TEXTS[chance_.below(std::size(ODD_TEXTS))];
        note(concat("types \"", text, '"'));
        finger.type(text);
        if (chance_.below(2) == 0)
            finger.key("Return");
    }
    game_.pass(Millis(chance_.below(600)));
}

void RandomPlayer::drag()
{
    const Spot spot = anySpot();
    const Vec2 way = anyWay();
    note(concat("drags ", spot.node ? pathOf(*spot.node) : "anywhere", " at ", int(spot.place.x), ' ',
                int(spot.place.y), " by ", int(way.x), ' ', int(way.y)));
    Stage& stage = game_.stage();
    constexpr int STEPS = 5;
    stage.touchBegan(FINGER, spot.place);
    for (int step = 1; step <= STEPS; ++step) {
        game_.pass(20ms);
        stage.touchMoved(FINGER, spot.place + way * (float(step) / STEPS));
    }
    stage.touchEnded(FINGER);
    game_.pass(Millis(chance_.below(600)));
}

void RandomPlayer::pinch()
{
    Stage& stage = game_.stage();
    const Vec2 centre{stage.size().width / 2, stage.size().height / 2};
    const Vec2 apart = anyWay();
    note("pinches");
    stage.touchBegan(FINGER, centre);
    stage.touchBegan(FINGER + 1, centre + anyWay());
    game_.pass(40ms);
    stage.touchMoved(FINGER + 1, centre + apart);
    game_.pass(40ms);
    stage.touchEnded(FINGER);
    stage.touchEnded(FINGER + 1);
}

void RandomPlayer::suffer()
{
    const Millis time{chance_.below(40'000)};
    switch (chance_.below(4)) {
    case 0:
        note(concat("has no network for ", time.count(), " ms"));
        game_.network().setSilent(true);
        game_.pass(time);
        game_.network().setSilent(false);
        break;
    case 1:
        note(concat("loses the realm for ", time.count(), " ms"));
        game_.killRealm();
        game_.pass(time);
        game_.startRealm();
        break;
    case 2:
        note("loses the realm for a moment");
        game_.killRealm();
        game_.startRealm();
        break;
    default:
        note(concat("quits and is back after ", time.count(), " ms"));
        game_.restart(time);
    }
}

bool RandomPlayer::goOnSigningIn()
{
    for (const std::string_view way :
         {"msgBox/btn_ok", "enterGame", "c1", "Button_begin", "Button_fastRegister"})
        if (game_.shows(way)) {
            note(concat("goes on with ", way));
            game_.tap(way);
            return true;
        }
    return false;
}

bool RandomPlayer::comeToRest()
{
    note("comes to rest");
    for (int seconds = 0; seconds < 180; ++seconds) {
        game_.pass(1s); // a link that has just been lost still seems to stand
        if (isInGameState() && game_.session().game.state() == Connection::State::Connected)
            return true;
        startAgainIfClosed();
        if (!goOnSigningIn())
            tap(); // something else lies over it
    }
    return false;
}

void RandomPlayer::comeBack()
{
    game_.restart();
    game_.tapThrough({"Button_begin"});
    // The city is there before the realm has told what stands in it.
    game_.waitUntil([this] { return isInGameState() && game_.user().lord.uid; }, 60s);
}
