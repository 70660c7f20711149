// Where research is chosen: the fields side by side, and the tree of each.
#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "engine/ui/layout.hpp"
#include "game/building_options.hpp"
#include "game/open/research.hpp"
#include "kit/icons.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "kit/tech_tree.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/research.hpp"

namespace research {
namespace {

// How a field of research presents itself.
struct FieldCardRow
{
    static const Table<FieldCardRow> TABLE;

    int id = 0; // the field
    std::string desc;

    void read(ConfigRow& in) { in("id", id).text("desc", desc); }
};
const Table<FieldCardRow> FieldCardRow::TABLE("techCard");

TechNode nodeOf(const TechData& tech)
{
    const TechRow& row = *tech.first;
    TechNode node{.id = row.techid,
                  .column = row.posi,
                  .lane = row.sort,
                  .name = row.name,
                  .picture = techIcon(row),
                  .level = tech.level(),
                  .maxLevel = maxLevelOf(session().config, row)};
    for (const auto& [techid, level] : row.needtekId)
        node.needs.push_back(techid);
    if (tech.lockStatus == TechStatus::TECH_UNLOCKED)
        node.look = TechNode::Look::Unlocked;
    else if (tech.lockStatus != TechStatus::TECH_UNUSED)
        node.look = TechNode::Look::Opened;
    if (tech.teching)
        node.end = tech.teching->end;
    return node;
}

class TechView : public Screen
{
public:
    TechView(const TechTypeRow& field, PlotId plot)
        : Screen("techView", {.popIn = "bg"}),
          tree_(the<ScrollView>("ScrollView_board"), [plot](int techid) { openTechnology(plot, techid); })
    {
        setText("Text_title",
                field.type == BUILDING_TYPE_DOCK ? tr("DOCK_REFORM") : std::string_view(field.name));
        keepFresh([this, id = field.id, plot] { refresh(id, plot); });
    }

    // False where it isn't in this tree.
    bool pointAt(int techid)
    {
        Node* const node = tree_.scrollTo(techid);
        if (node)
            ::pointAt(*node);
        return node != nullptr;
    }

private:
    void refresh(int field, PlotId plot)
    {
        std::vector<TechNode> nodes;
        for (const TechData& tech : getTechTypeDatas(field))
            nodes.push_back(nodeOf(tech));
        tree_.show(nodes);
        const PlotId school = schoolFor(plot);
        const BuildingRow* const building = buildingAt(school);
        setShown("Panel_workers", building && building->inmaxfarmer > 0);
        if (building)
            setText("Text_workers", tr("TID_TECH_EXPRO", building->name, workersAt(school).count));
    }

    TechTree tree_;
};

class TechSelectView : public Screen
{
public:
    explicit TechSelectView(PlotId plot) : Screen("techSelectView", {.popIn = "Image_bg"}), plot_(plot)
    {
        onClick("Button_about", [] { showTipsMessageDialog(tr("TECHSELECTVIEW_TIPS_P1")); });
        const BuildingRow* const building = buildingAt(plot);
        for (const TechTypeRow& field : session().config.all<TechTypeRow>())
            if (building && field.type == schoolOf(building->type))
                addCard(field);
    }

    void leadTo(int techid)
    {
        const Config& config = session().config;
        const TechRow* const tech = findTech(config, techid, 1, session().user.lord.countryId);
        if (const TechTypeRow* const field = tech ? config.all<TechTypeRow>().find(tech->type) : nullptr)
            openChild<TechView>(*field, plot_).pointAt(techid);
        else
            showTips(tr("SECIENCE_NOT_FIND"));
    }

private:
    void addCard(const TechTypeRow& field)
    {
        Panel& cell = the("Panel_techTypes").add(loadLayout("techTypeCell"));
        cell.setName(concat("Field_", field.id));
        const Form card(cell);
        card.setPicture("Image_icon", concat("icon/", field.icon));
        card.setText("Text_name", field.name);
        if (const FieldCardRow* const words = session().config.all<FieldCardRow>().find(field.id))
            card.setText("Text_desc", words->desc);
        card.onClick("Button_checkTech", [this, &field] { openChild<TechView>(field, plot_); });
        keepFresh([card, id = field.id] { showProgress(card, id); });
    }

    static void showProgress(const Form& card, int field)
    {
        int levels = 0, allLevels = 0;
        std::optional<EndTime> end;
        for (const TechData& tech : getTechTypeDatas(field)) {
            levels += tech.level();
            allLevels += maxLevelOf(session().config, *tech.first);
            if (tech.teching)
                end = tech.teching->end;
        }
        card.setText("Text_levels", concat(levels, '/', allLevels));
        card.the<Bar>("Bar_levels").setPercent(100 * float(levels) / float(std::max(1, allLevels)));
        card.setShown("Panel_time", end.has_value());
        if (end)
            card.countDown("Text_time", *end);
    }

    const PlotId plot_;
};

// The dock has one field, so its tree opens at once.
void openShipResearch(PlotId dock, int techid)
{
    const auto& fields = session().config.all<TechTypeRow>();
    const auto field = std::ranges::find(fields, BUILDING_TYPE_DOCK, &TechTypeRow::type);
    if (field == fields.end())
        return;
    TechView& tree = open<TechView>(*field, dock);
    if (techid != 0 && !tree.pointAt(techid))
        showTips(tr("SECIENCE_NOT_FIND"));
}

const Provides fields(openResearch, [](PlotId plot, int techid) {
    if (const BuildingRow* const building = buildingAt(plot);
        building && building->type == BUILDING_TYPE_DOCK)
        return openShipResearch(plot, techid);
    TechSelectView& view = open<TechSelectView>(plot);
    if (techid != 0)
        view.leadTo(techid);
});

const BuildingOptions options({{.id = BTN_STUDY,
                                .icon = "icon/option-research",
                                .caption = "IMG_BUILDMENU_RESEARCH"_key,
                                .open = [](PlotId plot) { openResearch(plot, 0); }},
                               {.id = BTN_REFORM,
                                .icon = "icon/option-refit",
                                .caption = "IMG_REFORM"_key,
                                .open = [](PlotId plot) { openShipResearch(plot, 0); }}});

} // namespace
} // namespace research
