// Draws the game's pictures and packs them into textures:
//
//     artpack res/art build/art [-j jobs] [--from folder]… [--turn program]
//
// A sheet's textures depend on its sources alone, so they are kept in a cache that all build folders share,
// under a hash of those. What hasn't changed is neither drawn nor written again. With --turn, each job that
// draws is a process of its own, started through that program, which may let it wait for a free core.

#include "artpack/drawing.hpp"
#include "artpack/sheet.hpp"

#include <fcntl.h>
#include <glib.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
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
    std::vector<std::string> words; // as they were given
    fs::path art, target;
    std::string turn;
    bool helper = false; // one of the jobs of another artpack
    std::vector<fs::path> folders;
    unsigned threads = std::max(1U, std::thread::hardware_concurrency());
};

Arguments readArguments(const std::vector<std::string>& words)
{
    Arguments arguments;
    arguments.words = words;
    std::vector<fs::path> paths;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "-j" && hasValue)
            arguments.threads = static_cast<unsigned>(std::max(1, std::atoi(words[++i].c_str())));
        else if (words[i] == "--from" && hasValue)
            arguments.folders.emplace_back(words[++i]);
        else if (words[i] == "--turn" && hasValue)
            arguments.turn = words[++i];
        else if (words[i] == "--helper")
            arguments.helper = true;
        else
            paths.emplace_back(words[i]);
    }
    if (paths.size() != 2)
        throw std::runtime_error(
            "usage: artpack <art folder> <target folder> [-j jobs] [--from folder]... [--turn program]");
    arguments.art = fs::absolute(paths[0]);
    arguments.target = paths[1];
    arguments.folders.push_back(arguments.art);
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

// The right to draw a sheet: jobs and builds that run at the same time would draw the same ones.
class Claim
{
public:
    enum Patience
    {
        Wait = LOCK_EX,
        PassOver = LOCK_EX | LOCK_NB
    };
    Claim(const fs::path& entry, Patience patience)
        : file_(open((entry.string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666)),
          held_(flock(file_, patience) == 0)
    {}
    ~Claim() { close(file_); }
    Claim(const Claim&) = delete;
    Claim& operator=(const Claim&) = delete;

    [[nodiscard]] bool held() const { return held_; }

private:
    int file_;
    bool held_;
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

struct Task
{
    const Sheet* sheet;
    std::string key;
    std::uintmax_t cost;
};

// The longest first, so that no core is left alone with one at the end.
std::vector<Task> missingSheets(const Plan& plan, const std::vector<std::string>& keys, const fs::path& cache)
{
    std::vector<Task> tasks;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (fs::exists(cache / keys[i]))
            continue;
        tasks.push_back({&plan.sheets[i], keys[i], 0});
        for (const Source& source : plan.sheets[i].sources)
            tasks.back().cost += fs::file_size(source.file);
    }
    std::ranges::stable_sort(tasks, std::greater(), &Task::cost);
    return tasks;
}

void draw(const std::vector<Task>& tasks, const fs::path& cache, Claim::Patience patience)
{
    for (const Task& task : tasks)
        if (const Claim claim(cache / task.key, patience); claim.held() && !fs::exists(cache / task.key))
            drawSheet(*task.sheet, task.key, cache);
}

void runHelper(const Arguments& arguments)
{
    std::vector<std::string> words{arguments.turn, fs::read_symlink("/proc/self/exe")};
    words.insert(words.end(), arguments.words.begin(), arguments.words.end());
    words.insert(words.end(), {"--helper", "-j", "1"});
    std::vector<char*> pointers;
    for (std::string& word : words)
        pointers.push_back(word.data());
    pointers.push_back(nullptr);
    pid_t helper = 0;
    int status = 0;
    if (posix_spawn(&helper, pointers[0], nullptr, nullptr, pointers.data(), environ) != 0 ||
        waitpid(helper, &status, 0) != helper || status != 0)
        throw std::runtime_error("a job has failed");
}

void drawTogether(const Arguments& arguments, const std::vector<Task>& tasks, const fs::path& cache)
{
    inParallel(arguments.threads, std::min<std::size_t>(arguments.threads, tasks.size()), [&](std::size_t) {
        if (arguments.turn.empty())
            draw(tasks, cache, Claim::PassOver);
        else
            runHelper(arguments);
    });
    draw(tasks, cache, Claim::Wait); // for those that another build is drawing

    std::size_t pictures = 0;
    for (const Task& task : tasks)
        pictures += task.sheet->sources.size();
    std::cout << "drew " << pictures << " pictures for " << tasks.size() << " sheets\n";
    forgetOld(cache);
}

void run(const Arguments& arguments)
{
    const Plan plan = readPlan(arguments.art, arguments.folders);
    const fs::path cache = cacheFolder();
    fs::create_directories(cache);
    std::vector<std::string> keys(plan.sheets.size());
    inParallel(arguments.threads, keys.size(), [&](std::size_t i) { keys[i] = fingerprint(plan.sheets[i]); });
    const std::vector<Task> tasks = missingSheets(plan, keys, cache);
    if (arguments.helper)
        return draw(tasks, cache, Claim::PassOver);
    if (!tasks.empty())
        drawTogether(arguments, tasks, cache);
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
