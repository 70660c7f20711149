// A letter to other lords. Only the leader of an alliance and his deputies may write to more than one.
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "game/open/mail.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "model/alliance.hpp"
#include "model/mail.hpp"
#include "net/msg/alliance.hpp"
#include "net/msg/mail.hpp"
#include "net/msg/session.hpp"
#include "rules/typed_text.hpp"

namespace mail {
namespace {

using Names = std::vector<std::string>;

constexpr float ABOVE_KEYBOARD = 190; // the words then stand in the upper half of the screen

class SendMailCell : public Screen
{
public:
    // A tap beside it must not throw a letter away.
    explicit SendMailCell(std::string_view mailName, PlayerId lord = {})
        : Screen("sendMailCell", {.popIn = "bg_frame", .backdropCloses = false})
    {
        setText("TextField_name", mailName);
        if (session().device.profile.platform != Platform::Desktop)
            liftWhileTyping(the<TextInput>("TextField_balabla"), the("bg_frame"), ABOVE_KEYBOARD);
        onClick("Button_send", [this] { sendLetter(); });
        onClick("Button_list", [this] { openFamilyList(); });
        onClick("btn_quick_select", [this] { quickSelect(); });
        for (const char* name : {"Panel_list", "Button_listDone"})
            onClick(name, [this] { closeFamilyList(); });
        on(MsgCode::MSG_FAMILY_INIT_MEMBER_LIST, [this](const Content&) { takeMembers(); });
        if (hasAlliance())
            session().send(msg::getListMember());
        if (lord != PlayerId())
            ask(msg::roleInfor(lord).via(Route::Game), // which delivers the letter
                [this, told = std::string(mailName)](const Content& c) {
                    if (typed("TextField_name") == told)
                        setText("TextField_name", c["name"].toText());
                });
    }

private:
    [[nodiscard]] const std::string& typed(std::string_view input) const
    {
        return the<TextInput>(input).text();
    }

    [[nodiscard]] Names typedNames() const
    {
        Names names;
        for (const std::string_view name : split(typed("TextField_name"), ','))
            if (!trim(name).empty())
                names.emplace_back(trim(name));
        return names;
    }

    [[nodiscard]] bool whetherSelectMult(std::size_t recipients) const
    {
        if (recipients > 1 && !leads_)
            showTips(tr("SENDMAILCELL_TIPS_P1"), Tip::Red);
        return recipients <= 1 || leads_;
    }

    [[nodiscard]] std::string problem() const
    {
        const std::string &title = typed("TextField_title"), &text = typed("TextField_balabla");
        if (typedNames().empty())
            return tr("MAIL_FILL_RECOPIENTS");
        if (getStringLength(title) > LONGEST_MAIL_TITLE)
            return tr("MAIL_TITLE_NOT_BEYOND", mostLike(title, getStringLength(title), LONGEST_MAIL_TITLE));
        if (text.empty())
            return tr("MAIL_CONENT_NOT_EMPTY");
        if (getStringLength(text) > LONGEST_MAIL)
            return tr("MAIL_CONENT_SEND", mostLike(text, getStringLength(text), LONGEST_MAIL));
        return "";
    }

    void sendLetter()
    {
        if (const std::string tip = problem(); !tip.empty())
            return showTips(tip, Tip::Red);
        if (!whetherSelectMult(typedNames().size()))
            return;
        const std::string to = typed("TextField_name"), title = typed("TextField_title");
        const std::string text = typed("TextField_balabla");
        const std::string theirTitle = title.empty() ? tr("MAIL_COME_FROM", session().user.lord.name) : title;
        ask(msg::chatMail(typedNames(), theirTitle, text),
            [=, this](const Content& c) {
                const auto answer = MailAnswer(c["alertId"].toInt());
                tell(answer);
                if (answer != MailAnswer::Sent)
                    return;
                setWroteMail(session(), MAILPERSONAL, to, title.empty() ? tr("MAIL_DIRECT", to) : title,
                             text);
                close();
            },
            {.waits = true});
    }

    static void tell(MailAnswer answer)
    {
        switch (answer) {
        case MailAnswer::NoSuchLord:
            return showTips(tr("MAIL_PLAYER_NONENTITY"), Tip::Red);
        case MailAnswer::ToOneself:
            return showTips(tr("MAIL_SEND_MY"), Tip::Red);
        case MailAnswer::BadName:
            return showTips(tr("MAIL_NAME_NOT_LENGTH"), Tip::Red);
        case MailAnswer::Illegal:
            showTipsMessageDialog(tr("USE_ILLEGALITY"));
            return;
        case MailAnswer::Sent:
            return showTips(tr("USE_SEND_SUCCEED"));
        }
    }

    // --- The members of the alliance ---

    void takeMembers()
    {
        members_.clear();
        for (const auto& [uid, member] : ownAlliance().familyMemberList)
            if (uid == session().user.lord.uid)
                leads_ = member.degree <= DEGREE_DEPUTY;
            else
                members_.push_back(member.name);
        showMembers();
    }

    [[nodiscard]] bool isChosen(const std::string& name) const
    {
        return std::ranges::count(chosen_, name) > 0;
    }
    [[nodiscard]] std::size_t ticked() const
    {
        return std::size_t(
            std::ranges::count_if(members_, [this](const auto& name) { return isChosen(name); }));
    }

    void choose(const std::string& name, bool chosen)
    {
        if (!chosen)
            std::erase(chosen_, name);
        else if (!isChosen(name))
            chosen_.push_back(name);
    }

    void showMembers()
    {
        the<TableView>("list_members").show(int(members_.size()), [this](Node& node, int index) {
            const Form row(node);
            const std::string& name = members_[std::size_t(index)];
            auto& box = row.the<CheckBox>("cbox_member");
            row.setText("text_name_member", name);
            box.setChecked(isChosen(name));
            box.onChange([this, name, &box](bool checked) {
                choose(name, checked && whetherSelectMult(ticked() + 1));
                box.setChecked(isChosen(name));
            });
        });
    }

    void openFamilyList()
    {
        if (!hasAlliance())
            return showTips(tr("ALLIANCE_NOT_ADD_YOU"), Tip::Red);
        chosen_.clear();
        for (const std::string& name : typedNames())
            choose(name, true);
        showMembers();
        setShown("Panel_list", true);
        showLayer(the("Panel_list"), the("Panel_members"));
    }

    void quickSelect()
    {
        if (!whetherSelectMult(members_.size()))
            return;
        const bool all = ticked() < members_.size();
        for (const std::string& name : members_)
            choose(name, all);
        showMembers();
    }

    void closeFamilyList()
    {
        setText("TextField_name", joined(chosen_, ","));
        setShown("Panel_list", false);
    }

    Names members_; // but the player
    Names chosen_;  // while the list is open: also names that were typed
    bool leads_ = false;
};

const Provides writing(popupMailView, [](const std::string& name) { open<SendMailCell>(name); });
const Provides writingTo(openLetterTo,
                         [](PlayerId lord, const std::string& name) { open<SendMailCell>(name, lord); });

} // namespace
} // namespace mail
