#include "realm/setups.hpp"

#include "data/time_words.hpp"
#include "engine/io/files.hpp"
#include "net/codes.hpp"
#include "realm/entry.hpp"

#include <algorithm>
#include <set>

namespace realm {
namespace {

constexpr std::string_view PRESETS = "preset", ENDING = ".txt";
constexpr std::int64_t LARGEST = 1'000'000'000'000; // sums and products of such numbers don't overflow

struct Command
{
    std::string text;
    std::string file; // of the preset that it stands in
};

// Spells out the presets that a script names.
class Script
{
public:
    explicit Script(std::string_view text) { read(text, ""); }
    [[nodiscard]] const std::vector<Command>& commands() const { return commands_; }

private:
    void read(std::string_view text, const std::string& file)
    {
        for (const std::string_view line : split(text, '\n'))
            for (const std::string_view command : split(line.substr(0, line.find('#')), ';')) {
                Words words(command);
                if (words.atEnd())
                    continue;
                if (words.word() == "preset")
                    readPreset(words.atEnd() ? "" : std::string(words.rest()));
                else
                    commands_.push_back({std::string(trim(command)), file});
            }
    }

    // Once, however many others build on it.
    void readPreset(const std::string& name)
    {
        const std::vector<std::string> known = presetNames();
        if (std::ranges::find(known, name) == known.end())
            throw SetupMistake{concat("there is no preset \"", name, "\", only ", joined(known, " "))};
        if (presets_.insert(name).second)
            for (const std::string& file : resources().listBelow(concat(PRESETS, '/', name), ENDING))
                read(resources().read(file).value_or(""), file);
    }

    std::vector<Command> commands_;
    std::set<std::string> presets_;
};

std::string usage(const Setup& setup)
{
    return concat(setup.name, setup.needs.empty() ? "" : " ", setup.needs);
}

void run(Player& player, std::string_view command)
{
    Words words(command);
    const Setup* const setup = findHook<Setup>(words.word());
    if (!setup)
        throw SetupMistake{"there is no such command; help lists them"};
    try {
        setup->run(player, words);
        if (!words.atEnd())
            throw SetupMistake{concat('"', words.rest(), "\" is too much")};
    } catch (const SetupMistake& mistake) {
        throw SetupMistake{concat(mistake.what, " (", usage(*setup), ')')};
    }
}

void skip(Player& player, Words& words)
{
    skipTime(player.world(), words.time());
}

const Feature setups({
    .name = "setups",
    .tables = {"CREATE TABLE skipped_time (millis INTEGER)", "INSERT INTO skipped_time VALUES (0)"},
    .hooks = {Setup{"skip", "TIME", "moves the realm ahead by 90s, 15m, 8h, 2d …", skip}},
});

} // namespace

std::string_view Words::word()
{
    if (atEnd())
        throw SetupMistake{"something is missing"};
    const std::size_t end = std::min(rest_.find(' '), rest_.size());
    const std::string_view first = rest_.substr(0, end);
    rest_ = trim(rest_.substr(end));
    return first;
}

std::string_view Words::rest()
{
    if (atEnd())
        throw SetupMistake{"something is missing"};
    return std::exchange(rest_, {});
}

std::int64_t Words::number()
{
    const std::string_view text = word();
    const auto value = parseInt(text);
    if (!value || *value < 0 || *value > LARGEST)
        throw SetupMistake{concat('"', text, "\" is no number from 0 to ", LARGEST)};
    return *value;
}

Millis Words::time()
{
    const std::string_view text = word();
    if (const auto time = parseTime(text))
        return *time;
    throw SetupMistake{concat('"', text, "\" is no time such as 90s, 15m, 8h or 2d")};
}

std::string problemOf(Player player, std::string_view command)
{
    std::string problem;
    const auto refusal = player.world().transact([&] {
        try {
            run(player, command);
            player.changed();
        } catch (const SetupMistake& mistake) {
            problem = mistake.what;
            throw Refusal{"SYSTEM_BUSY"}; // takes it back
        }
    });
    return refusal && problem.empty() ? concat("refused with ", refusal->alert) : problem;
}

void skipTime(const World& world, Millis time)
{
    world.db().run("UPDATE skipped_time SET millis = millis + ?", std::max(time, 0ms).count());
}

std::vector<std::string> presetNames()
{
    std::set<std::string> names;
    for (const std::string& file : resources().listBelow(PRESETS, ENDING))
        names.emplace(split(file, '/')[1]);
    return {names.begin(), names.end()};
}

std::string World::setUpHelp()
{
    std::set<std::string> lines{"preset NAME: carries out all commands of a preset"};
    for (const Setup& setup : hooks<Setup>())
        lines.insert(concat(usage(setup), ": ", setup.does));
    return joined(lines, "\n") + '\n';
}

std::string World::setUp(std::int64_t lord, std::string_view commands)
{
    if (!db_->has("SELECT 1 FROM lord WHERE id = ?", lord))
        return "there is no lord yet: enter the city first";
    try {
        const Script script(commands);
        for (const auto& [text, file] : script.commands()) {
            advance();
            if (const std::string problem = problemOf(Player(*this, lord), text); !problem.empty())
                return concat(file, file.empty() ? "" : ": ", text, ": ", problem);
            catchUpWithSkippedTime();
        }
    } catch (const SetupMistake& mistake) {
        return mistake.what;
    }
    return "";
}

Millis World::skippedTime() const
{
    return Millis(db_->integer("SELECT millis FROM skipped_time"));
}

// The clients' clocks have skipped nothing, so they hear anew what time it is and how long everything takes.
void World::catchUpWithSkippedTime()
{
    const Millis more = skippedTime() - skipped_;
    if (more == 0ms)
        return;
    skipped_ += more;
    wallAtStart_ += more;
    notedTime_ = 0ms; // to be noted at once: a start goes on from there
    advance();
    for (const std::int64_t lord : signedIn()) {
        Player player(*this, lord);
        std::ignore = transact([&] {
            player.send(MsgCode::PONG, JsonWriter().member("t", now_.count()));
            tellLists(player);
        });
    }
}

} // namespace realm
