// What the mail costs at its largest: from the server's answer to the frame that shows it.
#include "client.hpp"
#include "compare.hpp"
#include "data/settings_keys.hpp"
#include "engine/draw/window.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/ui/driver.hpp"
#include "game/open/mail.hpp"
#include "model/mail.hpp"

namespace {

constexpr Limit ONE_FRAME{.milliseconds = 16};
constexpr int MAILS = 1000, MEMBERS = 50, KINDS = 10;

JsonWriter headOf(int number)
{
    JsonWriter head;
    head.member("x", 800 + number % 50).member("y", 400).member("rType", 3).member("win", 1 + number % 2);
    head.member("ft", 1)
        .member("nm", "Farmland")
        .member("llv", 8)
        .member("atcNum", MEMBERS)
        .member("defNum", 1);
    head.member("attacker", "Rowan").member("alv", 20).member("aFamilyFlag", 1);
    head.member("defender", concat("Lord", number)).member("dlv", 18).member("dFamilyFlag", 2);
    return head;
}

std::string listOf(MailType type)
{
    std::vector<JsonWriter> list;
    for (int uid = 1; uid <= MAILS; ++uid) {
        JsonWriter& mail = list.emplace_back();
        mail.member("uid", uid)
            .member("type", int(type))
            .member("status", -1)
            .member("time", 1'700'000'000 + uid);
        mail.member("source", concat("Lord", uid)).member("title", concat("Letter ", uid));
        if (type == MAILFIGHT)
            mail.member("content", headOf(uid));
        else
            mail.member("content", std::vector{std::string(200, 'x')});
    }
    return frameOf(MsgCode::ROLE_MAIL_INFO, JsonWriter().member("list", list));
}

std::string troopsOfARally()
{
    std::vector<JsonWriter> members;
    for (int member = 0; member < MEMBERS; ++member) {
        std::vector<std::vector<int>> army;
        for (int kind = 0; kind < KINDS; ++kind)
            army.push_back({101 + kind, 4000, 120, 37 * member % 1000, 300});
        members.push_back(JsonWriter().member("name", concat("Lord", member)).member("army", army));
    }
    JsonWriter troops;
    troops.member("uid", MAILS)
        .member("index", 2)
        .member("teamAttacker", members)
        .member("teamDefneder", members);
    return frameOf(MsgCode::ROLE_MAIL_BATTTLE_REPORT, troops);
}

struct MeasuredMail : MeasuredClient
{
    MeasuredMail() { session.config.loadAll(resources(), "en"); }
    // A scene ends before its session.
    ~MeasuredMail() { clear(); }

    void clear()
    {
        stage.play(std::make_unique<Node>());
        frames(2);
    }
    void frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            clock.pass(16ms);
            session.update();
            stage.advance();
            canvas.begin({0, 0, stage.size().width, stage.size().height});
            stage.draw(canvas);
        }
    }
    void answer(const std::string& frame)
    {
        stream.deliver(frame);
        frames(1);
    }
    void openOn(MailType tab)
    {
        stream.deliver(frameOf(MsgCode::PONG, {})); // or the server would count as lost
        clear();
        mailboxOf(session, Server::Game) = {};
        settings.set(keys::userMailType, tab);
        openMailView();
        frames(40);
    }
    void tap(std::string_view name)
    {
        if (const std::string problem = driver.tap(name); !problem.empty())
            std::printf("  %s\n", problem.c_str());
    }

    Canvas canvas;
    Driver driver{stage, [this](int count) { frames(count); }};
};

// Only the frame of the answer counts, not the way there.
void measure(const char* what, const std::function<void()>& prepare, const std::function<void()>& answer)
{
    std::vector<double> times;
    for (int round = 0; round < 11; ++round) {
        prepare();
        times.push_back(millisecondsOf(answer));
    }
    std::ranges::sort(times);
    std::printf("  %-52s %9.2f ms", what, times[times.size() / 2]);
    printLimit("  at most %.3g ms", ONE_FRAME.milliseconds, times[times.size() / 2]);
    std::printf("\n");
}

} // namespace

int main()
{
    setLogSink([](LogLevel, std::string_view) {});
    std::string problem;
    const auto window = Window::open({}, &problem); // for the pictures to be loaded to
    if (!window) {
        std::printf("%s\n", problem.c_str());
        return 1;
    }
    MeasuredMail mail;
    const std::string letters = listOf(MAILPERSONAL), reports = listOf(MAILFIGHT), troops = troopsOfARally();
    const std::string summary =
        frameOf(MsgCode::ROLE_MAIL_BATTTLE_REPORT, JsonWriter().member("uid", MAILS).member("index", 1));
    const auto askForReport = [&] {
        mail.openOn(MAILFIGHT);
        mail.answer(reports);
        mail.tap("mailFightcell");
    };
    const auto askForTroops = [&] {
        askForReport();
        mail.answer(summary);
        mail.frames(40);
        mail.tap("Button_m_f_Infor");
    };
    std::printf("\nMail: from the answer to the end of its frame, outside of the GL calls\n");
    measure(
        "1,000 letters", [&] { mail.openOn(MAILPERSONAL); }, [&] { mail.answer(letters); });
    measure(
        "1,000 reports", [&] { mail.openOn(MAILFIGHT); }, [&] { mail.answer(reports); });
    measure("the report of a rally", askForReport, [&] { mail.answer(summary); });
    measure("its troops: 50 members a side, 10 kinds each", askForTroops, [&] { mail.answer(troops); });
}
