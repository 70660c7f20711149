#include "cell_menu/buttons.hpp"

#include "data/texts.hpp"

#include <algorithm>

namespace cell_menu {
namespace {

using enum CellButton;
using Heroes = CellNews::Heroes;

constexpr int LAST_LEVEL_WITHOUT_STRONGHOLDS = 4;
constexpr int BEAST_TYPE = 1;
constexpr int LEADER = 1;

constexpr ButtonLook LOOKS[] = {
    {Strategy, "Button_strategy", "icon/strategy-fire", "MAPOPTMENULAYER_TEXT_STRATEGYTITLE"_key},
    {ArchThrone, "Button_arch_throne", "icon/rally", "MAPOPTMENULAYER_TEXT_ARCHTHRONETITLE"_key, 1},
    {Occupy, "Button_occupy", "icon/march", "MAPOPTMENULAYER_TEXT_OCCUPYTITLE"_key, 2},
    {OccupyCross, "Button_occupy_Cross", "icon/garrison", "MAPOPTMENULAYER_TEXT_OCCUPY_CROSS"_key, 2},
    {ArchThroneCross, "Button_arch_throne_Cross", "icon/rally", "MAPOPTMENULAYER_TEXT_ARCH_THRONE_CROSS"_key,
     1},
    {LeaveCross, "Button_throne", "icon/march-home", "KINGDOMVIEW_CROSS_OUT_TEXT_OUT"_key},
    {FortAction, "Button_Fort_Action", "icon/god-general", "TID_COMMON_GOD_TRIAL"_key},
    {FortTrial, "Button_open_fort_exper", "icon/trial", "MAPOPTMENULAYER_TEXT_EXPERTITLE"_key, 2},
    {FortTrialCooling, "Button_open_once", "icon/time", "MAPOPTMENULAYER_TEXT_EXPERTITLE"_key},
    {HoldInfo, "Button_hold_Info", "icon/info", "WROLD_DETAIL"_key},
    {Mobilize, "Button_mobilize", "icon/march", "TID_MOBOLIZE"_key, 1},
    {Recall, "Button_recall", "icon/march-home", "ARMY_RECALL"_key},
    {BattleFort, "Button_Battle_Fort", "icon/attack", "TID_COMMON_BATTLE"_key, 2},
    {SpeedUp, "Button_speedUp", "icon/speed", "MAPOPTMENULAYER_TEXT_SPEEDUPTITLE_P1"_key},
    {SpeedCallback, "Button_speedCallback", "icon/march-home", "TID_RECALL"_key},
    {Task, "Button_task", "icon/quest", "PVETASKVIEW_HEROTASK"_key, 1},
    {PveExplore, "Button_pveExplore", "icon/explore", "SERVANT_BUTTON_EXPLORE"_key, 2},
    {Spy, "Button_Spy", "icon/scout", "CELL_SCOUT"_key},
    {Eexplore, "Button_Eexplore", "icon/explore", "SERVANT_BUTTON_EXPLORE"_key, 2},
    {Battle, "Button_Battle", "icon/attack", "TID_COMMON_BATTLE"_key, 2},
    {PveArchaeology, "Button_pveArchaeology", "icon/dig", "SERVANT_BUTTON_ARCH"_key},
    {Station, "Button_Station", "icon/garrison", "TID_GARRISSON"_key},
    {HeroMove, "Button_heroMove", "icon/heroes", "SERVANT_BUTTON_BACK"_key},
    {CitystateShop, "Button_CitystateShop", "icon/shop", "SERVANT_BUTTON_STATESHOP"_key},
    {SignKing, "Button_Sign_King", "icon/king", "MAPOPTMENULAYER_TEXT_SIGN_KING"_key},
    {EnterFortress, "Button_enter_Fortress", "icon/fort", "CELL_ENTER_FORT"_key},
    {BuildStrongHold, "Button_buildStrongHold", "icon/build", "FORTLAYER_NEWADDDESC36"_key},
    {ArchBattle, "Button_ArchBattle", "icon/rally", "TID_COMMON_TEAM_ATTACK"_key, 1},
    {ArchDef, "Button_ArchDef", "icon/defend", "MAPOPT_HELP"_key, 1},
    {ArchInfo, "Button_ArchInfo", "icon/army", "MAPOPT_CHECK_HELPER"_key},
    {BuildImm, "Button_buildImm", "icon/diamond", "CELL_BUILD_AT_ONCE"_key, 1},
    {Lord, "Button_Lord", "icon/city", "MAPOPT_RETURN_HOME"_key, 2},
    {Kingdom, "Button_throne", "icon/throne", "MAPOPTMENULAYER_TEXT_THRONETITLE"_key},
    {Sign, "Button_Sign", "icon/bookmark", "MAPOPT_SIGN"_key},
    {SignCancel, "Button_SignCancel", "icon/delete", "MAPOPT_SIGN_CANCEL"_key},
    {Fort, "Button_Fort", "icon/home", "FORTLAYER_BUILD_CITY"_key},
    {ShareEvents, "Button_shareEvents", "icon/share", "MAPOPTMENULAYER_TEXT_SHAREEVENTSTITLE"_key},
    {ThroneEvents, "Button_Throne_event", "icon/scroll", "THRONE_EVENTS"_key},
    {GiveUp, "Button_GiveUp", "icon/flag-white", "MAPOPT_GIVEUP_LAND"_key},
    {GiveUpCancel, "Button_GiveUpCancel", "icon/flag", "MAPOPT_CANCEL_GIVEUP_LAND"_key},
    {GiveUpFortress, "Button_GiveUp_Fortress", "icon/flag-white", "MAPOPT_GIVEUP_LAND"_key},
    {GiveUpCancelFortress, "Button_GiveUpCancel_Fortress", "icon/flag", "MAPOPT_CANCEL_GIVEUP_LAND"_key},
};
static_assert(std::size(LOOKS) == std::size_t(GiveUpCancelFortress) + 1 &&
              std::ranges::is_sorted(LOOKS, {}, &ButtonLook::button));

class Rules
{
public:
    explicit Rules(const Facts& facts) : facts_(facts), news_(facts.news) {}

