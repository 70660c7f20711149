// The lord's marches on the head-up display of a map: a row for each, with the one thing that can be done
// about it.
#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/coordinates.hpp"
#include "game/march_picker.hpp"
#include "game/open/god_generals.hpp"
#include "game/open/rallies.hpp"
#include "kit/countdown.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "march_lines/rows.hpp"
#include "net/msg/forts.hpp"
#include "net/msg/marches.hpp"
#include "net/msg/shops.hpp"
#include "rules/march_time.hpp"
#include "world/world_view.hpp"

namespace march_lines {
namespace {

constexpr int ROWS_SEEN = 3;
constexpr float ROW_HEIGHT = 70;
constexpr float NEXT_ROW_SEEN = 15; // so that the player knows of it

enum class Deed // of a row's button
{
    None,
    SpeedUp,
    SpeedUpHome,
    Recall,
    RecallRally,
    RecallTrade,
    ViewRally,
    ViewGodTeam
};

enum class Place // that a row tells of
{
    Target,
    Stay,
    Unnamed
};

struct RowLook
{
    MarchStatus status;
    std::string_view icon = "march";
    std::string_view doing = "MARCH_ROW_MARCHING"_key;
    Deed deed = Deed::SpeedUp;
    std::string_view title = "TID_MARCH"_key; // of the button
    Place place = Place::Target;
};

constexpr std::string_view ASSEMBLING = "TID_ASSEMBLE"_key;
constexpr std::string_view MARCHING = "MARCH_ROW_MARCHING"_key;
constexpr std::string_view RETURNING = "MARCH_ROW_RETURNING"_key;
constexpr std::string_view TRADING = "MARCH_ROW_TRADING"_key;
constexpr std::string_view MARCH = "TID_MARCH"_key;
constexpr std::string_view RECALL = "TID_RECALL"_key;
constexpr std::string_view RETURN = "TID_RETURN_NOW"_key;
constexpr std::string_view VIEW = "CN2_158"_key;

constexpr RowLook LOOKS[]{
    {EXPED_STATE_OCC, "attack"},
    {EXPED_STATE_PILLAGE, "explore"},
    {TEAM_SPY, "scout", "MARCH_ROW_SCOUTING"_key},
    {EXPED_STATE_BACKHOME, "march-home", RETURNING, Deed::SpeedUpHome, RETURN},
    {EXPED_STATE_COLLECTING, "gather", "MARCH_ROW_GATHERING"_key, Deed::Recall, RECALL, Place::Stay},
    {EXPED_STATE_STATIONED, "garrison", "MARCH_ROW_STATIONED"_key, Deed::Recall, RECALL, Place::Stay},
    {EXPED_STATE_ARCHING, "dig", "SERVANT_TEXT_ARCH"_key, Deed::Recall, RECALL, Place::Stay},
    {TEAM_WAIT, "flag", ASSEMBLING, Deed::ViewRally, VIEW, Place::Unnamed},
    {TEAM_ARMY_WAIT, "flag", ASSEMBLING, Deed::ViewRally, MARCH, Place::Unnamed},
    {THRONE_TEAM_WAIT, "flag", ASSEMBLING, Deed::ViewRally, MARCH, Place::Unnamed},
    {TEAM_ARMY_JOIN, "flag", MARCHING, Deed::None, RECALL},
    {THRONE_TEAM_JOIN, "flag", MARCHING, Deed::None, RECALL},
    {TEAM_RUN, "rally", MARCHING, Deed::RecallRally},
    {THRONE_TEAM_RUN, "rally", MARCHING, Deed::RecallRally},
    {THRONE_DEFEND, "defend", "MARCH_ROW_STATIONED"_key, Deed::RecallRally, RECALL},
    {TEAM_ARMY_DEFENS, "defend"},
    {TEAM_ARMY_DEFENS_WAIT, "defend", "NODE_TROOPLINEITEM_HELPING"_key, Deed::Recall, RECALL, Place::Unnamed},
    {CITY_TRADING, "trade", TRADING, Deed::RecallTrade, RECALL},
    {CITY_TRADING_BACK, "trade", RETURNING, Deed::RecallTrade, RECALL},
    {GODGENERAL_BATTLE_MASS, "god-general"},
    {GODGENERAL_BATTLE_BACK, "god-general", RETURNING, Deed::SpeedUpHome, RETURN},
    {HERO_FIGHT_LINE_WAIT, "god-general", ASSEMBLING, Deed::ViewGodTeam, MARCH, Place::Unnamed},
    {HERO_FIGHT_TEAM_WAIT, "god-general", ASSEMBLING, Deed::None, MARCH},
    {HERO_FIGHT_TEAM_FIGHT, "god-general", "MARCH_ROW_FIGHTING"_key, Deed::ViewGodTeam, VIEW},
};

RowLook lookOf(const TroopLineData& line)
{
    const auto* const found = std::ranges::find(LOOKS, line.status, &RowLook::status);
    return found == std::end(LOOKS) ? RowLook{line.status} : *found;
}

std::string_view pictureOf(const RowLook& look)
{
    if (look.deed == Deed::ViewRally || look.deed == Deed::ViewGodTeam)
        return "icon/info";
    return look.deed == Deed::SpeedUp || look.deed == Deed::SpeedUpHome ? "icon/option-speed" : "icon/home";
}

bool canAct(const TroopLineData& line)
{
    const Deed deed = lookOf(line).deed;
    if (deed == Deed::RecallRally)
        return line.leader || line.status == THRONE_DEFEND;
    return deed != Deed::None;
}

Tile tileToLookAt(const TroopLineData& line)
{
    if (line.status == TEAM_ARMY_DEFENS_WAIT || line.status == HERO_FIGHT_LINE_WAIT)
        return line.tag;
    const auto& columns = gameMap().get<MarchesPart>().heroFightTroopData;
    if (line.status == HERO_FIGHT_TEAM_FIGHT && !columns.empty()) { // his own has set out beside his fort
        const auto distance = [&line](const auto& column) {
            return getMarchDis(column.second.ori, line.ori);
        };
        return std::ranges::min_element(columns, {}, distance)->second.tileNow(session().device.clock);
    }
    if (line.stays() || line.status == TEAM_WAIT || line.status == THRONE_TEAM_WAIT)
        return line.ori;
    return line.tileNow(session().device.clock);
}

Request requestFor(const TroopLineData& line, const MarchSpeedRow& way, bool paid)
{
    if (way.isAdvanceReturn())
        return msg::worldTeamcallbackArmy(line.id, paid);
    if (line.status == GODGENERAL_BATTLE_MASS)
        return msg::godgeneralFightSpeed(line.id, way.id);
    if (line.status == GODGENERAL_BATTLE_BACK)
        return msg::godgeneralHomeSpeed(line.id, way.id);
    if (line.status != EXPED_STATE_BACKHOME)
        return msg::speedgoHome(line.id, way.id);
    return way.isQuickReturn() ? msg::worldArmycallbackArmy(line.id, paid)
                               : msg::speedcomeHome(line.id, way.id);
}

void showTime(const Form& row, const TroopLineData& line, const RowLook& look)
{
    const EndTime& end = line.status == HERO_FIGHT_LINE_WAIT ? line.teamTime.value_or(line.end) : line.end;
    const bool reinforces = line.status == TEAM_ARMY_DEFENS_WAIT;
    const bool hasNoEnd = line.stays() && end.whole() == 0ms;
    row.setShown("troopline_time", !reinforces && !hasNoEnd);
    row.countDown("troopline_time", end);
    row.the<Bar>("LoadingBar_Time").setLook(line.gathering ? "bar-thin-green" : "bar-thin");
    row.countDown("LoadingBar_Time", look.place == Place::Stay || reinforces ? EndTime() : end);
}

class MarchQueue : public DisplayPart
{
public:
    explicit MarchQueue(Display& theDisplay)
        : DisplayPart(theDisplay), panel_(addTo(Holder::Queues, "troopLine_Node"))
    {
        keepFresh([this] { show(); });
        for (const MsgCode code : {MsgCode::SPEED_GOHOME_BUFF, MsgCode::SPEED_COMEHOME_BUFF})
            on(code, [](const Content&) { tellOfSpeedUp(); });
        for (const MsgCode code : {MsgCode::GODGENERAL_FIGHT_SPEED, MsgCode::GODGENERAL_HOME_SPEED})
            on(code, [](const Content& c) {
                if (PlayerId(c["uid"].toInt()) == session().user.lord.uid)
                    tellOfSpeedUp();
            });
    }

private:
    static void tellOfSpeedUp() { showTips(tr("MAPOPTMENULAYER_TEXT_SPEEDUPTITLE_P2")); }

