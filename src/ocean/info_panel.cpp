// The panel at the sea's right edge: the forces with their points and their shares of the player's area, the
// time until the next points, and what has happened.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "kit/countdown.hpp"
#include "model/ocean.hpp"
#include "net/codes.hpp"
#include "ocean/ranks.hpp"

namespace ocean {
namespace {

void setInfoCell(const Form& row, const OceanForce& force)
{
    row.setShown("Image_own", force.groupId == oceanManger().groupId);
    row.setText("Text_name", force.groupName);
    row.setText("Text_score", force.score);
    row.setText("Text_occupy", percentText(force.occupy * 100));
    for (const std::string_view text : {"Text_name", "Text_score", "Text_occupy"})
        row.the<Text>(text).setColourName(areaColor(force.color));
}

std::string_view iconOf(const OceanRecord& record)
{
    if (const auto* const line = std::get_if<OceanLineData>(&record))
        return line->icon();
    return std::get<OceanBattleResult>(record).isWin ? "icon/flag" : "icon/attack";
}

class OceanInfoLayer : public DisplayPart
{
public:
    explicit OceanInfoLayer(Display& theDisplay)
        : DisplayPart(theDisplay), panel_(addTo(Holder::Corner, "oceanInfoLayer"))
    {
        Display::onTap(panel_.the<Node>("Button_myForce"), openMemberRank);
        Display::onTap(panel_.the<Node>("Button_rank"), openForceRank);
        keepFresh([this] { setInfoData(); });
        for (const MsgCode code : {MsgCode::MSG_OCEAN_WAR_INFO, MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT,
                                   MsgCode::MSG_OCEAN_WAR_ADD_LINE, MsgCode::MSG_OCEAN_WAR_UPDATE_LINE})
            on(code, [this](const Content&) { setRecordData(); });
        after(0s, [this] { setRecordData(); }); // when the list has its size
    }

private:
    void setInfoData()
    {
        const OceanManger& war = oceanManger();
        panel_.setText("Text_info_record",
                       war.curOceanId ? session().config[war.curOceanId].name : tr("OCEAN_OPEN_SEA"));
        showEach(panel_.the<TableView>("Panel_info"), war.setInfoMsg(war.curOceanId), setInfoCell);
        ::countDown(panel_.the<Node>("Text_hint"),
                    {.end = war.countdown, .format = labelledTime(tr("OCEAN_TEXT_HINT"))});
    }

    void setRecordData()
    {
        const std::deque<OceanRecord>& records = oceanManger().resultData;
        panel_.setShown("Text_noRecord", records.empty());
        auto& table = panel_.the<TableView>("Panel_record");
        showEach(table, records, [](const Form& row, const OceanRecord& record) {
            row.setPicture("Image_record", iconOf(record));
            row.setText("Text_record", oceanManger().setResultMsg(session().config, record));
        });
        table.scrollToEnd();
    }

    const Form panel_;
};
const OnDisplay<OceanInfoLayer> panel(ON_OCEAN);

} // namespace
} // namespace ocean
