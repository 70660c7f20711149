#include "alliance/names_view.hpp"

#include "alliance/alliance_screen.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {

struct AllianceManage::Section
{
    std::string_view header;
    std::string_view body;
    AllianceText text;
    std::string FamilyData::*present;
};
const AllianceManage::Section AllianceManage::SECTIONS[] = {
    {"simpleName", "simpleBody", ALLIANCE_TEXT_SHORT_NAME, &FamilyData::shorName},
    {"allianceName", "nameBody", ALLIANCE_TEXT_NAME, &FamilyData::name},
    {"dec", "decBody", ALLIANCE_TEXT_NOTICE, &FamilyData::notice}};

AllianceManage::AllianceManage() : Screen("allianceManage", {.popIn = "bg"})
{
    for (const Section& section : SECTIONS) {
        Form(the(section.header)).onClick("goBtn", [this, &section] { openSection(&section); });
        Form(the(section.body)).onClick("bodyGoBtn", [this] { openSection(nullptr); });
        section.text == ALLIANCE_TEXT_NOTICE ? bindNotice() : bindName(section);
    }
    if (!hasRight(AllianceRight::Rename))
        openSection(&SECTIONS[2]); // the only one that is offered
    keepFresh([this] { hasRight(AllianceRight::Admit) ? showRecord() : close(); });
}

void AllianceManage::bindName(const Section& section)
{
    const Form body(the(section.body));
    TextInput& input = body.the<TextInput>("Input_text");
    input.setLimit(section.text == ALLIANCE_TEXT_NAME ? LONGEST_ALLIANCE_NAME : LONGEST_SHORT_NAME);
    if (const auto price = renamingPrice(session().config, section.text))
        body.setText("payNum", concat("×", numberText(*price)));
    body.onClick("doBtn", [this, &section, &input] { rename(section.text, input.text()); });
    sendOnReturn(body, {"Input_text"}, "doBtn");
}

void AllianceManage::bindNotice()
{
    TextInput& input = the<TextInput>("decEb");
    onClick("editorBtn", [this, &input] {
        input.setText(ownRecord().notice);
        editNotice(true);
    });
    onClick("saveBtn", [this, &input] { change(ALLIANCE_TEXT_NOTICE, input.text()); });
}

void AllianceManage::showRecord()
{
    const FamilyData alliance = ownRecord();
    showFlag(*this, "Image_flag", FlagId(alliance.familyFlag));
    setText("Text_name", taggedName(alliance));
    showNotice(*this, "Text_notice", alliance);
    for (const Section& section : SECTIONS)
        Form(the(section.header)).setText("Text_now", alliance.*section.present);
    showNotice(Form(the("dec")), "Text_now", alliance);
    showSections();
}

void AllianceManage::showSections()
{
    for (const Section& section : SECTIONS) {
        const bool isOffered = section.text == ALLIANCE_TEXT_NOTICE || hasRight(AllianceRight::Rename);
        setShown(section.header, isOffered && &section != open_);
        setShown(section.body, isOffered && &section == open_);
    }
}

void AllianceManage::openSection(const Section* section)
{
    open_ = section;
    if (section && section->text != ALLIANCE_TEXT_NOTICE)
        Form(the(section->body)).setText("Input_text", "");
    editNotice(false);
    showSections();
}

void AllianceManage::editNotice(bool edits)
{
    setShown("Panel_notice", !edits);
    setShown("decEb", edits);
    setActive("editorBtn", !edits);
    setActive("saveBtn", edits);
}

void AllianceManage::rename(AllianceText which, const std::string& name)
{
    const std::optional<std::int64_t> price = renamingPrice(session().config, which);
    if (price > session().user.wealth.diamond)
        return showMessageDialog(tr("DIAMOND_SHORTAGE"), {}, {.warns = true});
    if (which == ALLIANCE_TEXT_SHORT_NAME && name.empty())
        return showTips(tr("ALLIANCE_NOT_NULL_INTROUE"), Tip::Red);
    if (which == ALLIANCE_TEXT_NAME && std::ssize(name) < SHORTEST_ALLIANCE_NAME)
        return showTips(tr("ALLIANCE_NAME_GREATER_THREE"), Tip::Red);
    confirmDiamonds(price, [this, which, name] { change(which, name); });
}

void AllianceManage::change(AllianceText which, const std::string& text)
{
    ask(msg::updateNoticeFamily(which, text), [this, changed = open_](const Content& reply) {
        if (!reply["notice"].toBool())
            return;
        showTips(tr("AMEND_SUCCEED"));
        if (open_ == changed) // else he writes in another one already
            close();
    });
}

} // namespace alliance
