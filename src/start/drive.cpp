#include "start/drive.hpp"

#include "engine/ui/driver.hpp"

#include <cstdio>
#include <iostream>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr Millis FRAME = 16ms;
constexpr std::string_view HELP =
    "wait NAME [SECONDS], tap NAME, drag NAME DX DY, wheel NAME STEPS, pinch NAME FACTOR, type NAME TEXT, key NAME, "
    "text NAME, tree [NAME], pass SECONDS, shot FILE, quit. NAME may be a way down: box/Button_ok";

class Shell
{
public:
    Shell(Client& client, Window& window, std::function<void(Millis)> pass)
        : client_(client), window_(window), pass_(std::move(pass)),
          driver_(client.stage(), [this](int frames) {
              while (frames-- > 0)
                  frame();
          })
    {
    }

    void run()
    {
        std::string line;
        while (!over_ && nextLine(line)) {
            if (trim(line).empty())
                continue;
            std::string answer = carryOut(trim(line));
            std::ranges::replace(answer, '\n', ';');
            std::cout << answer << std::endl;
        }
    }

private:
    void frame()
    {
        over_ = !client_.frame([this](Stage& stage) { return window_.frame(stage); }) || over_;
    }

    // Standard input is read by hand: a buffered stream would hide from poll() what it already holds.
    bool nextLine(std::string& line)
    {
        while (!over_) {
            if (const std::size_t end = read_.find('\n'); end != read_.npos) {
                line = read_.substr(0, end);
                read_.erase(0, end + 1);
                return true;
            }
            pollfd input{STDIN_FILENO, POLLIN, 0};
            if (poll(&input, 1, int(FRAME.count())) > 0) {
                char bytes[4096];
                const ssize_t count = ::read(STDIN_FILENO, bytes, sizeof bytes);
                if (count <= 0) {
                    line = std::exchange(read_, "");
                    return !line.empty();
                }
                read_.append(bytes, std::size_t(count));
            }
            frame();
        }
        return false;
    }

    std::string carryOut(std::string_view line)
    {
        const RunningSession running(client_.session()); // taps come between the frames
        const std::size_t blank = line.find(' ');
        const std::string_view verb = line.substr(0, blank);
        const std::string_view rest = blank == line.npos ? "" : trim(line.substr(blank));
        if (verb == "help")
            return concat("ok ", HELP);
        if (verb == "quit") {
            over_ = true;
            return "ok";
        }
        if (verb == "wait")
            return wait(rest);
        if (verb == "pass")
            return pass(rest);
        if (verb == "shot")
            return shot(rest);
        if (verb == "type")
            return type(rest);
        return answerOf(driver_.run(line));
    }

    static std::string answerOf(std::string_view told)
    {
        constexpr std::string_view PROBLEM = "can't: ";
        if (told.starts_with(PROBLEM))
            return concat("error ", told.substr(PROBLEM.size()));
        return told == "ok" ? "ok" : concat("ok ", told);
    }

    std::string wait(std::string_view rest)
    {
        const auto words = split(rest, ' ');
        if (words.empty())
            return "error wait needs a name";
        const Seconds limit(words.size() > 1 ? parseNumber(words[1]).value_or(0) : 10);
        const Millis begin = client_.stage().clock().elapsed();
        while (!over_ && !driver_.shows(words[0])) {
            if (client_.stage().clock().elapsed() - begin > limit)
                return concat("error ", words[0], " did not appear within ", limit.count(), " seconds");
            frame();
            std::this_thread::sleep_for(FRAME);
        }
        return "ok";
    }

    // In steps that no link takes for silence, with the time that a real server needs to answer each.
    std::string pass(std::string_view rest)
    {
        const auto seconds = parseNumber(rest);
        if (!seconds || *seconds < 0)
            return "error pass needs a number of seconds";
        const auto time = std::chrono::duration_cast<Millis>(Seconds(*seconds));
        const Millis step = std::clamp(time / 50, FRAME, Millis(1s));
        for (Millis passed{0}; passed < time && !over_; passed += step) {
            pass_(step);
            client_.frame([](Stage& stage) {
                stage.advance();
                return true;
            });
            std::this_thread::sleep_for(1ms);
        }
        return "ok";
    }

    std::string shot(std::string_view file)
    {
        std::string problem;
        if (file.empty())
            return "error shot needs a file";
        frame();
        return window_.saveShot(client_.stage(), file, &problem) ? "ok" : concat("error ", problem);
    }

    std::string type(std::string_view rest)
    {
        const std::size_t blank = rest.find(' ');
        if (blank == rest.npos)
            return "error type needs a name and a text";
        const std::string problem = driver_.tap(rest.substr(0, blank));
        return answerOf(problem.empty() ? driver_.run(concat("type ", rest.substr(blank + 1))) : problem);
    }

    Client& client_;
    Window& window_;
    std::function<void(Millis)> pass_;
    Driver driver_;
    std::string read_;
    bool over_ = false;
};

} // namespace

void drive(Client& client, Window& window, std::function<void(Millis)> pass)
{
    Shell(client, window, std::move(pass)).run();
}
