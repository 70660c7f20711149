// One rally with its armies. Here it is joined, dismissed or thinned out; of an enemy's it shows who defends.
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/open/rallies.hpp"
#include "game/refusals.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/unfolding_list.hpp"
#include "model/alliance.hpp"
#include "net/msg/marches.hpp"
#include "rallies/rallies.hpp"
#include "world/world_view.hpp"

namespace rallies {
namespace {

// Why a rally can't be joined: on its row, and as a tip.
struct Obstacle
{
    std::string_view label;
    std::string_view tip;
};

// The first obstacle that holds is the one named, so a marching rally is called marching even if
// it is full. With 900 of 1000 soldiers and 5 of 5 players, the third applies. Both limits count
// as reached at equality.
std::optional<Obstacle> obstacleOf(const ConvergeQueue& rally)
{
    if (isMarching(rally.status))
        return Obstacle{"TCN1_FEHGTGRHLFTGRHSH"_key, "TCN1_QGQWRGRHSH"_key};
    if (rally.soliderNum >= rally.maxSoliderNum)
        return Obstacle{"TCN1_GFSDDSGFTGRHSH"_key, "TCN1_JLJKHJHGTHG"_key};
    if (rally.playerNum >= rally.maxPlayerNum)
        return Obstacle{"TCN1_RGERGHSH"_key, "TCN1_FESAGHJULIGH"_key};
    return {};
}

bool isOwn(std::string_view name)
{
    return name == session().user.lord.name;
}

// Shows a copy of the rally that the records hold. Messages of the server either close the screen
// or make it ask anew through setServer; the detail that comes back goes to setData, which takes a
// new copy and draws everything from it. The buttons send their request and leave the change to
// those messages, except for a recalled army.
class ConvergeFire : public Screen
{
public:
    ConvergeFire(bool attacks, std::int64_t attackId)
        : Screen("convergeFire", {.popIn = "bg"}), attacks_(attacks), attackId_(attackId),
          rally_(*records().teamArmyQueueData)
    {
        setText("Text_1", tr(attacks ? "TCN1_EAHREEWARH"_key : "MAIL_FIGHT_DEFEND_"_key));
        setShown("Button_5", attacks);
        setShown("Button_aid", !attacks);
        the<Bar>("up_mass_LoadingBar").setLook(attacks ? "bar-teal" : "bar-red");
        onClick("Button_5", [this] { send(msg::worldTeamArmyRelease(rally_.teamId)); });
        onClick("Button_aid",
                [this] { showAidCapacity(rally_.target.place, rally_.soliderNum, rally_.maxSoliderNum); });
        listen();
        setData();
    }

    // Refused, there is no such rally any more.
    void setServer()
    {
        // Nothing is drawn here: that happens when WORLD_TEAM_DETAIL arrives. The attackId goes
        // along with each request.
        send(msg::worldTeamArmyInfo(rally_.teamId, attackId_), {.ended = [this](Outcome outcome) {
                 if (outcome == Outcome::Refused)
                     close();
             }});
    }

private:
    // A message that names no rally may speak of this one, so the server is asked.
    void onNews(MsgCode code, std::function<void()> react)
    {
        // News of another rally is passed over. The reaction is moved into the handler, as it runs
        // long after this call.
        on(code, [this, then = std::move(react)](const Content& c) {
            if (!c.has("teamId"))
                setServer();
            else if (RallyId(c["teamId"].toInt()) == rally_.teamId)
                then();
        });
    }

    void listen()
    {
        // The records have room for one rally's detail, and it may be another's by now. Without
        // this check the screen would change over to that rally.
        on(MsgCode::WORLD_TEAM_DETAIL, [this](const Content&) {
            if (records().teamArmyQueueData->teamId == rally_.teamId)
                setData();
        });
        onNews(MsgCode::WORLD_TEAM_REJECT_ARMY, [this] { setServer(); });
        onNews(MsgCode::WORLD_TEAM_ARMY_WAIT, [this] { setServer(); });
        onNews(MsgCode::WORLD_TEAM_RELEASE, [this] { close(); });
        on<AllianceLeft>([this](const AllianceLeft&) { close(); });
        onNews(MsgCode::WORLD_TEAM_ADD, [this] {
            setServer();
            // Away from the world map, the player is taken to the leader's city; an open map is
            // left where it is.
            if (!pWorldMap())
                jumpToPlace({rally_.leaderCity, gameMapKind()});
        });
    }

    // Whether the player may dismiss this rally or send armies away: it is the player's own, has
    // not set out and is not a defence.
    [[nodiscard]] bool leads() const
    {
        return isOwn(rally_.leader) && !isMarching(rally_.status) && rally_.status != TEAM_DEFENS;
    }

