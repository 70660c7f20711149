#include "start/drive.hpp"

#include "engine/draw/window.hpp"
#include "engine/ui/driver.hpp"

#include <cstdio>
#include <iostream>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr Millis FRAME = 16ms;
constexpr Seconds PATIENCE(10), LOADING(90);
constexpr int FRAMES_TO_HEAR = 5; // of what the realm has sent

// Thrown by a command that can't make sense of its words: then it hears what it needs.
struct Unclear
{};

// What is left to read of a command. What is missing or no number is unclear.
class Words
{
public:
    explicit Words(std::string_view line) : rest_(trim(line)) {}

    [[nodiscard]] bool atEnd() const { return rest_.empty(); }
    [[nodiscard]] std::string_view rest() const
    {
        if (atEnd())
            throw Unclear();
        return rest_;
    }
    std::string_view next()
    {
        const std::string_view word = rest().substr(0, rest_.find(' '));
        rest_ = trim(rest_.substr(word.size()));
        return word;
    }
    float number()
    {
        const auto value = parseNumber(next());
        if (!value)
            throw Unclear();
        return float(*value);
    }
    Seconds time()
    {
        const float seconds = number();
        if (seconds < 0)
            throw Unclear();
        return Seconds(seconds);
    }

private:
    std::string_view rest_;
};

struct Answer
{
    bool good = true;
    std::string text{};
};

Answer done(const std::string& problem)
{
    return {problem.empty(), problem};
}

class Shell
{
public:
    Shell(Client& client, Window& window, Backstage backstage)
        : client_(client), window_(window), backstage_(std::move(backstage)),
          driver_(client.stage(), [this](int frames) {
              while (frames-- > 0)
                  frame();
          })
    {}

