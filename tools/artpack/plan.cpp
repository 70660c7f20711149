#include "artpack/plan.hpp"

#include <fnmatch.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

std::vector<std::string> split(const std::string& text, char at)
{
    std::vector<std::string> parts;
    std::istringstream rest(text);
    for (std::string part; std::getline(rest, part, at);)
        parts.push_back(part);
    return parts;
}

void apply(const std::string& option, Sheet& sheet, Source& source)
{
    const std::size_t equals = option.find('=');
    const std::string key = option.substr(0, equals);
    const std::string value = equals == std::string::npos ? "" : option.substr(equals + 1);
    if (key == "scale") {
        source.scale = std::stof(value);
    } else if (key == "as") {
        source.name = value;
    } else if (key == "mask") {
        source.mask = true;
    } else if (key == "whole") {
        source.whole = true;
    } else if (key == "opaque") {
        sheet.opaque = true;
    } else if (key == "tiles") {
        source.tiles = std::stoi(value);
    } else if (key == "layer") {
        source.layer = value;
    } else if (key == "crop") {
        const std::vector<std::string> numbers = split(value, ',');
        if (numbers.size() != 4)
            throw std::runtime_error("crop needs x,y,width,height");
        source.crop =
            Rect{std::stoi(numbers[0]), std::stoi(numbers[1]), std::stoi(numbers[2]), std::stoi(numbers[3])};
    } else {
        throw std::runtime_error("unknown option " + option);
    }
}

// Files such as ui/*.svg in all folders, by name; a folder's own names hold no star.
std::vector<std::pair<std::string, fs::path>> find(const fs::path& pattern,
                                                   const std::vector<fs::path>& folders)
{
    std::vector<std::pair<std::string, fs::path>> found;
    for (const fs::path& folder : folders) {
        if (!fs::is_directory(folder / pattern.parent_path()))
            continue;
        for (const fs::directory_entry& entry : fs::directory_iterator(folder / pattern.parent_path())) {
            const fs::path file = entry.path().filename();
            if (fnmatch(pattern.filename().c_str(), file.c_str(), 0) == 0)
                found.emplace_back((pattern.parent_path() / file.stem()).string(), entry.path());
        }
    }
    std::sort(found.begin(), found.end());
    return found;
}

// Another name may hold a star for the file's own.
std::string pictureName(std::string wanted, const fs::path& file)
{
    if (wanted.empty())
        return file;
    if (const std::size_t star = wanted.find('*'); star != std::string::npos)
        wanted.replace(star, 1, file.filename());
    return wanted;
}

} // namespace

std::string readFile(const fs::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in)
        throw std::runtime_error("can't read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

Plan readPlan(const fs::path& file, const std::vector<fs::path>& folders)
{
    Plan plan;
    std::istringstream lines(readFile(file));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line);
        std::string name, pattern;
        if (!(words >> name >> pattern) || name.front() == '#')
            continue;
        const auto found = find(pattern, folders);
        const std::string place = file.filename().string() + ":" + std::to_string(number) + ": ";
        if (found.empty())
            throw std::runtime_error(place + "no file is called " + pattern);
        if (name == "copy") {
            for (const auto& [stem, path] : found)
                plan.copies.push_back(path);
            continue;
        }
        if (plan.sheets.empty() || plan.sheets.back().name != name)
            plan.sheets.emplace_back().name = name;
        Sheet& sheet = plan.sheets.back();
        sheet.single = name.back() == '*';
        sheet.settings += line + '\n';
        Source source;
        try {
            for (std::string option; words >> option;)
                apply(option, sheet, source);
        } catch (const std::exception& fault) {
            throw std::runtime_error(place + fault.what());
        }
        for (const auto& [stem, path] : found) {
            sheet.sources.push_back(source);
            sheet.sources.back().file = path;
            sheet.sources.back().name = pictureName(source.name, stem);
        }
    }
    return plan;
}