    // A player has one army at most in a rally, and the captain of a defended target can't
    // reinforce it.
    [[nodiscard]] bool mayJoin() const
    {
        return std::ranges::none_of(armies_, isOwn, &TeamArmyData::name) &&
               !(rally_.status == TEAM_DEFENS && isOwn(rally_.target.CaptainName));
    }

    void setData()
    {
        // Rows find their army by index, so the rally and its armies are copied together and drawn
        // at once.
        rally_ = *records().teamArmyQueueData;
        armies_.clear();
        // The leader's army goes to the front, the others follow in the order of the records. With
        // B, L and C, led by L, the list becomes L, B, C.
        for (const auto& [id, army] : records().teamArmyInfoData)
            armies_.insert(army.name == rally_.leader ? armies_.begin() : armies_.end(), army);
        showHead();
        showCountdown();
        showRows();
        setActive("Button_5", leads());
        // A full rally leaves the button active even for a player who can't join any more, but not
        // for its leader.
        setActive("Button_aid",
                  !isOwn(rally_.leader) && (rally_.soliderNum >= rally_.maxSoliderNum || mayJoin()));
    }

    void showHead()
    {
        setText("up_team_name", taggedName(rally_.family, rally_.leader));
        setText("up_pople_num",
                attacks_ ? fraction(rally_.playerNum, rally_.maxPlayerNum) : concat(rally_.playerNum));
        setText("up_army_num",
                tr("LABEL_AND_VALUE", tr(attacks_ ? "TID_TROOPS"_key : "TID_REINFORCEMENT"_key),
                   fraction(rally_.soliderNum, rally_.maxSoliderNum)));
        setPicture("Image_stage", attacks_ ? "panorama/attack" : "panorama/defence");
        setPicture("n_l_city_icon", pictureOf(rally_.target));
        setText("n_l_name", nameOf(rally_.target));
        showCoordinates(the("u_l_point"), {rally_.target.place, gameMapKind()});
    }

    // Chooses the words for the time before and after the end, and sets what happens once it has
    // run out.
    void showCountdown()
    {
        std::string_view running = "TID_ASSEMBLE"_key, done = "TID_ASSEMBLED"_key;
        if (isMarching(rally_.status)) {
            running = attacks_ ? "TCN1_HRMOVE"_key : "TCN1_HRCOMEINGTYH"_key;
        } else if (!attacks_ && rally_.status == TEAM_WAIT) {
            running = "TCN1_HDEERAWDGTRET"_key;
            done = "TCN1_QTDSGFTGRHSH"_key;
        }
        ::countDown(the<Text>("up_mass_count"),
                    {.end = rally_.end, .format = [running, done](Millis left) {
                         return left > 0ms ? concat(tr(running), ' ', formartSecTime(left)) : tr(done);
                     }});
        // This is the screen's own countDown for the bar. Its name hides the free function, which
        // is why the call above needs the colons.
        countDown("up_mass_LoadingBar", rally_.end);
        const Millis left = rally_.end.left(session().device.clock);
        // A second after its end a marching rally closes the screen, while a waiting one is asked
        // for its new state. With no time left no timer is started, or each answer would bring the
        // next request a second later.
        if (isMarching(rally_.status))
            atEnd_ = after(left + 1s, [this] { close(); });
        else
            atEnd_ = left > 0ms ? after(left + 1s, [this] { setServer(); }) : Started();
    }

    // The armies, and in an attack the place that can be joined and the one that is still locked.
    void showRows()
    {
        const int members = int(armies_.size());
        // The place to join comes right behind the armies, so its index equals their number; -1
        // matches no row.
        const int joinRow = attacks_ && mayJoin() ? members : -1;
        auto& list = the<ListView>("Node_10");
        list.clear();
        // With 3 armies in an attack that can be joined there are 3 + 1 + 1 rows: 0 to 2 are
        // armies, 3 is the place to join, 4 the locked one. Once the player has joined, the place
        // falls away. A defence has the armies alone.
        showUnfolding(
            list, {.count = members + (joinRow >= 0) + attacks_,
                   .fill = [this, joinRow](const Form& row, int i) { showRow(row, i, i == joinRow); },
                   .fillDetails = [this](Node& details,
                                         int i) { showSoldiersOf(Form(details), armies_[std::size_t(i)]); }});
        // The rows behind the armies have no soldiers to unfold, and armies_ has no entry for
        // them. A touch on the place to join starts that; on the locked row it does nothing.
        for (int i = members; i < list.count(); ++i)
            dynamic_cast<Widget&>(*list.row(i)).onClick([this, joins = i == joinRow] {
                if (joins)
                    join();
            });
        // An attack has its locked row at the least, so this appears just for a defence without
        // armies.
        setShown("Panel_nobody", list.count() == 0);
    }

