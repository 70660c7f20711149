/*
 * Decides whether the update folder still suits the installed app, and asks the servers for a
 * newer version. Three things have to agree: the version in the settings, the version file in the
 * folder, and the mark that the app's resources were unpacked. takeUpUpdate compares them and, if
 * they don't fit, clears the folder, unpacks again and stores the app's version, in that order,
 * because delUpdate also resets the mark that unpacking sets.
 */
#include "start/updates.hpp"

#include "data/settings_keys.hpp"
#include "engine/anim/figure.hpp"
#include "engine/base/log.hpp"
#include "engine/draw/texture_options.hpp"
#include "engine/io/files.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/ui/layout.hpp"
#include "kit/build.hpp"
#include "start/login_server.hpp"
#include "start/update_package.hpp"

namespace {

constexpr std::string_view updateFileName = "zox_update";
constexpr int ON_WHITE_LIST = 1;

double numberOf(std::string_view version)
{
    return parseNumber(version).value_or(0);
}

bool fitsTheApp(const std::string& app)
{
    const Device& device = session().device;
    const std::string stored = device.settings.get(keys::userDefaultVersion);
    const std::string package = packageVersionIn(updateFolder());
    if (device.profile.RESOURCE_PACKAGE_VERSION && !device.settings.get(keys::resourceUnzipedMark))
        return false;
    if (stored.empty() || numberOf(app) > numberOf(stored))
        return false;
    return (app == stored && package.empty()) || numberOf(stored) == numberOf(package);
}

} // namespace

std::filesystem::path updateFolder()
{
    return session().device.folder / updateFileName;
}

void searchUpdatesOf(const std::filesystem::path& deviceFolder)
{
    const std::filesystem::path folder = deviceFolder / updateFileName;
    // The folder is added only once, however often the game starts anew in one run.
    if (std::ranges::count(resources().folders(), folder) == 0)
        resources().addInFront(folder);
}

void takeUpUpdate()
{
    const Device& device = session().device;
    searchUpdatesOf(device.folder);
    if (const std::string app = device.bridge.getAppPackageBaseVersion(); !fitsTheApp(app)) {
        delUpdate();
        unzipResourcePackage(updateFolder());
        // Stored last: if the game ends before this, the stored version is still empty, fitsTheApp
        // says no at the next start, and all of it is done again.
        device.settings.set(keys::userDefaultVersion, app);
    }
    static std::string loaded; // as layouts and pictures, it outlasts the session
    // The exchange remembers the new version and gives back the former one, so the caches are
    // dropped only when the version has changed since the last call.
    if (const std::string now = packageVersionIn(updateFolder()); std::exchange(loaded, now) != now) {
        forgetLayouts();
        dropUnusedFigures();
        forgetPictures();
    }
}

void delUpdate()
{
    // First: what is left by a game that is ended meanwhile goes at its next start.
    session().device.settings.set(keys::userDefaultVersion, "");
    session().device.settings.set(keys::resourceUnzipedMark, false);
    std::error_code problem;
    std::filesystem::remove_all(updateFolder(), problem);
    if (problem)
        logWarning("the update can't be removed: ", problem.message());
}

void unzipResourcePackage(const std::filesystem::path& folder)
{
    const Device& device = session().device;
    if (!device.profile.RESOURCE_PACKAGE_VERSION)
        return;
    std::error_code ignored; // the phone then tells of its failure
    std::filesystem::create_directories(folder, ignored);
    // The mark takes the phone's own answer. After a failure it stays unset, and the next
    // takeUpUpdate starts over.
    device.settings.set(keys::resourceUnzipedMark, device.bridge.unzipResourcePackage(folder.string()));
}

std::string downloadUrlOf(std::string_view file)
{
    const Device& device = session().device;
    const std::string channel = device.bridge.getChannelMark();
    return concat(getDownloadUrl(device.profile, channel, device.bridge.getAppBundleIdentifierMark()), '/',
                  file);
}

// If the stored version is no number, nothing counts as newer. An offered one that can't be read
// counts as 0, so an error page isn't taken for an update.
bool isNewerVersion(std::string_view version)
{
    const auto stored = parseNumber(session().device.settings.get(keys::userDefaultVersion));
    return stored && numberOf(version) > *stored;
}

// The status isn't looked at here; callers test whether the JSON exists.
void checkWhite(Owner& owner, std::function<void(const Json&)> then)
{
    owner.get(loginServer().getCheckUrl(session().device.bridge.getAppPackageBaseVersion()),
              [then](const HttpReply& reply) { then(reply.json()); });
}

void checkUpdate(Owner& owner, std::function<void(const std::optional<std::string>&)> then)
{
    // `owner` is captured by reference for the second request, so it must still exist when the
    // first answer arrives.
    checkWhite(owner, [&owner, then](const Json& white) {
        if (!white.exists())
            return then(std::nullopt);
        const bool listed = white["ip"].toInt() == ON_WHITE_LIST;
        owner.get(downloadUrlOf(listed ? "versionWhite.txt" : "version.txt"), [then](const HttpReply& reply) {
            // Trimmed because the text becomes part of addresses and must equal the manifest's
            // version exactly, where a line break at the end would spoil both.
            then(reply.ok() ? std::optional(std::string(trim(reply.body))) : std::nullopt);
        });
    });
}
