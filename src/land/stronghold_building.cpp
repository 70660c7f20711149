// Building a stronghold and naming it, and raising one by a level.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/text_input.hpp"
#include "game/cell_actions.hpp"
#include "game/coordinates.hpp"
#include "kit/costs.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "land/strongholds.hpp"
#include "net/msg/world.hpp"

#include <algorithm>

namespace land {
namespace {

std::int64_t priceOf(BastionId id)
{
    return priceAtOnce(session().config, session().config[id], session().user.wealth.stock);
}

class BastionDialog : public Screen
{
public:
    BastionDialog(Tile tile, bool atOnce)
        : Screen("bastionNameInputDialog", {.popIn = "bg"}), tagPoint_(tile), atOnce_(atOnce)
    {
        setText("title", tr(atOnce ? "FORTLAYER_BUILD_KEEP_IMM"_key : "FORTLAYER_BUILD_KEEP"_key));
        setText("Panel_Ask", atOnce ? tr("TID_BUILD_KEEP_IMM", concat(tile.x), concat(tile.y))
                                    : tr("TID_BUILD_KEEP", concat(tile.x), concat(tile.y)));
        setShown("Panel_price", atOnce);
        keepFresh([this] { setText("diamondcost", priceOf(FIRST_BASTION)); });
        the<TextInput>("Image_Input").setLimit(LONGEST_BASTION_NAME);
        sendOnReturn(*this, {"Image_Input"}, "okBtn");
        onClick("cancelBtn", [this] { close(); });
        onClick("okBtn", [this] { order(); });
    }

private:
    void order()
    {
        std::string called(trim(the<TextInput>("Image_Input").text()));
        if (called.empty())
            called = tr("WORLD_STRONGHOLD") + coordinatesText(tagPoint_);
        if (std::ranges::any_of(strongholds(),
                                [&called](const auto& each) { return each.second.name == called; }))
            return showTips(tr("BASTION_ECHO"));
        const auto build = [this, called] { send(msg::buildBastion(tagPoint_, called, atOnce_)); };
        atOnce_ ? confirmPrice([] { return priceOf(FIRST_BASTION); }, build) : build();
    }

    const Tile tagPoint_;
    const bool atOnce_;
};

class BuildTradeLayer : public Screen
{
public:
    BuildTradeLayer(Tile tile, BastionId level)
        : Screen("buildTradeLayer", {.popIn = "bg"}), tagPoint_(tile), level_(level)
    {
        const bool isNew = level == FIRST_BASTION;
        for (const std::string_view part : {"Node_desri_create", "Node_create"})
            setShown(part, isNew);
        for (const std::string_view part : {"Node_desri_lvup", "Node_lvup"})
            setShown(part, !isNew);
        if (isNew)
            offerBuilding();
        else
            offerUpgrade();
        const auto closeIfOwn = [this](const Content& c) {
            if (readTile(c) == tagPoint_)
                close();
        };
        on(MsgCode::WORLD_STRONG_HOLD_UPDATE, closeIfOwn);
        on(MsgCode::MSG_WORLD_REMOVE, closeIfOwn);
    }

private:
    void showPrices(std::string_view usual, std::string_view atOnce)
    {
        keepFresh([this, usual, atOnce] {
            const BastionRow& level = session().config[level_];
            showCosts(the("nlist_2"), costOf(level));
            setTime(the<Node>(usual), level.time);
            setActive(usual, isEnough(costOf(level)));
            setPrice(the<Node>(atOnce), priceOf(level_));
        });
    }

    void offerBuilding()
    {
        setText("Text_2", concat(tr("BUILDTRADELAYER_TIPS1"), "\n\n", tr("BUILDTRADELAYER_TIPS2"), "\n\n",
                                 tr("BUILDTRADELAYER_TIPS3")));
        setText("Text_HowMany", tr("BUILDTRADELAYER_STRONGHOLDHAVE") + strongholdCountText());
        showPrices("optBtn_create", "optBtn_create_imm");
        onClick("optBtn_create", [this] { openChild<BastionDialog>(tagPoint_, false); });
        onClick("optBtn_create_imm", [this] { openChild<BastionDialog>(tagPoint_, true); });
    }

    void offerUpgrade()
    {
        const BastionRow &next = session().config[level_],
                         &now = session().config[BastionId(level_.number() - 1)];
        setText("name", tr("STRONGHOLDDETAILLAYER_INFO"));
        setText("Text_HowMany",
                concat(tr("USE_LEVEL", now.id.number()), " → ", tr("USE_LEVEL", level_.number())));
        compare("Node_descri_hp", numberText(now.defense), numberText(next.defense));
        compare("Node_descri_power", numberText(now.num), numberText(next.num));
        compare("Node_descri_speed", percentText(now.speed), percentText(next.speed));
        showPrices("optBtn_lvup", "optBtn_lvup_imm");
        onClick("optBtn_lvup", [this] { send(msg::levelUpBastion(tagPoint_), {.locks = "Node_lvup"}); });
        onClick("optBtn_lvup_imm", [this] {
            confirmPrice([this] { return priceOf(level_); },
                         [this] { send(msg::levelUpBastion(tagPoint_, true), {.locks = "Node_lvup"}); });
        });
    }

    void compare(std::string_view line, std::string_view before, std::string_view later)
    {
        const Form row(the(line));
        row.setText("Text_pre", concat('+', before));
        row.setText("Text_after", concat('+', later));
    }

    const Tile tagPoint_;
    const BastionId level_;
};

// None unless it is under construction. Its record may come later than the tile.
std::optional<std::int64_t> finishingPrice(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    const BastionData* const stronghold = strongholdAt(tile);
    if (!cell || !cell->stronghold || (stronghold && stronghold->state != BASTION_BUILDING))
        return std::nullopt;
    return priceToFinish(session().config, cell->stronghold->strongHoldtime.left(session().device.clock));
}

void finishBuilding(Tile tile)
{
    confirmPrice([tile] { return finishingPrice(tile); },
                 [tile] { session().send(msg::levelUpSpeedUp(tile)); });
}

// The tile's menu stays, for who thinks better of it.
bool offerStronghold(Tile tile)
{
    open<BuildTradeLayer>(tile, FIRST_BASTION);
    return false;
}

const CellActions actions({{.button = CellButton::BuildStrongHold, .attempt = offerStronghold},
                           {.button = CellButton::BuildImm, .run = finishBuilding, .price = [](Tile tile) {
                                return finishingPrice(tile).value_or(0);
                            }}});

} // namespace

void openUpgrade(const BastionData& stronghold)
{
    open<BuildTradeLayer>(stronghold.pos, BastionId(stronghold.lv + 1));
}

} // namespace land
