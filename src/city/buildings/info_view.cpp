// What a building is and does: its output, the work that it is at, and the table of all its levels.
#include "city/buildings/harvest.hpp"
#include "city/buildings/kinds.hpp"
#include "data/number_text.hpp"
#include "data/player/deliveries.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/building_states.hpp"
#include "game/open/buildings.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "model/domain.hpp"
#include "net/msg/city.hpp"
#include "rules/troops.hpp"

#include <algorithm>

namespace {

// From the first to the highest.
std::vector<const BuildingRow*> levelsOf(const BuildingRow& building)
{
    const std::string key = buildingKey(building);
    std::vector<const BuildingRow*> levels;
    for (const BuildingRow& row : session().config.all<BuildingRow>())
        if (row.countryId == building.countryId && row.type == building.type && buildingKey(row) == key)
            levels.push_back(&row);
    std::ranges::sort(levels, {}, &BuildingRow::level);
    return levels;
}

std::string_view storedName(const BuildingRow& building)
{
    return building.type == BUILDING_TYPE_FOOD     ? "BUILD_PROD_FOOD"_key
           : building.type == BUILDING_TYPE_LUMBER ? "BUILD_PROD_WOOD"_key
                                                   : "BUILD_PROD_STONE"_key;
}

// One text a column, as many as there are headings.
void showColumns(const Form& line, const std::vector<std::string>& values, std::size_t columns)
{
    Panel& holder = line.the("Panel_columns");
    while (holder.children().size() < columns)
        holder.add(copyOf(line.the<Text>("Text_4_0")));
    for (std::size_t i = 0; i < columns; ++i) {
        const std::string value = i < values.size() ? values[i] : "";
        const auto number = parseInt(value);
        static_cast<Text&>(*holder.children()[i]).setText(number ? numberText(*number) : value);
    }
}

class BuildingInfoLayer : public Screen
{
public:
    // Without a plot it tells of the table's row alone.
    BuildingInfoLayer(const BuildingRow& building, PlotId plot)
        : Screen("buildingInfoLayer", {.popIn = "bg_frame"}), plot_(plot)
    {
        showBuilding(building);
        onClick("Button_cancel", [this] { askToCancel(); });
        keepFresh([this] {
            if (const BuildingRow* const standing = buildingAt(plot_); standing && standing != building_)
                showBuilding(*standing); // its work is done
            showFacts();
            showJob();
        });
    }

private:
    void showBuilding(const BuildingRow& building)
    {
        building_ = &building;
        setText("bName", building.name);
        setText("bLevel", building.level);
        setPicture("bIcon", buildIcon(building));
        setPicture("Image_stage", buildingGround(building));
        setText("infoText", building.desc);
        showLevels();
    }

    void showLevels()
    {
        const auto& tables = session().config.all<BuildingTitleRow>();
        const auto titles = std::ranges::find(tables, building_->type, &BuildingTitleRow::type);
        const std::size_t columns = titles == tables.end() ? 0 : titles->title.size();
        if (columns > 0)
            showColumns(Form(the("Panel_titles")), titles->title, columns);
        auto& table = the<TableView>("Table_levels");
        showEach(table, levelsOf(*building_), [this, columns](const Form& line, const BuildingRow* level) {
            line.setShown("Image_current", level->level == building_->level);
            showColumns(line, level->info, columns);
        });
        table.scrollToCell(building_->level - 1, Seconds(0), 2);
    }

    void showFacts()
    {
        const bool stands = buildingAt(plot_) != nullptr;
        const bool isCoach = building_->type == BUILDING_TYPE_COACH;
        setShown("Panel_level", stands);
        setShown("Panel_output", stands && yields(*building_));
        setShown("Panel_coach", stands && isCoach);
        setText("Text_brings", building_->nextlvdes);
        setShown("Text_brings", !stands || !yields(*building_));
        showWorkers(stands);
        if (stands && yields(*building_))
            showOutput();
        if (stands && isCoach)
            showCoach();
    }

