// The last step before a march leaves: who goes, what they carry and how long they take.
#include "data/player/army.hpp"
#include "data/player/buffs.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "expedition/company.hpp"
#include "expedition/panels.hpp"
#include "game/march_pieces.hpp"
#include "game/open/troops.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "model/cross_status.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"

namespace expedition {
namespace {

constexpr int PRESETS = 3;

// What one expedition leaves for the next.
struct ExpeditionPart
{
    bool isLoginNoAllianceTips = true; // the lord without an alliance is still to be warned
};

const Clock& now()
{
    return session().device.clock;
}

// Nothing while none runs.
std::optional<EndTime> marchSizeBuff()
{
    for (const auto& [id, end] : session().user.get<BuffsPart>().Role_Buff)
        if (const BuffRow* const buff = session().config.find(id);
            buff && buff->property() == "BingliAddPct" && !end.over(now()))
            return end;
    return {};
}

std::string_view titleOf(const Expedition& march)
{
    if (march.plan.teamType == TEAM_TYPE_FLEET)
        return "EXPED_LAYER_OCEAN_TITLE"_key;
    return march.isRally() ? "TID_GROUP_ATTACK"_key : "TID_EXPEDITION"_key;
}

std::string_view orderOf(const Expedition& march)
{
    if (march.plan.status == STRONG_ARMY_RETURN)
        return "ARMY_RECALL"_key;
    return march.plan.teamType == TEAM_TYPE_FLEET ? "EXPED_LAYER_OCEAN_TITLE"_key : "TID_EXPEDITION"_key;
}

// It names what binds: the room at the target, or the size of a march.
std::string_view tooManyTip(const Expedition& march)
{
    if (march.room() && *march.room() <= march.maxArmy()) {
        if (march.plan.status == EXPED_STATE_MOBILIZE)
            return "TID_MAX_STRONGHOLD"_key;
        if (march.joinsRally())
            return "CN2_118"_key;
        if (march.plan.status == TEAM_ARMY_DEFENS)
            return "CN2_119"_key;
    }
    return "TID_THAN_MAX_SOLDIER"_key;
}

class ExpedLayer : public Screen
{
public:
    explicit ExpedLayer(MarchPlan plan)
        : Screen("expeditionLayer", {.popIn = "bg"}), march_(std::move(plan)),
          company_(*this, march_, [this](bool heroes) { heroes ? initArmyList() : showFigures(); })
    {
        setLabels();
        bindButtons();
        initArmyList();
        if (march_.isDig())
            updateMaxTroops();
        keepFresh([this] { followLord(); });
        on(MsgCode::WORLD_TEAM_RELEASE, [this](const Content& c) {
            if (!march_.joinsRally() || RallyId(c["teamId"].toInt()) != march_.plan.rally.teamId)
                return;
            showTips(tr("CN2_10189"));
            close();
        });
        announce(GuideEvent::MarchArmyFilled, &the<Node>("Button_Battle"));
    }

protected:
    void onExit() override
    {
        if (!march_.plan.rehearsal)
            march_.saveTroopsState();
        Screen::onExit();
    }

private:
    void setLabels()
    {
        setText("title", tr(titleOf(march_)));
        setText("Text_1", tr(orderOf(march_)));
        if (march_.plan.teamType == TEAM_TYPE_FLEET) {
            setText("Text_Troops_Label", tr("SHIP_TEXT_WIEIGHT"));
            setText("Text_Mspeed", tr("SHIP_TEXT_SPEED"));
        }
        setShown("Panel_company", !march_.isDig());
        setShown("Node_archaeology", march_.isDig());
        setShown("Text_speedDescription", !march_.isDig()); // the counts need its room
        setShown("Node_Stronghold", march_.plan.stronghold.has_value());
        setShown("Panel_parade", !march_.plan.stronghold);
        if (march_.plan.voyage)
            putToSea(*march_.plan.voyage);
    }

    // A voyage carries no load and takes no march slot.
    void putToSea(const MarchPlan::Voyage& voyage)
    {
        Form(the("Panel_stage")).setPicture("Image_stage", "stage/sea");
        setPicture("Image_ship", soldierIcon(session().config[voyage.ship]));
        setShown("Image_ship", true);
        for (const std::string_view ofTheLand : {"Panel_parade", "Panel_weight", "Panel_queue"})
            setShown(ofTheLand, false);
    }

