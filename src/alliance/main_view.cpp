// The home of a member: what the alliance is, and a way to everything else of it.
#include "alliance/alliance_screen.hpp"
#include "alliance/flag_picker.hpp"
#include "alliance/log_view.hpp"
#include "alliance/names_view.hpp"
#include "alliance/packs.hpp"
#include "data/player/coins.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/lord_card.hpp"
#include "game/open/alliance.hpp"
#include "game/open/mail.hpp"
#include "game/open/rallies.hpp"
#include "kit/build.hpp"
#include "kit/item_popups.hpp"
#include "kit/pieces.hpp"
#include "kit/typing.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

constexpr float ABOVE_KEYBOARD = 20;

class AllianceView : public AllianceScreen
{
public:
    // Shows what the session holds at once. With refreshes set, the alliance's record is also
    // asked for.
    explicit AllianceView(bool refreshes) : AllianceScreen("allianceview")
    {
        bindTiles();
        bindButtons();
        bindNoticeEditor();
        keepFresh([this] { setUI(); });
        setAlliancePackages();
        // The packs are laid out apart from setUI(), only at the opening and when the alliance's
        // record comes, not with every other change.
        on(MsgCode::FAMILY_INIT, [this](const Content&) { setAlliancePackages(); });
        onNewDay([] { session().send(msg::getFamilyInfor()); }); // a pack is sold once a day
        if (refreshes)
            session().send(msg::getFamilyInfor());
    }

private:
    template<class... Arguments, class... Given>
    void tileLeadsTo(std::string_view tile, const Opener<Arguments...>& opener, Given... arguments)
    {
        setShown(tile, bool(opener));
        Form(the(tile)).leadsTo("Button_open", opener, arguments...);
    }

    void bindTiles()
    {
        tileLeadsTo("Button_alliance_battle", openAllianceRallies);
        tileLeadsTo("Button_help", openAllianceHelpView);
        tileLeadsTo("Button_alliance_tech", openAllianceTechView);
        tileLeadsTo("Button_manage", openLairdManageView);
        tileLeadsTo("Button_fort", openAllianceFortView);
        tileLeadsTo("Button_allianceBouns", openAllianceBounsLayer);
    }

    void bindButtons()
    {
        onClick("Button_rename", [this] { openChild<AllianceManage>(); });
        onClick("Image_flag", [this] { pickFlag(); });
        onClick("Button_contributeinfo", [this] { showMessageDialog(tr("ALLIANCECONTRIBUTE_INFO"), {}); });
        // The log is not kept in the session. It is asked for at each press, and the view opens
        // with the list from the answer.
        onClick("Button_log", [this] {
            ask(msg::allianceLog(), [this](const Content& log) { openChild<AllianceLogView>(log["list"]); });
        });
        leadsTo("Button_mail", popupMailView, std::string());
        const Device& device = session().device;
        if (isAndroidQGPackage(device.profile, device.bridge.getAppBundleIdentifierMark()))
            leadsTo("Button_qqGroup", openAllianceQQGroup);
    }

    // --- What the record says ---

    void setUI()
    {
        const AlliancePart& own = ownAlliance();
        // The record may not have come yet. Its texts are then left alone, while the rank, the
        // coins and the hints below are still set.
        if (own.famliyInit)
            showAlliance(*own.famliyInit);
        setText("alliance_position", alliancedegree(ownDegree()));
        // What is left to spend, as the shop and the research have it. Merits are for the list of members, and
        // stand here until that is told.
        const CoinsPart& coins = session().user.get<CoinsPart>();
        const std::int64_t merits = own.familyMember ? own.familyMember->contribution : 0;
        // Once the coins are told they are shown even if they are 0. Only before that do the
        // merits stand in, or 0 without a member's record.
        setText("alliance_contribute", coins.gongxianIsTold ? coins.gongxian : merits);
        const bool manages = hasRight(AllianceRight::Admit);
        setShown("Button_rename", manages);
        setShown("Button_amend_notice", !manages);
        // The flag can be pressed only when the record is there, and pickFlag() relies on that
        // when it reads the record unchecked.
        widget("Image_flag").setEnabled(own.famliyInit && hasRight(AllianceRight::ChangeFlag));
        setShown("Image_attacked", isCaptured());
        Form(the("Button_alliance_tech")).setShown("Image_attacked", isCaptured());

        // Attacks and defences share one hint: 2 attacks and 1 defence show 3.
        showHint("allianceConvergeHint", rallyHint().attack + rallyHint().defener);
        showHint("allianceHelpHint", int(own.familyHelpList.size()));
        showHint("allianceApplyHint", waitingApplications());
        setShown("allianceBounsHint", own.allianceBounshint);
    }

