// Who may do what in an alliance, and its limits. The screens offer by these, and the realm grants by them.
#pragma once

#include "data/config/items.hpp"
#include "data/degree.hpp"

#include <optional>

enum class AllianceRight
{
    Rename, // name and short name
    ChangeFlag,
    InviteAll,
    HandOver,
    Dissolve,
    Admit, // applications, and the conditions of recruitment
    Appoint,
    Study,
    AppointCastellan,
    StartBuff,
    Invite
};

[[nodiscard]] bool hasRight(Degree own, AllianceRight right);
// Expel, or give another rank.
[[nodiscard]] bool mayManage(Degree own, Degree target);
// To appoint a leader is to begin handing the alliance over.
[[nodiscard]] bool mayAppoint(Degree own, Degree target, Degree to, bool handsOver);

// The `type` of FAMILY_NOTICE_EDIT.
enum AllianceText : int
{
    ALLIANCE_TEXT_NAME = 1,
    ALLIANCE_TEXT_SHORT_NAME = 2,
    ALLIANCE_TEXT_NOTICE = 3
};

// The `alertId` of FAMILY_NOT_INFOR_HINT, FAMILY_CREATE_ERROR and FAMILY_APPLY_ERROR.
enum AllianceAlert : int
{
    ALERT_NO_DIAMONDS = 408,
    ALERT_BELOW_LIMITS = 440,
    ALERT_BAD_NAME = 450,
    ALERT_BAD_NOTICE = 451,
    ALERT_EXPELLED = 562
};

inline constexpr int SHORTEST_ALLIANCE_NAME = 3; // bytes, so that one Chinese character will do
inline constexpr int LONGEST_ALLIANCE_NAME = 12; // characters, as the next two
inline constexpr int LONGEST_SHORT_NAME = 3;
inline constexpr int LONGEST_ALLIANCE_BRIEF = 160; // its first notice; later ones may be longer
inline constexpr int HIGHEST_JOIN_LEVEL = 30;
inline constexpr std::int64_t INVITE_ALL_PRICE = 200; // diamonds

// Prices; nothing where the table lacks one. All but the first are in diamonds.
[[nodiscard]] ItemAmounts foundingPrice(const Config& config);
[[nodiscard]] std::optional<std::int64_t> renamingPrice(const Config& config, AllianceText which);
[[nodiscard]] std::int64_t flagPrice(const Config& config, int freeChanges);
