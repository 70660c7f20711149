/*
 * Holds what lasts for the whole run, such as settings, sound and the bridge to the phone, and the
 * session that is replaced on every return to the login screen. Each frame swaps the session if it
 * has ended, then serves network, bridge and session, and draws last. The signals that end a
 * session or the game only set flags for frame() to read, so a session isn't destroyed while its
 * own code is still raising one. Code that uses session() needs a RunningSession in scope.
 */
#include "start/client.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/draw/window.hpp"
#include "engine/ui/services.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/build.hpp"
#include "kit/dialogs.hpp"
#include "kit/keyboard.hpp"
#include "start/updates.hpp"

namespace {

constexpr Millis FLUSH_EVERY = 5s; // what a kill can cost
constexpr Millis ASLEEP = 5s;      // no frame takes so long

const Provides backToTheLoginScreen(backToLogin, [] { session().signals.raise(SessionEnds{}); });

// On the desktop the game ends at once. On a phone the bridge is asked first, and the signal is
// raised only if it returns true.
const Provides quit(endGame, [] {
    if (session().device.profile.platform == Platform::Desktop || session().device.bridge.endGame())
        session().signals.raise(GameEnds{});
});

NativeBridge::Build nativeBuild(const BuildProfile& profile)
{
    return {.platform = profile.platform,
            .version = profile.APPSTORE_VER,
            .bundleId = profile.getBOUNDID(),
            .registers = !isAndroidChannelInReviewState(profile),
            .canQuit = profile.platform == Platform::Android || profile.IOS_QUITE_FUNC_CALL};
}

void showAddress(std::string_view address)
{
    const std::string copy = tr("NO_BROWSER_COPY"), cancel = tr("TID_COMMON_CANCEL");
    // The dialog's answer comes after this function has returned, so the address is copied into
    // the handler. Ok is the button labelled as copy.
    showMessageDialog(tr("NO_BROWSER", address),
                      [kept = std::string(address)](Choice choice) {
                          if (choice == Choice::Ok)
                              Window::setClipboard(kept);
                      },
                      {.confirm = copy, .cancel = cancel});
}

// The player's choice, or the device's own language; that of a phone only where servers know it. The edition
// of the China union follows the device until somebody has chosen by hand.
std::string chooseLanguage(const BuildProfile& build, const Settings& settings, NativeBridge& bridge)
{
    // selectedLanguage is tested and not curLanguage, because beginSession() writes curLanguage
    // each time, even if nobody has chosen anything.
    const bool followsDevice =
        isUnionPackage(build, bridge.getAppBundleIdentifierMark()) && !settings.get(keys::selectedLanguage);
    const std::string chosen = followsDevice ? "" : settings.get(keys::curLanguage);
    const std::string own = bridge.getCurDeviceLanguageSetting();
    const bool known = build.platform == Platform::Desktop || languageCode(own);
    // The first candidate that this build offers wins. With en and de on offer, a stored fr is
    // passed over and a device set to de gives de.
    for (const std::string& wanted : {chosen, known ? own : ""})
        if (std::ranges::find(build.languages, wanted) != build.languages.end())
            return wanted;
    // The build must list at least one language, since front() on an empty list is undefined.
    return build.languages.front();
}

} // namespace

// settings_ reports trouble into settingsProblem_ while it is being built, so that member has to
// be declared before it.
Client::Client(const Clock& clock, Network& network, ClientOptions options)
    : network_(network), options_(std::move(options)), stage_(clock),
      settings_(options_.folder, &settingsProblem_), lastFrame_(clock.elapsed()), audio_(options_.silent),
      bridge_(clock, nativeBuild(options_.profile), options_.phone), device_{.clock = clock,
                                                                             .network = network,
                                                                             .stage = stage_,
                                                                             .settings = settings_,
                                                                             .profile = options_.profile,
                                                                             .audio = audio_,
                                                                             .random = random_,
                                                                             .bridge = bridge_,
                                                                             .folder = options_.folder},
      keys_(stage_.keys.add(tapWithKey))
{
    settings_.useLoginServer(options_.profile.realmKey.empty() ? options_.profile.http_ip : "");
    // A language from the options replaces the stored one, but still has to pass chooseLanguage()
    // in beginSession().
    if (!options_.language.empty())
        settings_.set(keys::curLanguage, options_.language);
    beginSession();
    // Told only now, because the text and the dialog need the session and the texts that
    // beginSession() sets up. Its own RunningSession ended with that call, hence another one here.
    if (!settingsProblem_.empty()) {
        const RunningSession running(*session_);
        showTipsMessageDialog(tr("START_SETTINGS_LOST"));
    }
}

Client::~Client()
{
    endSession();
}

bool Client::frame(const std::function<bool(Stage&)>& show)
{
    // The flag is cleared before the new session starts, so an end raised during that start is
    // kept for the next frame.
    if (std::exchange(ended_, false)) {
        endSession();
        beginSession();
    }
    // Made after the swap, since session_ is then a different object.
    const RunningSession running(*session_);
    noticeSleep();
    network_.poll();
    bridge_.update();
    session_->update();
    flushNowAndThen();
    return show(stage_) && !over_;
}

// A laptop's lid was closed: the link may have gone, and the player should know before the next tap.
void Client::noticeSleep()
{
    const Millis now = device_.clock.elapsed();
    // With the last frame at 10 s and this one at 16 s, the gap of 6 s counts as sleep. The
    // exchange must stay left of &&, so that lastFrame_ also moves on while no scene is open;
    // otherwise entering one would look like waking up.
    if (now - std::exchange(lastFrame_, now) > ASLEEP && isOnScene())
        session_->game.check();
}

void Client::flushNowAndThen()
{
    const Millis now = device_.clock.elapsed();
    if (now < nextFlush_)
        return;
    // Counted from now and not from the missed moment, so a long pause is followed by one flush
    // and not by several.
    nextFlush_ = now + FLUSH_EVERY;
    settings_.flush();
}

// The scene goes before the session whose data it shows.
void Client::endSession()
{
    const RunningSession last(*session_);
    // An empty node takes the scene's place, and advance() carries out the change at once, while
    // the session is still there for the old scene's farewell.
    stage_.play(std::make_unique<Node>());
    stage_.advance();
    // These subscriptions belong to the signals of the session that goes next, so they are dropped
    // before it.
    heard_.clear();
    session_.reset();
}

void Client::beginSession()
{
    session_ = std::make_unique<Session>(device_);
    // Each session has its own signals, so both handlers are registered anew every time.
    heard_.push_back(session_->signals.on<SessionEnds>([this](const SessionEnds&) { ended_ = true; }));
    heard_.push_back(session_->signals.on<GameEnds>([this](const GameEnds&) { over_ = true; }));

    const RunningSession running(*session_);
    if (options_.profile.OPEN_ONLINE_UPDATE())
        takeUpUpdate();
    // The choice is written back first, because the texts are then loaded by the stored value.
    settings_.set(keys::curLanguage, chooseLanguage(options_.profile, settings_, bridge_));
    setTexts(Texts::load(settings_.get(keys::curLanguage)));
    uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
    uiServices().withoutBrowser = showAddress;
    if (options_.profile.platform != Platform::Desktop)
        openUpdateLayer();
    else
        openLogin();
}