    Buttons apply()
    {
        const PointType type = facts_.type();
        if (type == POINT_STORY_UNIONCITY) {
            show({Battle, Spy});
            return shown_;
        }
        if (type == POINT_THRONE && facts_.map == MapKind::Cross) {
            CrossThroneInfo();
            mark();
            return shown_;
        }
        if (type == POINT_THRONE) {
            show({Strategy, ArchThrone, Occupy, Kingdom, ThroneEvents});
            return shown_;
        }
        ofType(type);
        if (type != POINT_NONE && type != POINT_CITY && type != POINT_STRONG_HOLD)
            garrison();
        if (facts_.map == MapKind::Cross) {
            show({SignKing});
            shown_.erase(ShareEvents);
            shown_.erase(ArchBattle);
        }
        if (news_.inAllianceMove && type != POINT_FORT && type != POINT_STRONG_HOLD &&
            type != POINT_UNIONCITY)
            show({Fort});
        mark();
        return shown_;
    }

private:
    void show(std::initializer_list<CellButton> buttons)
    {
        for (const CellButton button : buttons)
            shown_.try_emplace(button);
    }
    [[nodiscard]] bool isHome() const { return facts_.map == MapKind::Home; }
    [[nodiscard]] bool isEnemys() const
    {
        return facts_.state == OCC_STATE_HOSTILE || facts_.state == OCC_STATE_CAPTIVE_ALLYED;
    }

    void ofType(PointType type)
    {
        if (type == POINT_NONE)
            wild();
        else if (type == POINT_CITY)
            city();
        else if (type == POINT_FORT)
            fort();
        else if (type == POINT_STRONG_HOLD)
            stronghold();
        else if (type == POINT_UNIONCITY && news_.guideFinished)
            show({Task, CitystateShop});
        else if (type == POINT_HERO_TASK_SET)
            shown_[PveExplore] = news_.heroes == Heroes::ExploringHere ? "IMG_BUILDMENU_STOP"_key : "";
        else if (type == POINT_NORMAL && facts_.cell->boss)
            boss(*facts_.cell->boss);
        else if (type == POINT_NORMAL && facts_.event)
            event(*facts_.event);
        else if (type == POINT_NORMAL)
            land();
    }

    void mark() { show({news_.marked ? SignCancel : Sign}); }

    void CrossThroneInfo()
    {
        if (facts_.state == OCC_STATE_ALLIED)
            show({OccupyCross, ArchThroneCross});
        else if (facts_.state == OCC_STATE_HOSTILE)
            show({ArchThrone, Occupy});
        if (facts_.captured)
            show({LeaveCross});
        show({SignKing});
    }

    void wild()
    {
        if (facts_.land->wall)
            return;
        dig();
        show({Battle, Spy, ShareEvents, Fort});
    }

    void city()
    {
        show({ShareEvents});
        switch (facts_.state) {
        case OCC_STATE_OWN:
            show({Lord});
            if (isHome() && news_.heroes != Heroes::AtHome)
                show({HeroMove});
            break;
        case OCC_STATE_ALLIED:
            show({facts_.map == MapKind::Cross ? Station : ArchDef});
            if (news_.reinforced)
                show({ArchInfo});
            break;
        case OCC_STATE_HOSTILE:
            show({ArchBattle, Spy});
            if (facts_.map != MapKind::Cross || !facts_.cell->origin || facts_.cityBorder)
                show({Battle});
            break;
        case OCC_STATE_CAPTIVE:
            show({Station});
            break;
        case OCC_STATE_CAPTIVE_ALLYED:
            shown_[Battle] = facts_.cityBorder ? "TID_COMMON_SAVE"_key : "";
            show({Spy});
            break;
        default:
            break;
        }
    }

