// Before the login screen of a phone: what the login server has to say of this app, and then the update that
// the download server holds for the version in use.
#include "data/number_text.hpp"
#include "data/profile.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "engine/io/files.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/build.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "start/update_package.hpp"
#include "start/updates.hpp"

namespace {

constexpr Seconds BEGIN_AFTER(0.5), ASK_AGAIN_AFTER(1), COMPLAIN_AFTER(2);
constexpr std::int64_t KILOBYTE = 1024;

enum StoreNews // `type`
{
    NOTICE = 1,
    UPDATE_REQUIRED = 2,
    UPDATE_OFFERED = 3
};

struct Way // a button of the info panel
{
    std::string_view caption{};
    std::function<void()> go{};
};

// Works as a chain in which each answer starts the next step: askLoginServer, askForVersion,
// offerPackage, fetchDeletions, download, install. A failed link leads back to askLoginServer, a
// package that doesn't fit leads to refuse, and openLogin leaves the chain. Addresses are built
// from remote_, so askForVersion sets it before it asks for a file.
class UpdateLayer : public Screen
{
public:
    UpdateLayer() : Screen("updateLayer")
    {
        setText("Text_jiangli", tr("LABEL", tr("UPDATELAYER_REWARD")));
        after(BEGIN_AFTER, [this] { askLoginServer(); });
    }

private:
    [[nodiscard]] static std::string storedVersion()
    {
        return session().device.settings.get(keys::userDefaultVersion);
    }
    [[nodiscard]] static std::filesystem::path packageFile()
    {
        return session().device.folder / "update.zip";
    }
    // The path names both versions, since a package leads from one to the other: with "1.2" stored
    // and "1.3" offered, update.zip is looked for under "1.3/1.2/update.zip".
    [[nodiscard]] std::string urlOf(std::string_view file) const
    {
        return downloadUrlOf(concat(remote_, '/', storedVersion(), '/', file));
    }

    void showOnly(std::string_view shown)
    {
        for (const std::string_view panel : {"msgBox", "fbg", "Image_2"})
            setShown(panel, panel == shown);
    }

    // Without a `second.go` there is one button, and without awards the reward panel is hidden.
    void offer(std::string_view text, const Way& first, const Way& second = {}, std::int64_t awards = 0)
    {
        showOnly("fbg");
        setText("Text_Info", text);
        setShown("Panel_reward", awards > 0);
        setText("Text_v", awards);
        setText("Button_OK", tr(first.caption));
        onClick("Button_OK", first.go);
        setShown("Button_Enter", bool(second.go));
        if (second.go) {
            setText("Button_Enter", tr(second.caption));
            onClick("Button_Enter", second.go);
        }
    }

    // --- The app ---

    void askLoginServer()
    {
        showOnly("msgBox");
        // Without a reply the question is repeated every second, with no limit. A reply that has
        // no news, or whose `rs` is zero, leads on to the package.
        checkWhite(*this, [this](const Json& reply) {
            if (!reply.exists())
                after(ASK_AGAIN_AFTER, [this] { askLoginServer(); });
            else if (reply["rs"].toInt() != 0 && reply.has("cn"))
                showUpdateDialog(reply["cn"]);
            else
                askForVersion();
        });
    }

    // A required update has only the button to the store, so this panel offers no way on into the
    // game. A type that isn't known is shown like a notice, with a fixed text and no awards.
    void showUpdateDialog(const Json& news)
    {
        const auto goOn = [this] { askForVersion(); };
        // The link is taken out as text, because `news` is a reference into the reply and the
        // click comes after this call has returned.
        const Way toStore{"USE_UPDATA_"_key, [link = news["link"].toText()] { openAppstore(link); }};
        const std::string text = news["text"].toText(tr("USE_CURRENT_VERISIONS_NOT_USE"));
        const std::int64_t awards = news["awards"].toInt();
        switch (news["type"].toInt()) {
        case NOTICE:
            return offer(text, {"TID_COMMON_SURE"_key, goOn}, {}, awards);
        case UPDATE_REQUIRED:
            return offer(text, toStore, {}, awards);
        case UPDATE_OFFERED:
            return offer(text, toStore, {"TID_COMMON_CANCEL"_key, goOn}, awards);
        default:
            return offer(tr("USE_CURRENT_VERISIONS_NOT_USE"), {"TID_COMMON_SURE"_key, goOn});
        }
    }

    static void openAppstore(const std::string& link)
    {
        if (!session().device.bridge.openAppStore(link))
            showTips(tr("UPDATE_NO_STORE"));
    }

    // --- The package ---

    void askForVersion()
    {
        if (!session().device.profile.OPEN_ONLINE_UPDATE()) // without a key no package can be trusted
            return openLogin();
        showOnly("msgBox");
        // Nothing means that a request failed, which is tried again. A version that isn't newer
        // means that there is nothing to do, and the login screen opens.
        checkUpdate(*this, [this](const std::optional<std::string>& remote) {
            if (!remote)
                return failSoon();
            setText("Text_Ver", "Ver. " + storedVersion());
            if (!isNewerVersion(*remote))
                return openLogin();
            remote_ = *remote;
            session().device.settings.set(keys::updateZipUrl, urlOf("update.zip"));
            get(urlOf("updatesize.txt"), [this](const HttpReply& size) { offerPackage(size); });
        });
    }

