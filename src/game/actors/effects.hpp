// Effects by name: which movement of its armature each of them plays, how fast, and how it ends.
//
//     scene.add(createAnimation("scene_tech_update", UpGarde)).setPosition(roof);
#pragma once

#include "engine/anim/armature.hpp"

#include <memory>

struct EffectPlay
{
    enum class End
    {
        Never, // stays until its owner removes it
        Round, // removes itself after the first round
    };
    std::string_view movement;
    float speed = 1;
    End end = End::Never;
};

inline constexpr EffectPlay WoundedSoldier{"scene_build_work", 0.5f};
inline constexpr EffectPlay WoundedSoldierOnce{"scene_build_work", 0.5f, EffectPlay::End::Round};
inline constexpr EffectPlay CityCenter{"idle"};
inline constexpr EffectPlay CitySleep{"scene_uild_sleep", 0.6f};
inline constexpr EffectPlay UpGarde{"idle", 1, EffectPlay::End::Round};
inline constexpr EffectPlay openBox{"ui_item_get"};
inline constexpr EffectPlay CommonSpecific{"Animation", 1, EffectPlay::End::Round};
inline constexpr EffectPlay CitySummer{"scene_city_season_2", 0.5f};
inline constexpr EffectPlay cityAutumn{"scene_city_season_3"};
inline constexpr EffectPlay MapPostObj{"scene_buildStation", 1, EffectPlay::End::Round};
inline constexpr EffectPlay FailMapAniamtion{"ui_battle_defeat", 1, EffectPlay::End::Round};
inline constexpr EffectPlay FortExper{"idle"};
inline constexpr EffectPlay heroSkillAni{"idle"};
inline constexpr EffectPlay Throne{"Animation1"};
inline constexpr EffectPlay playBuildingQueueSleep{"scene_uild_sleep", 0.6f, EffectPlay::End::Round};
inline constexpr EffectPlay playLevelAndStageUp{"Animation", 1, EffectPlay::End::Round};
inline constexpr EffectPlay playHeroTroopLine{"Animation"};
inline constexpr EffectPlay playHeroFight{"Animation", 1, EffectPlay::End::Round};
inline constexpr EffectPlay heroTopPlay{"top", 1, EffectPlay::End::Round};
inline constexpr EffectPlay heroBottomPlay{"bottom", 1, EffectPlay::End::Round};
inline constexpr EffectPlay playButtonActivity{"Animation"};

void playEffect(Armature& armature, const EffectPlay& play);
[[nodiscard]] std::unique_ptr<Armature> createAnimation(std::string_view armature, const EffectPlay& play);

// The banner over the whole scene, with a picture in its middle.
[[nodiscard]] std::unique_ptr<Armature> createBanner(std::string_view armature, std::string_view picture);
inline constexpr std::string_view ALL_COMMON_SKIP_FORT = "texiao_zhi_zhanling";
inline constexpr std::string_view ALL_COMMON_LEVELUP = "texiao_zhi_dengji_shengji";
inline constexpr std::string_view ALL_COMMON_TASK = "texiao_zhi_renwu";
inline constexpr std::string_view ALL_COMMON_TIMES_FEUD = "texiao_zhi_shidai_fengjian";
inline constexpr std::string_view ALL_COMMON_TIMES_CASTE = "texiao_zhi_shidai_chengbao";
inline constexpr std::string_view ALL_COMMON_TIMES_EMPEROR = "texiao_zhi_shidai_diwang";
inline constexpr std::string_view ALL_COMMON_VICTORY = "texiao_zhi_shengli";
inline constexpr std::string_view ALL_COMMON_VIPLEVELUP = "texiao_zhi_vip_shengji";
inline constexpr std::string_view ALL_COMMON_HEROLEVELUP = "texiao_zhi_jinjie";
inline constexpr std::string_view ALL_COMMON_OPEN_EXPER = "texiao_zhi_silian";
