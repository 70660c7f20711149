// The lord in his hall with his gear around him, and what he rules.
#include "data/config/lord.hpp"
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/gear_pieces.hpp"
#include "game/open/lord.hpp"
#include "game/open/profile_ways.hpp"
#include "game/scenes.hpp"
#include "kit/era_text.hpp"
#include "kit/icons.hpp"
#include "kit/pointer.hpp"
#include "kit/time_text.hpp"
#include "kit/tooltip.hpp"
#include "lord/screens.hpp"
#include "model/domain.hpp"
#include "model/feature_buttons.hpp"
#include "model/finds.hpp"
#include "model/lord.hpp"
#include "model/tip_states.hpp"
#include "rules/troops.hpp"

namespace lord {
namespace {

constexpr Seconds POPPED_IN = 0.4s;

const GearSlot SLOTS[]{
    {ITEM_USE_TYPE_ARTIFACT4, "left_equip_four", "LORDCHOOSEQUIPVIEW_WEAPON"_key, "thing/sword-iron"},
    {ITEM_USE_TYPE_ARTIFACT1, "left_equip_one", "LORDCHOOSEQUIPVIEW_HELMET"_key, "thing/helmet-iron"},
    {ITEM_USE_TYPE_ARTIFACT2, "left_equip_two", "LORDCHOOSEQUIPVIEW_ARMOUR"_key, "thing/armour-iron"},
    {ITEM_USE_TYPE_ARTIFACT3, "left_equip_three", "LORDCHOOSEQUIPVIEW_BOOTS"_key, "thing/boots-iron"},
    {ITEM_USE_TYPE_ARTIFACT5, "left_equip_five", "LORDCHOOSEQUIPVIEW_ORNAMENT"_key, "thing/amulet-iron"},
};

const std::pair<std::string_view, std::string_view> TIPS[]{
    {"Button_Conquer", "OVERLORDVIEW_TIPS_P1"_key}, {"Button_Loss", "OVERLORDVIEW_TIPS_P2"_key},
    {"Button_Food", "OVERLORDVIEW_TIPS_P3"_key},    {"Button_Wood", "OVERLORDVIEW_TIPS_P4"_key},
    {"Button_Stone", "OVERLORDVIEW_TIPS_P5"_key},   {"Button_Gold", "OVERLORDVIEW_TIPS_P6"_key},
};

std::string perHour(std::int64_t amount)
{
    return concat(shortNumber(amount), '/', tr("USE_HOUR"));
}

// "05:59"
std::string recoverTime()
{
    const std::string time = formartSecTime(session().user.wealth.recover.left(session().device.clock));
    return time.substr(time.size() - 5);
}

bool isAllGuideFinished()
{
    return session().user.get<GuidePart>().isAllGuideFinished;
}

class OverlordView : public Screen
{
public:
    OverlordView() : Screen("overlordView", {.popIn = "bg"})
    {
        bindWays();
        for (const auto& [button, key] : TIPS)
            onClick(button, [&tapped = the(button), tip = key] { showTooltip(tapped, tr(tip)); });
        onClick("Button_strength", [this] {
            showTooltip(the("Button_strength"),
                        tr("LABEL_AND_VALUE", tr("FRESHMEATSUBCELL_HP_RECOVER"), recoverTime()));
        });
        for (const GearSlot& slot : SLOTS)
            onClick(slot.widget, [this, &slot] { openChild<LordChooseEquipView>(slot); });
        keepFresh([this] {
            showLord();
            showRealm();
            showWays();
            setUserEquip();
        });
        after(POPPED_IN, [this] { showChangeNameGuideLayer(); });
    }

private:
    void bindWays()
    {
        onClick("Button_rename", [] { openLordChangeName(NameChange::TYPE_NORMAL, {}); });
        onClick("Button_head", [this] { openChild<SelectLeaderIconsView>(); });
        onClick("Button_about", [this] { openChild<CountyInfoLayer>(session().user.lord.countryId); });
        onClick("Button_MoreInfo", [this] { openChild<LordMoreInfoView>(); });
        leadsTo("Button_Achieve", openAchieveView);
        leadsTo("Button_land", openLandInfoView);
        leadsTo("Button_help", openHelpCenter);
        leadsTo("Button_setting", openSettingView);
    }

    void showWays()
    {
        const GameState scene = currentGameState();
        setShown("Button_head",
                 scene == GameState::GAME_STATE_CITY || scene == GameState::GAME_STATE_WORLDMAP);
        setShown("Button_rename", isAllGuideFinished());
        setShown("Button_Achieve", openAchieveView && isFeatureOpen(OpenButtonID_AchieveBtn));
        setShown("achieve_redpoint", session().user.get<TipsStateDatas>().achievementState);
    }

    void showLord()
    {
        const LordPart& lord = session().user.lord;
        const std::int64_t needed = experienceNeeded();
        setText("Text_name", lord.name);
        setText("Text_Level", tr("USE_LEVEL", lord.lv));
        setText("Text_perNum", concat(numberText(lord.exp), '/', numberText(needed)));
        the<Bar>("LoadingBar_exp").setPercent(100 * float(lord.exp) / float(needed));
        setText("AtlasLabel_FightNum", lord.grade);
        setText("Text_Times", eraText(getCenterBuildingTime()));
        setPicture("Image_Time", eraIcon(getCenterBuildingTime()));

        const CountryRow& country = session().config[lord.countryId];
        setText("Text_Times_un", country.name);
        if (!country.specialTroop.empty())
            setPicture("Image_people", soldierIcon(session().config[country.specialTroop.front()]));

        const WealthPart& wealth = session().user.wealth;
        setText("Text_perNum_strength", concat(wealth.currentPower, '/', wealth.maxPower));
        the<Text>("Text_perNum_strength")
            .setColourName(wealth.currentPower >= wealth.maxPower ? "warn" : "ink");
        the<Bar>("LoadingBar_strength")
            .setPercent(100 * float(wealth.currentPower) / float(std::max(1, wealth.maxPower)));
    }

    void showRealm()
    {
        const Player& user = session().user;
        setText("Text_FoodPer", perHour(user.wealth.perHour.food));
        setText("Text_WoodPer", perHour(user.wealth.perHour.wood));
        setText("Text_StonePer", perHour(user.wealth.perHour.stone));
        setText("Text_goldNum", perHour(user.wealth.perHour.gold));
        setText("Text_Loss", perHour(-wholePart(-user.get<ArmyPart>().costFood * 60)));
        setText("Text_Conquer", landCountText());
    }

    void setUserEquip()
    {
        for (const GearSlot& slot : SLOTS) {
            const EtcItemData* const worn = getEquip(slot.use);
            Panel& place = the(slot.widget);
            showGearSlot(place, worn ? worn->defid : ItemId(), worn ? worn->holeNum : 0);
            Form(place).setShown("left_have_dress", bagHoldsBetter(slot.use));
        }
    }

    void showChangeNameGuideLayer()
    {
        if (isAllGuideFinished() && session().user.lord.updateName == 1 && openScreens().back() == this)
            pointAt(the<Node>("Button_rename"));
    }
};

const Provides profile(showOverlordView, [] { openOnce<OverlordView>(); });

const DisplayButtons button({{.name = "userInfoBtn", .open = [] { showOverlordView(); }}});

} // namespace
} // namespace lord
