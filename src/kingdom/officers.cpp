// The king with his motto and the officers, and the dialog in which a post is filled or emptied.
#include "data/config/constants.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/text_input.hpp"
#include "game/row_names.hpp"
#include "kingdom/pages.hpp"
#include "kit/countdown.hpp"
#include "kit/tips.hpp"
#include "net/msg/kingdom.hpp"
#include "rules/typed_text.hpp"

namespace kingdom {
namespace {

const NamesRows posts(CfgType::KINGDOM_OFFICER, nameIn<OfficerRow>);

const kingdom_officerData& court()
{
    return kingdomData().kingdom_OfficerData;
}

std::int64_t priceOf(ConstKey key)
{
    return std::int64_t(constant(session().config, key));
}

class Appointment : public NamingDialog
{
public:
    explicit Appointment(const OfficerRow& post)
        : NamingDialog("kingdomView_officer_hire", tr("KINGDOMVIEW_OFFICER_HIRE_LIST_TITLE"),
                       post.id == KINGS_POST),
          post_(post)
    {
        setText("Text_title", post.name);
        setPicture("Image_seal", post.seal);
        setText("Text_diamond", tr("KINGDOMVIEW_OFFICER_HIRE_TEXT_DIAMOND",
                                   priceOf(ConstKey::CK_ASSIGN_OFFICER_DIAMOND_COST)));
        the<TableView>("Table_property").show(int(post.buffId.size()), [this](Node& node, int index) {
            const KingdomBuffRow& buff = session().config[post_.buffId[std::size_t(index)]];
            Form(node).setPicture("Image_icon", "icon/" + buff.icon);
            Form(node).setText("Text_desc", buff.desc);
        });
        if (court().autoCountDown)
            ::countDown(the<Node>("Text_autoCD"),
                        {.end = *court().autoCountDown,
                         .format = labelledTime(tr("KINGDOMVIEW_OFFICER_HIRE_TEXT_AOTUCD"))});
        onClick("Button_left", [this] { setStatus(status_hire); });
        onClick("Button_cancel", [this] { setStatus(status_check); });
        onClick("Button_right", [this] { order(false); });
        onClick("Button_confirm", [this] { order(true); });
        setStatus(status_check);
    }

private:
    enum Status
    {
        status_check,
        status_hire
    };

    void setStatus(Status status)
    {
        const bool hires = status == status_hire, isKings = post_.id == KINGS_POST;
        const OfficerData* const holder = court().holderOf(post_.id);
        const bool isEntitled = isKings ? court().identity : myDegree() == KINGS_POST;
        setShown("Panel_check", !hires);
        setShown("Panel_hire", hires);
        setShown("Button_alliance", hires);
        setActive("Button_left", isEntitled && !holder);
        setActive("Button_right", isEntitled && holder && !isKings);
        setShown("Input_name", hires || holder);
        setShown("Text_vacant", !hires && !holder);
        widget("Input_name").setEnabled(hires);
        setText("Input_name", !hires && holder ? holder->name : "");
        setShown("Panel_diamond", hires || (!holder && !isKings));
        setShown("Text_autoCD", !hires && !holder && isKings && court().autoCountDown);
        onNamed();
    }

    void onNamed() override { setActive("Button_confirm", !typedName().empty()); }

    void order(bool appoints)
    {
        if (!typedName().empty())
            send(msg::kingdom_admin_officer(typedName(), int(post_.id.number()), appoints), {.closes = true});
        else if (appoints)
            showTips(tr("KINGDOMVIEW_OFFICER_HIRE_TIPS_P1"));
    }

