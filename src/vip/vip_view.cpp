// The lord's VIP level, points and time, and on a page for each level what the next one brings.
#include "data/config/lord.hpp"
#include "data/config/vip.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/open/vip.hpp"
#include "kit/property_text.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/tip_states.hpp"
#include "vip/item_lists.hpp"

namespace vip {
namespace {

std::string levelText(int level)
{
    return concat(tr("VIPVIEW_TITLE"), ' ', level);
}

// FreeTime is held in seconds and shown in whole minutes: 900 gives 15, and 90 gives 1. Other
// values follow the format of their property row, or are plain decimals when the config has no
// such row.
std::string valueText(const VipPrivilegeRow& privilege, int level)
{
    const double value = privilege.at(level);
    if (privilege.property == "FreeTime")
        return tr("VIPVIEW_MINUTES", std::int64_t(value) / 60);
    const LordInfoRow* const property = session().config.all<LordInfoRow>().find(privilege.property);
    return concat('+', property ? propertyValueText(*property, value) : decimalText(value));
}

void showPrivilege(const Form& row, const VipPrivilegeRow& privilege, int level)
{
    // Colours tell the change at a glance. Equal values are both "ink"; a rise from 0 is "bad"
    // beside "good"; a change from 5 to 10 is "good" on both sides.
    const bool grows = privilege.at(level) != privilege.at(level + 1);
    row.setPicture("lowIcon", concat("icon/", privilege.icon));
    row.setText("lowDesc", privilege.name);
    row.setText("lowValue", valueText(privilege, level));
    row.setText("highValue", valueText(privilege, level + 1));
    row.setShown("Image_72", grows);
    row.the<Text>("lowValue").setColourName(!grows ? "ink" : privilege.at(level) == 0 ? "bad" : "good");
    row.the<Text>("highValue").setColourName(grows ? "good" : "ink");
}

// The page of a level lists what the next level grants, so page 0 shows the privileges of level 1.
// A privilege that is 0 at the next level is left out.
void fillPage(Node& page, int level)
{
    std::vector<const VipPrivilegeRow*> privileges;
    for (const VipPrivilegeRow& privilege : session().config.all<VipPrivilegeRow>())
        if (privilege.at(level + 1) != 0)
            privileges.push_back(&privilege);
    showEach(Form(page).the<TableView>("Table_privileges"), privileges,
             [level](const Form& row, const VipPrivilegeRow* one) { showPrivilege(row, *one, level); });
}

class VipRules : public Screen
{
public:
    VipRules() : Screen("vipRules", {.popIn = "bg_rule"}) {}
};

// Has one page for each level below the top one: with a top level of 10, pages 0 to 9, where page
// 4 compares levels 4 and 5. A refresh passes through showLord, which turns to the lord's page
// when his level has changed; turning ends in notePage, which fills the lists and sets the labels
// and arrows.
class VipView : public Screen
{
public:
    VipView() : Screen("vipView", {.popIn = "bg"})
    {
        onClick("rule", [this] { openChild<VipRules>(); });
        onClick("getBtn", openPointsShop);
        // At level 0 the button is dimmed, not inactive, so that a tap can still explain why there
        // is nothing to open.
        onClick("enableBtn", [] {
            if (session().user.vip.vip > 0)
                openTimeItems();
            else
                showTips(tr("CN2_10003"));
        });
        leadsTo("vipPremiumBtn", openVipPremiumView);
        // The pages are added empty and must exist before the first turn, since notePage fetches
        // them by index.
        for (int level = 0; level < top_; ++level)
            pages().addPage(loadLayout("improveBody"));
        pages().onTurn([this](int page) { notePage(page); });
        widget("Button_left").onClick([this] { turnTo(pages().current() - 1); });
        widget("Button_right").onClick([this] { turnTo(pages().current() + 1); });
        keepFresh([this] { showLord(); });
    }

private:
    void showLord()
    {
        const VipPart& lord = session().user.vip;
        const int level = std::clamp(lord.vip, 0, top_);
        const bool onTop = level == top_;
        // A level's row holds the points that lead to the next level. The top level has no next
        // one, so it borrows the row below and shows it as full. The result is dereferenced at
        // once: a row must exist for 0 and each level up to the one below the top.
        const std::int64_t bound = session().config.all<VipLevelRow>().find(onTop ? level - 1 : level)->exp;
        const std::int64_t points = onTop ? bound : lord.vipExp;
        setText("vipNum", level);
        // Whole-number division: 150 of 400 points give 37. A bound of 0 would divide by zero, so
        // the bar stays empty then.
        the<Bar>("LoadingBar_2").setPercent(bound > 0 ? float(points * 100 / bound) : 0);
        setText("proNum", concat(numberText(points), " / ", numberText(bound)));
        setText("needpoint",
                onTop ? tr("VIPVIEW_TOP") : tr("VIPVIEW_NEED_POINTS", bound - points, level + 1));
        setText("getPoint", tr("VIPVIEW_GET_TODAY", lord.todayExp));
        setActive("getBtn", !onTop);
        setShown("vipPremium_aniPanel", session().user.get<TipsStateDatas>().vipPakgState);
        the<Button>("enableBtn").setDimmed(level == 0);
        showTime();
        // Turns the page just when the level differs from the last one shown. Otherwise a refresh
        // would pull the player back from a page he is reading.
        if (std::exchange(levelShown_, level) != level)
            turnTo(level);
    }

    // While VIP time runs there is a countdown. Once it is over, the hint to enable it appears
    // from level 1 on; a lord at level 0 sees "Text_27" alone.
    void showTime()
    {
        const EndTime& end = session().user.vip.vipTime;
        const bool runs = !end.over(session().device.clock);
        setShown("Panel_running", runs);
        setShown("Text_27", !runs);
        setShown("toEnable", !runs && session().user.vip.vip > 0);
        if (runs)
            countDown("restTime", end);
    }

    void turnTo(int wanted)
    {
        // The arrows pass the current page plus or minus one, and showLord may pass the top level,
        // which has no page. Both are brought into range here: with a top level of 10, a wanted 10
        // becomes 9.
        const int page = std::clamp(wanted, 0, top_ - 1);
        pages().showPage(page);
        notePage(page);
    }

    // Only a page and its neighbours are filled.
    void notePage(int page)
    {
        // On page 4 this looks at 3, 4 and 5, and at the ends the missing neighbour is skipped. A
        // list that has rows is left alone, which is enough because its content depends on the
        // level and the config, not on the lord.
        for (int near = std::max(0, page - 1); near <= std::min(page + 1, top_ - 1); ++near)
            if (Form(*pages().page(near)).the<TableView>("Table_privileges").count() == 0)
                fillPage(*pages().page(near), near);
        setText("lowVipNum", levelText(page));
        setText("highVipNum", levelText(page + 1));
        setActive("Button_left", page > 0);
        setActive("Button_right", page < top_ - 1);
    }

    PageView& pages() { return the<PageView>("improvePv"); }

    const int top_ = topVipLevel(session().config);
    // No real level is -1, so the first showLord always turns to the lord's page.
    int levelShown_ = -1;
};

const Provides window(showVipView, [] { open<VipView>(); });
const DisplayButtons button({{.name = "maincity_vip", .open = [] { showVipView(); }}});

} // namespace
} // namespace vip
