#include "archaeology/enhancing.hpp"
#include "archaeology/pieces.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/gear_pieces.hpp"
#include "kit/copies.hpp"
#include "kit/hold.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "net/msg/items.hpp"

namespace archaeology {
namespace {

const ItemAmounts* costOf(const EtcItemData& artifact)
{
    return nextHoleCost(session().config, artifact.defid, artifact.holeNum);
}

void showHeldMaterial(const Form& cell, ItemId material, std::int64_t need)
{
    showMaterial(cell, material, getArchItemHaveNum(material), need);
    showWhileHeld(cell.widget("pitch_group_quality"), "materialTip", [material](Node& node) {
        const Form tip(node);
        showItem(tip.the("Image_etcIcon"), material, {}, ItemTap::Nothing);
        tip.setText("Text_etcName", session().config[material].name);
        tip.setText("Text_etcDesc", session().config[material].describe);
    });
}

} // namespace

AdditionRefinedView::AdditionRefinedView(StackId artifact)
    : Screen("AdditionRefinedView", {.popIn = "bg"}), uid_(artifact)
{
    onClick("Btn_upgrade", [this] { refine(); });
    keepFresh([this] { updateEquipDetail(); });
}

void AdditionRefinedView::updateEquipDetail()
{
    const EtcItemData* const artifact = findOf(uid_);
    if (!artifact)
        return close();
    showGearCell(the("Panel_artifact"), uid_);
    setText("Text_name", session().config[artifact->defid].name);
    setText("Text_Attack", holeText(artifact->holeNum));
    const ItemAmounts* const cost = costOf(*artifact);
    setShown("Text_complete", !cost);
    showCopies(the("Panel_etcList"), "archMaterial", cost ? cost->size() : 0,
               [cost](Node& cell, std::size_t place) {
                   showHeldMaterial(Form(cell), (*cost)[place].first, (*cost)[place].second);
               });
}

void AdditionRefinedView::refine()
{
    const ItemAmounts* const cost = costOf(*findOf(uid_));
    if (!cost)
        return showTips(tr("ADDITIONREFINEDVIEW_TIPS_P1"));
    for (const auto& [material, need] : *cost)
        if (getArchItemHaveNum(material) < need)
            return showTips(tr("ADDITIONREFINEDVIEW_TIPS_P2"));
    ask(msg::bookEquipRefined(uid_), [this](const Content&) { playAnimation(); }, {.waits = true});
}

void AdditionRefinedView::playAnimation()
{
    widget("Btn_upgrade").lock(1s); // the next hole costs more
    constexpr EffectPlay SLOWLY{"Animation", 0.5f, EffectPlay::End::Round};
    Panel& artifact = the("Panel_artifact");
    Armature& effect = artifact.add(createAnimation("servantStageUp", SLOWLY));
    effect.setPosition(artifact.bounds().centre());
    effect.setScale(0.7f);
}

} // namespace archaeology
