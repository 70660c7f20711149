#include "game/march_picker.hpp"

#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"

namespace {

constexpr Seconds BETWEEN_USES = 2s;

bool isOffered(const MarchSpeedRow& way, MarchPicker::Kind kind)
{
    if (kind == MarchPicker::RallyRecall)
        return way.isAdvanceReturn();
    const auto direction = kind == MarchPicker::Returning ? MarchSpeedRow::WayHome : MarchSpeedRow::WayOut;
    if (way.usetype != direction && way.usetype != MarchSpeedRow::BothWays)
        return false;
    return !(kind == MarchPicker::AgainstMonsters && way.type == "pvp") &&
           !(kind == MarchPicker::AgainstLords && way.type == "pve");
}

// The table ends at its first gap.
std::vector<const MarchSpeedRow*> waysFor(MarchPicker::Kind kind)
{
    std::vector<const MarchSpeedRow*> ways;
    for (int id = 1; const MarchSpeedRow* const way = session().config.find(MarchSpeedId(id)); ++id)
        if (isOffered(*way, kind))
            ways.push_back(way);
    return ways;
}

std::int64_t heldFor(const MarchSpeedRow& way)
{
    return session().user.get<ItemsPart>().countOf(way.itemId);
}

class ArmyCallBackView : public Screen
{
public:
    explicit ArmyCallBackView(MarchPicker picker)
        : Screen("ArmyCallBackView", {.popIn = "bg"}), picker_(std::move(picker))
    {
        setText("Text_title", picker_.kind < MarchPicker::Returning ? tr("TID_MARCH") : tr("TID_RETURN_NOW"));
        if (!picker_.ship.empty()) {
            setPicture("Image_stage", "stage/sea");
            setPicture("Image_ship", picker_.ship);
        }
        setShown("Image_ship", !picker_.ship.empty());
        setShown("Panel_marchers", picker_.ship.empty());
        keepFresh([this] { show(); });
    }

private:
    void show()
    {
        countDown("Text_left", picker_.end());
        countDown("LoadingBar_left", picker_.end());
        showEach(the<ListView>("Panel_items"), waysFor(picker_.kind),
                 [this](const Form& row, const MarchSpeedRow* way) { fill(row, *way); });
    }

    void fill(const Form& row, const MarchSpeedRow& way)
    {
        const ItemRow& item = session().config[way.itemId];
        const std::int64_t held = heldFor(way);
        showItem(row.the("Image_itemQulity"), item.id, held > 0 ? std::optional(held) : std::nullopt);
        row.setText("Text_item_title", item.name);
        row.setText("Text_descr", item.describe);
        row.setShown("Image_diamond", held == 0);
        row.setText("Text_diamond", way.gem);
        row.setText("Button_use", held > 0 ? tr("USE_WEAR") : tr("USE_BUY_WEAR"));
        Button& button = row.the<Button>("Button_use");
        button.setLook(held > 0 ? "gold-small" : "plain-small");
        row.onClick("Button_use", [this, &way, &button] {
            button.lock(BETWEEN_USES);
            const bool paid = heldFor(way) == 0;
            confirmDiamonds(paid ? way.gem : 0, [this, &way, paid] { order(way, paid); });
        });
    }

    // Until the answer, the items that are shown may be used up, and another tap would cost diamonds, also for
    // another march.
    void order(const MarchSpeedRow& way, bool paid)
    {
        if (const std::optional<Request> request = picker_.order(way, paid))
            send(*request, {.waits = true});
    }

    const MarchPicker picker_;
};

} // namespace

Screen& openArmyCallBackView(MarchPicker picker)
{
    return open<ArmyCallBackView>(std::move(picker));
}