    void offerPackage(const HttpReply& reply)
    {
        if (!reply.ok())
            return failSoon();
        // A size that can't be read becomes 0 and is refused below. Large ones are cut to 1e15
        // before the cast, because converting a double that doesn't fit into an int64 is
        // undefined.
        const auto size = std::int64_t(std::min(parseNumber(trim(reply.body)).value_or(0), 1e15));
        if (size <= 0)
            return refuse("it has no size");
        // This size is only shown: 500 bytes would give 0 and are told as 1, and 1536 are told as
        // 1 as well. What limits the download is the size in the manifest.
        offer(tr("USE_UPDATA_PACKAGE_BIG", std::max<std::int64_t>(size / KILOBYTE, 1)),
              {"USE_UPDATA_"_key, [this] { fetchDeletions(); }});
    }

    void fetchDeletions()
    {
        showOnly("Image_2");
        setText("Text_Update", tr("USE_CONNECT_UPDATA_SERVER"));
        the<Bar>("LoadingBar_Update").setPercent(0);
        get(urlOf("del.txt"), [this](const HttpReply& deletions) {
            if (!deletions.ok())
                return NetError();
            // Kept as it came. Only installUpdate compares it with the hash in the manifest.
            package_.deletions = deletions.body;
            get(urlOf("manifest.txt"), [this](const HttpReply& manifest) { download(manifest); });
        });
    }

    void download(const HttpReply& signedManifest)
    {
        // Only status 0 counts as a lost link here. The body of a 404 goes to readManifest like
        // any other, and without the signature it ends in refuse.
        if (signedManifest.status == 0)
            return failSoon();
        const auto manifest = readManifest(signedManifest.body, session().device.profile.updateKey);
        if (!manifest)
            return refuse("it isn't signed by this build's key");
        if (manifest->edition != editionOf(session().device.profile, session().device.bridge))
            return refuse("it was signed for another edition");
        // Versions are compared as text here, so "1.2" and "1.20" differ, although isNewerVersion
        // takes them for the same number. This keeps a signed package for one step from being used
        // for another.
        if (manifest->from != storedVersion() || manifest->to != remote_)
            return refuse("it was signed for other versions");
        // Set before the download begins, because showProgress measures against its size.
        package_.manifest = *manifest;
        download_ = keep(session().device.network.download(
            urlOf("update.zip"), packageFile(),
            [this](std::int64_t received, std::int64_t) { showProgress(received); },
            [this](const HttpReply& reply) { reply.ok() ? installSoon() : failSoon(); }));
    }

    void showProgress(std::int64_t received)
    {
        if (received > package_.manifest.size) { // it might go on until the device is full
            // Put off with a zero delay, since refuse stops the very download whose callback is
            // running here.
            next_ = after(0s, [this] { refuse("it is larger than was signed"); });
            return;
        }
        // Multiplied first, as these are whole numbers: 300 of 1200 bytes give 30000 / 1200 = 25,
        // while 300 / 1200 would already be 0. The lower bound of 1 avoids a division by zero when
        // a manifest states no size.
        const std::int64_t percent = 100 * received / std::max<std::int64_t>(package_.manifest.size, 1);
        setText("Text_Update", concat(tr("USE_UPDATA_IN"), ' ', percentText(percent)));
        the<Bar>("LoadingBar_Update").setPercent(float(percent));
    }

    // The full bar is seen first.
    void installSoon()
    {
        next_ = after(BEGIN_AFTER, [this] { install(); });
    }

    void install()
    {
        // A file that can't be read becomes an empty archive, which then fails the hash check and
        // is refused like any other wrong package.
        package_.archive = readFile(packageFile()).value_or("");
        const std::string problem = installUpdate(package_, updateFolder(), unzipResourcePackage);
        if (!problem.empty())
            return refuse(problem);
        dropDownload();
        // Stored only once the new folder is in place. If the game ends between the two, the
        // stored version and the one in the folder differ, and takeUpUpdate goes back to what the
        // app brought along.
        session().device.settings.set(keys::userDefaultVersion, remote_);
        backToLogin();
    }

    void dropDownload()
    {
        download_.stop();
        package_ = {};
        std::error_code ignored; // the next download takes its place
        std::filesystem::remove(packageFile(), ignored);
    }

    // Fetching it again may not help, so the version that is here stays playable.
    void refuse(std::string_view why)
    {
        logWarning("the update to ", remote_, " is refused: ", why);
        dropDownload();
        offer(tr("UPDATE_REFUSED"), {"UPDATE_AGAIN"_key, [this] { askLoginServer(); }},
              {"UPDATELAYER_ENTER"_key, [] { openLogin(); }});
    }

    // Leaves the failure readable for two seconds before NetError starts again from the login
    // server.
    void failSoon()
    {
        setText("Text_Update", tr("USE_CONNECT_UPDATA_SERVER_FAIL"));
        next_ = after(COMPLAIN_AFTER, [this] { NetError(); });
    }

    void NetError()
    {
        showTips(tr("USE_CONNECT_UPDATA_SERVER_FAIL"));
        askLoginServer();
    }

    std::string remote_; // the version that is offered
    // Filled in the order of the chain: first the deletions, then the manifest, and the archive
    // just before installing.
    UpdatePackage package_;
    Started download_;
    // The delayed step that is due: installing, refusing or complaining.
    Started next_;
};

} // namespace

void openUpdateLayer()
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<UpdateLayer>());
}
