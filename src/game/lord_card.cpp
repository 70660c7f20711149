#include "game/lord_card.hpp"

#include "data/config/heroes.hpp"
#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/mail.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "net/msg/session.hpp"

LordFacts readLordFacts(const Json& reply)
{
    LordFacts lord{.uid = PlayerId(reply["uid"].toInt()),
                   .name = reply["name"].toText(),
                   .familyName = reply["familyName"].toText(),
                   .face = HeroId(reply["faceIcon"].toInt())};
    if (reply.has("fightPower"))
        lord.fightPower = reply["fightPower"].toInt();
    if (reply.has("degree"))
        lord.degree = int(reply["degree"].toInt());
    return lord;
}

void showFace(const Form& lordFace, HeroId hero)
{
    const HeroRow* const row = session().config.find(hero);
    lordFace.the("Panel_ground").setLook(row ? getHeroQuality(row->quality) : getQuality(1));
    lordFace.setPicture("Image_face", row ? getServantHeadIcon(hero) : "face/lord");
}

void showFlag(const Form& form, std::string_view image, FlagId flag)
{
    const bool exists = session().config.find(flag) != nullptr;
    form.setShown(image, exists);
    if (exists)
        form.setPicture(image, concat("heraldry/flag-", flag.number()));
}

LordCard::LordCard(const LordFacts& lord)
    : Screen("lordCard", {.popIn = "Panel_Info"}), uid_(lord.uid), face_(lord.face)
{
    show(lord);
    setShown("Button_mail", uid_ != session().user.lord.uid);
    onClick("Button_mail", [this, name = lord.name] {
        openLetterTo(uid_, name);
        close();
    });
}

void LordCard::bringUpToDate()
{
    ask(msg::roleInfor(uid_).via(Route::Game), [this](const Content& reply) {
        LordFacts now = readLordFacts(reply);
        if (!now.face)
            now.face = face_;
        show(now);
    });
}

void LordCard::show(const LordFacts& lord)
{
    const auto showLine = [this](std::string_view line, bool known, std::string_view label,
                                 std::string_view value) {
        the<Text>(line).parent()->setVisible(known);
        setText(line, tr("LABEL_AND_VALUE", label, value));
    };
    showFace(*this, lord.face);
    setText("Text_name", lord.name);
    showLine("Text_fight", lord.fightPower.has_value(), tr("TID_ATTACK"),
             numberText(lord.fightPower.value_or(0)));
    showLine("Text_union", !lord.familyName.empty(), tr("USE_ALLIANCE"), lord.familyName);
    const std::string post = lord.degree ? alliancedegree(*lord.degree) : "";
    showLine("Text_dep", !post.empty(), tr("USE_POST"), post);
}

void LordCard::offerShare(std::function<void()> share)
{
    setShown("Button_share", true);
    onClick("Button_share", std::move(share));
}

void LordCard::offerFriendship(std::function<void()> befriend)
{
    setShown("Image_23", true);
    onClick("Image_23", std::move(befriend));
}
