#include "engine/ui/layout_files.hpp"

#include "engine/base/log.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/style_sheet.hpp"

namespace {

constexpr std::string_view ENDING = ".layout";

using LayoutFiles = std::map<std::string, std::string, std::less<>>; // by the layout's name

LayoutFiles findLayoutFiles()
{
    LayoutFiles files;
    for (const std::string& file : resources().listBelow("layout", ENDING))
        if (const auto [other, isNew] = files.emplace(std::filesystem::path(file).stem(), file); !isNew)
            logError(file, " has the same name as ", other->second);
    return files;
}

LayoutFiles& layoutFiles()
{
    static thread_local LayoutFiles files;
    return files;
}

std::map<std::string, std::optional<Element>>& readLayouts()
{
    static thread_local std::map<std::string, std::optional<Element>> layouts;
    return layouts;
}

} // namespace

std::string layoutFile(std::string_view name)
{
    if (!layoutFiles().contains(name))
        layoutFiles() = findLayoutFiles();
    const auto found = layoutFiles().find(name);
    return found != layoutFiles().end() ? found->second : concat("layout/", name, ENDING);
}

const std::optional<Element>& readLayout(std::string_view name, std::vector<LayoutProblem>& problems)
{
    const std::string file = layoutFile(name);
    const auto [place, isNew] = readLayouts().try_emplace(file);
    if (isNew) {
        std::string reason;
        MarkupProblem problem;
        if (const auto text = resources().read(file, &reason)) {
            place->second = parseMarkup(*text, problem);
            reason = problem.message;
        }
        if (place->second && place->second->kind != "layout") {
            reason = "<layout> was expected";
            place->second.reset();
        }
        if (!place->second)
            problems.push_back({file, problem.line, reason});
    }
    return place->second;
}

void forgetLayouts()
{
    layoutFiles().clear();
    readLayouts().clear();
    forgetStyleSheet();
}

std::vector<std::string> layoutNames()
{
    std::vector<std::string> names;
    for (const auto& [name, file] : findLayoutFiles())
        names.push_back(name);
    return names;
}
