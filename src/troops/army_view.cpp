// The whole army at home: its sums, the soldiers of each line, and the way to the presets.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "game/open/troops.hpp"
#include "kit/fraction.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "net/process.hpp"
#include "rules/troops.hpp"
#include "troops/pieces.hpp"

#include <set>

namespace troops {
namespace {

constexpr int PRESETS = 3;
constexpr double MINUTES = 60; // of an hour

constexpr std::pair<SoldierKind, std::string_view> TOTALS[] = {
    {SoldierKind::Infantry, "Text_infantryTotalNum"},
    {SoldierKind::Cavalry, "Text_cavalryTotalNum"},
    {SoldierKind::Archers, "Text_archerTotalNum"},
    {SoldierKind::Siege, "Text_siegeWeaponsTotalNum"},
    {SoldierKind::Trap, "Text_trapTotalNum"}};

SoldierCounts soldiersOf(SoldierKind line)
{
    SoldierCounts soldiers = army().soldierData;
    std::erase_if(soldiers,
                  [line](const auto& some) { return session().config[some.first].bigType != line; });
    return soldiers;
}

bool isPresetOpen(int number)
{
    return number <= 1 + propertyOf(session().user.lord.propertyValue, PROPERTYVALUE_EDITTROOPS);
}

std::string shortOutOf(std::int64_t part, std::int64_t whole)
{
    return concat(shortNumber(part), '/', shortNumber(whole));
}

class ArmyView : public Screen
{
public:
    ArmyView() : Screen("armyView", {.popIn = "bg"})
    {
        for (int number = 1; number <= PRESETS; ++number)
            preset(number).onClick("Button_formation", [number] {
                isPresetOpen(number) ? openQuickTroops(number) : showTips(tr("ARMYVIEW_NO_ACTIVITY"));
            });
        on(MsgCode::CITY_SOLDIER_UPDATE, [this](const Content& c) {
            if (causeOf(c) == Process::Dismissed)
                offered_.clear();
        });
        keepFresh([this] {
            showSums();
            showPresets();
            showLines();
        });
    }

private:
    [[nodiscard]] Form preset(int number) const
    {
        return Form(the<Node>(numbered("Button_formation_", number)));
    }

    void showSums()
    {
        const ArmySummary& sums = army().armyData;
        const bool hasAbbey = session().user.city.buildingTypeNum(session().config, BUILDING_TYPE_ABBEY) > 0;
        setText("Text_soldierNum", shortNumber(sumOf(army().soldierData)));
        setText("Text_trapNum", shortOutOf(sumOf(soldiersOf(SoldierKind::Trap)), sums.totalAtkTrap));
        setText("Text_armyNum", fraction(sums.totalToops - sums.toops, sums.totalToops));
        setText("Text_revertNum", hasAbbey ? shortOutOf(sums.desableSoliderNum, sums.totalDesableSoliderNum)
                                           : shortOutOf(0, 0));
        setText("Text_foodCost",
                concat(shortNumber(-wholePart(-army().costFood * MINUTES)), '/', tr("USE_HOUR")));
        for (const auto& [line, label] : TOTALS)
            setText(label, shortNumber(sumOf(soldiersOf(line))));
    }

    void showPresets()
    {
        for (int number = 1; number <= PRESETS; ++number) {
            const bool open = isPresetOpen(number);
            preset(number).the<Button>("Button_formation").setDimmed(!open);
            preset(number).setShown("Image_lock", !open);
            preset(number).setShown("Image_saved", open && army().quickTroops.contains(number));
        }
    }

    void showLines()
    {
        std::vector<SoldierKind> lines;
        for (const auto& [line, label] : TOTALS)
            if (!soldiersOf(line).empty())
                lines.push_back(line);
        setShown("Panel_empty", lines.empty());
        showEach(the<ListView>("ScrollView_cell"), lines,
                 [this](const Form& row, SoldierKind line) { showLine(row, line); });
    }

    void showLine(const Form& row, SoldierKind line)
    {
        const SoldierCounts soldiers = soldiersOf(line);
        row.setText("Text_soldier",
                    tr("LABEL_AND_VALUE", soldierBigType(line), shortNumber(sumOf(soldiers))));
        std::vector<SoldierId> kinds;
        for (auto some = soldiers.rbegin(); some != soldiers.rend(); ++some)
            kinds.push_back(some->first);
        auto& table = row.the<TableView>("Panel_table");
        table.show(int(kinds.size()),
                   [this, kinds](Node& cell, int index) { showKind(cell, kinds[std::size_t(index)]); });
        table.onTap([this, kinds, &table](int index) {
            if (const SoldierId kind = kinds[std::size_t(index)]; !offered_.insert(kind).second)
                offered_.erase(kind);
            table.refresh(index);
        });
    }

    void showKind(Node& cell, SoldierId kind)
    {
        showSoldier(cell, kind, army().countOf(kind));
        Form(cell).setShown("Button_dismiss", offered_.contains(kind));
        Form(cell).onClick("Button_dismiss",
                           [kind] { offerDismissal(kind, army().countOf(kind), Dismissal::Healthy); });
    }

    std::set<SoldierId> offered_; // whose dismiss button shows
};

void showArmies(const Content&)
{
    openOnce<ArmyView>();
}
const Provides overview(openArmyView, [] { askInScene(msg::armyinfo(), showArmies); });
const OpensUnasked unasked(MsgCode::CITY_ARMY_INFO, IN_CITY, showArmies);

} // namespace
} // namespace troops
