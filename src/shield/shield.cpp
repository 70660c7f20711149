// The peace shield: its screen at the town centre, and its sign on the head-up display.
#include "rules/shield.hpp"
#include "model/city.hpp"

#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/building_options.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "net/msg/city.hpp"

namespace {

using enum ProtectedType;

const ProtectionPart& protection()
{
    return session().user.protection;
}

Millis timeLeft()
{
    return protection().protectedTime.left(session().device.clock);
}

class ProtectedView : public Screen
{
public:
    ProtectedView() : Screen("ProtectedView", {.popIn = "bg"})
    {
        onClick("Button_study", [this] { raise(); });
        onClick("Button_drop", [this] { drop(); });
        onClick("Button_study_0", [this] {
            confirmDiamonds(CLEAR_COOLING_PRICE, [this] { send(msg::RoleCleanProtectedCountdonw()); });
        });
        Form(the<Node>("Button_study_0")).setText("Text_detail", CLEAR_COOLING_PRICE);
        setText("Text_TitleInfos", concat(tr("PROTECTEDVIEW_TIP1"), '\n', tr("PROTECTEDVIEW_TIP2"), '\n',
                                          tr("PROTECTEDVIEW_TIP3"), '\n', tr("PROTECTEDVIEW_TIP4", hours())));
        if (const BuildingRow* const centre = townCentre())
            setPicture("Image_subject", buildIcon(*centre));
        keepFresh([this] { update(); });
    }

private:
    static double hours() { return Seconds(protectTime(session().config)) / 1h; }
    static std::int64_t getDefencs() { return session().user.get<ItemsPart>().countOf(SHIELD_ITEM); }

    void update()
    {
        const bool hasTime = protection().protectedTime.whole() > 0ms;
        const bool isUp = hasTime && protection().protectedType == PROTECTED_TYPE_MINE;
        const bool cools = hasTime && protection().protectedType == PROTECTED_TYPE_COUNT_TIME;
        showResting("Text_1", "bar_lv",
                    cools ? tr("USE_NOT_OPEN_STICK") : tr("USE_STICK_TIME_SEVEN", hours()), 100);
        showResting("Text_1_0", "bar_hong", tr("USE_STICK_TIME_TEN"), isUp ? 0 : 100);
        if (isUp)
            showRunning("Text_1", "bar_lv", tr("USE_SIICK_IN"), protectTime(session().config));
        if (cools)
            showRunning("Text_1_0", "bar_hong", tr("USE_COOLING_IN"), COOLING_COUNT_TIME);
        setShown("Button_study", !isUp && !cools);
        setShown("Button_drop", isUp);
        setShown("Button_study_0", cools);
        setShown("ArmatureNode_dome", isUp);

        const Form price(the<Node>("Button_study"));
        price.setPicture("Image_price", getItemIcon(getDefencs() > 0 ? SHIELD_ITEM : DIAMOND_GET));
        price.setText("Text_detail", concat("× ", getDefencs() > 0 ? getDefencs() : SHIELD_PRICE));
    }

    void showResting(std::string_view line, std::string_view bar, std::string_view text, float percent)
    {
        stopCountDown(the<Node>(line));
        stopCountDown(the<Node>(bar));
        setText(line, text);
        the<Bar>(bar).setPercent(percent);
    }

    void showRunning(std::string_view line, std::string_view bar, const std::string& words, Millis whole)
    {
        const EndTime end(session().device.clock, timeLeft(), whole);
        ::countDown(the<Node>(line), {.end = end, .format = [words](Millis left) {
                                          return concat(words, "  ", formartSecTime(left));
                                      }});
        countDown(bar, end);
    }

    void raise()
    {
        confirmDiamonds(getDefencs() > 0 ? 0 : SHIELD_PRICE, [this] { send(msg::RoleProtected()); });
    }

    void drop()
    {
        if (canDropShield(session().config, timeLeft()))
            confirm(tr("USE_CANCEL_COOLING"), [this] { send(msg::RoleCancelProtected()); });
        else
            showTips(tr("USE_OPEN_STILCT_NOT_CANCEL"));
    }
};

void openShield(PlotId)
{
    session().send(msg::RoleProtectedInfo());
    open<ProtectedView>();
}

const BuildingOptions option({{.id = BTN_GUARD,
                               .icon = "icon/option-guard",
                               .caption = "IMG_BUILDMENU_FREEZE"_key,
                               .open = openShield}});

// --- On the display ---

struct ShieldLook
{
    ProtectedType type;
    std::string_view picture;
    std::string (*tip)();
};
constexpr ShieldLook LOOKS[]{
    {PROTECTED_TYPE_NEWPLAYER, "icon/newcomer", [] { return tr("WORLD_NEW_HAND", NEWCOMER_ENDS_AT); }},
    {PROTECTED_TYPE_CAPTIVE, "icon/truce-lost", [] { return tr("WORLD_ANCIENT"); }},
    {PROTECTED_TYPE_MINE, "icon/truce", [] { return tr("WORLD_STICK"); }}};

// nullptr without a shield.
const ShieldLook* presentLook()
{
    const auto look = std::ranges::find(LOOKS, protection().protectedType, &ShieldLook::type);
    return look == std::end(LOOKS) ? nullptr : look;
}

// A newcomer's has none: it lasts until the city has grown.
bool hasEnd()
{
    return protection().protectedType != PROTECTED_TYPE_NEWPLAYER && protection().protectedTime.whole() > 0ms;
}

ButtonFace updateProected()
{
    return {.picture = std::string(presentLook()->picture),
            .end = hasEnd() ? std::optional(protection().protectedTime) : std::nullopt,
            .endless = protection().protectedType == PROTECTED_TYPE_NEWPLAYER};
}

void explainShield()
{
    if (const Node* const icon = currentDisplay()->find("icon_protected"); icon && presentLook())
        showTooltip(*icon, presentLook()->tip());
}

const DisplayButtons sign({{.name = "icon_protected",
                            .place = DisplayPlace::Buffs,
                            .order = 40,
                            .scenes = IN_CITY,
                            .icon = "truce",
                            .open = explainShield,
                            .shows = [] { return presentLook() != nullptr; },
                            .face = updateProected}});

// When a shield or its rest is over, the server is asked once what follows.
class ShieldWatch : public DisplayPart
{
public:
    explicit ShieldWatch(Display& theDisplay) : DisplayPart(theDisplay)
    {
        every(1s, [this] {
            const bool isOver = hasEnd() && timeLeft() == 0ms;
            if (!std::exchange(wasOver_, isOver) && isOver)
                session().send(msg::RoleProtectedInfo());
        });
    }

private:
    bool wasOver_ = false;
};
const OnDisplay<ShieldWatch> watch(IN_CITY);

} // namespace