    void showRow(const Form& row, int index, bool joins) const
    {
        const bool isArmy = index < std::ssize(armies_);
        row.setShown("n_r_Node_army", isArmy);
        row.setShown("n_r_Node_add", joins);
        // The last row of an attack is shown as locked, except against a GodGeneral, where none of
        // the three parts is visible.
        row.setShown("n_r_node_not_open",
                     !isArmy && !joins && rally_.target.ConergeType != RallyKind::GodGeneral);
        // A rally that can't be joined keeps this row, with the stop sign and the reason in place
        // of the invitation.
        if (joins) {
            const std::optional<Obstacle> obstacle = obstacleOf(rally_);
            row.setPicture("n_r_add_icon", obstacle ? "icon/option-stop" : "ui/plus");
            row.setText("n_r_add_ash", tr(obstacle ? obstacle->label : "TCN1_KFTRHGFTGRHSH"_key));
            row.the("n_r_Node_add").setLook(obstacle ? "row" : "row-gold");
        } else if (isArmy) {
            const TeamArmyData& army = armies_[std::size_t(index)];
            showFace(row, army.face);
            row.setPicture("Image_role", army.name == rally_.leader ? "icon/ally-leader"
                                         : attacks_                 ? "icon/ally"
                                                                    : "icon/defend");
            row.setText("n_r_army_name", army.name);
            row.the<Text>("n_r_army_name").setColourName(isOwn(army.name) ? "teal" : "ink");
            row.setText("n_r_army_num", soldiersIn(army));
            showArrival(row, "n_r_army_mass", "n_r_army_time", army);
        }
    }

    void showSoldiersOf(const Form& details, const TeamArmyData& army)
    {
        showSoldiers(details.the("Panel_army"), army.army);
        details.setText("Button_repatriate_army", tr(attacks_ ? "TCN1_WERTGRHSH"_key : "TID_RECALL"_key));
        // In an attack the leader sends others away, but not the leader's own army. In a defence
        // players call back what is their own.
        details.setActive("Button_repatriate_army",
                          attacks_ ? leads() && army.name != rally_.leader : isOwn(army.name));
        // The id is copied, because setData empties armies_ and a reference into it would no
        // longer hold.
        details.onClick("Button_repatriate_army", [this, id = army.armyId] {
            if (attacks_)
                return send(msg::worldTeamArmyReject(rally_.teamId, id));
            // A rejected army is announced by WORLD_TEAM_REJECT_ARMY, which listen answers. After
            // a recall the screen asks for the new state by itself.
            session().send(msg::callbackArmy(id));
            setServer();
        });
    }

    // With an obstacle, a touch on the row gives the reason as a tip and no march is prepared.
    void join() const
    {
        if (const std::optional<Obstacle> obstacle = obstacleOf(rally_))
            return showTips(tr(obstacle->tip));
        const RallyKind kind = rally_.target.ConergeType;
        // The march goes to the leader's city, where the armies gather, not to the target. The
        // room is what is still free: with 700 of 1000 soldiers it is 300. A throne has a purpose
        // of its own, and the other kinds share one.
        ConvergeStrong(rally_.leaderCity, kind == RallyKind::Throne ? THRONE_TEAM_JOIN : TEAM_ARMY_JOIN,
                       TeamType(kind),
                       {.teamId = rally_.teamId,
                        .room = rally_.maxSoliderNum - rally_.soliderNum,
                        .leaves = rally_.end});
    }

    const bool attacks_;
    const std::int64_t attackId_;
    ConvergeQueue rally_;
    std::vector<TeamArmyData> armies_; // the leader's first
    // One timer at a time: setData replaces it whenever the rally is drawn anew.
    Started atEnd_;
};

// Others have been quicker, and the open detail doesn't know yet.
const OnRefusal full(Alert::RedTip, {"TEAM_THAN_MAX_SOLIDER", "TEAM_THAN_MAX"}, [](const Refusal& refusal) {
    showTips(refusal.text, Tip::Red);
    // The detail need not be open when the refusal comes. If it is, it fetches the numbers that
    // have changed.
    if (ConvergeFire* const detail = openScreen<ConvergeFire>())
        detail->setServer();
    return true;
});

// Opened at the answer and not before, because the screen reads the rally from the records as it
// is built. It is shown as an attack, with 0 for the attackId.
const Provides ownRally(openRallyDetail, [](RallyId id) {
    askInScene(msg::worldTeamArmyInfo(id), [](const Content&) { showRallyDetail(true, 0); });
});

} // namespace

// The records must already hold the rally's detail, as ConvergeFire copies it in its constructor.
void showRallyDetail(bool attacks, std::int64_t attackId)
{
    open<ConvergeFire>(attacks, attackId);
}

} // namespace rallies