    const OfficerRow& post_;
};

std::optional<std::string> faultOf(const std::string& motto)
{
    if (motto.empty())
        return tr("KINGDOMVIEW_OFFICER_TIPS_P4");
    if (isTooShort(motto, SHORTEST_MOTTO))
        return tr("KINGDOMVIEW_OFFICER_TIPS_P1");
    if (getStringLength(motto) > LONGEST_MOTTO)
        return tr("KINGDOMVIEW_OFFICER_TIPS_P2");
    if (!court().updateAble &&
        session().user.wealth.diamond < priceOf(ConstKey::CK_CHANGE_COUNTRY_NOTICE_DIAMOND_COST))
        return tr("KINGDOMVIEW_OFFICER_TIPS_P3");
    return {};
}

} // namespace

Officers::Officers() : Screen("kingdomView_officer")
{
    onClick("Button_king", [this] { openChild<Appointment>(session().config[KINGS_POST]); });
    onClick("Button_rename", [this] { setManifesto(true); });
    onClick("Button_mottoCancel", [this] { setManifesto(false); });
    onClick("Button_mottoConfirm", [this] { sendMotto(); });
    on(MsgCode::KINGDOM_TYPE_DETAIL, [this](const Content&) { setOfficerData(); });
    on(MsgCode::KINGDOM_ADMIN_OFFICER, [this](const Content&) { setOfficerData(); });
    on(MsgCode::KINGDOM_CHANGE_MOTTO, [this](const Content& c) {
        if (c["result"].toInt() != 1)
            return;
        setManifesto(false);
        setOfficerData();
    });
    setManifesto(false);
    setOfficerData();
}

void Officers::setOfficerData()
{
    const OfficerData* const king = court().holderOf(KINGS_POST);
    setText("Text_notice",
            court().kingWorlds.empty() ? tr("KINGDOMVIEW_OFFICER_TEXT_NOTICE") : court().kingWorlds);
    for (const std::string_view name : {"Image_king", "Panel_kingName", "Text_time"})
        setShown(name, king);
    setShown("Text_noKing", !king);
    if (king) {
        setText("Text_alliance", concat('[', king->shortName, ']'));
        setText("Text_kingName", king->name);
        ::countDown(the<Node>("Text_time"),
                    {.end = court().countDown, .format = labelledTime(tr("KINGDOMVIEW_OFFICER_TEXT_TIME"))});
    }

    std::vector<const OfficerRow*> rows;
    for (const OfficerRow& post : session().config.all<OfficerRow>())
        if (post.id != KINGS_POST)
            rows.push_back(&post);
    TableView& table = the<TableView>("List_posts");
    table.show(int(rows.size()),
               [this, rows](Node& node, int index) { showPost(node, *rows[std::size_t(index)]); });
    table.onTap([this, &table, rows](int index) {
        table.mark(index);
        openChild<Appointment>(*rows[std::size_t(index)]);
    });
}

void Officers::showPost(Node& node, const OfficerRow& post) const
{
    const OfficerData* const holder = court().holderOf(post.id);
    const Form row(node);
    node.setName(concat("post_", post.id.number()));
    row.setText("Text_post", post.name);
    row.setPicture("Image_seal", post.seal);
    row.the<Image>("Image_seal").setGrey(!holder);
    row.setShown("Panel_held", holder);
    row.setShown("Panel_vacant", !holder);
    row.setShown("Image_plus", myDegree() == KINGS_POST);
    if (!holder)
        return;
    row.setText("Text_name", holder->name);
    row.setText("Text_level", tr("USE_LEVEL", holder->level));
    row.setText("Text_power", shortNumber(holder->fightPower));
}

void Officers::setManifesto(bool edits)
{
    setShown("Panel_editor", edits);
    setShown("Panel_motto", !edits);
    setShown("Image_mottoPrice", !court().updateAble);
    setText("Text_mottoPrice", court().updateAble
                                   ? tr("KINGDOMVIEW_OFFICER_TEXT_RENAME_DIAMOND")
                                   : numberText(priceOf(ConstKey::CK_CHANGE_COUNTRY_NOTICE_DIAMOND_COST)));
}

void Officers::sendMotto()
{
    const std::string motto = the<TextInput>("Input_motto").text();
    if (const std::optional<std::string> fault = faultOf(motto))
        showTips(*fault, Tip::Red);
    else
        send(msg::kingdom_change_motto(motto));
}

} // namespace kingdom
