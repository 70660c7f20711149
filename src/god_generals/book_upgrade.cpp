#include "god_generals/book_upgrade.hpp"

#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/scene/action.hpp"
#include "game/hero_details.hpp"
#include "kit/costs.hpp"
#include "kit/countdown.hpp"
#include "kit/hold.hpp"
#include "kit/pieces.hpp"
#include "kit/selection_grid.hpp"
#include "kit/tips.hpp"
#include "net/msg/forts.hpp"

namespace god_generals {
namespace {

constexpr Seconds PAUSE{0.5};

// The highest id first.
std::vector<ItemId> materialsInBag()
{
    std::set<ItemId, std::greater<>> items;
    for (const auto& [uid, stack] : session().user.get<ItemsPart>().pkg)
        if (session().config[stack.defid].type == ITEM_HERO_BOOK_MATERIAL)
            items.insert(stack.defid);
    return {items.begin(), items.end()};
}

const Resource& resourceOf(const HeroBookRow& level)
{
    const Resource* const resource = findResource(&Resource::item, level.needsource.first);
    return resource ? *resource : RESOURCES.front();
}

class FortIdentifyExchangeView : public Screen
{
public:
    explicit FortIdentifyExchangeView(ItemId source) : Screen("fortIdentifyExchangeView", {.popIn = "bg"})
    {
        std::vector<Target> targets;
        for (const HeroMaterialRow& row : session().config.all<HeroMaterialRow>())
            for (const ItemId item : row.destid)
                if (row.soureid == source)
                    targets.emplace_back(row.id, item);
        setShown("Image_UseItem", false);
        setShown("Table_targets", true);
        targets_.show(targets);
        onClick("Button_use", [this] { exchange(); });
        keepFresh([this, source] { showHeld(source); }); // an earlier exchange may be answered only now
    }

private:
    using Target = std::pair<HeroMaterialId, ItemId>;

    void showHeld(ItemId source)
    {
        showHeldMaterial(the("Item_material"), source, ownedOf(source));
        const int most = targets_.selection() ? int(ownedOf(source)) : 0, least = std::min(1, most);
        showAmountSlider(*this, {.lowest = least, .highest = most, .value = std::max(least, selectNum_)},
                         [this](int count) {
                             selectNum_ = count;
                             setText("Text_currentNum", count);
                             the<TableView>("Table_targets").refresh();
                         });
        setActive("Button_use", most > 0);
    }

    // The chosen one shows the amount.
    void showTarget(Node& cell, Target target)
    {
        showHeldMaterial(dynamic_cast<Panel&>(cell), target.second,
                         target == targets_.selection() ? std::optional<std::int64_t>(selectNum_)
                                                        : std::nullopt);
    }

    void describe(std::optional<Target> target)
    {
        the<TableView>("Table_targets").refresh();
        if (target)
            setText("Text_9", tr("LABEL_AND_VALUE", tr("FORTIDENTIFYEXCHANGEVIEW_TEXT_9"),
                                 session().config[target->second].name));
    }

    void exchange()
    {
        if (const std::optional<Target> target = targets_.selection())
            ask(msg::worldHeroExchange(target->first, target->second, selectNum_), [this](const Content& c) {
                if (c["result"].toInt() == 1)
                    close();
            });
    }