    void showAlliance(const FamilyData& alliance)
    {
        showFlag(*this, "Image_flag", FlagId(alliance.familyFlag));
        setText("alliance_name", taggedName(alliance));
        setText("alliance_owner_name", alliance.ownerName);
        setText("alliance_fight", alliance.power);
        setText("alliance_level", alliance.level);
        setText("alliance_exp_label", fraction(alliance.exp, alliance.levelExp));
        the<Bar>("alliance_exp_LoadingBar").setPercent(percentOf(alliance.exp, alliance.levelExp));
        setText("alliance_member_num", fraction(alliance.memberNumber, alliance.maxMember));
        setText("alliance_activity_num", fraction(alliance.nowActive, alliance.maxActive));
        // The colour changes as soon as the day's activity reaches its limit: 50 of 50 is bright,
        // 49 of 50 is cream.
        the<Text>("alliance_activity_num")
            .setColourName(alliance.nowActive >= alliance.maxActive ? "bright" : "cream");
        showNotice(*this, "alliance_announcement", alliance);
    }

    // A count of 0 hides the whole hint, so the number in it is seen only from 1 upwards.
    void showHint(std::string_view name, int count)
    {
        setShown(name, count > 0);
        Form(the(name)).setText("Text_dot", count);
    }

    void setAlliancePackages()
    {
        // Without a record there is nothing to lay out yet. The handler for FAMILY_INIT calls this
        // again when one comes.
        if (const auto& alliance = ownAlliance().famliyInit)
            showPacks(the<PageView>("Panel_package"), *alliance,
                      [this](const ItemRow& pack) { openChild<GiftDetailCell>(pack.contents); });
    }

    // --- Changes ---

    void pickFlag()
    {
        const FamilyData& alliance = *ownAlliance().famliyInit;
        const int present = alliance.familyFlag;
        // The price is settled when the picker opens. The same value is given to the picker and to
        // the question about diamonds, so the lord confirms the price he was shown even if the
        // record changes in between.
        const std::int64_t price = flagPrice(session().config, alliance.freeFlagNum);
        // Present flag and price are captured as values and the record is not, since it may be
        // replaced while the picker is open. Choosing the present flag again only brings a message
        // and costs nothing.
        openChild<AllianceFlagSelectView>(present, price, [this, present, price](Screen&, int flag) {
            if (flag == present)
                return showMessageDialog(tr("ALLIANCEFLAGSELECTVIEW_SAME_SELECT"), {});
            confirmDiamonds(price, [this, flag] {
                // Sent only after the price is confirmed. The count of free changes then goes down
                // at once, from 2 to 1 for example, and stops at 0.
                send(msg::Family_Change_Flag(flag));
                // The next one has its price even before this is answered.
                if (auto& own = ownAlliance().famliyInit)
                    own->freeFlagNum = std::max(0, own->freeFlagNum - 1);
            });
        });
    }

    void bindNoticeEditor()
    {
        TextInput& input = the<TextInput>("alliance_input");
        liftWhileTyping(input, input, ABOVE_KEYBOARD);
        onClick("Button_amend_notice", [this, &input] {
            // The editor starts from the notice in force each time, so a draft that was cancelled
            // does not come back.
            input.setText(ownRecord().notice);
            showEditor(true);
        });
        onClick("Button_notice_cancel", [this] { showEditor(false); });
        onClick("Button_notice_save", [this, &input] { saveNotice(input.text()); });
    }

    // The held notice changes only when the server's reply says yes. On a refusal the editor stays
    // open with the text in it. The record is looked up again when the reply comes, because the
    // lord may have no alliance by then.
    void saveNotice(const std::string& notice)
    {
        ask(msg::updateNoticeFamily(ALLIANCE_TEXT_NOTICE, notice), [this, notice](const Content& reply) {
            if (auto& alliance = ownAlliance().famliyInit; alliance && reply["notice"].toBool()) {
                alliance->notice = notice;
                if (the<TextInput>("alliance_input").text() == notice) // else he writes another one already
                    showEditor(false);
            }
        });
    }

    // The notice and its editor take turns: exactly one of the two is shown.
    void showEditor(bool edits)
    {
        setShown("Node_notice_emend", !edits);
        setShown("alliance_cement_node", edits);
    }
};

} // namespace

// AllianceView is known in this file alone, so other code opens the screen through this function.
void openMainScreen(bool refreshes)
{
    open<AllianceView>(refreshes);
}

} // namespace alliance
