// The ways into the city. After signing in, the game's tables and the first pictures have to be loaded; who
// comes back finds them there, and sees only clouds on the way.
#include "city/city_view.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/draw/texture_options.hpp"
#include "engine/draw/textures.hpp"
#include "engine/io/files.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/scene/stage.hpp"
#include "game/hot_fixes.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "game/sound.hpp"
#include "kit/dialogs.hpp"
#include "model/map.hpp"
#include "net/msg/chat.hpp"
#include "net/msg/session.hpp"
#include "net/msg/statistics.hpp"
#include "start/loading.hpp"

namespace {

Job loadTable(const TableKind* kind)
{
    co_return session().config.load(*kind, resources(), texts().language());
}

Job mendTables()
{
    excuteHotFix(HotFixSection::MAIN);
    co_return true;
}

// Land, buildings and figures take most of the memory, and lose least with fewer colours.
void applyQuality()
{
    const std::vector<std::string> scenery{"city",   "figure", "standing", "effect",    "map",
                                           "land-",  "water-", "waves-",   "sea-",      "boss-",
                                           "north-", "west-",  "east-",    "frontier-", "desert-"};
    reduceSheets(session().device.settings.get(keys::userHighQuality) ? std::vector<std::string>() : scenery);
}

std::vector<LoadingStep> firstSteps()
{
    std::vector<LoadingStep> steps;
    for (const TableKind* kind : TableKind::all())
        steps.push_back({.name = concat(kind->name(), ".json"),
                         .work = [kind] { return loadTable(kind); },
                         .text = "LOADINGLAYER_TIPS_P8"_key});
    steps.push_back({.name = "hot fixes", .work = mendTables, .slide = true});
    const auto loadPictures = [] {
        const auto level = int(session().device.settings.get(keys::centerLevel));
        return textures().preload(MapLayer::firstPictures(level));
    };
    steps.push_back({.name = "pictures",
                     .work = loadPictures,
                     .essential = false,
                     .slide = true,
                     .text = "LOADINGLAYER_TIPS_P5"_key});
    return steps;
}

// The answer builds the city. Without one there would be nothing to see behind the clouds.
void askForPlayer(CityView& city, const Request& request)
{
    const auto ended = [](Outcome outcome) {
        // The answer may still come: late, or after an alert that was about something else.
        const auto isEmpty = [] { return mainCity() && !mainCity()->built(); };
        if (outcome == Outcome::Refused || outcome == Outcome::TimedOut)
            showMessageDialog(tr("TID_LOGIN_UNKNOWN_ERROR"), [](Choice) { backToLogin(); },
                              {.oneButton = true, .asLongAs = isEmpty});
    };
    session().send(msg::pingMsg()); // sets the clock by which the times in the answer are read
    city.keep(session().send(request, {.ended = ended}));
}

void showCity(CityEntry entry)
{
    excuteHotFix(HotFixSection::CITY);
    if (entry != CityEntry::Return) { // the server tells all anew
        mapOf(session(), MapKind::Home).cleanGameMapObj();
        initFortData(session());
    }
    playMusic(MUSIC_BACK_CITY);
    auto made = std::make_unique<CityView>(session().device.stage.size());
    CityView& city = *made;
    showScene(GameState::GAME_STATE_CITY, std::move(made));
    if (entry == CityEntry::First)
        purgeCachedData(Purge::Forced);
    if (entry == CityEntry::Return) {
        askForPlayer(city, msg::loadDateLineDataMsg());
        return;
    }
    const std::string version = session().device.bridge.getAppPackageBaseVersion();
    askForPlayer(city, msg::loadDataMsg(entry == CityEntry::Reconnect, version));
    session().send(msg::getChatRecord());
    if (entry == CityEntry::First)
        session().send(msg::analysisHelpLanguage(languageCode(texts().language())));
}

const Provides city(enterCity, [](CityEntry entry) {
    const bool first = entry == CityEntry::First;
    if (first) {
        applyQuality();
        preloadEffects();
    }
    startLoading({.look = first ? LoadingLook::Slides : LoadingLook::Clouds,
                  .steps = first ? firstSteps() : std::vector<LoadingStep>(),
                  .done = [entry] { showCity(entry); }});
});

} // namespace
