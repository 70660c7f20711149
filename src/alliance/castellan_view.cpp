#include "alliance/castellan_view.hpp"

#include "alliance/alliance_screen.hpp"
#include "data/config/buffs.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

constexpr Seconds BUTTON_RESTS = 2s;

std::string linesOf(const Bonuses& bonuses)
{
    return joined(bonuses, "\n", [](const auto& bonus) {
        return concat(bonusName(bonus.first), ' ', bonusValue(bonus.first, bonus.second));
    });
}

} // namespace

AllianceFortInfoslayer::AllianceFortInfoslayer(const FortRow& fort)
    : Screen("AllianceFortInfoslayer", {.popIn = "bg"}), fortId_(fort.id)
{
    setleftData(fort);
    keepFresh([this] { initTabViewList(); });
    ask(msg::alliancefortinfo_init(fortId_), [this](const Content& reply) { setrightData(reply); });
}

void AllianceFortInfoslayer::setleftData(const FortRow& fort)
{
    setPicture("Image_fort", concat("map/fort-", fort.icon));
    setPicture("Image_god", heroBgHeadIcon(fort.herotype));
    setText("Text_fortName", fort.name);
    setText("Text_desc1", linesOf(fort.ext));
    if (const BuffRow* const buff = session().config.find(fort.castellanBuff))
        setText("Text_desc_2", linesOf(buff->effect));
}

void AllianceFortInfoslayer::setrightData(const Json& reply)
{
    for (const Json entry : reply["fm"])
        members_.push_back({.uid = PlayerId(entry["uid"].toInt()),
                            .name = entry["name"].toText(),
                            .face = HeroId(entry["faceIcon"].toInt()),
                            .level = int(entry["level"].toInt()),
                            .power = entry["power"].toInt(),
                            .contribution = entry["contribution"].toInt(),
                            .appoint = Post(entry["appoint"].toInt())});
    coolTime(reply);
    initTabViewList();
}

void AllianceFortInfoslayer::coolTime(const Json& reply)
{
    const Millis cooling(reply["cooling"].toInt());
    setShown("Text_83", cooling > 0ms);
    ::countDown(the<Node>("Text_83"), {.end = EndTime(session().device.clock, cooling),
                                       .then = [this] { setShown("Text_83", false); },
                                       .format = labelledTime(tr("USE_COOLING_IN"))});
}

void AllianceFortInfoslayer::initTabViewList()
{
    showEach(the<TableView>("Panel_tableView"), members_,
             [this](const Form& row, const Member& member) { initListData(row, member); });
}

void AllianceFortInfoslayer::initListData(const Form& row, const Member& member)
{
    row.setShown("Image_castellan", member.appoint == Post::Here);
    showFace(row, member.face);
    row.setShown("Image_post", member.appoint != Post::None);
    row.setText("fortName", member.name);
    row.setText("fortRing", member.level);
    row.setText("fortDescribe", member.power);
    row.setText("fortDescribe_fight", member.contribution);
    row.setShown("Button_weren", hasRight(AllianceRight::AppointCastellan));
    row.setText("Button_weren", member.appoint == Post::None   ? tr("HEROENTERVIEW_TITLE")
                                : member.appoint == Post::Here ? tr("HEROENTERSELECTVIEW_DOWN")
                                                               : tr("HEROENTERSELECTVIEW_ISWORKING"));
    row.onClick("Button_weren", [this, row, member] {
        row.widget("Button_weren").lock(BUTTON_RESTS);
        changePost(member);
    });
}

void AllianceFortInfoslayer::changePost(const Member& member)
{
    if (member.appoint == Post::None)
        confirm(tr("ALLIANCEFORTINFO_SUREWEIREN"), [this, uid = member.uid] {
            ask(msg::alliancefortinfo_Send(fortId_, uid), [this](const Content& reply) {
                takeAnswer(reply, Post::Here);
                showTips(tr("ALLIANCEFORT_SUCCESS"));
            });
        });
    else if (member.appoint == Post::Here)
        confirm(tr("ALLIANCEFORTINFO_SUREXIEZAI"), [this] {
            ask(msg::alliancefortinfo_giveUp(fortId_),
                [this](const Content& reply) { takeAnswer(reply, Post::None); });
        });
    else
        showTips(tr("ALLIANCEFORTINFO_ONECHANGE"));
}

void AllianceFortInfoslayer::takeAnswer(const Json& reply, Post post)
{
    for (Member& member : members_)
        if (member.uid == PlayerId(reply["appointUid"].toInt()))
            member.appoint = post;
        else if (member.appoint == Post::Here)
            member.appoint = Post::None;
    coolTime(reply);
    initTabViewList();
}

} // namespace alliance