    // Those that it has, or those that it would take.
    void showWorkers(bool stands)
    {
        const Staff workers = workersAt(plot_);
        setShown("Fact_workers", building_->inmaxfarmer > 0);
        auto& value = the<Text>("Fact_workers/Text_value");
        value.setText(stands ? fraction(workers.count, workers.most)
                             : concat(building_->infarmer, "–", building_->inmaxfarmer));
        value.setColourName(workers.tooFew() ? "bad" : "ink");
    }

    void showOutput()
    {
        const Staff workers = workersAt(plot_);
        const Yield yield = yieldAt(plot_, workers.count);
        const Form stored(the("Fact_stored"));
        showWithGain("Fact_output", workers.tooFew() ? 0 : building_->out1, yield.hourly);
        showWithGain("Fact_capacity", building_->capacity, yield.capacity);
        stored.setText("Text_name", tr(storedName(*building_)));
        stored.setText("Text_value", session().user.city.building.at(plot_).data);
    }

    void showWithGain(std::string_view name, std::int64_t base, double all)
    {
        const Form fact(the(name));
        const std::int64_t gain = wholePart(all) - base;
        fact.setText("Text_value", base);
        fact.setText("Text_gain", concat('+', numberText(gain)));
        fact.setShown("Text_gain", gain > 0);
    }

    void showCoach()
    {
        const Player& user = session().user;
        setText("Fact_land/Text_value", landCountText());
        const DeliveriesPart& coach = user.get<DeliveriesPart>();
        std::vector<std::string> lines;
        for (const auto& [item, hourly] : coach.coachresdata) {
            const auto waiting = std::ranges::find(coach.resInfo, item, &ItemAmounts::value_type::first);
            lines.push_back(tr("LABEL_AND_VALUE", tr("COACHBUILDING_RESINFO", session().config[item].name),
                               numberText(hourly)));
            if (waiting != coach.resInfo.end())
                lines.back() += concat(' ', tr("COACHBUILDING_WAITING", numberText(waiting->second)));
        }
        setText("Text_coach", lines.empty() ? tr("CARRIANGE_DETAIL") : joined(lines, "\n"));
    }

    void showJob()
    {
        const BuildingWork work = workAt(plot_);
        const bool busy = work.state != BuildingState::BUILDINGSTATE_NORMAL;
        if (the("Node_buildingState").visible() != busy) {
            setShown("Node_buildingState", busy);
            the("Panel_info").arrange();
        }
        if (!busy)
            return;
        const auto words = [name = nameOf(work.state, building_->type)](Millis left) {
            return tr("IN_CENTER", tr(name), formartSecTime(left));
        };
        setPicture("Image_work", work.end.halted() ? "icon/stopped" : iconOf(work.state, building_->type));
        ::countDown(the<Node>("Text_buildingTime"), {.end = work.end, .format = words});
        countDown("Bar_work", work.end);
    }

    void askToCancel()
    {
        const std::string_view work = nameOf(workAt(plot_).state, building_->type);
        confirm(tr("BUILD_CANCEL_BUILDING", building_->name, tr(work)), [this] {
            session().send(msg::buildingCancel(plot_));
            close();
        });
    }

    const PlotId plot_;
    const BuildingRow* building_ = nullptr;
};

void openInfoAt(PlotId plot)
{
    if (const BuildingRow* const building = buildingOrSiteAt(plot))
        open<BuildingInfoLayer>(*building, plot);
}

const Provides info(openBuildingInfo,
                    [](BuildingId level) { open<BuildingInfoLayer>(session().config[level], PlotId()); });
const BuildingOptions option(
    {{.id = BTN_INFO, .icon = "icon/info", .caption = "IMG_BUILDMENU_DETAILS"_key, .open = openInfoAt}});

} // namespace
