/*
 * Exercises Settings, which keeps its values in settings.db and the key to its passwords in
 * settings.key. Most tests write through one Settings, let it go and read through a fresh one on
 * the same folder, so that the answers come from disk and not from memory. Others damage the key
 * or the database, start from an older table, or kill a process while it writes. What goes wrong
 * at opening is reported in the string handed to the constructor.
 */
#include "data/settings_keys.hpp"
#include "engine/io/files.hpp"
#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// googletest builds a new fixture for each test, so problem starts out empty and no Settings is
// carried over.
class SettingsFile : public testing::Test
{
protected:
    // Whether any file of the folder holds the text in the clear.
    [[nodiscard]] bool onDisk(std::string_view text) const
    {
        // Looks beyond settings.db because SQLite can keep recent writes in a journal beside the
        // database. The contents are used unchecked, so the folder may hold nothing but readable
        // files.
        for (const auto& entry : fs::directory_iterator(folder))
            if (readFile(entry)->find(text) != std::string::npos)
                return true;
        return false;
    }

    const TestFolder folder{"settings"};
    std::string problem;
};

} // namespace

TEST_F(SettingsFile, SettingsLastAndFollowTheirAccount)
{
    {
        Settings settings(folder, &problem);
        EXPECT_TRUE(settings.get(keys::userMic)); // the default
        settings.set(keys::userSID, "12");
        // The quote would end a string literal if the name were pasted into SQL text; the reads
        // below show that it is handled as plain data.
        settings.set(keys::userAccount, "x'; DROP TABLE setting; --");
        settings.set(keys::userMic, false);
        // The second argument picks an entry under the key: 7 holds 2, while 8 still reads as 0
        // below.
        settings.set(keys::userNewTask, 7, 2);
        settings.set(keys::buttonFirstClickMark, keys::firstBuildingQueueUse, 2);
        settings.set(keys::QUICKTROOPS, R"({"1":{"101":50}})");
    }
    Settings settings(folder, &problem);
    EXPECT_FALSE(settings.get(keys::userMic));
    EXPECT_EQ(settings.get(keys::userNewTask, 7), 2);
    EXPECT_EQ(settings.get(keys::userNewTask, 8), 0);
    EXPECT_EQ(settings.get(keys::buttonFirstClickMark, "firstBuildingQueueUse"), 2);
    EXPECT_EQ(settings.getJson(keys::QUICKTROOPS)["1"]["101"].toInt(), 50);
    // The account decides which values are seen: under the new name userMic is back at its default
    // and QUICKTROOPS doesn't exist.
    settings.set(keys::userAccount, "somebody else");
    EXPECT_TRUE(settings.get(keys::userMic));
    EXPECT_FALSE(settings.getJson(keys::QUICKTROOPS).exists());
    EXPECT_EQ(problem, "");
}

TEST_F(SettingsFile, SecretsAreReadableOnlyWithThisDevicesKey)
{
    {
        Settings settings(folder, &problem);
        settings.set(keys::userPassword, "correct horse");
        // Without this the password might not have been written yet, and the search of the files
        // would prove nothing.
        settings.flush();
        EXPECT_FALSE(onDisk("correct horse"));
    }
    EXPECT_EQ(fs::status(folder / "settings.key").permissions(),
              fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(Settings(folder, &problem).get(keys::userPassword), "correct horse");
    fs::remove(folder / "settings.key");
    EXPECT_EQ(Settings(folder, &problem).get(keys::userPassword), "");
}

TEST_F(SettingsFile, ADamagedKeyIsSetAsideAndOpensThePasswordsOnceItIsMended)
{
    const ExpectedLog anew("it is kept as");
    Settings(folder, &problem).set(keys::userPassword, "correct horse");
    const std::string key = readFile(folder / "settings.key").value();
    // One byte too many is enough to make the key unusable, while its first key.size() bytes stay
    // intact for the mending below.
    ASSERT_TRUE(writeFile(folder / "settings.key", key + '\n'));
    EXPECT_EQ(Settings(folder, &problem).get(keys::userPassword), "");
    // The assignment yields problem itself, so it is cleared of the last opening's report before
    // its address is passed on.
    EXPECT_EQ(Settings(folder, &(problem = "")).get(keys::userPassword), "");
    EXPECT_EQ(problem, "") << "the new key lasts";
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().string().find("settings.key.damaged-") != std::string::npos) {
            // Cuts off the extra byte again. The password was not set anew in between, so what is
            // stored still needs the first key.
            ASSERT_TRUE(writeFile(folder / "settings.key", readFile(entry)->substr(0, key.size())));
        }
    EXPECT_EQ(Settings(folder, &problem).get(keys::userPassword), "correct horse");
}

