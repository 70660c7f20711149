#include "start/client.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/ui/services.hpp"
#include "game/open/start.hpp"

#include <cstdlib>

namespace {

const Provides backToTheLoginScreen(backToLogin, [] { session().signals.raise(SessionEnds{}); });

// The device's language, as our texts name it; desktops tell it as "zh_CN.UTF-8".
std::string deviceLanguage()
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const value = std::getenv(variable);
        if (!value || !*value)
            continue;
        const std::string language(value, 0, 2);
        return language == "zh" ? "hans" : language;
    }
    return "";
}

std::string chooseLanguage(const ClientOptions& options, const Settings& settings)
{
    const auto& offered = options.profile.languages;
    for (const std::string& wanted : {options.language, settings.get(keys::curLanguage), deviceLanguage()})
        if (std::ranges::find(offered, wanted) != offered.end())
            return wanted;
    return offered.front();
}

} // namespace

Client::Client(const Clock& clock, Network& network, ClientOptions options)
    : network_(network), options_(std::move(options)), stage_(clock, options_.stageSize),
      settings_(options_.folder, nullptr), audio_(options_.silent),
      device_{clock, network, stage_, settings_, options_.profile, audio_, random_}
{
    beginSession();
}

bool Client::frame(const std::function<bool(Stage&)>& show)
{
    if (std::exchange(ended_, false))
        beginSession();
    const RunningSession running(*session_);
    network_.poll();
    session_->update();
    return show(stage_);
}

void Client::beginSession()
{
    // The old scene goes before the session whose data it shows.
    if (session_) {
        const RunningSession last(*session_);
        stage_.play(std::make_unique<Node>());
        stage_.advance();
    }
    ending_.reset();
    session_ = std::make_unique<Session>(device_);
    ending_ = session_->signals.on<SessionEnds>([this](const SessionEnds&) { ended_ = true; });

    setTexts(Texts::load(chooseLanguage(options_, settings_)));
    uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
    const RunningSession running(*session_);
    openLogin();
}
