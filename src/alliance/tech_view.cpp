// The tree of the alliance's research.
#include "alliance/alliance_screen.hpp"
#include "alliance/tech_panels.hpp"
#include "data/config/currencies.hpp"
#include "data/player/coins.hpp"
#include "data/texts.hpp"
#include "game/open/alliance.hpp"
#include "kit/tech_tree.hpp"
#include "net/msg/alliance.hpp"

#include <cmath>

namespace alliance {
namespace {

TechNode::Look lookOf(const AllianceTech& tech)
{
    switch (tech.lockStatus) {
    case AllianceTech::TECH_UNUSED:
        return TechNode::Look::Locked;
    case AllianceTech::TECH_UNLOCKED:
        return TechNode::Look::Unlocked;
    case AllianceTech::TECH_GIVEN:
        return TechNode::Look::Gathering;
    default:
        return TechNode::Look::Opened;
    }
}

TechNode nodeOf(const AllianceTech& tech)
{
    const AllianceTechRow& row = *tech.first;
    TechNode node{.id = row.techid,
                  .column = row.posi,
                  .lane = row.sort,
                  .name = row.name,
                  .picture = concat("icon/", row.icon),
                  .level = tech.level,
                  .maxLevel = getMaxFamilyTechLevelByTechId(session().config, row.techid),
                  .look = lookOf(tech),
                  .percent = std::ceil(percentOf(tech.point, std::max<std::int64_t>(1, tech.shown().point)))};
    for (const auto& [techid, level] : row.needtekId)
        node.needs.push_back(techid);
    if (tech.isStudied())
        node.end = tech.end;
    return node;
}

class AllianceTechView : public Screen
{
public:
    AllianceTechView()
        : Screen("techView", {.popIn = "bg"}),
          tree_(the<ScrollView>("ScrollView_board"), [this](int techid) { openTech(techid); })
    {
        setText("Text_title", tr("ALLIANCE_SCIENCE"));
        setShown("Panel_workers", false);
        setShown("Image_given", true);
        setText("Text_allianceTechType", tr("LABEL", session().config[CONTRIBUTION].name));
        keepFresh([this] { initData(); });
    }

private:
    void initData()
    {
        std::vector<TechNode> nodes;
        for (const AllianceTech& tech : getFamilyTehcDatas())
            nodes.push_back(nodeOf(tech));
        tree_.show(nodes);
        setText("Text_GivenNum", session().user.get<CoinsPart>().gongxian);
        setShown("Image_attacked", isCaptured());
    }

    void openTech(int techid)
    {
        const AllianceTechRow& first = *findAllianceTech(session().config, techid, 1);
        const AllianceTech tech = allianceTechOf(first);
        if (tech.isStudied())
            openChild<TechingViewAlliance>(tech);
        else
            ask(msg::alliceaward(tech.defid), [this, &first](const Content& reply) {
                openChild<TechDetailViewAlliance>(first, reply["list"]);
            });
    }

    TechTree tree_;
};

const Provides view(openAllianceTechView, [] {
    askInScene(msg::getFamily_Alliance(), [](const Content&) { open<AllianceTechView>(); });
});

} // namespace
} // namespace alliance
