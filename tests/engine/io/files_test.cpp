#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <fstream>

namespace fs = std::filesystem;

namespace {

class Files : public testing::Test
{
protected:
    const TestFolder folder{"files"};
};

} // namespace

TEST_F(Files, AFileIsReplacedWholeAndLeavesNothingBeside)
{
    const fs::path file = folder / "new" / "state";
    ASSERT_TRUE(writeFile(file, std::string(100'000, 'a')));
    ASSERT_TRUE(writeFile(file, std::string_view("b\0c", 3), FileAccess::OwnerOnly));
    EXPECT_EQ(readFile(file), std::string("b\0c", 3));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1);
}

TEST_F(Files, FailuresNameTheFileAndTheReason)
{
    std::string problem;
    EXPECT_FALSE(readFile(folder / "absent", &problem));
    EXPECT_NE(problem.find("absent: No such file"), problem.npos) << problem;
    ASSERT_TRUE(writeFile(folder / "file", "kept"));
    EXPECT_FALSE(writeFile(folder / "file" / "inside a file", "x", FileAccess::Everybody, &problem));
    EXPECT_FALSE(writeFile(folder, "x", FileAccess::Everybody, &problem));
    EXPECT_NE(problem.find("irectory"), problem.npos) << problem;
    EXPECT_EQ(readFile(folder / "file"), "kept");
}

TEST_F(Files, NamesFromOutsideStayInTheirFolders)
{
    for (const char* name : {"a", "icon/food.png", "a..b/..c", "title/login v2.jpg"})
        EXPECT_TRUE(staysInside(name)) << name;
    for (const char* name :
         {"", "..", "../a", "a/../../b", "/etc/passwd", "a//b", "./a", "a/", "C:/a", "a\\b"})
        EXPECT_FALSE(staysInside(name)) << name;
    EXPECT_FALSE(staysInside(std::string_view("a\0b", 3)));

    ASSERT_TRUE(writeFile(folder / "secret", "s"));
    ASSERT_TRUE(writeFile(folder / "old" / "a", "old"));
    ASSERT_TRUE(writeFile(folder / "new" / "a", "new"));
    SearchPath path({folder / "old"});
    EXPECT_EQ(path.read("a"), "old");
    path.addInFront(folder / "new");
    EXPECT_EQ(path.read("a"), "new");
    EXPECT_FALSE(path.find("../secret"));
    EXPECT_FALSE(path.find("b"));
}

TEST_F(Files, AListNamesEachFileOnceHoweverManyFoldersHaveIt)
{
    for (const char* name :
         {"old/art/b.json", "old/art/a.json", "old/art/a.txt", "new/art/b.json", "new/c.json"})
        ASSERT_TRUE(writeFile(folder / name, "x"));
    const SearchPath path({folder / "new", folder / "old", folder / "absent"});
    EXPECT_EQ(path.list("art", ".json"), (std::vector<std::string>{"a", "b"}));
}

TEST_F(Files, ALockIsHeldOnce)
{
    Scoped first = lockFile(folder / "state.lock");
    EXPECT_TRUE(first);
    EXPECT_FALSE(lockFile(folder / "state.lock"));
    first.reset();
    EXPECT_TRUE(lockFile(folder / "state.lock"));
}
