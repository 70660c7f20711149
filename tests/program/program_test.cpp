// The game as a process of its own, the way a shell or a script starts it.
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "tests/built_file.hpp"
#include "tests/child_log.hpp"
#include "tests/expected_log.hpp"

#include <gmock/gmock.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

using testing::StartsWith;

namespace {

class GameProcess
{
public:
    explicit GameProcess(std::vector<std::string> arguments)
    {
        int input[2];
        int output[2];
        EXPECT_EQ(pipe(input) + pipe(output), 0);
        arguments.insert(arguments.begin(), builtFile("cairnhold"));
        std::vector<char*> words;
        for (std::string& argument : arguments)
            words.push_back(argument.data());
        words.push_back(nullptr);
        process_ = fork();
        if (process_ == 0) {
            dup2(input[0], STDIN_FILENO);
            dup2(output[1], STDOUT_FILENO);
            log_.takeStandardError();
            for (const int end : {input[0], input[1], output[0], output[1]})
                close(end);
            execv(words.front(), words.data());
            _exit(127);
        }
        close(input[0]);
        close(output[1]);
        input_ = fdopen(input[1], "w");
        output_ = fdopen(output[0], "r");
    }
    ~GameProcess()
    {
        if (process_ > 0)
            (void)end(SIGKILL);
        fclose(input_);
        fclose(output_);
    }
    GameProcess(const GameProcess&) = delete;
    GameProcess& operator=(const GameProcess&) = delete;

