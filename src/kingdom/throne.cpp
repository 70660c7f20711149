// The windows of the throne: what it is and who leads in the fight for it, its strategies, its chronicle.
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/cell_actions.hpp"
#include "game/notice_text.hpp"
#include "game/row_names.hpp"
#include "kit/fraction.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/kingdom.hpp"
#include "net/msg/kingdom.hpp"
#include "world/world_view.hpp"

namespace kingdom {
namespace {

const NamesRows thrones(CfgType::THRONE_DEF, nameIn<ThroneRow>);
const NamesRows strategies(CfgType::THRONE_STRATEGY, nameIn<StrategyRow>);

class ThroneOpen : public Screen
{
public:
    enum Type
    {
        OPEN = 1, // explains the throne
        CLOSE = 2 // ranks the alliances
    };

    explicit ThroneOpen(Type type) : Screen("ThroneOpen", {.popIn = "fixLayout"})
    {
        setShown("Panel_explanation", type == OPEN);
        setShown("Panel_occupation", type == CLOSE);
        setShown("Panel_state", type == CLOSE);
        if (type == OPEN)
            explain();
        else
            showRanks(session().user.get<ThronePart>().throne_morleRank);
    }

private:
    void explain()
    {
        std::vector<std::string_view> pieces = split(session().config[HOME_THRONE].preDes, '|');
        pieces.erase(std::ranges::find(pieces, ""), pieces.end());
        setText("Text_preDes", joined(pieces, "\n\n"));
    }

    void showRanks(const Throne_MorleRank& ranks)
    {
        const bool isHeld = ranks.Thronr_type == THRONE_HELD || ranks.Thronr_type == THRONE_RULED;
        const bool isContested = ranks.Thronr_type == THRONE_CONTESTED;
        setText("Text_state", isContested ? tr("IMG_KINGDOM_VYING") : tr("IMG_KINGDOM_OCCUPIED"));
        setPicture("Image_state", isContested ? "icon/attack" : "icon/flag");
        setText("Text_holder", tr("LABEL_AND_VALUE", tr("THRONEOPEN_OCCUPY_ALLIANCE_NAME_P1"),
                                  isHeld ? ranks.OccupyFamily : tr("THRONEOPEN_OCCUPY_ALLIANCE_NAME_P2")));
        setText("Text_fightDes", session().config[HOME_THRONE].fightDes);
        setShown("Text_empty", ranks.MorleRank.empty());
        the<TableView>("Table_ranks").show(int(ranks.MorleRank.size()), [ranks](Node& node, int index) {
            const Throne_MorleRankData& entry = ranks.MorleRank[std::size_t(index)];
            const Form row(node);
            row.setText("Text_name", concat(index + 1, '.', entry.FamilyName));
            row.the<Bar>("LoadingBar_morale").setPercent(percentOf(entry.PeopleHeart, ranks.PeopleHeartM));
            row.setText("Text_morale", fraction(entry.PeopleHeart, ranks.PeopleHeartM));
        });
    }
};

class ThroneStrategy : public Screen
{
public:
    ThroneStrategy() : Screen("ThroneStrategy", {.popIn = "fixLayout"})
    {
        table().onTap([this](int index) { select(index); });
        onClick("Button_launch", [this] { launch(); });
        setStrategy();
        keepFresh([this] { setResoure(); });
    }

    void setStrategy()
    {
        const Throne_Strategy& told = session().user.get<ThronePart>().throne_Strategy;
        entries_ = told.Strategy;
        std::erase_if(entries_, [](const auto& entry) { return !session().config.find(entry.defId); });
        setShown("Panel_countdown", !told.countdown.over(session().device.clock));
        countDown("Text_countdown", told.countdown, [this] { setShown("Panel_countdown", false); });
        showEach(table(), entries_, showCell);
        setActive("Button_launch", !entries_.empty());
        select(std::min(std::max(0, table().marked()), int(entries_.size()) - 1));
    }

private:
    [[nodiscard]] TableView& table() const { return the<TableView>("Table_strategies"); }
    [[nodiscard]] const StrategyRow* selected() const
    {
        const int index = table().marked();
        return index < 0 ? nullptr : session().config.find(entries_[std::size_t(index)].defId);
    }

    static void showCell(const Form& cell, const Throne_StrategyData& entry)
    {
        const StrategyRow& row = session().config[entry.defId];
        cell.setPicture("Image_icon", "icon/" + row.icon);
        cell.setText("Text_record", tr("LABEL_AND_VALUE", row.name, row.desc));
        cell.the<Bar>("LoadingBar_progress").setPercent(percentOf(entry.value, row.schedule));
        cell.setText("Text_progress", fraction(entry.value, row.schedule));
        const auto showResting = [cell](bool rests) {
            cell.setShown("Panel_cooling", rests);
            cell.the<Image>("Image_icon").setGrey(rests);
        };
        showResting(!entry.strgCD.over(session().device.clock));
        cell.countDown("Text_cooling", entry.strgCD, [showResting] { showResting(false); });
    }

    void select(int index)
    {
        table().mark(index);
        setResoure();
    }

    void setResoure()
    {
        const StrategyRow* const row = selected();
        if (!row)
            return;
        setText("Text_chosen", row->name);
        setPicture("Image_chosen", "icon/" + row->icon);
        for (const Resource& resource : RESOURCES) {
            const std::int64_t need = row->resource.*resource.amount;
            const std::string name = concat("Text_", resource.key);
            setText(name, need);
            the<Text>(name).setColourName(session().user.wealth.stock.*resource.amount > need ? "good"
                                                                                              : "bad");
        }
    }

    // Any lord's launch is told with the same code, so only the answer to this one closes the window.
    void launch()
    {
        if (const StrategyRow* const row = selected())
            ask(msg::worldthronestartegystart(row->id), [this](const Content&) { close(); });
    }

    std::vector<Throne_StrategyData> entries_;
};

class ThroneRecordView : public Screen
{
public:
    explicit ThroneRecordView(const Content& reply) : Screen("ThroneRecord", {.popIn = "fixLayout"})
    {
        std::vector<ThroneRecord> records = ThroneInit(reply["list"]);
        std::ranges::reverse(records);
        setShown("Panel_empty", records.empty());
        showEach(the<TableView>("Table_records"), records, [](const Form& row, const ThroneRecord& record) {
            row.setText("Text_time", timeAgo(session().serverClock.now() - record.time));
            row.the<RichText>("Rich_line").show(richRuns(record.str));
        });
    }
};

class ThroneWindows : public MapFeature
{
public:
    explicit ThroneWindows(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::WORLD_THRONE_INIT, [](const Content& c) { open<ThroneRecordView>(c); });
        on(MsgCode::WORLD_THRONE_MORALE, [](const Content&) { open<ThroneOpen>(ThroneOpen::CLOSE); });
        on(MsgCode::WORLD_THRONE_STRATEGY, [](const Content&) {
            if (ThroneStrategy* const window = openScreen<ThroneStrategy>())
                window->setStrategy();
            else
                open<ThroneStrategy>();
        });
    }
};
const OnMap<ThroneWindows> windows(ON_SERVED_MAPS);

const Provides explanation(openThroneInfo, [](Tile) { open<ThroneOpen>(ThroneOpen::OPEN); });

const CellActions buttons(
    {{.button = CellButton::Strategy, .run = [](Tile) { session().send(msg::worldthronestartegy()); }},
     {.button = CellButton::ThroneEvents, .run = [](Tile) { session().send(msg::worldthroneinit()); }}});

} // namespace
} // namespace kingdom