    void bindButtons()
    {
        for (int number = 1; number <= PRESETS; ++number)
            Form(the(numbered("Button_formation_", number))).onClick("Button_formation", [this, number] {
                usePreset(number);
            });
        onClick("Button_Army_Equally", [this] {
            // Marches on land take no slots from a fleet.
            march_.soldiers.split(march_.limit(), march_.plan.voyage ? marchSlots() : freeMarchSlots());
            keepChoice();
        });
        onClick("Button_Army_Quick", [this] {
            march_.soldiers.total() > 0 ? march_.soldiers.clear() : march_.soldiers.fill(march_.limit());
            keepChoice();
        });
        for (const int count : DIG_COUNTS)
            Form(the(numbered("Panel_Num", count))).onClick("Button_time", [this, count] {
                march_.digs = count;
                initArmyList();
            });
        leadsTo("Button_add_army", openMarchSizeShop);
        if (gameMapKind() != MapKind::Home || march_.plan.voyage)
            setShown("Button_add_army", false);
        leadsTo("Button_addStrength_1", openNewPowerBuyView);
        onClick("Button_Battle", [this] { sendTroops(); });
    }

    // Soldiers, buffs, stamina and slots change while the screen is open.
    void followLord()
    {
        const bool armyChanges = march_.followArmy();
        if (march_.limit() != limit_)
            initArmyList();
        else if (armyChanges)
            showArmyList();
        showFigures();
        for (int number = 1; number <= PRESETS; ++number)
            Form(the(numbered("Button_formation_", number))).setShown("Image_lock", !isUnlocked(number));
        const std::optional<EndTime> buff = marchSizeBuff();
        setShown("add_army_time", buff.has_value());
        the<Bar>("Bar_troops").setLook(buff ? "bar-green" : "bar-teal");
        if (buff)
            countDown("add_army_time", *buff);
    }

    // --- The soldiers ---

    void initArmyList()
    {
        limit_ = march_.limit();
        if (fillsItself_)
            march_.autoSelectArmyByExpedType();
        else
            march_.soldiers.trim(limit_);
        showArmyList();
    }

    void showArmyList()
    {
        rows_.clear();
        if (march_.plan.teamType == TEAM_TYPE_FLEET && march_.plan.voyage)
            rows_.push_back(march_.plan.voyage->ship);
        for (const auto& [kind, count] : march_.soldiers.available())
            rows_.push_back(kind);
        setShown("Text_nobody", rows_.empty());
        the<TableView>("Panel_list").show(int(rows_.size()), [this](Node& row, int index) {
            showRow(row, rows_[std::size_t(index)]);
        });
        showFigures();
    }

    // From now on the player's numbers stand, whatever else changes.
    void keepChoice()
    {
        fillsItself_ = false;
        initArmyList();
        updateMaxTroops();
    }

    [[nodiscard]] static bool isUnlocked(int preset)
    {
        return preset <= 1 + propertyOf(session().user.lord.propertyValue, PROPERTYVALUE_EDITTROOPS);
    }

    void usePreset(int number)
    {
        if (!isUnlocked(number))
            return showTips(tr("ARMYVIEW_NO_ACTIVITY"));
        fillsItself_ = false;
        ArmyPart& army = session().user.get<ArmyPart>();
        const auto preset = army.quickTroops.find(number);
        if (preset == army.quickTroops.end())
            return confirm(tr("EXPEDLAYER_NOT_FORMATION"), [number] { openQuickTroops(number); });
        company_.takePreset(army.quickHeros[number]);
        march_.soldiers.apply(preset->second, march_.limit());
        keepChoice();
    }

    void showRow(Node& node, SoldierId kind)
    {
        const Form row(node);
        const bool isShip = !march_.soldiers.available().contains(kind);
        showSoldier(node, kind, 0);
        row.setText("Text_speed", session().config[kind].speed);
        row.setShown("Panel_figures", !isShip);
        for (const std::string_view control : {"Panel_ArmySelect", "Button_icon", "Slider_Soldier"})
            row.widget(control).setEnabled(!isShip);
        auto& slider = row.the<Slider>("Slider_Soldier");
        slider.setHighest(isShip ? 1 : int(march_.soldiers.available().at(kind)));
        slider.setLowest(isShip ? 1 : 0);
        showCount(row, isShip ? 1 : march_.soldiers.chosen().at(kind), isShip || march_.soldiers.goes(kind));
        if (!isShip)
            bindRow(row, kind);
    }

