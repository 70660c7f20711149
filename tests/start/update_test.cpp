/*
 * Plays app updates from end to end against a download server that lives in a test folder. The
 * fixture makes a signing key, gives the simulated phone a build that knows it, and starts the
 * game. A test then packs and signs the files folder for one step between two versions, restarts
 * the game and answers its questions. Afterwards it looks at the version in the settings and at
 * what resources() returns, where the price in const.json tells which files are in force.
 */
#include "data/settings_keys.hpp"
#include "engine/draw/textures.hpp"
#include "start/update_package.hpp"
#include "start/updates.hpp"
#include "tests/expected_log.hpp"
#include "tests/play/game.hpp"
#include "tests/play/phone.hpp"

#include <csignal>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view OLD_PRICE = "1281:250", NEW_PRICE = "1281:175";

// The old text must occur: otherwise find gives npos and replace throws std::out_of_range. Only
// the first occurrence is changed.
void replaceIn(std::string& text, std::string_view old, std::string_view now)
{
    text.replace(text.find(old), old.size(), now);
}

// A phone of version 2.9 whose build has a key, and a download server that serves a folder.
class Update : public testing::Test
{
protected:
    void SetUp() override
    {
        run("tools/makeupdate $F/key.pem > $F/profile");
        const std::string key = Json::parse('{' + read("profile") + '}').value()["updateKey"].toText();
        // Set before the game is made, so that the build it starts from has the key. The key is
        // captured by value because the callback outlives SetUp.
        phone_.edition = [key](BuildProfile& build) {
            build.updateKey = key;
            build.downUrl = "http://127.0.0.1:4100";
        };
        write("server/version.txt", "2.9\n");
        std::string constants = resources().read("config/const.json").value();
        replaceIn(constants, OLD_PRICE, NEW_PRICE);
        write("files/config/const.json", constants);
        game_.emplace();
        server_ = game_->network().serve(
            "127.0.0.1:4100", {.get =
                                   [this](std::string_view file) {
                                       // The target brings its own leading slash, so it is joined
                                       // as text: with the path operator an absolute right side
                                       // would replace the folder.
                                       const auto content = readFile(folder_ / concat("server", file));
                                       return HttpReply{content ? 200 : 404, content.value_or("")};
                                   },
                               .accept = {}});
    }

    // $F is the test's folder, $E the build's edition.
    void run(std::string_view command) const
    {
        // The variables are set in the same shell as the command. The tool's path is relative, so
        // the tests must run from the folder that holds tools. A failed ASSERT leaves only this
        // method, not the test.
        const std::string set = concat("F='", (folder_ / "").string(), "'; E=127.0.0.1:4100; ");
        ASSERT_EQ(std::system((set + std::string(command)).c_str()), 0) << command;
    }
    [[nodiscard]] std::string read(std::string_view file) const
    {
        return readFile(folder_ / file).value_or("");
    }
    void write(std::string_view file, std::string_view text) const
    {
        ASSERT_TRUE(writeFile(folder_ / file, text));
    }

    void publish(std::string_view from, std::string_view to, std::string_view gone = "") const
    {
        // For publish("2.9", "2.95") the package lands in server/2.95/2.9. The last argument goes
        // unquoted to the shell, which splits it into the words of the delete list.
        run(concat("tools/makeupdate $F/key.pem $E ", from, ' ', to, " $F/files $F/server ", gone));
        write("server/version.txt", to);
    }
    void install()
    {
        game_->restart();
        game_->tapThrough({"Button_OK"});
        game_->wait("Button_fastRegister");
    }
    [[nodiscard]] std::string version()
    {
        return game_->session().device.settings.get(keys::userDefaultVersion);
    }
    [[nodiscard]] static bool hasNewPrice()
    {
        return resources().read("config/const.json")->find(NEW_PRICE) != std::string::npos;
    }

    // The login server says this of the app.
    void announce(std::string reply)
    {
        // The game's usual handlers are copied into the new ones, so just the version question of
        // a 2.9 app gets the given reply.
        const ServerHandlers realm = game_->world().handlers();
        login_ = game_->network().serve(
            "127.0.0.1:4000", {.get =
                                   [realm, reply](std::string_view target) {
                                       return target.starts_with("/g-uc/getVersion?zox=simulated&ver=2.9")
                                                  ? HttpReply{200, reply}
                                                  : realm.get(target);
                                   },
                               .accept = realm.accept});
    }

    // Members are destroyed in reverse order: the two servers before the game whose network they
    // were registered with, and the folder last, since the download handler reads from it.
    const TestFolder folder_{"update"};
    PlaysOnPhone phone_{Platform::Android};
    std::optional<Game> game_;
    Scoped server_;
    Scoped login_;
};

