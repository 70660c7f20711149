// The records of the war: the servers of the last round and of this one, and the lords by their points.
#include "cross/cross.hpp"
#include "data/config/cross.hpp"
#include "data/number_text.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "kit/copies.hpp"
#include "kit/rank_table.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/time_text.hpp"
#include "model/cross_war.hpp"
#include "net/msg/chat.hpp"
#include "net/msg/cross_server.hpp"
#include "start/login_server.hpp"

namespace cross {
namespace {

// Together they give the length of a group's cell: one with three servers takes 60 + 3 * 68 = 264.
constexpr float HEAD_OF_A_GROUP = 60, SERVER_HEIGHT = 68; // with its gap

// Not const, since the window of the records stores the fetched last round in it.
CrossWarPart& war()
{
    return session().user.get<CrossWarPart>();
}

// The setting is text. If it can't be read as a number the result is empty, which equals no id, so
// no server counts as the player's own.
bool isOwnServer(std::int64_t id)
{
    return parseInt(session().device.settings.get(keys::userSID)) == id;
}

// Ids are a thousand times a server's number: 5000 is [S5], 2500 [S2.5]. A small one is the number itself.
std::string labelled(const Cross_SeverRank::Entry& server)
{
    std::string number = concat(server.id < 1000 ? server.id : server.id / 1000);
    if (server.id > 1000 && server.id % 1000 != 0) {
        // Adding 1000 keeps the zeros in front of the fraction: 2050 leaves 50, which becomes
        // "1050", then "050", and without the trailing zero "[S2.05]". Trimming stays inside this
        // branch, or 10000 would turn from "10" into "1".
        number += '.' + concat(1000 + server.id % 1000).substr(1);
        number.erase(number.find_last_not_of('0') + 1);
    }
    return concat("[S", number, ']', server.name);
}

void showHead(const Form& cell, const Cross_SeverRank& group)
{
    cell.setText("cell_title", concat(tr("CROSS_SERVER_TEXT_BATTLE_TIME"), ' ', GetSecRankTime(group.begin),
                                      "—", GetSecRankTime(group.timeend)));
    // The mark is for groups in which the player's own server fights.
    cell.setShown("show_time", std::ranges::any_of(group.data, isOwnServer, &Cross_SeverRank::Entry::id));
}

class kingdom_Cross_Score_rank : public Screen
{
public:
    kingdom_Cross_Score_rank() : Screen("kingdom_Cross_Score_rank", {.popIn = "bg_frame"})
    {
        showRanks(the("Panel_ranks"),
                  {.count = int(lords_.size()),
                   .fill = [this](const Form& row, int index) { RankCell(row, lords_[std::size_t(index)]); },
                   .own = findOwn(lords_, &CrossScoreRank::uid, session().user.lord.uid)});
    }

private:
    static void RankCell(const Form& row, const CrossScoreRank& lord)
    {
        row.setText("Text_name", lord.rname);
        row.setText("Text_server", tr("CROSS_SERVER_NUMBERED", lord.Severid, lord.SeverName));
        row.setText("Text_level", tr("USE_LEVEL", lord.level));
        row.setText("Text_figure", lord.score);
    }

