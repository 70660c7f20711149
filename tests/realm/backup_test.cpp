#include "realm/backup.hpp"

#include "engine/io/database.hpp"
#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

class SaveBackup : public testing::Test
{
protected:
    // One run of a realm, which adds a row. Returns how many there are then.
    std::int64_t run()
    {
        rescue_ = realm::prepareSave(save_);
        const auto db = Database::open(save_);
        db->run("CREATE TABLE IF NOT EXISTS run (filling BLOB)");
        const realm::Backup backup(save_);
        db->run("INSERT INTO run VALUES (zeroblob(20000))");
        return db->query("SELECT count(*) FROM run").first()->integer(0);
    }

    const TestFolder folder_{"backup"};
    const fs::path save_ = folder_ / "realm.db";
    std::optional<realm::Rescue> rescue_;
};

TEST_F(SaveBackup, TakesThePlaceOfADamagedSave)
{
    std::int64_t runs = run();
    EXPECT_FALSE(rescue_);
    const std::string whole = readFile(save_).value();
    for (const std::string& damaged :
         {std::string(5000, '?'), whole.substr(0, whole.size() / 2), std::string()}) {
        ASSERT_TRUE(writeFile(save_, damaged));
        EXPECT_EQ(run(), ++runs) << damaged.size();
        ASSERT_TRUE(rescue_ && rescue_->copiedAt);
        EXPECT_EQ(readFile(rescue_->keptAs), damaged);
    }
}

TEST_F(SaveBackup, WithoutAGoodCopyTheRealmBeginsAnew)
{
    run();
    for (const char* file : {"realm.db", "realm.db.good"})
        ASSERT_TRUE(writeFile(folder_ / file, std::string(5000, '?')));
    EXPECT_EQ(run(), 1);
    ASSERT_TRUE(rescue_);
    EXPECT_FALSE(rescue_->copiedAt);
}

TEST_F(SaveBackup, OfARemovedSaveIsKeptButNotUsed)
{
    run();
    const auto copy = readFile(folder_ / "realm.db.good");
    fs::remove(save_);
    EXPECT_EQ(run(), 1);
    EXPECT_FALSE(rescue_);
    EXPECT_EQ(readFile(folder_ / "realm.db.before"), copy);
}

TEST_F(SaveBackup, AndTheSaveAreForTheirOwnerAlone)
{
    for (const char* save : {"new", "of an older version"}) {
        const Scoped lock = lockFile(folder_ / "realm.db.lock"); // as the server that runs it
        run();
        for (const auto& file : fs::directory_iterator(folder_))
            EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write)
                << save << file;
        fs::permissions(save_, fs::perms::others_read, fs::perm_options::add);
    }
}

} // namespace