TEST_F(Update, TheGameRestartsIntoNewPricesTextsLayoutsAndPictures)
{
    game_->enterCity();
    EXPECT_FALSE(textures().has("novelty"));
    write("files/text/en/novelty.txt", "NOVELTY = Cheaper builders\n");
    std::string layout = resources().read("layout/start/loginScene.layout").value();
    replaceIn(layout, "</layout>", R"(<text name="Text_novelty" text="NOVELTY"/></layout>)");
    write("files/layout/start/loginScene.layout", layout);
    write("files/art/novelty.png", resources().read("icon.png").value());
    publish("2.9", "2.95");

    game_->restart();
    game_->wait("Button_OK");
    EXPECT_TRUE(
        game_->says(concat("An update of ", read("server/2.95/2.9/update.zip").size() / 1024, " KB")));
    game_->tapThrough({"Button_OK"});
    game_->wait("Button_begin");
    EXPECT_EQ(game_->text("Text_ver"), "Ver 2.95");
    EXPECT_EQ(game_->text("Text_novelty"), "Cheaper builders");
    EXPECT_TRUE(textures().has("novelty"));

    game_->comeBack();
    game_->tapThrough({"Button_buildingQueueSecond"});
    EXPECT_EQ(game_->text("Text_cost"), "175");
}

TEST_F(Update, ALaterOneKeepsWhatItsListDoesNotName)
{
    write("files/a.txt", "a");
    write("files/b.txt", "b");
    publish("2.9", "3");
    install();
    // The next package holds just c.txt and a delete list. The new price must then survive from
    // version 3, as const.json is in neither.
    fs::remove_all(folder_ / "files");
    write("files/c.txt", "c");
    // The shell turns '' into an empty word, so the list also has an empty name between the two
    // files, which must not delete anything else.
    publish("3", "4", "a.txt '' b.txt");
    install();
    EXPECT_TRUE(hasNewPrice() && resources().find("c.txt"));
    EXPECT_FALSE(resources().find("a.txt") || resources().find("b.txt"));

    publish("4", "5", "del_all");
    install();
    EXPECT_FALSE(hasNewPrice());
    EXPECT_EQ(version(), "5");
}

TEST_F(Update, ABadPackageChangesNothingAndTheOldVersionStarts)
{
    // Packs anew by a line of Python, and signs that with the right key.
    const auto signedPackage = [](std::string_view line) {
        // The archive is closed before signing, so the manifest fits its final bytes and the
        // refusal has to come from the checks on the entries. Inside the double quotes the shell
        // still fills in $P, $F and $E.
        return concat(
            R"(python3 -Bc "import runpy, zipfile, pathlib; z = zipfile.ZipFile('$P/update.zip', 'a', 8); )",
            line,
            "; z.close(); runpy.run_path('tools/makeupdate')['write_manifest']"
            "('$F/key.pem', '$E', '2.9', '3', pathlib.Path('$P'))\"");
    };
    // Pairs a shell command that damages the package in $P with the text expected in the log. The
    // last two forge sizes in the archive's directory: a one-byte entry claims 1 << 30 bytes, and
    // one of 100,000 bytes claims 10.
    const std::pair<std::string, std::string> cases[] = {
        {"rm $P/manifest.txt", "isn't signed"},
        {"tools/makeupdate $F/other.pem >/dev/null; tools/makeupdate $F/other.pem $E 2.9 3 $F/files $F/server",
         "isn't signed"},
        {"tools/makeupdate $F/key.pem other 2.9 3 $F/files $F/server", "another edition"},
        {"tools/makeupdate $F/key.pem $E 1 3 $F/files $F/server; cp $F/server/3/1/* $P", "other versions"},
        {"truncate -s -40 $P/update.zip", "isn't the package"},
        {"truncate -s +4000 $P/update.zip", ""},
        {"printf del_all > $P/del.txt", "isn't the delete list"},
        {"tools/makeupdate $F/key.pem $E 2.9 3 $F/files $F/server ../settings.db", "delete list leaves"},
        {signedPackage("z.writestr('../escaped', 'x')"), "a file leaves"},
        {signedPackage("z.writestr('huge', 'x'); z.getinfo('huge').file_size = 1 << 30"), "too large"},
        {signedPackage("z.writestr('liar', 'x' * 100000); z.getinfo('liar').file_size = 10"),
         "as large as it says"}};
    for (const auto& [damage, reason] : cases) {
        SCOPED_TRACE(damage);
        const ExpectedLog refusal(reason.empty() ? "is refused" : reason);
        publish("2.9", "3");
        run("P=$F/server/3/2.9; " + damage);
        game_->restart();
        game_->tapThrough({"Button_OK", "Button_Enter"});
        game_->wait("Button_fastRegister");
        EXPECT_EQ(version(), "2.9");
        EXPECT_FALSE(hasNewPrice());
        EXPECT_FALSE(fs::exists(updateFolder().parent_path() / "escaped"));
    }
}