    void show()
    {
        const PlayerId lord = session().user.lord.uid;
        const HeroTroopLineData* const heroes = playerHeroTroopData(gameMap(), lord);
        const std::vector<const TroopLineData*> lines = linesOf(gameMap(), lord);
        panel_.setVisible(heroes || !lines.empty());
        setShown("heroTroopLine_Node", heroes != nullptr);
        if (heroes)
            showHeroTroop(the("heroTroopLine_Node"), *heroes);

        ListView& list = the<ListView>("Panel_troopLine");
        list.setVisible(!lines.empty());
        list.setSize(
            {list.size().width, float(std::min(int(lines.size()), ROWS_SEEN)) * ROW_HEIGHT + NEXT_ROW_SEEN});
        list.show(int(lines.size()),
                  [this, &lines](Node& row, int index) { fill(row, *lines[std::size_t(index)], index); });
        if (picker_ && !pickedLine())
            closePicker();
    }

    void fill(Node& node, const TroopLineData& line, int index)
    {
        const Form row(node);
        const RowLook look = lookOf(line);
        const std::string place = look.place == Place::Unnamed
                                      ? ""
                                      : coordinatesText(look.place == Place::Stay ? line.ori : line.tag);
        showRow(row, {.icon = concat("icon/", look.icon),
                      .number = index + 1,
                      .doing = concat(tr(look.doing), ' ', place),
                      .button = pictureOf(look),
                      .title = look.title});
        row.setShown("troopline_timeAdd", line.pro != 0 && !line.stays());
        row.setText("troopline_timeAdd", concat('+', percentText(line.pro * 100, 0)));
        showTime(row, line, look);
        row.setActive("Button_Farter", canAct(line));
        Display::onTap(row.the<Node>("Button_Farter"), [this, id = line.id] { act(id); });
        Display::onTap(row.the<Node>("Panel_row"), [id = line.id] {
            if (const TroopLineData* const now = findLine(gameMap(), id))
                lookAt(tileToLookAt(*now));
        });
    }