    static void showCount(const Form& row, std::int64_t count, bool goes)
    {
        row.the<CheckBox>("Panel_ArmySelect").setChecked(goes);
        auto& slider = row.the<Slider>("Slider_Soldier");
        slider.setValue(int(count));
        showSteps(slider, row.the<Button>("Button_Reduce"), row.the<Button>("Button_Add"));
        row.setText("Text_Num", count);
    }

    // The count may pass the limit under the finger, and is cut back when it lifts.
    void bindRow(const Form& row, SoldierId kind)
    {
        const auto show = [this, row, kind] {
            showCount(row, march_.soldiers.chosen().at(kind), march_.soldiers.goes(kind));
            updateMaxTroops();
        };
        const auto settle = [this, kind, show] {
            if (march_.soldiers.cutBack(kind, march_.limit()))
                showTips(tr(tooManyTip(march_)));
            show();
        };
        const auto step = [this, kind, settle](int by) {
            march_.soldiers.choose(kind, march_.soldiers.chosen().at(kind) + by);
            settle();
        };
        const auto toggle = [this, kind, settle] {
            march_.soldiers.toggle(kind, march_.limit());
            settle();
        };
        auto& slider = row.the<Slider>("Slider_Soldier");
        // They may leave while a finger still holds their slider.
        const auto areThere = [this, kind] { return march_.soldiers.available().contains(kind); };
        slider.onChange([this, kind, show, areThere](int count) {
            if (!areThere())
                return;
            march_.soldiers.choose(kind, count);
            show();
        });
        slider.onRelease([settle, areThere](int) {
            if (areThere())
                settle();
        });
        row.the<Button>("Button_Reduce").onClick([step] { step(-1); });
        row.the<Button>("Button_Add").onClick([step] { step(1); });
        row.the<CheckBox>("Panel_ArmySelect").onChange([toggle](bool) { toggle(); });
        row.onClick("Button_icon", toggle);
    }

    // --- What follows from them ---

    void updateMaxTroops()
    {
        if (march_.isDig())
            setArchInfo(*this, march_);
        showFigures();
    }

    void showFigures()
    {
        const std::int64_t total = march_.soldiers.total(), most = march_.maxArmy();
        setText("Text_TroopsNum", fraction(total, most));
        the<Bar>("Bar_troops").setPercent(percentOf(total, most));
        setText("Text_AttackNum", attackFigure(march_.soldiers.chosen(), march_.heroes));
        setText("Text_Weight", march_.load());
        const std::int64_t faster = -wholePart(-march_.speed() * march_.getSpeedAddByMarchType());
        setText("Text_SpeedNum", march_.speed());
        setText("Text_MspeedAdd", faster > 0 ? concat(" + ", faster) : "");
        const int stamina = session().user.wealth.currentPower;
        setText("Text_costShrength_num", concat(march_.stamina(), '/', stamina));
        the<Text>("Text_costShrength_num").setColourName(march_.stamina() > stamina ? "bad" : "ink");
        setText("Text_Queue_Num", concat(freeMarchSlots(), '/', marchSlots()));
        setText("Text_MarchTime", formartSecTime(march_.getMarchTime()));
        showParade(the("Panel_parade"), march_.soldiers.chosen());
        if (march_.isDig())
            showDigs(*this, march_);
        if (march_.plan.stronghold)
            setStrongData(*this, march_);
    }

    // --- Leaving: each step asks its question, if it has one, and goes on to the next ---

    void askIf(bool isDue, std::string_view question, std::function<void()> next)
    {
        if (isDue)
            confirm(tr(question), std::move(next));
        else
            next();
    }

    void sendTroops()
    {
        if (!march_.isDig() && march_.stamina() > session().user.wealth.currentPower)
            return openNewPowerBuyView();
        askIf(comesLateToGodGeneral(), "HERO_FIGHT_RALLY_HINT"_key, [this] { sendArmy(); });
    }

    void sendArmy()
    {
        if (march_.soldiers.total() == 0)
            return showTips(tr("TID_PLEASE_SELECT_TROOP"));
        if (march_.plan.rehearsal)
            return rehearse();
        if (march_.isDig())
            return goDigging();
        const bool isOutnumbered = march_.plan.status == EXPED_STATE_OCC && !march_.cell() &&
                                   march_.plan.npc > march_.soldiers.total();
        askIf(isOutnumbered, "ARMY_ENEMY_STRONG"_key, [this] { goToBattle(); });
    }

