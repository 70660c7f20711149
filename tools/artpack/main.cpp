// Draws the game's pictures and packs them into textures:
//
//     artpack res/art/sheets.txt build/art [-j threads] [--from folder]…
//
// A sheet's textures depend on its sources alone, so they are kept in a cache that all build folders share,
// under a hash of those. What hasn't changed is neither drawn nor written again.

#include "artpack/drawing.hpp"
#include "artpack/sheet.hpp"

#include <fcntl.h>
#include <glib.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <exception>
#include <fstream>
#include <iostream>
#include <mutex>
#include <set>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr auto CACHE_LIFE = std::chrono::hours(24 * 30);

struct Arguments
{
    fs::path plan, target;
    std::vector<fs::path> folders;
    unsigned threads = std::max(1U, std::thread::hardware_concurrency());
};

Arguments readArguments(const std::vector<std::string>& words)
{
    Arguments arguments;
    std::vector<fs::path> paths;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "-j" && hasValue)
            arguments.threads = static_cast<unsigned>(std::max(1, std::atoi(words[++i].c_str())));
        else if (words[i] == "--from" && hasValue)
            arguments.folders.emplace_back(words[++i]);
        else
            paths.emplace_back(words[i]);
    }
    if (paths.size() != 2)
        throw std::runtime_error(
            "usage: artpack <sheets.txt> <target folder> [-j threads] [--from folder]...");
    arguments.plan = fs::absolute(paths[0]);
    arguments.target = paths[1];
    arguments.folders.push_back(arguments.plan.parent_path());
    return arguments;
}

// Runs work(0) to work(count - 1) on several threads; the first fault ends it and is thrown on.
template<class Work>
void inParallel(unsigned threads, std::size_t count, Work work)
{
    std::atomic<std::size_t> next = 0;
    std::exception_ptr fault;
    std::mutex faultLock;
    {
        std::vector<std::jthread> crew;
        for (unsigned i = 0; i < std::min<std::size_t>(threads, count); ++i)
            crew.emplace_back([&] {
                try {
                    for (std::size_t index = next++; index < count; index = next++)
                        work(index);
                } catch (...) {
                    next = count;
                    const std::lock_guard guard(faultLock);
                    fault = fault ? fault : std::current_exception();
                }
            });
    }
    if (fault)
        std::rethrow_exception(fault);
}

// A hash of everything that a sheet's textures depend on.
class Fingerprint
{
public:
    void add(const std::string& text)
    {
        g_checksum_update(sum_.get(), reinterpret_cast<const guchar*>(text.data()),
                          static_cast<gssize>(text.size()));
    }

    // The file, and all drawings that it names, as in url(paint.svg#gold).
    void addFile(const fs::path& file)
    {
        if (!files_.insert(file).second)
            return;
        const std::string text = readFile(file);
        add(file.filename().string() + '\n' + text);
        constexpr std::string_view MARK = ".svg";
        std::set<std::string> names;
        for (std::size_t at = text.find(MARK); at != std::string::npos; at = text.find(MARK, at + 1)) {
            const std::size_t start = text.find_last_of("\"'(= \n", at) + 1;
            names.insert(text.substr(start, at + MARK.size() - start));
        }
        for (const std::string& name : names)
            if (fs::exists(file.parent_path() / name))
                addFile(file.parent_path() / name);
    }

    [[nodiscard]] std::string text() const
    {
        return std::string(g_checksum_get_string(sum_.get())).substr(0, 16);
    }

private:
    std::unique_ptr<GChecksum, decltype(&g_checksum_free)> sum_{g_checksum_new(G_CHECKSUM_SHA256),
                                                                g_checksum_free};
    std::set<fs::path> files_;
};

std::string fingerprint(const Sheet& sheet)
{
    Fingerprint print;
    print.add(drawingVersion());
    print.add(sheet.settings);
    for (const Source& source : sheet.sources)
        print.addFile(source.file);
    return print.text();
}

fs::path cacheFolder()
{
    const char* shared = std::getenv("XDG_CACHE_HOME");
    const char* home = std::getenv("HOME");
    return fs::path(shared && *shared ? fs::path(shared) : fs::path(home ? home : "/tmp") / ".cache") /
           "cairnhold-art";
}