    void run()
    {
        std::string line;
        while (!over_ && nextLine(line)) {
            if (trim(line).empty())
                continue;
            const RunningSession running(client_.session()); // taps come between the frames
            const Answer answer = carryOut(line);
            std::string told =
                concat(answer.good ? "ok" : "error", answer.text.empty() ? "" : " ", trim(answer.text));
            std::ranges::replace(told, '\n', ';');
            std::cout << told << std::endl;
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

    struct Command
    {
        std::string_view name;
        std::string_view needs;
        Answer (Shell::*run)(Words);
    };
    static const std::vector<Command>& commands()
    {
        static const std::vector<Command> all = {
            {"wait", "NAME [SECONDS]", &Shell::wait},
            {"tap", "NAME or X Y", &Shell::tap},
            {"hold", "NAME SECONDS [FILE for a shot before letting go]", &Shell::hold},
            {"drag", "NAME DX DY", &Shell::drag},
            {"wheel", "NAME STEPS", &Shell::wheel},
            {"seek", "LIST NAME", &Shell::seek},
            {"pinch", "NAME FACTOR", &Shell::pinch},
            {"type", "NAME TEXT", &Shell::type},
            {"key", "KEY", &Shell::key},
            {"text", "NAME", &Shell::text},
            {"tree", "[NAME]", &Shell::tree},
            {"pass", "SECONDS", &Shell::pass},
            {"enter", "", &Shell::enter},
            {"realm", "COMMANDS or help", &Shell::realm},
            {"shot", "FILE", &Shell::shot},
            {"help", "", &Shell::help},
            {"quit", "", &Shell::quit},
        };
        return all;
    }

    Answer carryOut(std::string_view line)
    {
        Words words(line);
        const std::string_view verb = words.next();
        const auto command = std::ranges::find(commands(), verb, &Command::name);
        if (command == commands().end())
            return {false, concat("there is no command ", verb, "; help lists them")};
        try {
            return (this->*command->run)(words);
        } catch (const Unclear&) {
            return {false, concat(verb, " needs ", command->needs)};
        }
    }

    Answer wait(Words words)
    {
        const std::string name(words.next());
        const Seconds limit = words.atEnd() ? PATIENCE : words.time();
        return until(name, limit, [&] { return driver_.hasAppeared(name); });
    }

    Answer until(std::string_view name, Seconds limit, const std::function<bool()>& appeared)
    {
        const Millis begin = client_.stage().clock().elapsed();
        while (!over_ && !appeared()) {
            if (client_.stage().clock().elapsed() - begin > limit)
                return {false,
                        concat(name, " did not appear within ", plainNumber(limit.count()), " seconds")};
            frame();
            std::this_thread::sleep_for(FRAME);
        }
        return {};
    }

    // From the login screen into the city, as a new player or as the one who was here last.
    Answer enter(Words)
    {
        return until("the city", LOADING, [this] {
            for (const std::string_view button : WAY_INTO_THE_CITY)
                if (driver_.shows(button))
                    driver_.tap(button);
            return driver_.shows(SIGN_OF_THE_CITY) ||
                   std::ranges::any_of(GREETINGS,
                                       [this](std::string_view name) { return driver_.shows(name); });
        });
    }

    Answer realm(Words words)
    {
        const std::string_view orders = words.rest();
        if (!backstage_.setUp)
            return {false, "only the realm inside the game can be set up"};
        if (orders == "help")
            return {true, backstage_.setUpHelp};
        const std::string problem = backstage_.setUp(client_.session().user.lord.uid, orders);
        for (int frames = 0; frames < FRAMES_TO_HEAR; ++frames) {
            std::this_thread::sleep_for(FRAME);
            frame();
        }
        return done(problem);
    }

    Answer tap(Words words)
    {
        const std::string_view name = words.rest();
        const auto x = parseNumber(words.next());
        return done(x ? driver_.tap(Vec2{float(*x), words.number()}) : driver_.tap(name));
    }

    Answer hold(Words words)
    {
        const std::string_view name = words.next();
        const Seconds time = words.time();
        Answer answer;
        const std::string problem = driver_.hold(name, [&] {
            passTime(time);
            if (!words.atEnd())
                answer = shot(words);
        });
        return problem.empty() ? answer : done(problem);
    }

    Answer drag(Words words)
    {
        const std::string_view name = words.next();
        const float x = words.number();
        return done(driver_.drag(name, {x, words.number()}));
    }

    Answer wheel(Words words)
    {
        const std::string_view name = words.next();
        return done(driver_.wheel(name, words.number()));
    }

    // Turns the wheel over a list, from its start, until NAME can be tapped.
    Answer seek(Words words)
    {
        constexpr int MOST_STEPS = 200;
        const std::string_view list = words.next(), name = words.rest();
        for (int step = 0; step < MOST_STEPS && !driver_.shows(name); ++step)
            if (const std::string problem = driver_.wheel(list, step == 0 ? MOST_STEPS : -1);
                !problem.empty())
                return done(problem);
        return done(driver_.shows(name) ? "" : concat(list, " has no ", name));
    }

    Answer pinch(Words words)
    {
        const std::string_view name = words.next();
        const float factor = words.number();
        if (factor <= 0)
            throw Unclear();
        return done(driver_.pinch(name, factor));
    }

    Answer type(Words words)
    {
        const std::string_view name = words.next(), typed = words.rest();
        const std::string problem = driver_.tap(name);
        return done(problem.empty() ? driver_.type(typed) : problem);
    }

    Answer key(Words words) { return done(driver_.key(words.rest())); }

    Answer text(Words words) { return {driver_.find(words.rest()) != nullptr, driver_.text(words.rest())}; }

    Answer tree(Words words)
    {
        const std::string_view name = words.atEnd() ? "" : words.rest();
        return {name.empty() || driver_.find(name), driver_.tree(name)};
    }

    Answer pass(Words words)
    {
        passTime(words.time());
        return {};
    }

    // In steps that no link takes for silence. A real server may need a moment to keep up.
    void passTime(Seconds seconds)
    {
        const auto time = std::chrono::duration_cast<Millis>(seconds);
        const Millis step = std::clamp(time / 50, FRAME, Millis(1s));
        const auto move = [this] {
            client_.frame([](Stage& stage) {
                stage.advance();
                return true;
            });
            std::this_thread::sleep_for(1ms);
        };
        for (Millis passed{0}; passed < time && !over_; passed += step) {
            backstage_.pass(step);
            move();
            for (int patience = 1000; client_.session().game.waiting() && patience > 0; --patience)
                move();
        }
    }

    Answer shot(Words words)
    {
        const std::string_view file = words.rest();
        frame();
        std::string problem;
        const bool good = window_.saveShot(client_.stage(), file, &problem);
        return {good, problem};
    }

    Answer help(Words)
    {
        std::string all = "NAME may be a way down, such as box/Button_ok";
        for (const Command& command : commands())
            all += concat("; ", command.name, command.needs.empty() ? "" : " ", command.needs);
        return {true, all};
    }

    Answer quit(Words)
    {
        over_ = true;
        return {};
    }

    Client& client_;
    Window& window_;
    Backstage backstage_;
    Driver driver_;
    std::string read_;
    bool over_ = false;
};

} // namespace

void drive(Client& client, Window& window, Backstage backstage)
{
    Shell(client, window, std::move(backstage)).run();
}
