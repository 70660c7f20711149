// Enhancing: the levels and kinds at the left, the artifacts of one kind in the middle, the chosen one at the
// right.
#include "archaeology/enhancing.hpp"

#include "data/texts.hpp"
#include "game/gear_pieces.hpp"
#include "game/open/backpack.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/finds.hpp"

namespace archaeology {
namespace {

using Entry = const AdditionUnlockRow*;

std::string titleOf(std::span<const std::string_view> keys, int place)
{
    return place >= 0 && place < std::ssize(keys) ? tr(keys[std::size_t(place)]) : "";
}

std::string levelTitle(int level)
{
    constexpr std::string_view LEVELS[]{"ADDITIONEQUIPVIEW_TIPS_P6"_key,  "ADDITIONEQUIPVIEW_TIPS_P7"_key,
                                        "ADDITIONEQUIPVIEW_TIPS_P8"_key,  "ADDITIONEQUIPVIEW_TIPS_P9"_key,
                                        "ADDITIONEQUIPVIEW_TIPS_P10"_key, "ADDITIONEQUIPVIEW_TIPS_P11"_key};
    return titleOf(LEVELS, level - 1);
}

// With the number of its scrolls.
std::string kindTitle(const AdditionUnlockRow& entry)
{
    constexpr std::string_view KINDS[]{"ADDITIONEQUIPVIEW_TIPS_P4"_key, "ADDITIONEQUIPVIEW_TIPS_P1"_key,
                                       "ADDITIONEQUIPVIEW_TIPS_P2"_key, "ADDITIONEQUIPVIEW_TIPS_P3"_key,
                                       "ADDITIONEQUIPVIEW_TIPS_P5"_key};
    const std::int64_t scrolls = getArchItemHaveNum(entry.scroll);
    const std::string title = titleOf(KINDS, entry.useType - ITEM_USE_TYPE_ARTIFACT4);
    return scrolls > 0 ? tr("WITH_NOTE", title, scrolls) : title;
}

bool isUnlocked(const AdditionUnlockRow& entry)
{
    return bHaveLevelBuilding(standingBuildings(), BUILDING_TYPE_CENTER, entry.unlock);
}

// From the highest level down.
std::vector<Entry> openEntries()
{
    std::vector<Entry> entries;
    for (const AdditionUnlockRow& entry : session().config.all<AdditionUnlockRow>())
        if (isUnlocked(entry))
            entries.push_back(&entry);
    std::ranges::stable_sort(entries, {},
                             [](Entry entry) { return std::pair(-entry->encLevel, entry->position); });
    return entries;
}

class AdditionEquipView : public Screen
{
public:
    AdditionEquipView() : Screen("additionEquipView", {.popIn = "bg"})
    {
        onClick("Button_refined", [this] { refine(); });
        onClick("Button_Addition", [this] { enchant(); });
        onClick("Button_carryabout", [this] { openChild<AdditionBreakView>(); });
        the<TableView>("ScrollView").onTap([this](int line) { choose(menu_[std::size_t(line)]); });
        keepFresh([this] {
            showMenu();
            grid_.show(artifacts());
        });
    }

private:
    struct Line
    {
        Entry entry; // of a group: its first one
        bool isGroup;
    };

    // Only the chosen group is unfolded.
    void showMenu()
    {
        menu_.clear();
        for (const Entry entry : entries_) {
            if (menu_.empty() || menu_.back().entry->encLevel != entry->encLevel)
                menu_.push_back({entry, true});
            if (entry->encLevel == chosen_->encLevel)
                menu_.push_back({entry, false});
        }
        showEach(the<TableView>("ScrollView"), menu_,
                 [this](const Form& row, Line line) { showLine(row, line); });
    }

    void showLine(const Form& row, Line line) const
    {
        row.setShown("Panel_group", line.isGroup);
        row.setShown("Panel_kind", !line.isGroup);
        row.setText("Text_group", levelTitle(line.entry->encLevel));
        row.the<Node>("Image_arrow").setRotation(line.entry->encLevel == chosen_->encLevel ? 180 : 0);
        row.setText("Text_kind", kindTitle(*line.entry));
        row.setPicture("Image_scroll", getItemIcon(line.entry->scroll));
        row.the("Panel_kind").setLook(line.entry == chosen_ ? "row-gold" : "row");
    }

    void choose(Line line)
    {
        if (line.isGroup ? line.entry->encLevel == chosen_->encLevel : line.entry == chosen_)
            return;
        chosen_ = line.entry;
        showMenu();
        grid_.showAnew(artifacts());
    }

    [[nodiscard]] std::vector<StackId> artifacts() const
    {
        return chosen_ ? uidsOf(findsOfKind(chosen_->useType)) : std::vector<StackId>();
    }

    [[nodiscard]] const EtcItemData* selected() const
    {
        return findOf(grid_.selection().value_or(StackId()));
    }

    void updateEquipDetail()
    {
        showGearDetails(*this, selected());
        setShown("text_no_equip", !selected());
        setShown("Button_refined", selected() != nullptr);
        setShown("Button_Addition", selected() != nullptr);
    }

    void refine()
    {
        if (!selected() || !isUnlocked(*chosen_))
            showTips(tr("ADDITIONEQUIPVIEW_TIPS_P13"));
        else if (selected()->holeNum >= MOST_HOLES)
            showTips(tr("ADDITIONEQUIPVIEW_TIPS_P12"));
        else
            openChild<AdditionRefinedView>(selected()->uid);
    }

    void enchant()
    {
        if (selected() && selected()->holeNum > 0)
            openChild<AdditionAttribView>(selected()->uid, chosen_->scroll);
        else
            showTips(tr("ADDITIONEQUIPVIEW_TIPS_P14"));
    }

    const std::vector<Entry> entries_ = openEntries();
    Entry chosen_ = entries_.empty() ? nullptr : entries_.front();
    std::vector<Line> menu_;
    SelectionGrid<StackId> grid_{the<TableView>("Image_Mid"),
                                 gearShelf(20, [this](std::optional<StackId>) { updateEquipDetail(); })};
};

const Provides enhancing(openAdditionEquipView, [] { open<AdditionEquipView>(); });

} // namespace
} // namespace archaeology