    std::string ask(std::string_view command)
    {
        fputs(concat(command, "\n").c_str(), input_);
        fflush(input_);
        std::string answer;
        for (int letter = fgetc(output_); letter != EOF && letter != '\n'; letter = fgetc(output_))
            answer += char(letter);
        return answer;
    }
    // The exit code; -1 if it ended otherwise.
    int end(int signal = 0)
    {
        if (signal != 0)
            kill(process_, signal);
        int status = 0;
        waitpid(std::exchange(process_, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    const ChildLog log_;
    pid_t process_;
    FILE* input_;
    FILE* output_;
};

class ProgramTest : public testing::Test
{
protected:
    ~ProgramTest() override { std::filesystem::remove_all(folder_); }
    [[nodiscard]] std::vector<std::string> with(std::vector<std::string> arguments) const
    {
        arguments.insert(arguments.end(), {"--data", folder_ / "data"});
        return arguments;
    }

    const std::filesystem::path folder_ = testing::TempDir() + concat("program-test-", getpid());
};

TEST_F(ProgramTest, AWrongOptionEndsItWithCode2)
{
    EXPECT_EQ(GameProcess({"--fullscren"}).end(), 2);
    EXPECT_EQ(GameProcess({"--version"}).end(), 0);
}

TEST_F(ProgramTest, SavesItsFirstPicture)
{
    const std::filesystem::path shot = folder_ / "first.png";
    EXPECT_EQ(GameProcess(with({"--headless", "--shot", shot})).end(), 0);
    EXPECT_THAT(readFile(shot).value_or(""), StartsWith("\x89PNG"));
    EXPECT_EQ(GameProcess(with({"--shot", "/proc/first.png"})).end(), 1) << "nothing can be written there";
}

TEST_F(ProgramTest, KeepsSavesAndSettingsFromOtherUsers)
{
    EXPECT_EQ(GameProcess(with({"--headless", "--shot", folder_ / "any.png"})).end(), 0);
    constexpr auto OTHERS = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
    const std::filesystem::directory_entry data(folder_ / "data");
    EXPECT_EQ(data.status().permissions() & OTHERS, std::filesystem::perms::none);
    for (const auto& file : std::filesystem::recursive_directory_iterator(data))
        EXPECT_EQ(file.status().permissions() & OTHERS, std::filesystem::perms::none) << file;
}

TEST_F(ProgramTest, AnswersEveryCommandWithOneLine)
{
    GameProcess game(with({"--headless", "--drive", "--layout", "galleryControls"}));
    const std::pair<std::string, const char*> cases[] = {
        {"wait galleryControls", "ok"},
        {"tree", "ok panel"},
        {"tree Nobody", "error there is no Nobody"},
        {"tap Nobody", "error there is no Nobody"},
        {"wait Nobody 0", "error Nobody did not appear within 0 seconds"},
        {"drag galleryControls 10", "error drag needs NAME DX DY"},
        {"drag galleryControls 10 0", "ok"},
        {"seek Table_none Button_none", "error there is no Table_none"},
        {"hold Button_plain", "error hold needs NAME SECONDS"},
        {"hold Nobody 1", "error there is no Nobody"},
        {"hold Button_plain 1 " + (folder_ / "held.png").string(), "ok"},
        {"pinch galleryControls 2", "ok"},
        {"pass 5", "ok"},
        {"shot " + (folder_ / "second.png").string(), "ok"},
        {"dance", "error there is no command dance"},
    };
    for (const auto& [command, answer] : cases)
        EXPECT_THAT(game.ask(command), StartsWith(answer)) << command;
    for (const char* shot : {"held.png", "second.png"})
        EXPECT_TRUE(std::filesystem::exists(folder_ / shot)) << shot;
    EXPECT_EQ(game.ask("quit"), "ok");
    EXPECT_EQ(game.end(), 0);
}

TEST_F(ProgramTest, APresetBeginsASaveOfItsOwnThatTheShellCanSetUp)
{
    EXPECT_EQ(GameProcess(with({"--preset", "palace"})).end(), 2);
    EXPECT_EQ(GameProcess(with({"--anew"})).end(), 2) << "it can't tell which save";
    const std::filesystem::path own = folder_ / "data/realm.db", last = folder_ / "data/preset-town/realm.db";
    ASSERT_TRUE(writeFile(own, "the player's own") && writeFile(last, "from the last time"));

    GameProcess game(with({"--headless", "--drive", "--preset", "town", "--anew"}));
    const std::pair<std::string, const char*> cases[] = {
        {"realm give 9008", "error there is no lord yet"},
        {"enter", "ok"},
        {"realm city 19", "error city 19: the town centre has level 20 already"},
        {"realm diamonds 777; skip 2d", "ok"},
        {"realm help", "ok "},
    };
    for (const auto& [command, answer] : cases)
        EXPECT_THAT(game.ask(command), StartsWith(answer)) << command;
    EXPECT_EQ(readFile(own), "the player's own");
    EXPECT_EQ(readFile(folder_ / "data/preset-town-before-1/realm.db"), "from the last time");
    EXPECT_EQ(game.ask("quit"), "ok");
    EXPECT_EQ(game.end(), 0);

    GameProcess next(with({"--headless", "--drive", "--preset", "town"}));
    EXPECT_EQ(next.ask("enter"), "ok");
    EXPECT_THAT(next.ask("realm city 19"), StartsWith("error")) << "it is the same town";
    EXPECT_FALSE(std::filesystem::exists(folder_ / "data/preset-town-before-2"));
}

class LostFiles : public ProgramTest
{
protected:
    // One run of the game. A tap waits for its button.
    void play(std::initializer_list<std::string_view> commands)
    {
        GameProcess game(with({"--headless", "--drive", "--window", "320x180", "--language", "en"}));
        for (const std::string_view command : commands) {
            if (command.starts_with("tap ")) {
                EXPECT_EQ(game.ask(concat("wait ", command.substr(4), " 60")), "ok");
            }
            EXPECT_THAT(game.ask(command), StartsWith("ok")) << command;
        }
        EXPECT_EQ(game.ask("quit"), "ok");
        EXPECT_EQ(game.end(), 0);
    }
    void SetUp() override
    {
        play(
            {"tap Button_fastRegister", "tap Button_begin", "tap c2", "tap enterGame", "wait LoadingBar 60"});
    }
};

TEST_F(LostFiles, OfTheSettingsCostNoCity)
{
    for (const char* file : {"settings.key", "settings.db"}) {
        SCOPED_TRACE(file);
        ASSERT_TRUE(std::filesystem::remove(folder_ / "data" / file));
        play({"tap Button_recover", "tap Button_begin", "wait LoadingBar 60"}); // and no choice of a country
    }
}

TEST_F(LostFiles, OfTheRealmAreToldAndMadeGood)
{
    ASSERT_TRUE(writeFile(folder_ / "data/realm.db", std::string(5000, '?')));
    play({"tap btn_ok", "tap Button_begin", "wait LoadingBar 60"});
}

TEST_F(LostFiles, DamagedSettingsAreToldAndCostNoCity)
{
    const ExpectedLog warning("The settings begin anew");
    ASSERT_TRUE(writeFile(folder_ / "data/settings.db", std::string(5000, '?')));
    play({"tap btn_ok", "tap Button_recover", "tap Button_begin", "wait LoadingBar 60"});
}

TEST_F(ProgramTest, EndsCleanlyWhenTheSystemWantsItTo)
{
    GameProcess game(with({"--headless", "--drive"}));
    EXPECT_THAT(game.ask("help"), StartsWith("ok"));
    EXPECT_EQ(game.end(SIGTERM), 0);
}

} // namespace
