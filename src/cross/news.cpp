// The windows that the servers open, in the city and on the cross-server map: the rounds, a throne that has
// fallen, and the end of the war.
#include "city/city_view.hpp"
#include "cross/cross.hpp"
#include "data/config/cross.hpp"
#include "data/number_text.hpp"
#include "data/tagged_name.hpp"
#include "engine/ui/lists.hpp"
#include "game/reward_table.hpp"
#include "game/scenes.hpp"
#include "kit/countdown.hpp"
#include "kit/help.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "model/cross_status.hpp"
#include "model/cross_war.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

#include <deque>
#include <variant>

namespace cross {
namespace {

// The two cards to come are placeholders that follow the real rounds, so the table is never empty,
// even without a round.
constexpr int CARDS_TO_COME = 2, CARDS_IN_A_ROW = 2;
// A round takes its picture by its place in the list, starting over after the last: with three
// pictures the round at index 3 shows the first again.
constexpr std::string_view STAGES[]{"stage/road", "offer-stage/crags", "stage/night"};

const CrossWarPart& war()
{
    return session().user.get<CrossWarPart>();
}

class kingdomView_Cross_City : public Screen
{
public:
    kingdomView_Cross_City() : Screen("Layer_cross_city", {.popIn = "fixLayout"})
    {
        const int cards = int(rounds_.size()) + CARDS_TO_COME;
        // Adding one before dividing rounds up, which is right only for two cards in a row. Three
        // rounds and two placeholders make 5 cards, and (5 + 1) / 2 gives 3 rows.
        the<TableView>("Panel_Table").show((cards + 1) / CARDS_IN_A_ROW, [this, cards](Node& row, int index) {
            for (int column = 0; column < CARDS_IN_A_ROW; ++column) {
                Node& card = Form(row).the<Node>(concat("Panel_cell", column + 1));
                // With an odd number of cards the last row has one place too many. Of 5 cards, row
                // 2 holds index 4 and hides index 5. Cross_Cell still runs for the hidden one,
                // which does no harm, as it returns early past the last round.
                card.setVisible(index * CARDS_IN_A_ROW + column < cards);
                Cross_Cell(Form(card), std::size_t(index * CARDS_IN_A_ROW + column));
            }
        });
        onClick("Panel_8", [this] { setShown("Cross_des_bg", false); });
        on(MsgCode::ACTIVITY_CROSS_APPLY_AUTH, [this](const Content&) { close(); });
    }

private:
    // Fills one card. An index past the last round turns it into a placeholder, and the return
    // keeps rounds_ from being read out of range.
    void Cross_Cell(const Form& card, std::size_t index)
    {
        card.setShown("Cross_one", index < rounds_.size());
        card.setShown("Cross_two", index >= rounds_.size());
        if (index >= rounds_.size())
            return;
        const Cross_PolicyData& round = rounds_[index];
        const bool isAway = session().user.get<CrossStatusPart>().isAway();
        // The cross-server map is only asked for while the player is away. Being captured there is
        // what lets him leave from this window.
        const bool mayLeave = isAway && mapOf(session(), MapKind::Cross).lasting<CaptivePart>().isCaptured();
        card.setPicture("Image_stage", STAGES[index % std::size(STAGES)]);
        card.setText("Cross_one_name", round.name);
        // Entering and leaving share no state: mayLeave hides one button and shows the other, and
        // ExtOut hides both. Who is away with the cross-server map before him has nowhere to
        // enter.
        card.setShown("Cross_one_enter", !round.ExtOut && !mayLeave && !(isAway && session().crossMapShown));
        card.setShown("Button_out", !round.ExtOut && mayLeave);
        // The status is taken when the card is filled, so the choice between "begins in" and "ends
        // in" holds while the clock runs. At zero the text is the same for both.
        const auto words = [toCome = round.status == CrossPhase::ToCome](Millis left) {
            if (left == 0ms)
                return tr("CROSS_ROUND_OVER");
            return toCome ? tr("CROSS_ROUND_BEGINS_IN", formartSecTime(left))
                          : tr("CROSS_ROUND_ENDS_IN", formartSecTime(left));
        };
        ::countDown(card.the<Node>("Cross_one_time"), {.end = round.Time, .format = words});
        card.the<Button>("Cross_one_enter").setLook(round.status == CrossPhase::Open ? "gold" : "plain");
        // The handlers keep a reference to the round, which holds because rounds_ belongs to this
        // window and never changes.
        card.onClick("Cross_one_enter", [this, &round] { enter(round); });
        card.onClick("Cross_one_rank_button", showRecords);
        card.onClick("Cross_one_reward_Button", [&round] { showRewardTable(CROSSSERVEREVENT, round.id); });
        card.onClick("Cross_one_explian", [this, &round] { Cross_des(round); });
        card.onClick("Button_out", [this] {
            close();
            leaveCross();
        });
    }

    // Refuses with a tip unless the round is open or isOneStepAway() holds. Rounds to come get one
    // tip, all others that aren't open get the second.
    void enter(const Cross_PolicyData& round)
    {
        if (round.status != CrossPhase::Open && !isOneStepAway())
            return showTips(round.status == CrossPhase::ToCome ? tr("KINGDOMVIEW_CROSS_TIPS_P1")
                                                               : tr("KINGDOMVIEW_CROSS_TIPS_P2"));
        close();
        enterCross();
    }

    // The text from the config tables comes first. The description that came with the round is
    // used when no row has its id.
    void Cross_des(const Cross_PolicyData& round)
    {
        const CrossRoundRow* const row = session().config.find(CrossRoundId(round.id));
        setText("Text_round", round.name);
        setText("Text_des", withLineBreaks(row ? row->des : round.des));
        setShown("Cross_des_bg", true);
    }