    // Copied when the window opens, which happens only once the answer to the rank request is
    // there.
    const std::vector<CrossScoreRank> lords_ = war().scoreRank;
};

class crossServerRank : public TabbedScreen
{
public:
    crossServerRank() : TabbedScreen("crossServerRank", {.popIn = "bg_frame"})
    {
        // The two tabs get their data in different ways: the last round is fetched over HTTP by
        // this class, the current one is asked of the game server by the tab itself. The current
        // one is drawn twice, first with what is known and then with the answer.
        setTabs({{.button = "Button_fight_last", .chosen = [this] { setCrossServerLastRank(); }},
                 {.button = "Button_Fight_now",
                  .chosen = [this] { setNowTable(false); },
                  .asks = msg::Cross_Fight_Record(),
                  .answered = [this](const Content&) { setNowTable(true); }}});
        onClick("Button_score", [this] {
            ask(msg::rankList(CROSS_SCORE_RANK, PlayerId()),
                [this](const Content&) { openChild<kingdom_Cross_Score_rank>(); });
        });
    }

private:
    // Rounds follow each other within one sign-in, so each window fetches it once.
    void setCrossServerLastRank()
    {
        // Shows what the war part still holds from an earlier window while the fetch is under way.
        setTable();
        if (hasLastRound_)
            return;
        fetch_ = get(loginServer().crossRanksUrl(), [this](const HttpReply& answer) {
            const Json groups = answer.json()["cn"]; // which say enough: no other sign of success comes along
            // A reply without a list leaves hasLastRound_ false, so choosing the tab again fetches
            // again.
            if (!isList(groups))
                return;
            hasLastRound_ = true;
            war().CrossSeverLastRank = readServerRanks(groups);
            // Both tabs draw into the same table. If the player has moved on by now, the reply is
            // only stored, or it would overwrite the other tab.
            if (chosenTab() == "Button_fight_last")
                setTable();
        });
    }

    void setTable()
    {
        show(war().CrossSeverLastRank, hasLastRound_,
             [](Node& row, const Cross_SeverRank& group, std::size_t index) {
                 const Cross_SeverRank::Entry& server = group.data[index];
                 const auto victor =
                     std::ranges::find(group.data, server.fellTo, &Cross_SeverRank::Entry::id);
                 ServerLine line{int(index) + 1, server.id, labelled(server), numberText(server.score)};
                 // A fellTo of 0 means that the server still stands. A victor who isn't in the
                 // group gives an empty name, yet the line has a value and so still counts as
                 // fallen.
                 if (server.fellTo != 0)
                     line.fellTo = victor == group.data.end() ? "" : labelled(*victor);
                 showServer(row, line);
             });
    }

    // Only who meets whom.
    void setNowTable(bool isTold)
    {
        show(war().CrossSeverRank, isTold, [](Node& row, const Cross_SeverRank& group, std::size_t index) {
            showServer(row, {.id = group.data[index].id, .name = labelled(group.data[index])});
        });
    }

    // That there are none is only said once the server has told so.
    void show(const std::vector<Cross_SeverRank>& groups, bool isTold,
              void (*fill)(Node&, const Cross_SeverRank&, std::size_t))
    {
        setShown("Panel_nobody", isTold && groups.empty());
        auto& table = the<TableView>("Table_groups");
        // The lengths work on a copy of the groups, since the stored list may be replaced by a
        // later reply while the table is up.
        table.setLengths([groups](int index) {
            return HEAD_OF_A_GROUP + SERVER_HEIGHT * float(groups[std::size_t(index)].data.size());
        });
        // Being a plain function pointer, fill can capture nothing: all it needs has to come from
        // the group and the place in it.
        showEach(table, groups, [fill](const Form& cell, const Cross_SeverRank& group) {
            showHead(cell, group);
            showCopies(cell.the("Panel_servers"), "crossServerRow", group.data.size(),
                       [&group, fill](Node& row, std::size_t place) { fill(row, group, place); });
        });
    }

    Started fetch_;
    bool hasLastRound_ = false;
};

} // namespace

void showRecords()
{
    open<crossServerRank>();
}

// Fills a row for the records and for the end of the war alike. Without a rank above 0 it shows
// the flag in place of the rank and hides the score.
void showServer(Node& row, const ServerLine& server)
{
    const Form form(row);
    const bool isRanked = server.rank > 0;
    form.setShown("rank_bg", isRanked);
    form.setShown("Image_flag", !isRanked);
    if (isRanked)
        showPlace(form.the("rank_bg"), server.rank);
    form.setText("Text_server", server.name);
    // An empty name is not the same as no value: the first still gives the text for a fallen
    // server, the second clears it.
    form.setText("Text_fallen", server.fellTo ? tr("CROSS_FELL_TO", *server.fellTo) : "");
    form.setShown("Image_first", server.rank == 1);
    form.setShown("Image_6", isOwnServer(server.id));
    form.setShown("score", isRanked);
    form.setText("score", server.score);
}

} // namespace cross
