// What the mail costs at its largest: from the server's answer to the frame that shows it.
#include "data/settings_keys.hpp"
#include "game/open/mail.hpp"
#include "model/mail.hpp"
#include "net/codes.hpp"
#include "screens.hpp"

namespace {

// Builds mail lists, a battle report and its troops as the server would send them, and times the
// frame in which each arrives. The steps form a chain: openOn() shows an empty mailbox, the list
// is answered, a tap opens a report, the summary is answered, and another tap asks for the troops.
// Each measurement walks the chain untimed up to its own answer and times just that one.
constexpr int MAILS = 1000, MEMBERS = 50, KINDS = 10;

JsonWriter headOf(int number)
{
    JsonWriter head;
    // An even number gives win 1 and an odd one 2, so both values take turns in the list.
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
        // The reference holds until the next emplace_back() may move the elements, so it must not
        // outlive this pass.
        JsonWriter& mail = list.emplace_back();
        mail.member("uid", uid)
            .member("type", int(type))
            .member("status", -1)
            .member("time", 1'700'000'000 + uid);
        mail.member("source", concat("Lord", uid)).member("title", concat("Letter ", uid));
        // A report carries its head as an object; a letter carries a list with a single text of
        // 200 characters.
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
        // Kinds run from 101 to 110. The fourth number differs by member and stays below 1000:
        // member 28 gives 1036 % 1000 = 36.
        for (int kind = 0; kind < KINDS; ++kind)
            army.push_back({101 + kind, 4000, 120, 37 * member % 1000, 300});
        members.push_back(JsonWriter().member("name", concat("Lord", member)).member("army", army));
    }
    JsonWriter troops;
    // The same uid as the summary in main(); it is the last that listOf() gives out, with the
    // latest time.
    troops.member("uid", MAILS)
        .member("index", 2)
        .member("teamAttacker", members)
        .member("teamDefneder", members);
    return frameOf(MsgCode::ROLE_MAIL_BATTTLE_REPORT, troops);
}

struct MeasuredMail : MeasuredScreens
{
    // Empties the mailbox, so that the letters of the round before are not shown again, and stores
    // the tab before the view opens. The 40 frames take 640 ms of the client's clock.
    void openOn(MailType tab)
    {
        clear();
        mailboxOf(session, Server::Game) = {};
        settings.set(keys::userMailType, tab);
        openMailView();
        frames(40);
    }
};

} // namespace

int main()
{
    const auto window = openQuietWindow();
    if (!window)
        return 1;
    MeasuredMail mail;
    const std::string letters = listOf(MAILPERSONAL), reports = listOf(MAILFIGHT), troops = troopsOfARally();
    const std::string summary =
        frameOf(MsgCode::ROLE_MAIL_BATTTLE_REPORT, JsonWriter().member("uid", MAILS).member("index", 1));
    const auto askForReport = [&] {
        mail.openOn(MAILFIGHT);
        mail.answer(reports);
        mail.tap("mailFightcell");
    };
    // Repeats the whole way to the report, since openOn() clears the stage in each round.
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