TEST_F(Update, AKillLeavesAWholeVersion)
{
    publish("2.9", "3");
    install();
    publish("3", "4", "del_all");
    const UpdatePackage package{
        readManifest(read("server/4/3/manifest.txt"), session().device.profile.updateKey).value(),
        read("server/4/3/update.zip"), "del_all"};
    // SIGKILL can't be caught, so no destructor or cleanup runs and the half-made draft stays on
    // disk.
    const auto dieHalfway = [](const fs::path& draft) {
        static_cast<void>(writeFile(draft / "half.txt", ""));
        std::raise(SIGKILL);
    };
    // EXPECT_EXIT runs the install in a child process. Its death leaves this process alive, but
    // what it wrote to disk is there for the restart below.
    EXPECT_EXIT(static_cast<void>(installUpdate(package, updateFolder(), dieHalfway)),
                testing::KilledBySignal(SIGKILL), "");
    game_->restart();
    EXPECT_EQ(version(), "3");
    EXPECT_TRUE(hasNewPrice());
    install();
    EXPECT_EQ(version(), "4");
    EXPECT_FALSE(resources().find("half.txt"));

    // As if it had come between the swap and the note of the version.
    session().device.settings.set(keys::userDefaultVersion, "3");
    // The folder now holds version 4 while the settings say 3. On such a mismatch the downloads
    // are dropped and the app's own 2.9 runs.
    game_->restart();
    EXPECT_EQ(version(), "2.9");
    EXPECT_FALSE(hasNewPrice());
}

TEST_F(Update, WhatOneHasDamagedCanBeRepairedWhereItIsTold)
{
    const ExpectedLog failed("loading failed at const.json"), damaged("config/const.json: ");
    // Correctly packed and signed, so it installs; the broken JSON shows up only when the game
    // loads it.
    write("files/config/const.json", "[{");
    publish("2.9", "3");
    install();
    game_->tapThrough({"Button_fastRegister", "Button_begin", "c2", "enterGame", "btn_ok"});
    game_->waitUntil([&] { return version() == "2.9"; });
    EXPECT_TRUE(resources().read("config/const.json")->find(OLD_PRICE) != std::string::npos);
}

TEST_F(Update, ANewerAppDropsTheDownloads)
{
    publish("2.9", "3");
    install();
    phone_.answers["onGetVersionName"] = "3.5";
    game_->restart();
    game_->wait("Button_fastRegister");
    EXPECT_EQ(version(), "3.5");
    EXPECT_FALSE(hasNewPrice());
}

TEST_F(Update, TheLoginServerMayBarTheWayOrListAPhone)
{
    announce(
        R"({"rs": 1, "ip": 0, "cn": {"type": 2, "text": "Get 3.0", "awards": 50, "link": "file:///bin/sh"}})");
    game_->tapThrough({"Button_OK"});
    EXPECT_TRUE(game_->says("Get 3.0") && game_->says("store can't be opened"));
    EXPECT_EQ(game_->text("Text_v"), "50");
    EXPECT_FALSE(game_->shows("Button_Enter"));

    // Version 3 is packed, but the version file goes back to 2.9. The offer then depends on the
    // reply, where ip is 1 instead of 0.
    publish("2.9", "3");
    write("server/version.txt", "2.9");
    login_.reset();
    announce(R"({"rs": 1, "ip": 1, "cn": {"type": 3, "text": "Get 3.0"}})");
    game_->restart();
    game_->tapThrough({"Button_Enter"});
    EXPECT_TRUE(game_->says("An update of"));
}

TEST_F(Update, ABuildWithoutAKeyHearsOfTheStoreButTakesNoPackage)
{
    // The capture copies the current callback before the assignment replaces it, so the new one
    // can call SetUp's and then clear the key.
    phone_.edition = [signedBuild = phone_.edition](BuildProfile& build) {
        signedBuild(build);
        build.updateKey.clear();
    };
    publish("2.9", "3");
    announce(R"({"rs": 1, "ip": 0, "cn": {"type": 1, "text": "Soon in your store"}})");
    game_->restart();
    game_->wait("Button_OK");
    EXPECT_TRUE(game_->says("Soon in your store"));
    game_->tapThrough({"Button_OK"});
    game_->wait("Button_fastRegister");
}

TEST_F(Update, ItWaitsForTheDownloadServerAndAReconnectLooksAgain)
{
    fs::remove(folder_ / "server/version.txt");
    game_->waitUntil([&] { return game_->says("Can't reach the update server"); });
    write("server/version.txt", "2.9");
    game_->enterCity();
    const auto reconnect = [&] {
        game_->killRealm();
        game_->startRealm();
        game_->tapThrough({"btn_ok"});
    };
    reconnect();
    game_->wait("buildBtn/Button_open");

    fs::remove(folder_ / "server/version.txt");
    reconnect();
    // Published only after the reconnect has run into the missing file, so the offer shows that
    // the game asked again.
    publish("2.9", "3");
    game_->tapThrough({"btn_ok"}); // the question is back
    game_->waitUntil([&] { return game_->says("An update of"); });
}

} // namespace
