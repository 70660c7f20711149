#include "game/reconnect.hpp"

#include "data/profile.hpp"
#include "data/texts.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/qq_identity.hpp"
#include "game/refusals.hpp"
#include "game/scenes.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "model/reconnect.hpp"
#include "net/login.hpp"
#include "net/msg/session.hpp"

namespace {

constexpr int TRIES = 3; // while the current version can't be learnt, or the game server lets nobody in

class Reconnect : public Owner
{
public:
    Reconnect()
    {
        // One frame later, when the link that reports it is done. Only its own map can't do without the
        // cross server.
        on<ConnectionLost>([this](const ConnectionLost& lost) {
            if (lost.server == Server::Game || session().crossMapShown)
                after(0s, [this] { interrupt(); });
        });
        on(MsgCode::AUTH_SIGN_RELOGIN, [](const Content& answer) {
            // Not by a switch, which a later one could replace: the server has answered, and all data is old.
            if (isTakenBack(answer))
                enterCity(CityEntry::Reconnect);
            else
                backToLogin();
        });
        every(0s, [this] { showWaiting(); });
    }

    // The account is played elsewhere: the link stays closed.
    void signedInElsewhere(const std::string& why)
    {
        signedOut_ = true;
        session().game.close();
        session().cross.close();
        // A dialog goes with its scene, and one that is loading gives way to the next.
        farewell_ = every(0s, [this, why] {
            if (!question_)
                question_ = &showMessageDialog(why, [this](Choice) { leave(); }, {.oneButton = true});
        });
    }

private:
    void leave()
    {
        farewell_.stop();
        if (session().device.profile.CHANNEL_MARK == ChannelType::CHANNEL_TYPE_TALVEK)
            endGame();
        else
            backToLogin();
    }

    // One question serves both links, and is asked only where the player can do something about it.
    void interrupt()
    {
        if (question_ || busy_ || signedOut_ || !isOnScene())
            return;
        session().cross.close();
        session().game.close();
        question_ = &reconnectDialog(tr("USE_NETWORK_SUSPEND"), [this](Choice) {
            question_ = {};
            signIn(TRIES);
        });
    }

    void signIn(int tries)
    {
        auto& last = session().part<LastSignIn>();
        if (!last.loginUrl)
            return backToLogin();
        busy_ = showWait(Wait::GameSocket);
        step_ = get(last.loginUrl(), [this, &last, tries](const HttpReply& answer) {
            const LoginReply reply(answer);
            // Trying again would change nothing, and the login screen says which it is.
            if (reply.rs == WRONG_ACCOUNT || reply.rs == NO_SUCH_SERVER || reply.rs == SERVER_DOWN)
                return backToLogin();
            const auto ticket = ticketOf(reply);
            if (!ticket)
                return giveUp();
            last.ticket = *ticket;
            last.device.qqOpenId = takeQQIdentity(reply.cn);
            if (last.checkUpdate)
                last.checkUpdate(*this, [this, tries](UpdateNews news) { goOn(news, tries - 1); });
            else
                connect();
        });
    }

    void goOn(UpdateNews news, int tries)
    {
        if (news == UpdateNews::None)
            connect();
        else if (news == UpdateNews::Waiting)
            backToLogin();
        else if (tries > 0)
            signIn(tries);
        else
            giveUp();
    }

    void connect()
    {
        const auto& last = session().part<LastSignIn>();
        session().game.connect(last.gameServer, [this, &last](bool open) {
            if (!open) {
                showTips(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
                return turnedAway();
            }
            const auto ended = [this](Outcome outcome) {
                if (outcome != Outcome::Answered)
                    return turnedAway();
                busy_.reset();
                timesTurnedAway_ = 0;
            };
            step_ = keep(session().game.send(msg::reSignLogin(last.ticket, last.device), {.ended = ended}));
        });
    }

    // The login server may know another address by now, or other servers.
    void turnedAway() { ++timesTurnedAway_ == TRIES ? backToLogin() : giveUp(); }

    void giveUp()
    {
        busy_.reset();
        interrupt();
    }

    void showWaiting()
    {
        const auto show = [](const Connection& link, Wait reason, Scoped& wait) {
            if (link.waiting() != bool(wait))
                wait = link.waiting() ? showWait(reason) : Scoped();
        };
        show(session().game, Wait::GameSocket, gameWaits_);
        show(session().cross, Wait::CrossSocket, crossWaits_);
    }

    Weak<Screen> question_;
    bool signedOut_ = false;
    Started farewell_;
    Scoped busy_; // signing in again
    int timesTurnedAway_ = 0;
    Started step_;
    Scoped gameWaits_;
    Scoped crossWaits_;
};
const InEverySession<Reconnect> reconnect;

const OnRefusal otherLogin(Alert::Dialog, {"OTHER_LOGIN"}, [](const Refusal& refusal) {
    session().part<Reconnect>().signedInElsewhere(refusal.text);
    return true;
});

} // namespace
