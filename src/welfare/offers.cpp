// The record of the offers, their buttons, and the messages that open their windows over the city.
#include "welfare/offers.hpp"

#include "city/city_feature.hpp"
#include "city/city_view.hpp"
#include "city/start_popups.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "display/glow.hpp"
#include "display/unasked.hpp"
#include "kit/ask.hpp"
#include "kit/motion.hpp"
#include "net/msg/welfare.hpp"

namespace welfare {
namespace {

// --- Messages ---

// The server says whether an offer is on. One without time to count down has no end.
TimedOffer readOffer(const Json& have, const Json& left, const Clock& clock)
{
    return {have.toBool(), left.toInt() > 0 ? std::optional(endInMillis(left, clock)) : std::nullopt};
}

void takeFirstCharge(Session& session, const Content& c)
{
    const Json state = c["firstRecharge"];
    offers().firstCharge = readOffer(state["have"], state["time"], session.device.clock);
}

void takeLimited(Session& session, const Content& c)
{
    offers().limited = {c.has("rid"), endIfAny(c["time"], session.device.clock)};
    offers().limitPackage.reset();
    if (!c.has("rid"))
        return;
    offers().limitPackage.emplace(c, session.device.clock).diamond = c["diamond"].toInt();
}

void takeNewYear(Session& session, const Content& c)
{
    offers().newYear = readOffer(c["have"], c["countDown"], session.device.clock);
}

void initPackagePushData(Session& session, const Content& c)
{
    offers().packagePushData.clear();
    for (const Json pack : c["list"]) {
        PackageRecord package(pack, session.device.clock);
        package.diamond = pack["gem"].toInt();
        package.end = package.end.value_or(EndTime());
        offers().packagePushData.insert_or_assign(pack["type"].toInt(), package);
    }
}

const Handles handlers({{MsgCode::FIRST_CHARGE_INIT, takeFirstCharge},
                        {MsgCode::LIMIT_PACKAGE_PUSH_INIT, takeLimited},
                        {MsgCode::NEW_YEAR_PUSHBACK_INIT, takeNewYear},
                        {MsgCode::ROLE_PACKAGE_PUSH, initPackagePushData},
                        {MsgCode::PACKAGEBUYINFO, [](Session&, const Content&) { offers().limited = {}; }}});

// --- Three offers take turns on one button ---

// The city opens the window on the reply, as it does on one that wasn't asked for.
void askForFirstCharge()
{
    askInScene(msg::newPushFirstInitData(), [](const Content&) {});
}

void askForNewYear()
{
    askInScene(msg::newyearpushgetdata(), openNewYearPackageView);
}

struct Turn
{
    TimedOffer OffersPart::*offer;
    std::string_view picture;
    void (*open)();
    bool wobbles = false;
};
constexpr Turn TURNS[]{{&OffersPart::firstCharge, "icon/box-gold", askForFirstCharge},
                       {&OffersPart::limited, "icon/event-limited", openLimitPackagePushView},
                       {&OffersPart::newYear, "icon/lantern", askForNewYear, true}};

struct ShownTurn
{
    const Turn* turn = nullptr;
};

const Turn*& shownTurn()
{
    return session().user.get<ShownTurn>().turn;
}

class OfferButton : public CityFeature
{
public:
    // The server tells all offers to who comes into the city, so none is kept from the last visit.
    explicit OfferButton(CityView& theCity) : CityFeature(theCity)
    {
        offers() = {};
        shownTurn() = nullptr;
    }

    void build() override
    {
        keepFresh([this] { firstAndLimit(); });
        every(0.5s, [this] { firstAndLimit(); }); // an offer ends while another shows
    }

private:
    void firstAndLimit()
    {
        std::vector<const Turn*> running;
        for (const Turn& turn : TURNS)
            if ((offers().*turn.offer).runs())
                running.push_back(&turn);
        if (running == std::exchange(pushBtns_, running))
            return;
        button().stopActions();
        button().setOpacity(running.size() > 1 ? 0 : 1);
        show(running.empty() ? nullptr : running.front());
        if (running.size() > 1)
            rotate();
    }

