/*
 * Turns the lists of sheets into a plan: which files are drawn into which sheet, with what
 * options, and which are copied as they are. The order in readPlan matters: readLines parses the
 * lists and matches files, leaveTheRest takes from lines marked rest what other lines claim, and
 * addLine builds sheets from what remains. Lines are held until all lists are read, since a later
 * list can claim a file too. A pattern without files or a bad option is thrown with the line's
 * place in front.
 */
#include "artpack/plan.hpp"

#include <fnmatch.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <set>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// An empty last part is dropped, so a final newline adds no line; empty parts in between stay,
// which keeps line numbers right.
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
    // Without an equals sign the key is the whole option and the value is empty; scale and tiles
    // then throw from std::stof or std::stoi.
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
        // Holds for the whole sheet, even if just one of its lines says so.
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
    // Directory order is unspecified; sorting by stem, then path, keeps the plan the same from run
    // to run. A stem found in two folders stays twice.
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

// A line of a list of sheets.
struct Line
{
    std::string place; // "city.txt:12: "
    std::string sheet, pattern;
    std::vector<std::string> options;
    bool rest = false; // leaves out what other lines take
    std::vector<std::pair<std::string, fs::path>> files;
};

void readLines(const fs::path& list, const std::vector<fs::path>& folders, std::vector<Line>& lines)
{
    int number = 0;
    for (const std::string& text : split(readFile(list), '\n')) {
        Line line;
        // Counted before blank and # lines are skipped, so the number is that of the line in the
        // file.
        line.place = list.filename().string() + ":" + std::to_string(++number) + ": ";
        std::istringstream words(text);
        if (!(words >> line.sheet >> line.pattern) || line.sheet.front() == '#')
            continue;
        line.options.assign(std::istream_iterator<std::string>(words), {});
        line.rest = std::erase(line.options, "rest") > 0;
        line.files = find(line.pattern, folders);
        if (line.files.empty())
            throw std::runtime_error(line.place + "no file is called " + line.pattern);
        lines.push_back(std::move(line));
    }
}

// Two passes, so that a line marked rest also yields to lines after it and in other lists. Lines
// marked rest don't yield to each other, and one left without files adds nothing.
void leaveTheRest(std::vector<Line>& lines)
{
    std::set<fs::path> taken;
    for (const Line& line : lines)
        if (!line.rest)
            for (const auto& [stem, path] : line.files)
                taken.insert(path);
    for (Line& line : lines)
        if (line.rest)
            std::erase_if(line.files, [&](const auto& file) { return taken.contains(file.second); });
}

void addLine(const Line& line, std::vector<Sheet>& sheets)
{
    // With a final star the sheets are named after the files, not after this word.
    const bool oneForEachFile = line.sheet.back() == '*';
    for (const auto& [stem, path] : line.files) {
        if (oneForEachFile) {
            sheets.emplace_back().name = stem;
        } else if (sheets.empty() || sheets.back().name != line.sheet) {
            // Only the last sheet can grow, so a sheet's lines must come with no other sheet
            // between them.
            if (std::ranges::count(sheets, line.sheet, &Sheet::name) > 0)
                throw std::runtime_error("there is a sheet " + line.sheet + " already");
            sheets.emplace_back().name = line.sheet;
        }
        Sheet& sheet = sheets.back();
        Source& source = sheet.sources.emplace_back();
        // Options come before the name, because as= sets what pictureName completes below.
        for (const std::string& option : line.options) {
            apply(option, sheet, source);
            sheet.settings += option + ' ';
        }
        source.file = path;
        source.name = pictureName(source.name, stem);
        sheet.single = oneForEachFile && path.extension() != ".txt";
        // For sheet ui, picture ui/play and option scale=2, settings gains "scale=2 ui ui/play"
        // and a newline.
        sheet.settings += sheet.name + ' ' + source.name + '\n';
    }
}

} // namespace

std::string readFile(const fs::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in)
        throw std::runtime_error("can't read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

Plan readPlan(const fs::path& art, const std::vector<fs::path>& folders)
{
    std::vector<Line> lines;
    for (const auto& [stem, list] : find("sheets/*.txt", {art}))
        readLines(list, folders, lines);
    leaveTheRest(lines);

    Plan plan;
    for (const Line& line : lines) {
        try {
            if (line.sheet != "copy")
                addLine(line, plan.sheets);
            else
                for (const auto& [stem, path] : line.files)
                    plan.copies.push_back(path);
        } catch (const std::exception& fault) {
            throw std::runtime_error(line.place + fault.what());
        }
    }
    return plan;
}
