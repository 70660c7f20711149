// The rank window: four rankings behind tabs, or that of one activity.
#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/unasked.hpp"
#include "game/lord_card.hpp"
#include "game/open/alliance.hpp"
#include "game/open/chat.hpp"
#include "game/open/mail.hpp"
#include "game/open/rank_rewards.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/rank_table.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "model/city.hpp"
#include "net/msg/chat.hpp"
#include "net/msg/session.hpp"
#include "ranks/rows.hpp"

#include <set>

namespace ranks {
namespace {

using namespace rankView;

constexpr int MOST_ROWS = 300, WINNERS = 3;

struct KindLook
{
    Kind kind;
    std::string_view panel;
    std::string_view tab{};
    // An activity has these in place of a tab.
    std::string_view title{};
    std::string_view points{};
};
constexpr KindLook KINDS[] = {
    {PERSONAL, "personal_bg", "Button_personal_create"},
    {ALLIANCE, "alliance_bg", "Button_alliance_list"},
    {PVPSCORE, "score_bg", "Button_PVP_Score"},
    {PLUNDER, "plunder_bg", "Button_alliance_plunder"},
    {INVADE_SCORE, "activity_bg", {}, "INVADE_SCORE_RANK"_key, "CN2_50"_key},
    {PROMITION_SINGLE, "activity_bg", {}, "TIMELIMITCELL_DETAIL_STAGE_RANK"_key, "CN2_48"_key},
    {PROMITION_TOTAL, "activity_bg", {}, "TIMELIMITCELL_DETAIL_TOTAL_RANK"_key, "CN2_50"_key},
    {PROMITION_HISTORY, "activity_bg", {}, "TIMELIMITCELL_DETAIL_HISTORY_RANK"_key, "CN2_52"_key}};

const KindLook* findKind(std::int64_t typeId)
{
    const auto found = std::ranges::find(KINDS, typeId, &KindLook::kind);
    return found == std::end(KINDS) ? nullptr : found;
}

bool seesLordsByPower()
{
    return townCentreLevel() > constant(session().config, ConstKey::CK_CT_LEVEL_FOR_RANK_LIST_CHECK);
}

class RankWindow : public TabbedScreen
{
public:
    // The list of that kind has just come.
    RankWindow(const KindLook& first, PlayerId desUserId)
        : TabbedScreen("rankview", {.popIn = "bg_frame"}), desUserId_(desUserId), asked_{first.kind}
    {
        on(MsgCode::WORLD_RANK_LIST, [this](const Content& reply) {
            if (reply["typeId"].toInt() == shown_->kind)
                setRankType();
        });
        on(MsgCode::ACTIVITY_LIMIT_REWARDS, [](const Content& c) { openTimeLimitRewards(c); });
        if (first.tab.empty())
            showActivity(first);
        else
            setTabs(tabs(), first.tab);
    }

private:
    std::vector<Tab> tabs()
    {
        std::vector<Tab> all;
        for (const KindLook& look : KINDS)
            if (!look.tab.empty())
                all.push_back({.button = std::string(look.tab),
                               .chosen = [this, &look] { show(look); },
                               .offered = [&look] { return look.kind != PERSONAL || seesLordsByPower(); }});
        return all;
    }

    void showActivity(const KindLook& look)
    {
        setShown("Panel_tabs", false);
        setShown("Text_rewards", true);
        setText("Text_title", tr(look.title));
        setText("Text_points", tr(look.points));
        show(look);
    }

    // What is known shows at once. A window asks for each kind once, so that no ranking grows old.
    void show(const KindLook& look)
    {
        shown_ = &look;
        for (const KindLook& other : KINDS)
            setShown(other.panel, other.panel == look.panel);
        setShown("Panel_podium", look.kind != PLUNDER);
        setRankType();
        if (!asked_.insert(look.kind).second)
            return;
        Form(the(look.panel)).setShown("Panel_nobody", false); // not known yet
        send(msg::rankList(look.kind),
             {.locks = look.panel, .wheelOver = &the(look.panel), .ended = [this, &look](Outcome outcome) {
                  if (outcome == Outcome::Answered)
                      return;
                  asked_.erase(look.kind);
                  if (shown_ == &look)
                      noteFailure();
              }});
    }

    void setRankType()
    {
        const RanksPart& lists = session().user.get<RanksPart>();
        const PlayerId own = session().user.lord.uid;
        const auto showLord = [this](PlayerId uid) { askForLord(uid); };
        switch (shown_->kind) {
        case PERSONAL:
            return draw(lists.rankdata, own, showLord);
        case ALLIANCE:
            return drawAlliances(lists.rankAlliancedata);
        case PLUNDER:
            return draw(lists.plunderData, own, showLord);
        case PVPSCORE:
            return draw(lists.scoreData, own);
        case INVADE_SCORE:
            return draw(lists.invade_ScoreList, own);
        default:
            return draw(lists.promotin_LimitList, own);
        }
    }

