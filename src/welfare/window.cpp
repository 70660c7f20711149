// The welfare window: its tabs at the left, and the page that the last reply has made at the right. Its
// button, and how it greets a player.
#include "city/city_feature.hpp"
#include "city/start_popups.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "engine/ui/lists.hpp"
#include "game/open/offers.hpp"
#include "kit/activity_list.hpp"
#include "model/feature_buttons.hpp"
#include "model/tip_states.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/statistics.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

using Tips = TipsStateDatas;
using State = std::optional<int> Tips::*;

constexpr int WINDOW_OPENED = 8; // in the statistics

struct WelfareTab
{
    OpenButtonID id;
    std::string_view name;
    std::string_view picture;
    Request (*ask)(); // the reply of the same code makes its page
    Page (*make)(const Json&);
    State state = nullptr; // says that something waits there
    int select = 0;        // the tabs of cards share their code
};

template<int SELECT>
Request askForCards()
{
    return msg::monthInfo(SELECT);
}

// In the order of the list.
constexpr WelfareTab ACTIVITY_TYPE[]{
    {OpenButtonID_MonthlySignIn, "NEWACTIVITYWEALVIEW_SIGNUP"_key, "sign-in", msg::getMonthlySignInDatas,
     makeSignIn, &Tips::signInState},
    {OpenButtonID_SevenLogin, "NEWACTIVITYWEALVIEW_SEVENDAYS"_key, "seven-days", msg::sevenLoginInit,
     makeSevenDays, &Tips::sevenDayLoginState},
    {OpenButtonID_ChinaZeroLogin, "ACTIVITY_FESTIVAL_LOGIN"_key, "festival-login", msg::China_Zero_init,
     makeFestivalDays, &Tips::loginNewYearsState},
    {OpenButtonID_GlobelZeroLogin, "NEWACTIVITYWEALVIEW_GLOBALZERO"_key, "winter-login",
     msg::Global_Zero_init, makeHolidayDays, &Tips::loginChristmasState},
    {OpenButtonID_RechargeWelfare, "RECHARGEWELFARE_TITLE"_key, "recharge-gifts",
     msg::Mulative_Recharege_Welfale, makeRechargeGifts},
    {OpenButtonID_Half_MonthCard, "WEEK_MONTHCARD"_key, "half-month-card", askForCards<HALF_MONTH_TAB>,
     makeCards, nullptr, HALF_MONTH_TAB},
    {OpenButtonID_BigBrotherLeader, "FORTLAYER_NEWADDDESC37"_key, "vip-together", msg::msgBigbrotherInit,
     makeVipTogether},
    {OpenButtonID_Month, "NEWACTIVITYWEALVIEW_MONTH"_key, "month-card", askForCards<MONTH_TAB>, makeCards,
     nullptr, MONTH_TAB},
    {OpenButtonID_WeeklyCard, "NEWACTIVITYWEALVIEW_WEEK"_key, "week-card", askForCards<WEEK_TAB>, makeCards,
     nullptr, WEEK_TAB},
    {OpenButtonID_GrowthFund, "NEWACTIVITYWEALVIEW_GROWTH"_key, "growth-fund", msg::InitGrowthFundView,
     makeFund, &Tips::growthFund},
};

bool isUnseen(OpenButtonID tab)
{
    return IsActivityNotChecked(CheckedGroup::Welfare, tab);
}

bool isClaimable(State state)
{
    return state && session().user.get<Tips>().*state == Tips::CLAIMABLE;
}

class NewActivityWealView : public Screen
{
public:
    explicit NewActivityWealView(OpenButtonID index) : Screen("NewActivityWealView", {.popIn = "fixLayBg"})
    {
        for (const WelfareTab& tab : ACTIVITY_TYPE) {
            if (isFeatureOpen(tab.id))
                tabs_.push_back(&tab);
            on(tab.ask().code(), [this, &tab](const Content& reply) {
                if (tab.select == 0 || reply["select"].toInt() == tab.select)
                    openPanel(tab, reply);
            });
        }
        table().onTap([this](int place) {
            revealTile(table(), place);
            sendMassage(*tabs_[std::size_t(place)]);
        });
        keepFresh([this] { showTabs(); });
        onNewDay([this] {
            for (const WelfareTab* const tab : tabs_)
                if (tab->id == selCellId_)
                    sendMassage(*tab);
        });
        const auto first =
            index == OpenButtonID_None ? tabs_.begin() : std::ranges::find(tabs_, index, &WelfareTab::id);
        if (first == tabs_.end())
            return;
        sendMassage(**first);
        table().scrollToCell(int(first - tabs_.begin()), Seconds(0), 2);
    }

private:
    void showTabs()
    {
        table().show(int(tabs_.size()), [this](Node& node, int place) {
            const WelfareTab& tab = *tabs_[std::size_t(place)];
            const Form tile(node);
            node.setName(numbered("welfare_", tab.id));
            tile.setPicture("ImageView_cell_normal", concat("offer-tile/", tab.picture));
            tile.setText("Text_Name", tr(tab.name));
            tile.setShown("ImageView_cell_select", tab.id == selCellId_);
            showMark(tile.the<Node>("ImageView_new"), getTipsMarkState(tab));
        });
    }

