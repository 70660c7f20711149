// The second connection, from the ticket to the cross-server map and back. Whatever fails or takes too long
// on the way ends at Home with the link closed, and never before a loading screen.
#include "city/city_view.hpp"
#include "cross/cross.hpp"
#include "data/player/cross_bonus.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "game/open/city.hpp"
#include "kit/dialogs.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "model/cross_status.hpp"
#include "model/cross_war.hpp"
#include "net/login.hpp"
#include "net/msg/cross_server.hpp"
#include "world/world_view.hpp"

namespace cross {
namespace {

constexpr Seconds STEP_TAKES_AT_MOST = 15s, TAKEN_UP_AGAIN = 20s;

bool isAway()
{
    return session().user.get<CrossStatusPart>().isAway();
}

class CrossLink : public Owner
{
public:
    CrossLink()
    {
        on(MsgCode::CROSS_SEVER_STATUS, [this](const Content&) { followStatus(); });
        on(MsgCode::ACTIVITY_CROSS_APPLY_AUTH, [this](const Content& ticket) { connect(ticket); });
        on(MsgCode::CROSS_SEVER_ONEXIT, [this](const Content&) { after(0s, [this] { hasLeft(); }); });
        // A frame later the link that reports it is done.
        on<ConnectionLost>(
            [this](const ConnectionLost& lost) { after(0s, [this, lost] { lose(lost.server); }); });
        every(0s, [this] {
            if (stage_ == OnMap && !session().crossMapShown)
                isBackHome();
        });
    }

    void enter()
    {
        if (stage_ == Ready && mainCity()) {
            travel();
        } else if (stage_ == Home || stage_ == Ready) {
            askForTicket();
            wait_ = showWait(Wait::CrossSocket);
        } else if (stage_ < Ready) {
            wait_ = showWait(Wait::CrossSocket); // what has begun unseen now leads to the map
        }
    }

private:
    enum Stage
    {
        Home,
        Asking, // the game server for a ticket
        Connecting,
        SigningIn,
        Joining,    // unseen, as one who takes part already
        Ready,      // signed in, while the player is elsewhere
        Travelling, // the clouds close
        Loading,
        OnMap
    };

    [[nodiscard]] bool isWanted() const { return bool(wait_); }

    void become(Stage stage)
    {
        stage_ = stage;
        request_.stop();
        limit_.stop();
        if (stage != Home && stage != Ready && stage != OnMap)
            limit_ = after(STEP_TAKES_AT_MOST, [this] { fail(); });
        if (stage == Home || stage >= Ready)
            wait_.reset();
    }

    // A refusal has shown itself.
    void ask(const Request& request, std::function<void()> then)
    {
        const auto ended = [this, then](Outcome outcome) {
            if (outcome == Outcome::Answered)
                then();
            else
                request_ = after(0s, [this, outcome] { outcome == Outcome::Refused ? reset() : fail(); });
        };
        request_ = keep(session().send(request, {.ended = ended}));
    }

    // --- The way there ---

    void askForTicket()
    {
        session().cross.close();
        become(Asking);
        ask(msg::getNetBattleDataMsg(), [] {});
    }

    void connect(const Content& ticket)
    {
        if (stage_ != Asking)
            return;
        become(Connecting);
        const Request signIn = msg::NetBattlePlayerAuthMsg(ticket);
        const bool plain = session().device.profile.plainAddresses;
        session().cross.connect(socketUrl(ticket["url"].toText(), ticket["port"].toText(), plain),
                                [this, signIn](bool open) {
                                    if (!open) {
                                        request_ = after(0s, [this] { fail(); });
                                        return;
                                    }
                                    become(SigningIn);
                                    ask(signIn, [this] { goOn(); });
                                });
    }

    void goOn()
    {
        if (isWanted() && (mainCity() || currentGameState() == GameState::GAME_STATE_WORLDMAP)) {
            travel();
        } else if (stage_ == Joining) {
            become(Ready);
        } else if (isAway()) {
            become(Joining);
            ask(msg::NetBattleEnterMsg(), [this] { goOn(); });
        } else {
            request_ = after(0s, [this] { reset(); });
        }
    }

    void travel()
    {
        become(Travelling);
        leaveScene([this] { load(); });
    }

    void load()
    {
        if (stage_ != Travelling) // the link has broken behind the clouds
            return enterCity(CityEntry::Return);
        become(Loading);
        limit_.stop(); // until it is the server that takes its time
        loadCrossMap([this](std::function<void()> show) {
            become(Loading);
            ask(msg::NetBattleEnterMsg(), [this, show] {
                become(OnMap);
                show();
            });
        });
    }

    // --- The way back ---

    void followStatus()
    {
        again_.stop();
        if (isAway() && stage_ == Home)
            askForTicket();
        else if (!isAway() && stage_ == Ready)
            reset();
    }

    // The map needs its link for as long as it is shown.
    void hasLeft()
    {
        if (stage_ != OnMap)
            reset();
        else if (pWorldMap())
            goCityView();
    }

    void isBackHome()
    {
        forgetBonus();
        mapOf(session(), MapKind::Cross).cleanGameMapObj();
        if (isAway())
            become(Ready);
        else
            reset();
    }

    // On the map, and without the game server, the player is asked to sign in again.
    void lose(Server server)
    {
        if (server == Server::Cross && stage_ != OnMap && stage_ != Home)
            fail();
        else if (server == Server::Game || stage_ == OnMap)
            reset();
    }

    // What is tried unseen fails unseen.
    void fail()
    {
        const bool isSeen = isWanted() || stage_ > Ready;
        reset();
        if (isSeen)
            showTips(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    }

    void reset()
    {
        const bool isStranded = stage_ == Loading;
        become(Home);
        session().cross.close();
        forgetBonus();
        if (!isAway())
            session().user.get<CrossPlacePart>() = {};
        if (isStranded)
            enterCity(CityEntry::Return);
        if (isAway())
            again_ = after(TAKEN_UP_AGAIN, [this] { takeUpAgain(); });
    }

    // Who has lost the game server, or the map that he was on, signs in again first and then hears his
    // status.
    void takeUpAgain()
    {
        if (session().game.state() == Connection::State::Connected && !session().crossMapShown)
            followStatus();
    }

    static void forgetBonus()
    {
        session().user.get<CrossBonusPart>().propertyValue_Server.clear();
        reckonMarchLimit(session());
    }

    Stage stage_ = Home;
    Started request_;
    Started limit_;
    Started again_;
    Scoped wait_; // while the player waits to be taken to the map
};
const InEverySession<CrossLink> crossLink;

} // namespace

void enterCross()
{
    const auto enter = [] { session().part<CrossLink>().enter(); };
    if (isAway())
        enter();
    else
        confirm(tr("CROSS_ARMY_STAYS"), enter);
}

void leaveCross()
{
    session().send(msg::Cross_Sever_onExit());
}

bool isOneStepAway()
{
    return isAway() && mainCity();
}

} // namespace cross