    // A copy, so that a new list in the war part can't pull the rounds away from under the cards
    // and their handlers.
    const std::vector<Cross_PolicyData> rounds_ = war().Cross_PolicyData_Military;
};

// A throne that has changed hands, or the servers as the war ended.
using Result = std::variant<CrossThroneOccpy, std::vector<CrossThroneEnd>>;

// Any touch closes it.
class kingdomView_Cross_Out : public Screen
{
public:
    // The panel for the opening effect is picked before the body runs, by the variant's index: 0
    // is the fallen throne. It has to agree with the panel shown below. The result itself is only
    // needed during construction, while each handler keeps its own copy of onRead.
    kingdomView_Cross_Out(const Result& result, const std::function<void()>& onRead)
        : Screen("kingdomView_Cross_Out",
                 {.popIn = result.index() == 0 ? "Panel_win" : "Panel_end", .backdropCloses = false})
    {
        const auto* const fall = std::get_if<CrossThroneOccpy>(&result);
        setShown("Panel_win", fall);
        setShown("Panel_end", !fall);
        if (fall)
            setWin(*fall);
        else
            setEnd(std::get<std::vector<CrossThroneEnd>>(result));
        for (const std::string_view anywhere : {"Panel_Touch", "Button_Out", "Button_sure"})
            onClick(anywhere, [this, onRead] {
                // The window closes before onRead is told, because onRead may open the next result
                // in a window of the same kind.
                close();
                onRead();
            });
    }

private:
    // Both texts take the same four names, but in a different order: when fall.win holds, the mst
    // names come first, otherwise last. Each outcome has its own background and its own button,
    // though both buttons do the same.
    void setWin(const CrossThroneOccpy& fall)
    {
        setText("Text_news", fall.win ? tr("KINGDOMVIEW_CROSS_OUT_PCONENTLABEL_P2", fall.mstShortName,
                                           fall.mstName, fall.shortName, fall.name)
                                      : tr("KINGDOMVIEW_CROSS_OUT_PCONENTLABEL_P1", fall.shortName, fall.name,
                                           fall.mstShortName, fall.mstName));
        setShown("win_bg", fall.win);
        setShown("Button_sure", fall.win);
        setShown("fail_bg", !fall.win);
        setShown("Button_Out", !fall.win);
    }

    void setEnd(const std::vector<CrossThroneEnd>& servers)
    {
        // The table keeps its own copy of the servers, as the result it was given leaves the queue
        // once it has been read.
        the<TableView>("Table_servers").show(int(servers.size()), [servers](Node& row, int index) {
            const CrossThroneEnd& server = servers[std::size_t(index)];
            // Both names have to be there for a server to count as fallen. Otherwise fellTo stays
            // without a value, which showServer turns into a blank.
            const bool hasFallen = !server.mstShortName.empty() && !server.mstName.empty();
            showServer(row,
                       {.rank = index + 1,
                        .id = server.id,
                        .name = taggedName(server.shortName, server.name),
                        .score = numberText(server.socre),
                        .fellTo = hasFallen ? std::optional(taggedName(server.mstShortName, server.mstName))
                                            : std::nullopt});
        });
    }
};

// The city and the cross-server map show them, the results one after another; elsewhere these wait.
class WarNews : public Owner
{
public:
    WarNews()
    {
        // Unlike the results, the list of rounds isn't kept for later: if it comes while neither
        // scene is on, no window opens.
        on(MsgCode::CROSS_SEVER_PROMOTION_LIST, [](const Content&) {
            if (mayShow())
                open<kingdomView_Cross_City>();
        });
        on(MsgCode::CROSS_THRONE_OCCUPY, [this](const Content&) { add(war().Cross_Throne_Occupy); });
        on(MsgCode::CROSS_THRONE_END, [this](const Content&) { add(war().Cross_Throne_End); });
        on<CityOpened>([this](const CityOpened&) { showNext(); });
        on<MapOpened>([this](const MapOpened&) { showNext(); });
    }

private:
    // The server tells of a lost throne again whenever the player signs in.
    void add(Result result)
    {
        // Whole results are compared, and only with those still unread. One that was closed before
        // would be shown again if it came again.
        if (std::ranges::count(unread_, result) > 0)
            return;
        unread_.push_back(std::move(result));
        // With a result on show already, the new one just waits in line, and finish() gets to it.
        // Otherwise the first would be opened a second time.
        if (!openScreen<kingdomView_Cross_Out>())
            showNext();
    }

    // The first result stays in the queue while it is shown. If its window goes without a touch,
    // the next CityOpened or MapOpened brings it up again.
    void showNext()
    {
        if (!unread_.empty() && mayShow())
            open<kingdomView_Cross_Out>(unread_.front(), [this] { finish(); });
    }

    // Whose war is over goes home, once he has read all.
    void finish()
    {
        // This points into the first entry, so it must be read before pop_front(). A lost throne
        // followed by a won one still sets leaves_ for good, and the player goes home after the
        // second.
        const auto* const fall = std::get_if<CrossThroneOccpy>(&unread_.front());
        leaves_ |= !fall || !fall->win;
        unread_.pop_front();
        if (!unread_.empty())
            showNext();
        else if (std::exchange(leaves_, false))
            leaveCross();
    }

    static bool mayShow()
    {
        return currentGameState() == GameState::GAME_STATE_CITY ||
               currentGameState() == GameState::GAME_STATE_WORLDMAP_NETBATTLE;
    }

    std::deque<Result> unread_; // the first may be on show: it stays until the player has closed it
    bool leaves_ = false;
};
const InEverySession<WarNews> warNews;

} // namespace
} // namespace cross