    void act(MarchId id)
    {
        const TroopLineData* const line = findLine(gameMap(), id);
        switch (line ? lookOf(*line).deed : Deed::None) {
        case Deed::None:
            return;
        case Deed::SpeedUp:
            return pick(*line, line->status == GODGENERAL_BATTLE_MASS ? MarchPicker::AgainstLords
                                                                      : MarchPicker::Kind(line->armyType));
        case Deed::SpeedUpHome:
            return pick(*line, MarchPicker::Returning);
        case Deed::RecallRally:
            return pick(*line, MarchPicker::RallyRecall);
        case Deed::Recall:
            return recall(*line);
        case Deed::RecallTrade:
            return void(confirm(
                tr("WORLDMAPVIEW_TIPS_P1"), [] { session().send(msg::cityTradeBack()); },
                [id] { return findLine(gameMap(), id) != nullptr; }));
        case Deed::ViewRally:
            return openRallyDetail(RallyId(line->teamUid));
        case Deed::ViewGodTeam:
            return openGodGeneralTeam(id);
        }
    }

    // While the player thinks about it, the march may leave or take the throne.
    static void recall(const TroopLineData& line)
    {
        confirm(
            tr("ARMY_COMFIRM_RECALL"),
            [id = line.id] {
                session().send(findLine(gameMap(), id)->status == THRONE_DEFEND
                                   ? msg::worldTeamcallbackArmy(id)
                                   : msg::callbackArmy(id));
            },
            [id = line.id] {
                const TroopLineData* const now = findLine(gameMap(), id);
                return now && now->stays();
            });
    }

    void pick(const TroopLineData& line, MarchPicker::Kind kind)
    {
        picked_ = {line.id, line.status};
        hurried_ = false;
        const auto end = [this] { return pickedLine() ? pickedLine()->end : EndTime(); };
        const auto order = [this](const MarchSpeedRow& way, bool paid) -> std::optional<Request> {
            const TroopLineData* const now = pickedLine();
            if (!now)
                return {};
            hurried_ = !way.isQuickReturn() && !way.isAdvanceReturn();
            return requestFor(*now, way, paid);
        };
        picker_ = &openArmyCallBackView({.kind = kind, .end = end, .order = order});
    }

    // Who hurries a march along may well want to go on, and is told why he can't.
    void closePicker()
    {
        std::exchange(picker_, {})->close();
        if (hurried_)
            showTips(tr("CN2_162"));
    }

    // nullptr once it has arrived, turned or gone: what the picker offers is no longer for it.
    [[nodiscard]] const TroopLineData* pickedLine() const
    {
        const TroopLineData* const line = findLine(gameMap(), picked_.first);
        return line && line->status == picked_.second && !line->quickReturn ? line : nullptr;
    }

    Node& panel_;
    Weak<Screen> picker_;
    std::pair<MarchId, MarchStatus> picked_{};
    bool hurried_ = false; // with the open picker
};
const OnDisplay<MarchQueue> queue(ON_TILE_MAPS);

} // namespace
} // namespace march_lines