TEST_F(SettingsFile, AnOldFileKeepsItsValuesAndLosesItsPlainPasswords)
{
    {
        const auto old = Database::open(folder / "settings.db");
        old->run("CREATE TABLE setting (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
        old->run("INSERT INTO setting VALUES ('userPassword', 'correct horse'), ('curLanguage', 'de'),"
                 " ('userHistoryAccounts', '[{\"account\":\"a\",\"pwd\":\"battery\"}]')");
    }
    // The first start meets the old table and the second meets what the first made of it, so a
    // conversion that loses values or can't be followed by another start shows up.
    for (int start = 0; start < 2; ++start) {
        Settings settings(folder, &problem);
        EXPECT_EQ(settings.get(keys::userPassword), "correct horse");
        EXPECT_EQ(settings.getJson(keys::userHistoryAccounts).at(0)["pwd"].toText(), "battery");
        EXPECT_EQ(settings.get(keys::curLanguage), "de");
    }
    // SQLite may leave deleted text in unused pages, so reading the values back would not show
    // that the plain passwords are gone; the raw bytes have to be searched.
    EXPECT_FALSE(onDisk("correct horse"));
    EXPECT_FALSE(onDisk("battery"));
}

TEST_F(SettingsFile, ADamagedFileIsSetAsideAndTheGameGoesOn)
{
    const ExpectedLog anew("The settings begin anew");
    const ExpectedLog noKey("Passwords will be asked for again");
    ASSERT_TRUE(writeFile(folder / "settings.db", std::string(5000, '?')));
    {
        Settings settings(folder, &problem);
        EXPECT_NE(problem.find("it is kept as"), problem.npos) << problem;
        settings.set(keys::curLanguage, "de");
    }
    EXPECT_EQ(Settings(folder, &problem).get(keys::curLanguage), "de");

    // /dev/null is no directory, so nothing can be created below it. The values then last as long
    // as the object does.
    Settings unsaved("/dev/null/nowhere", &problem);
    unsaved.set(keys::curLanguage, "fr");
    EXPECT_EQ(unsaved.get(keys::curLanguage), "fr");
}

// Run with --gtest_repeat for more: each round kills 25 writers at any moment of their work.
TEST_F(SettingsFile, WhatWasFlushedSurvivesAKill)
{
    // The highest number known to be on disk, carried from round to round. The next writer goes on
    // from it, so the numbers keep rising.
    std::int64_t flushed = 0;
    for (int round = 0; round < 25; ++round) {
        // The writer sends a number through the pipe after its flush, so whatever arrives here
        // must survive the kill.
        int channel[2];
        ASSERT_EQ(pipe(channel), 0);
        const pid_t writer = fork();
        if (writer == 0) {
            Settings settings(folder, &problem);
            for (std::int64_t power = flushed + 1;; ++power) {
                // Stays pending until the next line flushes, so both values must reach the disk
                // together or not at all.
                settings.set(keys::userPassword, concat(power));
                settings.set(keys::userAttack, power); // flushes both
                if (write(channel[1], &power, sizeof power) != sizeof power)
                    _exit(1);
            }
        }
        // While this process held a writing end of its own, the last read below would wait forever
        // instead of meeting the end of the pipe.
        close(channel[1]);
        std::int64_t power = 0;
        ASSERT_EQ(read(channel[0], &power, sizeof power), ssize_t(sizeof power)); // it is at work
        // Waits from 0 microseconds in the first round up to 9600 in the last, so that the kills
        // fall at different points of the work.
        usleep(useconds_t(400 * round));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        // What was sent before the kill is still in the pipe. The loop begins with the number read
        // above and keeps the last complete one.
        do
            flushed = power;
        while (read(channel[0], &power, sizeof power) == sizeof power);
        close(channel[0]);

        const Settings settings(folder, &problem);
        const std::int64_t found = settings.get(keys::userAttack);
        // The kill may fall between the flush and the report. If 40 was the last number to arrive,
        // the file may hold 40 or 41.
        ASSERT_GE(found, flushed);
        ASSERT_LE(found, flushed + 1);
        ASSERT_EQ(settings.get(keys::userPassword), concat(found));
        ASSERT_EQ(problem, "");
    }
}
