// What a lord without an alliance gets: he founds one, applies to one, or follows an invitation.
#include "alliance/alliance_screen.hpp"
#include "alliance/flag_picker.hpp"
#include "data/config/constants.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "game/open/alliance.hpp"
#include "game/scenes.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/alliance.hpp"
#include "rules/typed_text.hpp"

namespace alliance {
namespace {

constexpr int APPLIED = 2;

AlliancesPart& alliances()
{
    return session().user.get<AlliancesPart>();
}

void showAlliance(const Form& row, const FamilyData& alliance)
{
    showFlag(row, "cr_cell_alliance_flag", FlagId(alliance.familyFlag));
    row.setText("cr_cell_alliance_name", taggedName(alliance));
    row.setText("Text_terms", alliance.minLevel > 1
                                  ? tr("ALLIANCECREATE_LED_BY_FROM", alliance.ownerName, alliance.minLevel)
                                  : alliance.ownerName);
    row.setText("cr_cell_level", alliance.level);
    row.setText("cr_cell_people_num", fraction(alliance.memberNumber, alliance.maxMember));
    row.setText("cr_cell_alliance_fight", alliance.power);
}

class AllianceCreateView : public AllianceScreen
{
public:
    explicit AllianceCreateView(AllianceEntry entry) : AllianceScreen("alliancecreate")
    {
        prepareForm();
        onClick("application_Button", [this] { allianceApply(the<TextInput>("Input_search").text()); });
        sendOnReturn(*this, {"Input_search"}, "application_Button");
        the<TableView>("Node_tab_list").onTap([this](int i) {
            openAllianceInfo(listed_[std::size_t(i)].uid);
        });
        on(MsgCode::FAMILY_LIST, [this](const Content&) { showList(); });
        on(MsgCode::FAMILY_APPLY, [this](const Content&) { showList(); });
        on(MsgCode::FAMILY_REQUEST_LIST, [this](const Content&) { showInvitations(); });
        on(MsgCode::ALLIANCE_CD, [this](const Content& c) { showCdTime(1s * c["time"].toInt()); });
        on(MsgCode::FAMILY_CREATE, [this](const Content&) { moveOnWithAlliance(true); });
        on(MsgCode::FAMILY_INIT, [this](const Content&) { moveOnWithAlliance(false); });
        setTabs(
            {{.button = "Button_alliance_create", .chosen = [this] { showContent("Node_alliance_create"); }},
             {.button = "Button_alliance_list",
              .chosen =
                  [this] {
                      alliances().familyList.clear();
                      showList();
                      showContent("Node_alliance_list");
                  },
              .asks = msg::getListFamily()},
             {.button = "Button_alliance_anvite",
              .chosen = [this] { showInvitations(); },
              .asks = msg::requestListFamily()}},
            entry == AllianceEntry::ALLIANCELIST ? "Button_alliance_list" : "Button_alliance_create");
        showInvitations();
        session().send(msg::getAllianceCd());
    }

private:
    void showContent(std::string_view shown)
    {
        for (const std::string_view content :
             {"Node_alliance_create", "Node_alliance_list", "Node_alliance_invite", "alliance_plase"})
            setShown(content, content == shown);
    }

    // The reply and the alliance's id come in either order.
    void moveOnWithAlliance(bool refreshes)
    {
        movesOn_ = keepFresh([this, refreshes] {
            if (!hasAlliance())
                return;
            close();
            openMainScreen(refreshes);
        });
    }

    void showCdTime(Millis left)
    {
        const EndTime end(session().device.clock, left);
        for (const std::string_view line : {"createCd", "joinCd"}) {
            setShown(line, left > 0ms);
            ::countDown(
                the<Text>(line),
                {.end = end,
                 .then = [this, line] { setShown(line, false); },
                 .format = [](Millis rest) { return tr("ALLIANCECREATE_APPLIY_CD", formartSecTime(rest)); }});
        }
    }

    // --- Founding ---

