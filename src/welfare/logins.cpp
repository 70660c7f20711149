// A gift for each day of a run of logins: the seven days, which the opening's window shows too, and two
// festivals.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/tier_list.hpp"
#include "model/activity_records.hpp"
#include "model/events.hpp"
#include "model/tip_states.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

struct Login
{
    std::string_view banner;
    std::string_view name;
    Request (*claim)(int day);
    MsgCode claimed;
    std::optional<int> TipsStateDatas::*state;
    bool countsDown = false;
};
constexpr Login SEVEN_DAYS{"seven-days", "NEWACTIVITYWEALVIEW_SEVENDAYS"_key, msg::sevenLoginGet,
                           MsgCode::SEVENDAYS_LOGANGET, &TipsStateDatas::sevenDayLoginState};
constexpr Login FESTIVAL{
    "festival-login",           "ACTIVITY_FESTIVAL_LOGIN"_key,       msg::china_Zero_actget,
    MsgCode::CHINA_ZERO_ACTGET, &TipsStateDatas::loginNewYearsState, true};
constexpr Login HOLIDAY{"winter-login", "NEWACTIVITYWEALVIEW_GLOBALZERO"_key, msg::global_Zero_actget,
                        MsgCode::GLOBAL_ZERO_ACTGET, &TipsStateDatas::loginChristmasState};

// All three replies name their state alike.
template<const Login& LOGIN>
void takeClaim(Session& session, const Content& c)
{
    session.user.get<TipsStateDatas>().*LOGIN.state = int(c["sevenDayLoginState"].toInt());
    if (ItemAmounts items = readItemAmounts(c["receivedRewards"]); !items.empty())
        session.signals.raise(ItemsReceived{std::move(items)});
}
const Handles claims({{SEVEN_DAYS.claimed, takeClaim<SEVEN_DAYS>},
                      {FESTIVAL.claimed, takeClaim<FESTIVAL>},
                      {HOLIDAY.claimed, takeClaim<HOLIDAY>}});

void showDays(Node& list, const Json& record, const std::function<void(int day)>& claim)
{
    std::vector<Tier> tiers;
    for (const Json day : record["dayAward"]) {
        const int number = int(tiers.size()) + 1;
        tiers.push_back({.title = tr("USE_BUT_DAY", number),
                         .rewards = readItemAmounts(day["rewards"]),
                         .state = giftStateOf(day["state"].toInt()),
                         .claim = [claim, number] { claim(number); }});
    }
    showTiers(list, std::move(tiers));
}

class LoginCell : public Screen
{
public:
    LoginCell(const Login& login, const Json& record) : Screen("newSevenLoginCell")
    {
        Node& head = the("Panel_head");
        showActivityHead(head, login.banner, tr(login.name), tr("NEWSEVENLOGINCELL"));
        if (login.countsDown && record.has("countDown"))
            showTimeToEnd(head, endInMillis(record["countDown"], session().device.clock));
        const auto show = [this, &login](const Json& days) {
            showDays(the("Panel_tiers"), days, [this, &login](int day) { send(login.claim(day)); });
        };
        on(login.claimed, show);
        show(record);
    }
};

class SevenSignPage : public ActivityPage
{
public:
    explicit SevenSignPage(const PageSetup& setup) : ActivityPage("newSevenLoginCell", setup)
    {
        const auto show = [this](const Json& days) {
            showDays(the("Panel_tiers"), days, [this](int day) { send(SEVEN_DAYS.claim(day)); });
        };
        on(SEVEN_DAYS.claimed, show);
        show(detail().content);
    }
};
const ActivityPages page({{.id = ACTIVITY_ID_SEVENSIGN, .make = makePage<SevenSignPage>}});

} // namespace

Page makeSevenDays(const Json& reply)
{
    return std::make_unique<LoginCell>(SEVEN_DAYS, reply);
}

Page makeFestivalDays(const Json& reply)
{
    return std::make_unique<LoginCell>(FESTIVAL, reply);
}

Page makeHolidayDays(const Json& reply)
{
    return std::make_unique<LoginCell>(HOLIDAY, reply);
}

} // namespace welfare
