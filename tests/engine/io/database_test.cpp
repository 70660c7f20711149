#include "engine/io/database.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sys/resource.h>

namespace fs = std::filesystem;

namespace {

class Databases : public testing::Test
{
protected:
    const TestFolder folder{"database"};
    const fs::path file = folder / "state.db";
};

int count(Database& database)
{
    return int(database.integer("SELECT count(*) FROM lord"));
}

} // namespace

TEST_F(Databases, ValuesComeBackAsTheyWentIn)
{
    const auto db = Database::open(":memory:");
    ASSERT_TRUE(db->run("CREATE TABLE lord (id, name, share, mark, gone)"));
    const std::string name = "x'); DROP TABLE lord; --\0end";
    ASSERT_TRUE(db->run("INSERT INTO lord VALUES (?, ?, ?, ?, ?)", 1LL << 60, name, 0.25,
                        DbBytes{{"\0\1", 2}}, std::optional<int>()));
    ASSERT_TRUE(db->run("INSERT INTO lord VALUES (2, ?, 0, 0, 0)", std::string_view()));
    int rows = 0;
    for (const DbRow& row : db->query("SELECT * FROM lord ORDER BY id DESC")) {
        if (++rows == 1) {
            EXPECT_EQ(row.integer(0), 1LL << 60);
            EXPECT_EQ(row.text(1), name);
            EXPECT_EQ(row.number(2), 0.25);
            EXPECT_EQ(row.text(3), std::string_view("\0\1", 2));
            EXPECT_TRUE(row.isNull(4));
        } else {
            EXPECT_FALSE(row.isNull(1));
        }
        // The same query within itself has a place of its own.
        for (const DbRow& inner : db->query("SELECT * FROM lord ORDER BY id DESC"))
            EXPECT_GT(inner.integer(0), 0);
    }
    EXPECT_EQ(rows, 2);
}

TEST_F(Databases, ATransactionIsAllOrNothing)
{
    const auto db = Database::open(file);
    ASSERT_TRUE(db->run("CREATE TABLE lord (id INTEGER PRIMARY KEY)"));
    {
        DbTransaction save(*db);
        db->run("INSERT INTO lord VALUES (1)");
        EXPECT_FALSE(db->run("INSERT INTO lord VALUES (1)"));
        db->run("INSERT INTO lord VALUES (2)");
        EXPECT_FALSE(save.commit());
        EXPECT_NE(db->problem().find("UNIQUE"), std::string::npos);
    }
    EXPECT_EQ(count(*db), 0);
    {
        DbTransaction save(*db);
        db->run("INSERT INTO lord VALUES (1)");
        {
            DbTransaction part(*db);
            db->run("INSERT INTO lord VALUES (2)");
            EXPECT_FALSE(db->run("INSERT INTO lord VALUES (1)"));
        }
        EXPECT_TRUE(save.commit()) << "only that part is taken back";
    }
    EXPECT_EQ(count(*Database::open(file)), 1);
}

TEST_F(Databases, ADamagedFileIsSetAsideAndReported)
{
    std::ofstream(file) << "This was a database once, before the disk lost interest in it.";
    std::string problem;
    EXPECT_FALSE(Database::open(file, &problem));
    EXPECT_NE(problem.find("state.db: file is not a database"), problem.npos) << problem;

    const auto db = Database::openOrBeginAnew(file, &problem);
    ASSERT_TRUE(db);
    EXPECT_NE(problem.find("kept as"), problem.npos) << problem;
    EXPECT_TRUE(db->run("CREATE TABLE lord (id)"));
    int kept = 0;
    for (const auto& entry : fs::directory_iterator(folder))
        kept += entry.path().string().find("damaged") != std::string::npos;
    EXPECT_EQ(kept, 1);

    EXPECT_FALSE(Database::openOrBeginAnew(file / "no folder" / "state.db", &problem));
}

TEST_F(Databases, AHealthyFileThatCannotBeOpenedNowIsLeftAlone)
{
    ASSERT_TRUE(Database::open(file)->run("CREATE TABLE lord (id)"));
    const fs::path obstacle = file.string() + "-wal";
    fs::create_directory(obstacle);
    std::string problem;
    EXPECT_FALSE(Database::openOrBeginAnew(file, &problem));
    EXPECT_NE(problem.find("unable to open"), problem.npos) << problem;
    fs::remove(obstacle);
    EXPECT_EQ(count(*Database::openOrBeginAnew(file)), 0) << "its table is still there";

    const fs::path empty = folder / "empty.db"; // as a full disk leaves a new one
    std::ofstream(empty) << "";
    fs::create_directory(empty.string() + "-wal");
    EXPECT_FALSE(Database::openOrBeginAnew(empty));
    EXPECT_TRUE(fs::exists(empty));
}

TEST_F(Databases, ADiskWithoutRoomForTheLogIsCalledFull)
{
    ASSERT_TRUE(Database::open(file)->run("CREATE TABLE lord (id)"));
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &usual), 0);
    const rlimit full{.rlim_cur = 16 * 1024, .rlim_max = usual.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &full), 0);
    std::string problem;
    EXPECT_FALSE(Database::open(file, &problem));
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_NE(problem.find("disk is full"), problem.npos) << problem;
}