    void drawAlliances(const std::vector<RankAllianceData>& alliances)
    {
        const AllianceId own = session().user.home.familyUid;
        draw(alliances, own, [own](AllianceId uid) {
            if (uid != own)
                openAllianceInfo(uid);
        });
        const Form form(table());
        form.setText("rank_not", hasAlliance() ? tr("RANK_NOT_RANKING") : tr("ALLIANCE_NOT_ADD"));
        if (!hasAlliance())
            form.setShown("rank_not_bg", true);
    }

    // The table keeps a list of its own: the three kinds of an activity share theirs in the record.
    template<class Row, class Uid>
    void draw(const std::vector<Row>& known, Uid own,
              std::type_identity_t<std::function<void(Uid)>> tapped = {})
    {
        const auto rows = std::make_shared<const std::vector<Row>>(known);
        const bool hasOwnRow = shown_->kind != PLUNDER;
        const std::optional<int> ownRow = hasOwnRow ? findOwn(*rows, &Row::uid, own) : std::nullopt;
        const int count = std::min(MOST_ROWS, int(rows->size()));
        showRanks(table(), {.count = count,
                            .fill = [rows](const Form& row, int i) { showRow(row, (*rows)[std::size_t(i)]); },
                            .own = ownRow,
                            .hasOwnRow = hasOwnRow,
                            .tapped =
                                [rows, tapped](int i) {
                                    if (tapped)
                                        tapped((*rows)[std::size_t(i)].uid);
                                }});
        if constexpr (requires { winnerOf(known.front()); })
            showPodium(known);
        if constexpr (std::is_same_v<Uid, PlayerId>)
            if (const PlayerId wanted = std::exchange(desUserId_, {}); wanted != PlayerId())
                jumpToDesUser(findOwn(known, &Row::uid, wanted).value_or(count), count);
    }

    void showPodium(const auto& rows)
    {
        for (int place = 1; place <= WINNERS; ++place) {
            Panel& stand = the(numbered("Panel_winner", place));
            stand.setVisible(place <= std::ssize(rows));
            if (!stand.visible())
                continue;
            const Winner winner = winnerOf(rows[std::size_t(place - 1)]);
            const Form form(stand);
            form.setPicture("Image_picture", winner.picture);
            form.setText("Text_name", winner.name);
            form.setText("Text_figure", winner.figure);
        }
    }

    void jumpToDesUser(int index, int count)
    {
        if (index < count)
            pointAtRank(table(), index);
        else
            showTips(tr("LAYER_SHARESELECT_TIPS_P7"));
    }

    void askForLord(PlayerId uid)
    {
        ask(msg::roleInfor(uid).via(Route::Game),
            [this, kind = shown_->kind](const Content& reply) {
                const LordFacts lord = readLordFacts(reply);
                openChild<LordCard>(lord).offerShare([lord, kind] {
                    openShareSelect(SharedRank{lord.uid, lord.name, kind, lord.familyName});
                });
            },
            {.waits = true});
    }

    [[nodiscard]] Panel& table() { return Form(the(shown_->panel)).the("Panel_ranks"); }

    const KindLook* shown_ = nullptr;
    PlayerId desUserId_; // whose row is pointed at, once
    std::set<Kind> asked_;
};

void openRanks()
{
    openRankOf(seesLordsByPower() ? PERSONAL : PVPSCORE, {});
}

void showRanks(const Content& reply)
{
    if (const KindLook* const look = findKind(reply["typeId"].toInt()))
        openOnce<RankWindow>(*look, PlayerId(reply["duid"].toInt()));
}

const Provides window(openRankOf, [](int typeId, PlayerId lord) {
    if (findKind(typeId))
        askInScene(msg::rankList(typeId, lord), showRanks);
});
const OpensUnasked unasked(MsgCode::WORLD_RANK_LIST, IN_CITY | ON_WORLD_MAP, showRanks);

constexpr DisplayButton rankButton(unsigned scenes, OpenButtonID feature)
{
    return {.name = "rank_Btn",
            .place = DisplayPlace::Activities,
            .order = 40,
            .scenes = scenes,
            .icon = "trophy",
            .caption = "IMG_CITY_RANK"_key,
            .feature = feature,
            .open = openRanks};
}
const DisplayButtons buttons({rankButton(IN_CITY, OpenButtonID_Ranking),
                              rankButton(ON_WORLD_MAP, OpenButtonID_None)});

const GalleryEntry ofAnActivity("Ranking of an activity", [] {
    session().user.get<RanksPart>().promotin_LimitList = {{PlayerId(1), 48200, "Bertha", 24, "Oakwardens"},
                                                          {PlayerId(2), 31950, "Morcant", 22, "Oakwardens"},
                                                          {PlayerId(3), 12700, "Tamsin", 19, ""}};
    open<RankWindow>(*findKind(PROMITION_SINGLE), PlayerId());
});

} // namespace
} // namespace ranks
