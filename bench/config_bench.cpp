// What reading the configuration tables costs beside parsing their JSON alone, also with ten times as many
// rows.
#include "compare.hpp"

#include "data/config.hpp"
#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

namespace {

// A copy of the tables in which every row stands ten times, each time with other first digits in its id.
// Forts stay as they are: their ids are places.
SearchPath enlarge(const SearchPath& files, const std::filesystem::path& folder)
{
    constexpr std::string_view ID = "{\"id\":";
    for (const std::string& name : files.listBelow("config", ".json")) {
        const std::string text = files.read(name).value();
        const std::string rows = text.substr(text.find('[') + 1, text.rfind(']') - text.find('[') - 1);
        const bool grows =
            rows.find(ID) != rows.npos && name != "config/fort.json" && name != "config/crossFort.json";
        std::string all = rows;
        for (char digit = '1'; grows && digit <= '9'; ++digit) {
            std::string more = rows;
            for (std::size_t at = more.find(ID); at != more.npos; at = more.find(ID, at + 1))
                more.insert(more.find_first_not_of(" \"", at + ID.size()), concat(digit, "0000"));
            all += concat(',', more);
        }
        if (!writeFile(folder / name, concat('[', all, ']')))
            std::exit(1);
    }
    return SearchPath({folder});
}

void measure(const std::string& title, const SearchPath& files)
{
    const auto parse = [&files] {
        for (const std::string& name : files.listBelow("config", ".json"))
            if (!Json::parse(files.read(name).value()))
                std::exit(1);
    };
    const auto load = [&files] {
        Config config;
        ConfigProblems problems;
        if (config.loadAll(files, "hans", &problems) && problems.empty())
            return;
        for (const ConfigProblem& problem : problems)
            std::fprintf(stderr, "%s\n", problem.text().c_str());
        std::exit(1);
    };
    compare(title, {{"parsing the files", parse}, {"loading the tables", load, {.ratio = 2}}}, 15);
}

} // namespace

int main()
{
    measure("All configuration tables", resources());
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "cairnhold-large-tables";
    measure("Ten times as large", enlarge(resources(), folder));
    std::filesystem::remove_all(folder);
}