    void fort()
    {
        const FortData* const record = facts_.fort;
        if (isHome())
            show({EnterFortress});
        if (record && record->fortState)
            show({FortAction});
        if (!facts_.isOwnFort()) {
            show({BattleFort, Spy});
            if (isHome())
                show({ArchBattle});
            return;
        }
        if (record->start)
            show({news_.trialCooling ? FortTrialCooling : FortTrial});
        if (record->familyDegree == LEADER)
            show({facts_.isGivenUp ? GiveUpCancelFortress : GiveUpFortress});
    }

    void boss(const BossData& record)
    {
        show({ArchBattle});
        if (record.bossType == BEAST_TYPE || record.newType)
            show({Battle, ShareEvents});
        if (record.bossType != BEAST_TYPE)
            show({Spy});
    }

    void event(const MapEventRow& row)
    {
        if (row.color >= 0)
            gatherers();
        const bool carriage = row.isCarriage();
        const bool takenByAlly = carriage && news_.gathering && news_.gathering->allied;
        switch (facts_.state) {
        case OCC_STATE_OWN:
            if (!takenByAlly)
                explore(row);
            ownLand();
            break;
        case OCC_STATE_NONE: // most events stand on nobody's land, and the search leads to them
        case OCC_STATE_ALLIED:
        case OCC_STATE_CAPTIVE:
            if (!takenByAlly)
                explore(row);
            break;
        case OCC_STATE_HOSTILE:
            if (!takenByAlly)
                show({Battle});
            if (!carriage)
                show({Spy});
            break;
        case OCC_STATE_CAPTIVE_ALLYED:
            show({Battle, Spy});
            break;
        case OCC_STATE_CAPTIVE_MATSTER_FAMILY:
            if (!carriage)
                show({Battle});
            break;
        default:
            break;
        }
    }

    void gatherers()
    {
        show({ShareEvents});
        if (!news_.gathering || !news_.gathering->mine)
            return;
        shown_[SpeedUp] = news_.gathering->spedUp ? "MAPOPTMENULAYER_TEXT_SPEEDUPTITLE_P2"_key : "";
        show({SpeedCallback});
    }

    void explore(const MapEventRow& row)
    {
        shown_[Eexplore] = row.isCarriage() ? "TID_EXPLORE_MACHE"_key : "";
        if (row.type != EVENTSKIPLAYER_LIUKOU)
            return;
        shown_[Eexplore] = "TID_EXPLORE_lIUKOU"_key;
        show({Spy});
    }

    void land()
    {
        show({ShareEvents});
        dig();
        if (facts_.state == OCC_STATE_OWN)
            ownLand();
        else if (isEnemys())
            show({Battle, Spy});
    }

    void ownLand()
    {
        show({Fort});
        if (facts_.centreLevel > LAST_LEVEL_WITHOUT_STRONGHOLDS)
            show({BuildStrongHold});
        giveUp();
    }

    void stronghold()
    {
        if (isEnemys())
            show({Battle});
        if (facts_.state != OCC_STATE_OWN)
            return;
        giveUp();
        if (!facts_.stronghold || facts_.stronghold->state == BASTION_BUILDING) {
            show({BuildImm});
            return;
        }
        show({HoldInfo, Mobilize});
        if (facts_.stronghold->getArmyNum() > 0)
            show({Recall});
    }

    void giveUp()
    {
        if (!facts_.isProtected)
            show({facts_.isGivenUp ? GiveUpCancel : GiveUp});
    }

    void dig()
    {
        if (!isHome() || !facts_.archOpen)
            return;
        if (news_.heroes == Heroes::AtHome || news_.heroes == Heroes::Waiting)
            show({PveArchaeology});
        else if (news_.heroes == Heroes::DiggingHere)
            shown_[PveArchaeology] = "IMG_BUILDMENU_STOP"_key;
    }

    void garrison()
    {
        if (facts_.state == OCC_STATE_OWN || facts_.state == OCC_STATE_CAPTIVE ||
            (facts_.state == OCC_STATE_ALLIED && !facts_.captured))
            show({Station});
    }

    const Facts& facts_;
    const CellNews& news_;
    Buttons shown_;
};

} // namespace

Buttons initOptBtns(const Facts& facts)
{
    return Rules(facts).apply();
}

const ButtonLook& lookOf(CellButton button)
{
    return LOOKS[std::size_t(button)];
}

} // namespace cell_menu
