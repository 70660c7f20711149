#include "start/options.hpp"

#include "data/profile.hpp"
#include "engine/base/text.hpp"

#include <functional>

namespace {

struct Option
{
    std::string_view name;
    std::string_view value; // how the help calls it; empty: the option takes none
    std::string_view help;
    std::function<bool(Options&, std::string_view)> read;
};

auto flag(bool Options::*field)
{
    return [field](Options& options, std::string_view) { return options.*field = true; };
}

template<class Text>
auto text(Text Options::*field)
{
    return [field](Options& options, std::string_view value) {
        options.*field = Text(value);
        return !value.empty();
    };
}

bool readSize(Options& options, std::string_view value)
{
    const auto parts = split(value, 'x');
    if (parts.size() != 2)
        return false;
    const auto width = parseInt(parts[0]);
    const auto height = parseInt(parts[1]);
    constexpr int SMALLEST = 160;
    constexpr int LARGEST = 8192;
    if (!width || !height || std::min(*width, *height) < SMALLEST || std::max(*width, *height) > LARGEST)
        return false;
    options.window = Size{float(*width), float(*height)};
    return true;
}

bool readLogin(Options& options, std::string_view value)
{
    options.login = value.substr(0, value.find_last_not_of('/') + 1); // browsers end an address with one
    return !options.login.empty();
}

bool readLanguage(Options& options, std::string_view value)
{
    const std::vector<std::string> known = BuildProfile().languages;
    options.language = value;
    return std::ranges::find(known, value) != known.end();
}

const std::vector<Option>& all()
{
    static const std::vector<Option> OPTIONS = {
        {"--fullscreen", "", "fill the whole screen", flag(&Options::fullscreen)},
        {"--window", "WxH", "size of the window, such as 1280x720", readSize},
        {"--language", "CODE", "de en fr hans pt ru tr vi; otherwise the device's own", readLanguage},
        {"--data", "FOLDER", "where settings and saved games lie", text(&Options::data)},
        {"--login", "URL", "play on that login server instead of the realm inside the game", readLogin},
        {"--preset", "NAME", "play in a save apart from yours, that began as a folder of res/preset says",
         text(&Options::preset)},
        {"--anew", "", "begin that save again; the last one stays beside it", flag(&Options::anew)},
        {"--profile", "NAME", "play as another build: a file of res/profile", text(&Options::profile)},
        {"--headless", "", "no window: draw into memory", flag(&Options::headless)},
        {"--shot", "FILE", "save the first picture as PNG and end", text(&Options::shot)},
        {"--drive", "", "read commands from standard input; `help` lists them", flag(&Options::drive)},
        {"--gallery", "", "show every widget, style and animation", flag(&Options::gallery)},
        {"--layout", "NAME", "show one layout file alone", text(&Options::layout)},
        {"--version", "", "say which version this is", flag(&Options::version)},
        {"--help", "", "say this", flag(&Options::help)},
    };
    return OPTIONS;
}

} // namespace

std::optional<Options> readOptions(std::span<const char* const> arguments, std::string& problem)
{
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const std::size_t equals = argument.find('=');
        const std::string_view name = argument.substr(0, equals);
        const auto option = std::ranges::find(all(), name, &Option::name);
        if (option == all().end() || (option->value.empty() && equals != argument.npos)) {
            problem = concat("There is no option ", argument, "; --help lists them.");
            return std::nullopt;
        }
        std::string_view value;
        if (equals != argument.npos)
            value = argument.substr(equals + 1);
        else if (!option->value.empty() && i + 1 < arguments.size())
            value = arguments[++i];
        if (!option->read(options, value)) {
            problem = concat(name, " needs ", option->value, ": ", option->help, ".");
            return std::nullopt;
        }
    }
    return options;
}

std::string optionsHelp()
{
    std::string help = "Cairnhold, a game of cities, marches and alliances.\n\n";
    for (const Option& option : all()) {
        std::string line = concat("  ", option.name, option.value.empty() ? "" : " ", option.value);
        line.resize(std::max<std::size_t>(line.size() + 1, 22), ' ');
        help += concat(line, option.help, "\n");
    }
    return help;
}
