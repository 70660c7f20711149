// The rallies that the alliance has fought, the newest first.
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/row_names.hpp"
#include "kit/time_text.hpp"
#include "rallies/rallies.hpp"

namespace rallies {
namespace {

// The names of one side's widgets.
struct Half
{
    std::string_view role, flag, name, count;
};
constexpr Half LEFT{"Next_attack_type", "Image_flagLeft", "Fight_name", "Next_attack_pople_num"};
constexpr Half RIGHT{"match_attack_type", "Image_flagRight", "Fight_match_name", "match_attack_pople_num"};

void showSide(const Form& row, const Half& half, const TeamHistoryData& fought, bool isAttacker)
{
    const TeamHistoryData::Side& side = isAttacker ? fought.attacker : fought.defener;
    row.setText(half.role, tr(isAttacker ? "MAIL_FIGHT_ATTACKER"_key : "MAIL_FIGHT_DEFENDER"_key));
    row.setText(half.name, getNPCNameByType(side.name));
    row.setText(half.count, side.playerNum);
    showFlag(row, half.flag, side.familyFlag);
}

void showRecord(const Form& row, const TeamHistoryData& fought)
{
    row.setPicture("Fight_win_Icon", fought.won ? "heraldry/won" : "heraldry/lost");
    row.setPicture("Fight_Icon", fought.attacked ? "icon/rally" : "icon/defend");
    row.setText("Fight_attack", tr(fought.attacked ? "TCN1_EAHREEWARH"_key : "MAIL_FIGHT_DEFEND_"_key));
    row.setText("Fight_Time", GetSecTime(fought.time));
    showSide(row, LEFT, fought, fought.attacked);
    showSide(row, RIGHT, fought, !fought.attacked);
    showCoordinates(row.the("Button_point"),
                    {(fought.attacked ? fought.attacker : fought.defener).place, gameMapKind()});
}

class ConvergeCombatRecord : public Screen
{
public:
    ConvergeCombatRecord() : Screen("convergeCombatRecord", {.popIn = "bg"})
    {
        std::vector<TeamHistoryData> history = records().teamHistoryList;
        std::ranges::stable_sort(history, std::greater(), &TeamHistoryData::time);
        setShown("Panel_nobody", history.empty());
        showEach(the<TableView>("Node_tab"), history, showRecord);
    }
};

} // namespace

void showRallyRecords()
{
    open<ConvergeCombatRecord>();
}

} // namespace rallies
