// Getting there at once: commands that put a lord where a test or a developer wants them. A feature brings
// its own. They call its functions, never SQL, so clients hear of them as usual:
//
//     void addSoldiers(Player& player, Words& words)
//     {
//         const SoldierRow& kind = words.row<SoldierRow>(player.config());
//         enlist(player, kind, words.number());
//     }
//     .hooks = {Setup{"soldiers", "KIND COUNT", "adds soldiers to the city", addSoldiers}},
//
// A preset is a folder of such commands, see res/preset/README.md. All come through World::setUp, within the
// process: no message or page leads there.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Thrown where a command can't be carried out as it is written. Nothing of it has happened then.
struct SetupMistake
{
    std::string what;
};

// What follows a command's name, from left to right. What is missing, wrong or left over is a mistake.
class Words
{
public:
    explicit Words(std::string_view text) : rest_(trim(text)) {}

    [[nodiscard]] bool atEnd() const { return rest_.empty(); }
    [[nodiscard]] std::string_view word();
    [[nodiscard]] std::string_view rest(); // all that is left, such as a sentence
    [[nodiscard]] std::int64_t number();   // 0 or more
    [[nodiscard]] std::int64_t numberOr(std::int64_t otherwise) { return atEnd() ? otherwise : number(); }
    [[nodiscard]] Millis time(); // 90s, 15m, 8h or 2d
    template<class Row>
    [[nodiscard]] const Row& row(const Config& config)
    {
        const std::int64_t id = number();
        const Row* const found = config.all<Row>().find(decltype(Row::id)(id));
        if (!found)
            throw SetupMistake{concat("its table has no row ", id)};
        return *found;
    }

private:
    std::string_view rest_;
};

struct Setup
{
    std::string_view name;
    std::string_view needs; // the words that follow, for the help
    std::string_view does;
    void (*run)(Player&, Words&);

    [[nodiscard]] std::string_view key() const { return name; }
};

// One command within the transaction under way, where it fails alone. Gives what went wrong, if anything.
[[nodiscard]] std::string problemOf(Player player, std::string_view command);

// Moves the whole realm ahead, for good, as soon as the command that calls this has ended.
void skipTime(const World& world, Millis time);

[[nodiscard]] std::vector<std::string> presetNames();

} // namespace realm