    void prepareForm()
    {
        the<TextInput>("Input_name").setLimit(LONGEST_ALLIANCE_NAME);
        the<TextInput>("Input_brief").setLimit(LONGEST_ALLIANCE_BRIEF);
        for (const auto& [item, amount] : foundingPrice(session().config)) {
            setPicture("Image_7", getItemIcon(item));
            setText("anlliance_spend", concat("×", numberText(amount)));
        }
        setFlag(int(constant(session().config, ConstKey::CK_DEFAULT_ALLIANCE_FLAG_ID)));
        for (const std::string_view way : {"Image_selectFlag", "Button_selectFlag"})
            onClick(way, [this] { pickFlag(); });
        onClick("alliance_create_Button", [this] { create(); });
    }

    void setFlag(int flag)
    {
        flag_ = flag;
        showFlag(*this, "Image_selectFlag", FlagId(flag));
    }

    void pickFlag()
    {
        openChild<AllianceFlagSelectView>(flag_, std::nullopt, [this](Screen& picker, int flag) {
            setFlag(flag);
            picker.close();
        });
    }

    void create()
    {
        const std::string& name = the<TextInput>("Input_name").text();
        if (name.empty())
            return showTips(tr("ALLIANCE_NOT_NULL_ALLIANCE_NAME"));
        send(msg::createFamily(name, the<TextInput>("Input_brief").text(), flag_));
    }

    // --- Applying ---

    void showList()
    {
        listed_ = recordsOf(alliances().familyList);
        std::ranges::stable_sort(listed_, std::greater(), &FamilyData::sort);
        showEach(the<TableView>("Node_tab_list"), listed_, [this](const Form& row, const auto& alliance) {
            showAlliance(row, alliance);
            row.setShown("cr_cell_Application", alliance.appalyStatus == APPLIED);
            row.setShown("Button_Application_add", alliance.appalyStatus != APPLIED);
            row.onClick("Button_Application_add", [this, uid = alliance.uid] { apply(uid); });
        });
    }

    void allianceApply(std::string_view name)
    {
        if (name.empty())
            return showTips(tr("ALLIANCE_APPLY_NOT_NULL_A_NAME"));
        auto named = std::ranges::find(listed_, name, &FamilyData::name); // other servers may have both
        if (named == listed_.end())
            named = std::ranges::find_if(
                listed_, [name](const FamilyData& alliance) { return isSameName(alliance.name, name); });
        if (named == listed_.end())
            return showTips(tr("ALLIANCE_NOT_ALLIANCE"));
        apply(named->uid);
    }

    // Whoever is refused may look at an old list: its alliance has ended, is full or admits nobody now.
    void apply(AllianceId uid)
    {
        send(msg::applyFamily(uid), {.ended = [this](Outcome outcome) {
                 if (outcome != Outcome::Refused)
                     return;
                 alliances().familyList.clear();
                 askAgain();
             }});
    }

    // --- Invitations ---

    void showInvitations()
    {
        const std::vector<FamilyData> inviting = recordsOf(alliances().familyRequestList);
        const bool isChosen = chosenTab() == "Button_alliance_anvite";
        setShown("alliance_anvite_hint", !isChosen && !inviting.empty());
        if (isChosen)
            showContent(inviting.empty() ? "alliance_plase" : "Node_alliance_invite");
        showEach(the<TableView>("Node_tab_invite"), inviting, [this](const Form& row, const auto& alliance) {
            showAlliance(row, alliance);
            row.setShown("Button_Application_add", false);
            row.setShown("Button_agree_alliance", true);
            row.setShown("Button_refuse_alliance", true);
            row.onClick("Button_agree_alliance",
                        [this, uid = alliance.uid] { send(msg::agreeFamily(uid, true)); });
            row.onClick("Button_refuse_alliance", [this, uid = alliance.uid] { decline(uid); });
        });
    }

    void decline(AllianceId uid)
    {
        session().send(msg::agreeFamily(uid, false));
        alliances().familyRequestList.erase(uid);
        showInvitations();
    }

    int flag_ = 0;
    std::vector<FamilyData> listed_;
    Started movesOn_;
};

const Provides view(openAllianceView, [](AllianceEntry entry) {
    if (!isOnScene() || openScreen<AllianceScreen>())
        return;
    if (hasAlliance())
        openMainScreen(true);
    else
        open<AllianceCreateView>(entry);
});

} // namespace
} // namespace alliance
