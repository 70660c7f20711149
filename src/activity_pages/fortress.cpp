// The race for the forts: a card for each place, with its rewards or with the alliance that has won it.
#include "data/degree.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "kit/copies.hpp"
#include "kit/help.hpp"
#include "kit/pieces.hpp"
#include "kit/rank_table.hpp"

namespace activity_pages {
namespace {

constexpr std::size_t REWARDS_OF_A_RANK = 2;

void showRole(Node& node, const ItemAmounts& rewarder, std::size_t index)
{
    ItemAmounts own;
    for (std::size_t pair = 0; pair < rewarder.size(); ++pair)
        if (pair / REWARDS_OF_A_RANK == index)
            own.push_back(rewarder[pair]);
    Form(node).setText("Text_role", alliancedegree(DEGREE_LEADER + int(index)));
    showRewardStrip(Form(node).the("Panel_items"), own);
}

void showCard(Node& node, const Json& entry, int place)
{
    const bool held = entry.has("familyName") && entry.has("ownerName");
    const Form card(node);
    node.setName(numbered("place_", place));
    card.the("Panel_top").setLook(place == 1 ? "row-gold" : "row");
    showPlace(card.the("Panel_place"), place);
    card.setText("Text_rewardInfo",
                 tr("ALLIANCESTRONGHOLDREWARD_INFO",
                    place == 1 ? tr("ALLIANCESTRONGHOLD_FIRST") : tr("ALLIANCESTRONGHOLD_PLACE", place)));
    card.onClick("Button_about", [] { showHelp(HELP_FORTS); });
    card.setShown("Panel_stronghold", !held);
    card.setShown("Panel_reward", held);
    card.setText("Text_alliancename", entry["familyName"].toText());
    card.setText("Text_allianceleadername", entry["ownerName"].toText());
    const ItemAmounts rewarder = readItemAmounts(entry["rewarder"]);
    showCopies(card.the("Panel_roles"), "allianceStrongholdRole", DEGREE_MEMBER,
               [&rewarder](Node& role, std::size_t index) { showRole(role, rewarder, index); });
}

class allianceStrongholdSubcell : public ActivityPage
{
public:
    explicit allianceStrongholdSubcell(const PageSetup& setup) : ActivityPage("allianceStrongholdCell", setup)
    {
        const Json list = setup.reply["list"];
        const int count = int(list.size());
        // As on a podium, the first stands between the second and the third.
        the<TableView>("Panel_content").show(count == 1 ? 2 : count, [list, count](Node& slot, int index) {
            const int place = index == 0 ? 2 : index == 1 ? 1 : index + 1;
            Panel& card = Form(slot).the("bg_stronghold");
            card.setVisible(place <= count);
            if (place <= count)
                showCard(slot, list.at(std::size_t(place - 1)), place);
        });
    }
};

const ActivityPages
    pages({{.id = ACTIVITY_ID_BATTLE_FOR_FORTRESS, .make = makePage<allianceStrongholdSubcell>}});

} // namespace
} // namespace activity_pages