    // It keeps its place in the pause, so that the buttons below don't jump.
    void rotate()
    {
        std::vector<ActionPtr> round;
        for (const Turn* const turn : pushBtns_)
            round.push_back(act::sequence(act::call([this, turn] { show(turn); }), act::fadeIn(0.5s),
                                          act::delay(5s), act::fadeOut(0.5s),
                                          act::call([this] { disc().setEnabled(false); }), act::delay(1s)));
        button().run(act::forever(act::sequence(std::move(round))));
    }

    void show(const Turn* turn)
    {
        shownTurn() = turn;
        disc().setEnabled(true);
        Node& icon = Form(button()).the<Node>("Image_icon");
        icon.stopActions();
        icon.setRotation(0);
        if (turn && turn->wobbles)
            wobble(icon);
        city().display().switchButtons();
    }

    Node& button() { return Form(city().display()).the<Node>(OFFER_BUTTON); }
    Widget& disc() { return Form(button()).widget("Button_open"); }

    std::vector<const Turn*> pushBtns_;
};
const InCity<OfferButton> offerButton;

ButtonFace faceOfTurn()
{
    return {.picture = std::string(shownTurn()->picture), .end = (offers().*shownTurn()->offer).end};
}

// --- The war pack and the resource pack have a button each ---

template<PackagePushType KIND>
bool isPushed()
{
    const auto pack = offers().packagePushData.find(KIND);
    return pack != offers().packagePushData.end() && !pack->second.end->over(session().device.clock);
}

template<PackagePushType KIND>
DisplayButton buttonOf(std::string_view name, int order, std::string_view icon)
{
    return {.name = name,
            .place = DisplayPlace::Offers,
            .order = order,
            .scenes = IN_CITY,
            .icon = icon,
            .open = [] { showPackagePushView(KIND); },
            .shows = isPushed<KIND>,
            .face = [] { return ButtonFace{.end = offers().packagePushData.at(KIND).end}; }};
}

const DisplayButtons buttons({{.name = OFFER_BUTTON,
                               .place = DisplayPlace::Offers,
                               .order = 20,
                               .scenes = IN_CITY,
                               .icon = "box-gold",
                               .caption = "OFFER_BUTTON"_key,
                               .open = [] { shownTurn()->open(); },
                               .shows = [] { return shownTurn() != nullptr; },
                               .face = faceOfTurn,
                               .made = addOfferGlow},
                              buttonOf<PACKAGE_PUSH_TYPE_RES>("limitPackageBtn", 30, "sack-food"),
                              buttonOf<PACKAGE_PUSH_TYPE_WAR>("warPackageBtn", 40, "event-legion")});

// --- What opens by itself ---

void armPopups()
{
    if (offers().firstCharge.runs())
        armStartPopup(&EventPopAction::firstPop);
    if (offers().limited.runs())
        armStartPopup(&EventPopAction::limitPop);
}

class OffersInCity : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        armPopups();
        for (const MsgCode code : {MsgCode::FIRST_CHARGE_INIT, MsgCode::LIMIT_PACKAGE_PUSH_INIT})
            on(code, [](const Content&) { armPopups(); });
        on(MsgCode::FIRST_CHARGE_MSG, openFirstChargeView);
        on(MsgCode::NEWPUSHBACK_INITDATA,
           [](const Content& set) { openNewPushBackLayer(OfferSet::PUSHBACKDATA, set); });
        on(MsgCode::NEWPUSHFIRST_INITDATA, [](const Content& set) {
            set["type"].toInt() == 0 ? openNewPushBackLayer(OfferSet::FIRSTCHARGEDATA, set)
                                     : openFirstChargeLayer(set);
        });
    }
};
const InCity<OffersInCity> offersInCity;
const OpensUnasked newYear(MsgCode::NEW_YEAR_PUSHBACK_GETDATA, IN_CITY,
                           [](const Content& package) { openNewYearPackageView(package); });

const StartPopup firstCharge(&EventPopAction::firstPop, askForFirstCharge,
                             [] { return offers().firstCharge.runs(); });
const StartPopup limited(&EventPopAction::limitPop, openLimitPackagePushView,
                         [] { return offers().limited.runs(); });

} // namespace

bool TimedOffer::runs() const
{
    return have && !(end && end->over(session().device.clock));
}

OffersPart& offers()
{
    return session().user.get<OffersPart>();
}

} // namespace welfare
