#include "engine/io/browser.hpp"

#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <cstdlib>
#include <fcntl.h>

// What it kept would stay open as long as its window: the server would still see the player.
TEST(Browser, KeepsNoConnectionOfTheGame)
{
    const TestFolder folder("browser");
    const std::filesystem::path helper = folder / "xdg-open";
    constexpr int BEYOND_ANY_SHELLS = 300; // a shell keeps its script open, too
    const int connection = fcntl(STDOUT_FILENO, F_DUPFD, BEYOND_ANY_SHELLS);
    ASSERT_TRUE(writeFile(helper, concat("#!/bin/sh\n[ ! -e /proc/self/fd/", connection, " ]\n")));
    std::filesystem::permissions(helper, std::filesystem::perms::owner_all);
    setenv("PATH", std::filesystem::path(folder).c_str(), 1);
    EXPECT_TRUE(openInBrowser("http://localhost"));
}
