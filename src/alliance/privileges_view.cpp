// What the three leading ranks have of each level of the alliance, and the lord's salary.
#include "alliance/alliance_screen.hpp"
#include "data/config/alliance.hpp"
#include "data/config/constants.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/open/alliance.hpp"
#include "game/rewards.hpp"
#include "kit/pieces.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

constexpr std::array<std::string_view, 3> BOXES{"Image_BounsBox1", "Image_BounsBox2", "Image_BounsBox3"};
constexpr std::size_t BONUSES = 3; // of each rank
constexpr int CLAIMED = 2;
constexpr int ROWS_ABOVE_FIRST_CHOICE = 3;

int ownLevel()
{
    return ownAlliance().famliyInit ? ownAlliance().famliyInit->level : 0;
}

class AllianceBounsLayer : public Screen
{
public:
    AllianceBounsLayer()
        : Screen("allianceBounsLayer", {.popIn = "bg"}),
          startLevel_(int(constant(session().config, ConstKey::CK_STARTALLIANCEBOUNS_LEVEL)))
    {
        for (const std::string_view box : BOXES) {
            setShown(box, false);
            Form(the(box)).onClick("Button_buy", [this] { claim(); });
        }
        TableView& levels = the<TableView>("Panel_alliancelist");
        levels.onTap([this](int row) { select(startLevel_ + row); });
        select(std::max(ownLevel(), startLevel_));
        levels.scrollToCell(selected_ - startLevel_, 0s, ROWS_ABOVE_FIRST_CHOICE);
        keepFresh([this] {
            initAlliancelist();
            showClaim();
        });
        onNewDay([this] { askForLevel(); });
    }

private:
    void initAlliancelist()
    {
        const int rows = int(session().config.all<AllianceLevelRow>().size()) - startLevel_ + 1;
        the<TableView>("Panel_alliancelist").show(std::max(0, rows), [this](Node& node, int i) {
            const Form row(node);
            const int level = startLevel_ + i;
            row.setText("task_cell_conent", level == ownLevel() ? tr("ALLIANCE_BOUNSNOWNAME", level)
                                                                : tr("ALLIANCE_BOUNSNAME", level));
            row.setPicture("Image_reached", level <= ownLevel() ? "icon/star" : "icon/lock");
            row.setShown("task_cell_bg_pitch", level == selected_);
        });
    }

    void select(int level)
    {
        if (std::exchange(selected_, level) == level)
            return;
        initAlliancelist();
        askForLevel();
    }

    void askForLevel()
    {
        ask(msg::allianceBouns(selected_), [this, level = selected_](const Content& reply) {
            if (level == selected_)
                setTablePanel(reply);
        });
    }

    void setTablePanel(const Json& reply)
    {
        shown_ = selected_;
        isClaimed_ = reply["state"].toInt() == CLAIMED;
        const AllianceLevelRow* const level = session().config.all<AllianceLevelRow>().find(shown_);
        for (std::size_t rank = 0; level && rank < std::min(BOXES.size(), level->name.size()); ++rank) {
            const Form box(the(BOXES[rank]));
            setShown(BOXES[rank], true);
            box.setText("Text_name", level->name[rank]);
            box.setText("Text_7", tr("LABEL_AND_VALUE", tr("ALLIANCE_BOUNACTIVE"),
                                     fraction(reply["active"].toInt(), reply["maxActive"].toInt())));
            showRank(the(BOXES[rank]), reply["list"].at(rank));
        }
        showClaim();
    }

    static void showRank(Node& node, const Json& rank)
    {
        const Form box(node);
        for (std::size_t i = 0; i < BONUSES; ++i) {
            const Json bonus = rank["list"].at(i);
            const std::string property = bonus["propertyType"].toText();
            box.setText(concat("Text_b", i + 1), bonusName(property));
            box.setText(concat("Text_b", i + 1, "_0"),
                        bonus.exists() ? bonusValue(property, bonus["value"].toNumber()) : "");
        }
        showRewardStrip(node, readItemAmounts(rank["rewards"]));
    }

    void showClaim()
    {
        for (std::size_t rank = 0; rank < BOXES.size(); ++rank) {
            const Form box(the(BOXES[rank]));
            for (const std::string_view part : {"Text_7", "Button_buy", "box_select_1"})
                box.setShown(part, shown_ == ownLevel() && ownDegree() == Degree(DEGREE_LEADER + int(rank)));
            box.setActive("Button_buy", !isClaimed_);
        }
    }

    void claim()
    {
        ask(msg::allianceBounsget(), [this](const Content& reply) {
            getItemAnim(readItemAmounts(reply["rewards"]));
            isClaimed_ = true;
            showClaim();
        });
    }

    const int startLevel_;
    int selected_ = 0;
    int shown_ = -1; // the level that the boxes are of
    bool isClaimed_ = false;
};

const Provides view(openAllianceBounsLayer, [] { open<AllianceBounsLayer>(); });

} // namespace
} // namespace alliance