    [[nodiscard]] PageMark getTipsMarkState(const WelfareTab& tab) const
    {
        if (tab.id == OpenButtonID_GlobelZeroLogin && holidayWasShown_)
            return NO_MARK;
        return pageMark(isUnseen(tab.id),
                        isClaimable(tab.state) || (tab.select != 0 && cardWaits(tab.select)));
    }

    void sendMassage(const WelfareTab& tab)
    {
        selCellId_ = tab.id;
        setActivityChecked(CheckedGroup::Welfare, tab.id, true);
        showTabs();
        asking_ = keep(askServer(tab.ask(), {}, nullptr, {.wheelOver = this}));
    }

    void openPanel(const WelfareTab& tab, const Content& reply)
    {
        holidayWasShown_ = holidayWasShown_ || tab.id == OpenButtonID_GlobelZeroLogin;
        Panel& holder = the("Panel_right");
        holder.removeChildren();
        holder.add(tab.make(reply));
        holder.arrange();
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("Table_activities"); }

    std::vector<const WelfareTab*> tabs_;
    OpenButtonID selCellId_ = OpenButtonID_None;
    Started asking_;
    bool holidayWasShown_ = false; // its marker then stays out
};

// One that is open keeps its tab, and comes to light: the shop to which it leads leads back here.
void openWindow(OpenButtonID index)
{
    const auto* const window = openScreen<NewActivityWealView>();
    if (!window)
        return void(open<NewActivityWealView>(index));
    const std::vector<Screen*> screens = openScreens();
    for (auto above = std::ranges::find(screens, window) + 1; above != screens.end(); ++above)
        (*above)->close();
}
const Provides window(openInitNewActivityWealView, [](OpenButtonID index) { openWindow(index); });

// --- The button ---

PageMark news()
{
    // A line with a state counts only once the server has reported that.
    constexpr std::pair<OpenButtonID, State> LINES[]{
        {OpenButtonID_MonthlySignIn, &Tips::signInState},
        {OpenButtonID_Half_MonthCard, &Tips::monthlyCardState},
        {OpenButtonID_Half_MonthCard, &Tips::weeklyCardState},
        {OpenButtonID_GrowthFund, &Tips::growthFund},
        {OpenButtonID_SevenLogin, &Tips::sevenDayLoginState},
        {OpenButtonID_ChinaZeroLogin, &Tips::loginNewYearsState},
        {OpenButtonID_GlobelZeroLogin, &Tips::loginChristmasState},
        {OpenButtonID_RechargeWelfare, nullptr},
        {OpenButtonID_BigBrotherLeader, nullptr}};
    PageMark most = NO_MARK;
    for (const auto& [tab, state] : LINES)
        if (isFeatureOpen(tab) && (!state || session().user.get<Tips>().*state))
            most = std::max(most, pageMark(isUnseen(tab), isClaimable(state)));
    return most;
}

void openFromDisplay()
{
    openWindow(OpenButtonID_None);
    session().send(msg::msgaddstatistics(WINDOW_OPENED));
}

const DisplayButtons button({{.name = "growthFundBtn",
                              .place = DisplayPlace::Activities,
                              .order = 20,
                              .scenes = IN_CITY,
                              .icon = "gift",
                              .caption = "DISPLAY_WELFARE"_key,
                              .feature = OpenButtonID_Bonus,
                              .open = openFromDisplay}});
const DisplayHints dot({{"growthFundBtn", [] { return Hint::of(news()); }}});

// --- Greetings ---

bool signInWaits()
{
    return isFeatureOpen(OpenButtonID_MonthlySignIn) && isClaimable(&Tips::signInState);
}

void remindOfSignIn()
{
    if (signInWaits())
        armStartPopup(&EventPopAction::checkInPop);
}

class Reminders : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        remindOfSignIn();
        on(MsgCode::UPDATE_STATE, [](const Content&) { remindOfSignIn(); });
    }
};
const InCity<Reminders> reminders;

const StartPopup signIn(
    &EventPopAction::checkInPop, [] { openWindow(OpenButtonID_MonthlySignIn); }, signInWaits);
const StartPopup sevenDays(&EventPopAction::servenLogin, [] { openWindow(OpenButtonID_SevenLogin); });

// A poster for the seven days. Any tap closes it.
class Poster : public Screen
{
public:
    Poster() : Screen("sevenDaysPoster", {.popIn = "Image_dummyTips"}) {}
};

bool showPosterOnce()
{
    constexpr int NEVER_SHOWN = 1, SHOWN = 2;
    Device& device = session().device;
    if (device.profile.IS_IOS_IN_REVIEW_STATE || !isFeatureOpen(OpenButtonID_SevenLogin) ||
        device.settings.get(keys::buttonFirstClickMark, int(OpenButtonID_Bonus)) != NEVER_SHOWN)
        return false;
    device.settings.set(keys::buttonFirstClickMark, int(OpenButtonID_Bonus), SHOWN);
    open<Poster>();
    return true;
}
const FirstPopup poster(showPosterOnce);

} // namespace
} // namespace welfare