// Builds that run at the same time would draw the same pictures: the others wait for the first, and find
// them.
class Turn
{
public:
    explicit Turn(const fs::path& cache)
        : file_(open((cache / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666))
    {
        flock(file_, LOCK_EX);
    }
    ~Turn() { close(file_); }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

private:
    int file_;
};

void forgetOld(const fs::path& cache)
{
    const auto now = fs::file_time_type::clock::now();
    std::error_code ignored; // another build may be cleaning up too
    for (const fs::directory_entry& entry : fs::directory_iterator(cache, ignored))
        if (now - entry.last_write_time(ignored) > CACHE_LIFE)
            fs::remove_all(entry.path(), ignored);
}

void replaceFile(const fs::path& file, const std::string& text)
{
    const fs::path fresh = file.string() + ".new";
    std::ofstream out(fresh, std::ios::binary);
    out << text;
    out.close();
    if (!out)
        throw std::runtime_error("can't write " + fresh.string());
    fs::rename(fresh, file);
}

// Two pictures of one name would hide each other.
void checkIndex(const std::string& text)
{
    const std::optional<art::Index> index = art::readIndex(text);
    if (!index)
        throw std::runtime_error("the index can't be read back");
    std::set<std::string_view> names;
    for (const art::Frame& frame : index->frames)
        if (!names.insert(frame.name).second)
            throw std::runtime_error("two pictures are called " + frame.name);
}

// Brings the target folder to what the sheets are now: files are named after their contents, so what is there
// stays.
void assemble(const Arguments& arguments, const Plan& plan, const std::vector<std::string>& keys,
              const fs::path& cache)
{
    fs::create_directories(arguments.target);
    std::set<std::string> wanted{"index.txt"};
    std::string index(art::HEADER);
    index += '\n';
    for (const std::string& key : keys) {
        fs::last_write_time(cache / key, fs::file_time_type::clock::now());
        for (const fs::directory_entry& entry : fs::directory_iterator(cache / key)) {
            const std::string name = entry.path().filename();
            if (name == "index.txt")
                index += readFile(entry.path());
            else if (wanted.insert(name); !fs::exists(arguments.target / name))
                replaceFile(arguments.target / name, readFile(entry.path()));
        }
    }
    for (const fs::path& file : plan.copies) {
        wanted.insert(file.filename());
        replaceFile(arguments.target / file.filename(), readFile(file));
    }
    checkIndex(index);
    replaceFile(arguments.target / "index.txt", index);
    for (const fs::directory_entry& entry : fs::directory_iterator(arguments.target))
        if (!wanted.contains(entry.path().filename()))
            fs::remove(entry.path());
}

void drawMissing(const Plan& plan, const std::vector<std::string>& keys, const fs::path& cache,
                 unsigned threads)
{
    const auto missing = [&](const std::string& key) { return !fs::exists(cache / key); };
    if (std::ranges::none_of(keys, missing))
        return;
    const Turn turn(cache);

    struct Step
    {
        SheetWork* work;
        std::size_t source;
        std::uintmax_t cost;
    };
    std::vector<std::unique_ptr<SheetWork>> works;
    std::vector<Step> steps;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (!missing(keys[i]))
            continue;
        works.push_back(std::make_unique<SheetWork>(plan.sheets[i], keys[i]));
        for (std::size_t source = 0; source < plan.sheets[i].sources.size(); ++source)
            steps.push_back({works.back().get(), source, fs::file_size(plan.sheets[i].sources[source].file)});
    }
    // The longest first, so that no core is left alone with one at the end.
    std::ranges::stable_sort(steps, std::greater(), &Step::cost);
    inParallel(threads, steps.size(), [&](std::size_t i) { steps[i].work->draw(steps[i].source, cache); });
    if (!works.empty())
        std::cout << "drew " << steps.size() << " pictures for " << works.size() << " sheets\n";
    forgetOld(cache);
}

void run(const Arguments& arguments)
{
    const Plan plan = readPlan(arguments.plan, arguments.folders);
    const fs::path cache = cacheFolder();
    fs::create_directories(cache);
    std::vector<std::string> keys(plan.sheets.size());
    inParallel(arguments.threads, keys.size(), [&](std::size_t i) { keys[i] = fingerprint(plan.sheets[i]); });
    drawMissing(plan, keys, cache, arguments.threads);
    assemble(arguments, plan, keys, cache);
}

} // namespace

int main(int count, char** words)
{
    try {
        run(readArguments({words + 1, words + count}));
        return EXIT_SUCCESS;
    } catch (const std::exception& fault) {
        std::cerr << "artpack: " << fault.what() << '\n';
        return EXIT_FAILURE;
    }
}