    int selectNum_ = 1;
    SelectionGrid<Target> targets_{the<TableView>("Table_targets"),
                                   {.fill = [this](Node& cell, Target target) { showTarget(cell, target); },
                                    .selected = [this](std::optional<Target> target) { describe(target); }}};
};

class FortIdentifyMaterialView : public Screen
{
public:
    FortIdentifyMaterialView() : Screen("fortIdentifyMaterialView", {.popIn = "bg_frame"})
    {
        setText("Text_desc", tr("FORTIDENTIFYMATERIALVIEW_TIPS"));
        setShown("Panel_held", false);
        keepFresh([this] {
            showEach(the<TableView>("Node_tab"), materialsInBag(),
                     [this](const Form& cell, ItemId item) { showMaterial(cell, item); });
        });
    }

private:
    void showMaterial(const Form& cell, ItemId item)
    {
        showItem(cell.the("a_s_goods_quailty"), item, ownedOf(item));
        cell.setText("a_s_goods_name", session().config[item].name);
        cell.setShown("Text_Lev", false);
        cell.setText("a_s_goods_details", session().config[item].describe);
        cell.onClick("Button_buy", [this, item] {
            for (const HeroMaterialRow& row : session().config.all<HeroMaterialRow>())
                if (row.soureid == item) {
                    openChild<FortIdentifyExchangeView>(item);
                    return;
                }
            showTips(tr("FORTIDENTIFYMATERIALVIEW_TIPS_P1"));
        });
    }
};

} // namespace

FortIdentifyUpgradeView::FortIdentifyUpgradeView(const HeroBookRow& level)
    : Screen("fortIdentifyUpgradeView", {.popIn = "bg"}), level_(level),
      next_(session().config[level.nextbookid])
{
    setText("Text_title", level.herobookname);
    showGodGeneral(*this, level.herobookicon);
    for (const BookBonus& bonus : BOOK_BONUSES)
        showBonus(*this, bonus, level.*bonus.plus, next_.*bonus.plus);
    showSkills(the("Panel_skills"), level);
    for (const std::string_view help : {"Panel_progress", "Button_ask"})
        showWhileHeld(widget(help), "Layer_HeroSkillDetail",
                      [](Node& panel) { showHeroSkillDetail(panel, {}); });
    onClick("optBtn_lvup", [this] { attempt(); });
    onClick("optBtn_imme", [this] {
        series_ = !series_;
        series_ && !busy_ ? attempt() : showButtons();
    });
    onClick("Button_material", [this] { openMaterials(); });
    onClick("optBtn", [this] {
        stopAutoUpgrade();
        openResourceItems(resourceOf(next_).key);
    });
    the<CheckBox>("CheckBox_auto").onChange([this](bool) { setShown("Image_pulse", false); });
    on(MsgCode::WORLD_FORT_HERO_UPGRADE_FINISH, [this](const Content&) { close(); });
    keepFresh([this] {
        setProgressInfo();
        setResInfo();
    });
    showButtons();
}

void FortIdentifyUpgradeView::setProgressInfo()
{
    const FortIdentifyData* const entry = book().entryAt(level_.id);
    if (!entry)
        return;
    the<Bar>("LoadingBar_progress").setPercent(float(entry->progress));
    setText("Text_progress",
            concat(tr("FORTIDENTIFYUPGRADEVIEW_TEXT_PROGRESS"), ' ', percentText(entry->progress)));
    ::countDown(
        the<Node>("Text_clearDesc"),
        {.end = entry->countTime, .format = labelledTime(tr("FORTIDENTIFYUPGRADEVIEW_TEXT_CLEARDESC"))});
    setText("Text_sellNum_food",
            tr("LABEL_AND_VALUE", tr("FORTIDENTIFYUPGRADEVIEW_TEXT_SELLNUM_FOOD"), entry->diamondCost));
}

void FortIdentifyUpgradeView::setResInfo()
{
    const auto& [material, count] = next_.needitem;
    setShown("Panel_material", bool(material));
    if (material)
        showItem(the("Panel_item"), material, ownedOf(material), ItemTap::Nothing);
    setText("Panel_richText", tr("FORTIDENTIFYUPGRADEVIEW_PANEL_RICHTEXT", count));
    the<Text>("Panel_richText").setColourName(ownedOf(material) >= count ? "good" : "bad");
    setText("Text_sellNum",
            tr("LABEL_AND_VALUE", tr("FORTIDENTIFYUPGRADEVIEW_TEXT_SELLNUM"), numberText(next_.itemprice)));

    const Resource& resource = resourceOf(next_);
    const bool isEnough = session().user.wealth.stock.*resource.amount >= next_.needsource.second;
    setShown("Panel_resource", bool(next_.needsource.first));
    setPicture("Image_resource", resource.picture);
    setText("Text_need", next_.needsource.second);
    the<Text>("Text_need").setColourName(isEnough ? "good" : "bad");
    setShown("Image_done", isEnough);
    setShown("optBtn", !isEnough);
}

// --- Attempts. There is never more than one under way. ---

void FortIdentifyUpgradeView::showButtons()
{
    setActive("optBtn_lvup", !busy_ && !series_);
    setActive("optBtn_imme", !busy_ || series_);
    setText("optBtn_imme", series_ ? tr("FORTIDENTIFYUPGRADEVIEW_OPTBTN_IMME_P2")
                                   : tr("FORTIDENTIFYUPGRADEVIEW_OPTBTN_IMME_P1"));
}

void FortIdentifyUpgradeView::attempt()
{
    busy_ = true;
    showButtons();
    ask(msg::worldHeroUpgrade(level_.id, series_, the<CheckBox>("CheckBox_auto").checked()),
        [this](const Content& reply) { answered(reply); },
        {.locks = "optBtn_lvup", .ended = [this](Outcome outcome) {
             if (outcome != Outcome::Answered)
                 goOn(false);
         }});
}

void FortIdentifyUpgradeView::answered(const Json& reply)
{
    if (!reply.has("heroBookId") && !the<CheckBox>("CheckBox_auto").checked())
        openTipAnim();
    after(PAUSE, [this, automatic = reply["voluntarily"].toInt() == 1] { goOn(automatic); });
}

void FortIdentifyUpgradeView::goOn(bool automatic)
{
    busy_ = false;
    if (series_ && automatic)
        attempt();
    else
        stopAutoUpgrade();
}

void FortIdentifyUpgradeView::stopAutoUpgrade()
{
    series_ = false;
    showButtons();
}

void FortIdentifyUpgradeView::openTipAnim()
{
    Node& pulse = the<Node>("Image_pulse");
    pulse.setVisible(true);
    pulse.stopActions();
    pulse.run(act::forever(act::sequence(act::scaleTo(0.2s, 1.28f), act::scaleTo(0.1s, 1.f))));
}

void FortIdentifyUpgradeView::openMaterials()
{
    const ItemRow& needed = session().config[next_.needitem.first];
    if (materialsInBag().empty())
        return showTips(tr("LABEL_AND_VALUE", needed.name, needed.describe));
    stopAutoUpgrade();
    openChild<FortIdentifyMaterialView>();
}

} // namespace god_generals
