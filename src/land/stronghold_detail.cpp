// One of the lord's strongholds: its figures and soldiers, and what can be done with it.
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/cell_actions.hpp"
#include "game/open/profile_ways.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "land/strongholds.hpp"
#include "net/msg/world.hpp"

namespace land {
namespace {

constexpr int FEWEST_CELLS = 5;

class StrongHoldDetailView : public Screen
{
public:
    StrongHoldDetailView(BastionData stronghold, const MapCellData& cell)
        : Screen("StrongholdDetailLayer", {.popIn = "bg"}), baseData_(std::move(stronghold)),
          level_(session().config[BastionId(baseData_.lv)])
    {
        showFigures();
        initArmyTable();
        const bool isUpgrading = baseData_.state == BASTION_UPGRADING;
        if (cell.bHaveDroping())
            showRunning("USE_REMOVE"_key, cell.gtime, "WROLD_REMOVE_STRONGHOLD"_key,
                        msg::cancelDropPoint(baseData_.pos));
        else if (isUpgrading)
            showRunning("USE_UPGRADE"_key, baseData_.leftTime, "WROLD_UPGRADE_STRONGHOLD"_key,
                        msg::cancelUpSpeedUp(baseData_.pos));
        else
            offerChanges();
        if (isUpgrading)
            offerToFinish();
        leadsTo("Strong_Button", openLandInfoView);
        for (const MsgCode code : {MsgCode::WORLD_STRONG_HOLD_UPDATE, MsgCode::WORLD_STRONG_HOLD_REMOVE})
            on(code, [this](const Content& c) {
                if (c["strongHoldId"].toInt() == baseData_.id)
                    close();
            });
    }

private:
    void showFigures()
    {
        setText("Text_strongholdName", baseData_.name);
        setText("currentLevel", baseData_.lv);
        setText("title_hp_num", concat(numberText(baseData_.defense), '/', numberText(level_.defense)));
        setText("title_strength_num",
                concat(numberText(baseData_.getArmyNum()), '/', numberText(level_.num)));
        setText("title_speed_num", concat('+', percentText(level_.speed)));
        setText("Strong_num", strongholdCountText());
    }

    void initArmyTable()
    {
        const int kinds = int(baseData_.army.size());
        the<TableView>("Panel_army")
            .show(std::max(kinds, FEWEST_CELLS), [this, kinds](Node& node, int index) {
                const Form cell(node);
                cell.setShown("Panel_soldier", index < kinds);
                cell.setShown("item_mask", index >= kinds);
                if (index >= kinds)
                    return;
                const auto [kind, count] = baseData_.army[std::size_t(index)];
                cell.setPicture("item_icon", soldierIcon(session().config[kind]));
                cell.setText("Text_name", session().config[kind].name);
                cell.setText("item_num", count);
            });
    }

    void order(const Request& request)
    {
        session().send(request);
        close();
    }

    void showRunning(std::string_view what, const EndTime& end, std::string_view question,
                     const Request& stop)
    {
        setShown("Node_Cancel", true);
        ::countDown(the<Node>("Text_cancel"), {.end = end, .format = [words = tr(what)](Millis left) {
                                                   return concat(words, ' ', formartSecTime(left));
                                               }});
        onClick("Button_cancel",
                [this, question, stop] { confirm(tr(question), [this, stop] { order(stop); }); });
    }

    [[nodiscard]] std::int64_t diamondCost() const
    {
        return priceToFinish(session().config, baseData_.leftTime.left(session().device.clock));
    }

    void offerToFinish()
    {
        setShown("Button_imm", true);
        ::countDown(the<Node>("Text_imm_diamond"), {.end = baseData_.leftTime, .format = [this](Millis) {
                                                        return numberText(diamondCost());
                                                    }});
        countDown("Text_updateTime", baseData_.leftTime);
        onClick("Button_imm", [this] {
            confirmPrice([this] { return diamondCost(); },
                         [this] { order(msg::levelUpSpeedUp(baseData_.pos)); });
        });
    }

    void offerChanges()
    {
        if (const BastionRow* const next = session().config.find(BastionId(baseData_.lv + 1))) {
            setShown("Button_update", true);
            setTime(the<Node>("Button_update"), next->time);
            onClick("Button_update", [this] { openUpgrade(baseData_); });
        }
        setShown("Button_remove", true);
        onClick("Button_remove", [this] {
            removeStrongHoldDialog(tr("WORLD_WHETHER_STRONGHOLD", baseData_.name),
                                   [this] { order(msg::dropPoint(baseData_.pos)); });
        });
    }

    const BastionData baseData_;
    const BastionRow& level_;
};

void showDetails(Tile tile)
{
    const BastionData* const stronghold = strongholdAt(tile);
    if (const MapCellData* const cell = getMapCellData(gameMap(), tile); cell && stronghold)
        open<StrongHoldDetailView>(*stronghold, *cell);
}

const CellActions actions({{.button = CellButton::HoldInfo, .run = showDetails}});

} // namespace
} // namespace land