    [[nodiscard]] bool comesLateToGodGeneral() const
    {
        const auto& forts = gameMap().get<FortsPart>().fortDatas;
        const auto fort = forts.find(march_.plan.fort);
        return fort != forts.end() && fort->second.godState == GODGENERAL_WAIT &&
               fort->second.ActTime.left(now()) < march_.getMarchTime();
    }

    void rehearse()
    {
        const std::function<void()> leaves = march_.plan.rehearsal->leaves;
        close();
        if (leaves)
            leaves();
    }

    void goDigging()
    {
        if (march_.digs * digLoad(session().config) > march_.load())
            showTips(tr("ARMY_NOT_BEAR_LOAD"));
        else if (march_.stamina() > session().user.wealth.currentPower)
            showTips(tr("ARMY_NOT_PHYSICAL"));
        else
            send(march_.request(false), {.closes = true});
    }

    [[nodiscard]] bool pveandpvp() const
    {
        const MarchPlan& plan = march_.plan;
        if (plan.status == TEAM_WAIT || plan.status == TEAM_ARMY_JOIN)
            return plan.teamType == TEAM_TYPE_CITY;
        return plan.armyType == ARMYTYPEPVP && !march_.isRally() && plan.teamType == TEAM_TYPE_CITY;
    }

    void goToBattle()
    {
        if (!pveandpvp())
            return gotoBattles(false);
        if (session().user.protection.protectedType >= ProtectedType::PROTECTED_TYPE_NEWPLAYER)
            return confirm(tr("UNPROTECT_TIPS"), [this] { gotoBattles(true); });
        const bool warns = !hasAlliance() &&
                           std::exchange(session().user.get<ExpeditionPart>().isLoginNoAllianceTips, false);
        askIf(warns, "FORTLAYER_NEWADDDESC27"_key, [this, warns] { gotoBattles(warns); });
    }

    void gotoBattles(bool endsProtection)
    {
        if (!march_.plan.voyage)
            session().device.settings.set(keys::dressPetId, march_.pet.number());
        const bool isLate =
            march_.joinsRally() && march_.plan.rally.leaves.left(now()) < march_.getMarchTime();
        askIf(isLate, "CN2_132"_key, [this, endsProtection] {
            send(march_.request(endsProtection), {.waits = true, .closes = true});
        });
    }

    Expedition march_;
    Company company_;
    std::vector<SoldierId> rows_;
    std::int64_t limit_ = 0;  // by which the list was last filled
    bool fillsItself_ = true; // until the player has used a preset, the even split or the quick choice
};

// Joining takes the place of a screen that is open; any other plan that comes meanwhile is dropped.
const Provides layer(showExpedLayer, [](const MarchPlan& plan) {
    if (session().user.get<CrossStatusPart>().isAway() && gameMapKind() == MapKind::Home && !plan.voyage)
        return showTips(tr("EXPEDITION_NOT_DURING_CROSS_WAR"));
    if (plan.rally.room || !openScreen<ExpedLayer>())
        open<ExpedLayer>(plan);
});

const GalleryEntry digging("Expedition: digging", [] {
    open<ExpedLayer>(
        MarchPlan{.tag = {3, 4},
                  .status = EXPED_STATE_ARCH,
                  .rehearsal = MarchPlan::Rehearsal{
                      .army = {{SoldierId(101), 6}, {SoldierId(201), 2}}, .limit = 500, .time = 24s}});
});

const GalleryEntry moving("Expedition: stronghold", [] {
    BastionData stronghold;
    stronghold.name = "Oakhold";
    stronghold.lv = 1;
    stronghold.defense = 500;
    stronghold.army = {{SoldierId(203), 900}, {SoldierId(303), 3300}};
    open<ExpedLayer>(
        MarchPlan{.tag = {9, 4},
                  .status = STRONG_ARMY_RETURN,
                  .stronghold = stronghold,
                  .rehearsal = MarchPlan::Rehearsal{
                      .army = {stronghold.army.begin(), stronghold.army.end()}, .limit = 2000, .time = 27s}});
});

} // namespace
} // namespace expedition
