/*
 * Checks that an address is plain http or https and passes it to the system: on Linux to xdg-open
 * as a process of its own, elsewhere to SDL. openInBrowser is the way in and opens nothing that
 * isWebAddress refuses.
 */
#include "engine/io/browser.hpp"

#include <algorithm>
#include <string>

#ifdef __linux__
#include <chrono>
#include <future>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#else
#include <SDL.h>
#endif

using namespace std::chrono_literals;

bool isWebAddress(std::string_view address)
{
    const auto colon = address.find("://");
    if (colon == address.npos || address.size() == colon + 3)
        return false;
    std::string scheme(address.substr(0, colon));
    std::ranges::transform(scheme, scheme.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return (scheme == "http" || scheme == "https") &&
           std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 127; });
}

#ifdef __linux__
// SDL doesn't notice here that there is no browser. The system's helper soon ends in failure then.
static bool open(std::string address)
{
    constexpr auto PATIENCE = 500ms;
    std::string helper("xdg-open");
    char* const words[]{helper.data(), address.data(), nullptr};
    posix_spawn_file_actions_t nothingKept; // else a connection lasts as long as the browser runs
    posix_spawn_file_actions_init(&nothingKept);
    posix_spawn_file_actions_addclosefrom_np(&nothingKept, STDERR_FILENO + 1);
    pid_t child = 0;
    const int failure = posix_spawnp(&child, words[0], &nothingKept, nullptr, words, environ);
    posix_spawn_file_actions_destroy(&nothingKept);
    if (failure != 0)
        return false;
    std::promise<int> ended;
    std::future<int> status = ended.get_future();
    // The thread collects the child whenever it ends, so no dead process stays behind. It owns the
    // promise, as this function may return first.
    std::thread([child, ended = std::move(ended)]() mutable {
        int result = 0;
        waitpid(child, &result, 0);
        ended.set_value(result);
    }).detach();
    // Still running after half a second counts as success; otherwise only an exit status of 0
    // does.
    return status.wait_for(PATIENCE) != std::future_status::ready || status.get() == 0;
}
#else
static bool open(const std::string& address)
{
    return SDL_OpenURL(address.c_str()) == 0;
}
#endif

bool openInBrowser(std::string_view address)
{
    return isWebAddress(address) && open(std::string(address));
}
