#include "mail/letters.hpp"

#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/row_names.hpp"
#include "game/share_text.hpp"
#include "kit/banners.hpp"
#include "kit/form.hpp"
#include "kit/map_geometry.hpp"
#include "kit/time_text.hpp"

namespace mail {
namespace {

using Values = std::vector<std::string>;

std::string nameOr(CfgType table, const std::string& id, std::string_view detail = {})
{
    return rowName(table, id, detail).value_or(id);
}

std::optional<Values> fortNamed(CfgType table, const std::string& id)
{
    const RowName name = rowName(table, id);
    if (!name)
        return std::nullopt;
    return Values{*name + coordinatesText(getCoordByFortId(FortId(parseInt(id).value_or(0))))};
}

// What stands behind the pieces of a template. Nothing where the mail can't be put into words.
std::optional<Values> valuesOf(const MailData& mail)
{
    using enum CfgType;
    const std::int64_t id = mail.words.number();
    if ((id >= 14 && id <= 19 && mail.param.size() < 3) || (id == 20 && mail.param.size() < 4))
        return std::nullopt;
    Values p = mail.param;
    p.resize(std::max<std::size_t>(p.size(), 2));
    switch (id) {
    case 14:
    case 15:
    case 17:
    case 18:
        return Values{nameOr(GODGENERAL_FIGHT, p[1], p[2]), nameOr(CFG_SOLDIER, p[0])};
    case 16:
    case 19:
        return Values{nameOr(CFG_SOLDIER, p[0])};
    case 20:
        return Values{nameOr(GODGENERAL_FIGHT, p[0], p[1]), p[2], p[3]};
    case 22:
        return fortNamed(session().crossMapShown ? NETBATTLE_FORTDATA : FORTDATA, p[0]);
    case 24:
        return Values{nameOr(PVE_TASK, p[0])};
    case 25:
        return fortNamed(FORTDATA, p[0]);
    case 129:
    case 130:
        p[0] = nameOr(HERO, p[0]);
        return p;
    case 163:
    case 164:
        p[1] = nameOr(KINGDOM_OFFICER, p[1]);
        return p;
    case 3101:
    case 3102:
    case 3103:
    case 3104:
    case 3201:
        p[0] = nameOr(ACTIVITY_LIST, p[0]);
        return p;
    default:
        return p;
    }
}

std::string templateText(const MailData& mail)
{
    const std::optional<Values> values = valuesOf(mail);
    if (!values)
        return "";
    std::string text;
    std::size_t next = 0;
    for (const std::string_view piece : split(session().config[mail.words].content, '|')) {
        text += piece;
        if (next < values->size())
            text += (*values)[next++];
    }
    return text;
}

std::string_view iconOf(const MailData& mail)
{
    if (tabOf(mail.type) == MAILPERSONAL)
        return "icon/mail-sent";
    return mail.isUnread() ? "icon/mail-unread" : "icon/mail-read";
}

std::string ageOf(const MailData& mail)
{
    const Millis age = session().serverClock.now() - mail.time;
    return age < 24h ? tr("MAIL_TIME_TODAY") : timeAgo(age);
}

} // namespace

std::string titleOf(const MailData& mail)
{
    if (mail.type == MAILPERSONALSHARE)
        return tr("SHAREBYMAILVIEW_TIPS_P1", mail.sent ? session().user.lord.name : mail.source);
    return mail.type == MAILSYSTEMTEMPLATE ? session().config[mail.words].title : mail.title;
}

std::string senderOf(const MailData& mail)
{
    return tabOf(mail.type) == MAILSYSTEM ? tr("MAIL_SYSTEM") : mail.source;
}

std::string textOf(const MailData& mail)
{
    if (mail.type == MAILSYSTEMTEMPLATE)
        return templateText(mail);
    if (mail.type != MAILPERSONALSHARE)
        return mail.text;
    const std::optional<Share> share = parseShare(mail.text);
    return share ? plainShareText(*share) : "";
}

std::optional<Tile> placeOf(const MailData& mail)
{
    const std::size_t first = mail.words == MailTemplateId(11) ? 1 : mail.words == MailTemplateId(20) ? 2 : 0;
    if (first == 0 || mail.param.size() < first + 2)
        return std::nullopt;
    const auto x = parseInt(mail.param[first]), y = parseInt(mail.param[first + 1]);
    return x && y ? std::optional(Tile{int(*x), int(*y)}) : std::nullopt;
}

void showLetterRow(Node& node, const MailData& mail, bool selected)
{
    const Form row(node);
    const bool waits = mail.isUnread() || mail.holdsItems();
    row.setShown("Image_pitch_on", selected);
    const bool hasFace = tabOf(mail.type) == MAILPERSONAL && !mail.sent;
    row.setShown("Panel_face", hasFace);
    row.setShown("In_mail_Icon", !hasFace);
    if (hasFace)
        showFace(row, mail.face);
    else
        row.setPicture("In_mail_Icon", iconOf(mail));
    row.setShown("In_read_Icon", !mail.itemList.empty());
    row.the<Node>("In_read_Icon").setOpacity(mail.holdsItems() ? 1 : 0.4f);
    row.setShown("In_mail_hint", waits);
    row.setText("Text_2", tr("LABEL", mail.sent ? tr("MAIL_RECIPIENTS") : tr("MAIL_ADDRESSER")));
    row.setText("In_cell_people", senderOf(mail));
    row.setText("In_cell_time", ageOf(mail));

    TextStyle look = textLook(waits || selected ? "text" : "text soft");
    if (const std::string& style = session().config[mail.words].titleStyle; !style.empty())
        look.colour = parseMaillExtParam(style);
    createMarquee(row.the("Panel_titleMask"), titleOf(mail), look);
}

} // namespace mail
