// The calls for help: the lord's own at the left, the other members' at the right.
#include "alliance/alliance_screen.hpp"
#include "data/config/buildings.hpp"
#include "data/texts.hpp"
#include "game/open/alliance.hpp"
#include "game/scenes.hpp"
#include "kit/icons.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

// The wait runs from the first call heard. Later calls within it neither restart nor lengthen it.
constexpr Seconds CALLS_ARE_JOINED = 1s;

struct Work
{
    std::string text;
    std::string picture;
};

// Picks the words and the icon by the kind of work. A kind that no case handles falls through to
// the last return, so its row has an empty text and the general help icon.
Work workOf(const FamilyHelpData& call)
{
    // Looked up only in the cases that name a building. For research, healing and repair the key
    // is not searched for in the buildings at all.
    const auto building = [&call]() -> const BuildingRow& { return session().config[call.key.defId]; };
    switch (call.ptype) {
    case FamilyHelpData::Research:
        return {tr("TID_ALLIANCE_HELP_TIPS_RESEARCH"), "icon/option-research"};
    case FamilyHelpData::Upgrade:
        return {tr("TID_ALLIANCE_HELP_TIPS_UPGRADE", building().name), buildSmallIcon(building())};
    case FamilyHelpData::Construction:
        return {tr("TID_ALLIANCE_HELP_TIPS_BUILD", building().name), buildSmallIcon(building())};
    case FamilyHelpData::Healing:
        return {tr("TID_ALLIANCE_HELP_TIPS_HEAL"), "icon/option-heal"};
    case FamilyHelpData::Repair:
        return {tr("ALLIANCE_HELP_REPAIR"), "icon/option-repair"};
    }
    return {"", "icon/help-own"};
}

class AllianceHelpView : public AllianceScreen
{
public:
    AllianceHelpView() : AllianceScreen("alliancehelp")
    {
        onClick("a_r_all_help_Button", [this] { send(msg::allHelp()); });
        keepFresh([this] { setData(); });
        // The tables are filled from what the session holds, so the list is asked for anew each
        // time the screen opens.
        session().send(msg::helpListFamily());
    }

private:
    // Rebuilds both tables from the session's lists. familyBeHelpList holds the lord's own calls
    // and goes to the left, familyHelpList holds the others' and goes to the right; the button
    // that helps all depends on the right one alone.
    void setData()
    {
        const AlliancePart& own = ownAlliance();
        initLeftTable(recordsOf(own.familyBeHelpList));
        initRightTable(recordsOf(own.familyHelpList));
        setShown("Panel_noneOwn", own.familyBeHelpList.empty());
        setShown("Panel_none", own.familyHelpList.empty());
        setActive("a_r_all_help_Button", !own.familyHelpList.empty());
        // The member's record may not have come yet. A default one then stands in, and the day's
        // count is shown only when its limit is above 0.
        const FamilyMemberData lord = own.familyMember.value_or(FamilyMemberData());
        setShown("Text_today", lord.maxHelp > 0);
        setText("Text_today",
                tr("LABEL_AND_VALUE", tr("ALLIANCE_HELP_TODAY"), fraction(lord.helpNumber, lord.maxHelp)));
    }

    static void showWork(const Form& row, std::string_view text, const FamilyHelpData& call)
    {
        const Work work = workOf(call);
        row.setText(text, work.text);
        row.setPicture("Image_work", work.picture);
    }

    void initLeftTable(const std::vector<FamilyHelpData>& calls)
    {
        showEach(the<TableView>("alliance_left_node"), calls, [](const Form& row, const auto& call) {
            showWork(row, "a_h_left_title", call);
            row.setText("a_h_left_num", fraction(call.helpNumber, call.countHelpNumber));
            row.the<Bar>("LoadingBar_help").setPercent(percentOf(call.helpNumber, call.countHelpNumber));
        });
    }

    void initRightTable(const std::vector<FamilyHelpData>& calls)
    {
        showEach(the<TableView>("alliance_right_Node"), calls, [this](const Form& row, const auto& call) {
            showWork(row, "a_h_right_center", call);
            row.setText("a_h_right_name", call.name);
            // The key is copied into the handler, so a later tap does not depend on the record
            // that the row was filled from.
            row.onClick("a_h_right_help_Button",
                        [this, key = call.key] { send(msg::setHelp(key.uid, key.roleUid)); });
        });
    }
};

// A lord without an alliance is led to the list of alliances instead. One who has an alliance but
// is outside the game state gets no screen.
const Provides view(openAllianceHelpView, [] {
    if (!hasAlliance())
        openAllianceView(AllianceEntry::ALLIANCELIST);
    else if (isInGameState())
        open<AllianceHelpView>();
});

// Every member hears of every call, so those that come close together cost one request.
class NewCalls : public Owner
{
public:
    NewCalls()
    {
        on(MsgCode::FAMILY_HELP_CREATE, [this](const Content&) {
            // The exchange sets the flag and returns its former value, so only the first call
            // starts the timer. Calls at 0, 0.3 and 0.9 seconds lead to one request at about 1
            // second; a call at 1.2 seconds starts a new wait.
            if (!std::exchange(isDue_, true))
                after(CALLS_ARE_JOINED, [this] { askForList(); });
        });
    }

private:
    void askForList()
    {
        // Cleared before the request goes out, so that a call heard from here on starts a wait of
        // its own and is not lost.
        isDue_ = false;
        session().send(msg::helpListFamily());
    }

    bool isDue_ = false;
};
const InEverySession<NewCalls> newCalls;

} // namespace
} // namespace alliance
