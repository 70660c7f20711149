// Sharing: where it shall go, the mail that carries it, and where it leads who reads it.
#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/map.hpp"
#include "data/map/building_type.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/scene/action.hpp"
#include "engine/scene/stage.hpp"
#include "game/cell_actions.hpp"
#include "game/coordinates.hpp"
#include "game/open/account.hpp"
#include "game/open/activities.hpp"
#include "game/open/chat.hpp"
#include "game/open/mail.hpp"
#include "game/share_text.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "model/city.hpp"
#include "model/mail.hpp"
#include "net/msg/mail.hpp"

#include <cmath>

namespace mail {
namespace {

constexpr Seconds ACTIVITY_OPENS_AFTER = 0.5s;

struct SharingPart
{
    std::optional<Millis> lastShareTime;
};

Request requestFor(msg::ShareTo where, const Share& share, std::string_view recipients = "")
{
    return msg::sendShareInfo(where, written(share), kindOf(share), recipients);
}

class ShareByMailView : public Screen
{
public:
    explicit ShareByMailView(const Share& share)
        : Screen("sendMailCell", {.popIn = "bg_frame", .backdropCloses = false}), share_(share)
    {
        for (const char* name : {"Button_list", "TextField_title", "TextField_balabla"})
            setShown(name, false);
        for (const char* name : {"Panel_titleContainer", "Panel_contentContainer"})
            setShown(name, true);
        setText("Text_subject", tr("SHAREBYMAILVIEW_TIPS_P1", session().user.lord.name));
        setText("Text_shared", plainShareText(share));
        onClick("Button_send", [this] { sendTo(the<TextInput>("TextField_name").text()); });
    }

private:
    void sendTo(const std::string& recipients)
    {
        const auto keepCopy = [this, recipients](const Content& c) {
            // The server completes a report, so that the copy can be opened too.
            const bool completed = std::holds_alternative<SharedReport>(share_);
            const Share kept = completed ? readShare(c["content"]).value_or(share_) : share_;
            setWroteMail(session(), MAILPERSONALSHARE, recipients, " ", written(kept).text());
        };
        ask(requestFor(msg::ShareTo::Mail, share_, recipients), keepCopy, {.waits = true});
    }

    const Share share_;
};

class ShareSelect : public Screen
{
public:
    explicit ShareSelect(const Share& share)
        : Screen("Layer_shareSelect", {.popIn = "bg_frame"}), share_(share)
    {
        offer("Button_shareToMail", [this] { openChild<ShareByMailView>(share_); });
        offer("Button_shareToWorldChat",
              [this] { post(msg::ShareTo::World, tr("LAYER_SHARESELECT_TIPS_P1")); });
        offer("Button_shareToAllianceChat",
              [this] { post(msg::ShareTo::Alliance, tr("LAYER_SHARESELECT_TIPS_P2")); });
        setActive("Button_shareToAllianceChat", hasAlliance());
        // Also what goes by a mail whose window the player has closed meanwhile.
        on(MsgCode::SEND_SHARE_INFO, [this](const Content&) { done(); });
    }

private:
    static std::optional<Millis>& lastShareTime() { return session().user.get<SharingPart>().lastShareTime; }

    void offer(std::string_view button, const std::function<void()>& doShare)
    {
        onClick(button, [doShare] {
            if (lastShareTime() && session().serverClock.now() - *lastShareTime() < SHARE_COOL_DOWN)
                showTips(tr("LAYER_SHARESELECT_TIPS_P3"));
            else
                doShare();
        });
    }

    void post(msg::ShareTo where, std::string_view question)
    {
        confirm(question, [this, where] { send(requestFor(where, share_), {.waits = true}); });
    }

    void done()
    {
        lastShareTime() = session().serverClock.now();
        showTips(tr("LAYER_SHARESELECT_TIPS_P4"));
        after(0s, [this] { close(); }); // the mail's window keeps its copy first
    }

    const Share share_;
};

// --- Following what was shared ---

void follow(const SharedActivity& share)
{
    const auto show = [share] { openActivities(ActivityGroup(share.groupId), ActivityId(share.activityId)); };
    session().device.stage.scene().run(act::sequence(act::delay(ACTIVITY_OPENS_AFTER), act::call(show)));
}

void follow(const SharedReport& share)
{
    openBattleReport(share.record);
}

void follow(const SharedRank& share)
{
    const auto limit = int(constant(session().config, ConstKey::CK_CT_LEVEL_FOR_RANK_LIST_CHECK));
    if (share.rankType == SharedRank::PERSONAL && townCentreLevel() <= limit)
        showTipsMessageDialog(tr("SHAREHELPER_TIPS_P1", limit));
    else
        openRankOf(share.rankType, share.uid);
}

void follow(const auto& onTheMap)
{
    jumpToPlace({onTheMap.position, MapKind::Home}, JumpAsks::Nothing);
}

// --- A tile of the map ---

std::int64_t leftOn(const MapCellData& cell)
{
    const std::optional<CellNews::Gathering> march = newsOf(cell.crood).gathering;
    if (!march)
        return cell.eventData;
    const Seconds since = session().device.clock.elapsed() - march->revTime;
    const double left =
        double(march->cTotalData - march->cData) - since.count() * (march->cSpeed + march->aSpeed);
    return std::int64_t(std::ceil(std::max(0.0, left)));
}

void shareTile(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (cell && buildingType(cell->pointType) == POINT_CITY) {
        if (const OverLordData* const lord = getOwnerData(gameMap(), *cell))
            openShareSelect(SharedCity{tile, lord->name, lord->shorName, lord->familyFlag});
    } else if (cell && cell->bHaveEvent()) {
        openShareSelect(
            SharedEvent{tile, leftOn(*cell), session().config[cell->eventId].reward, cell->eventId});
    } else {
        openShareSelect(SharedLand{tile});
    }
}

// --- The phone's share sheet ---

class ShareSheet : public Owner
{
public:
    void request(const NativeMethod& way, const JsonWriter& content)
    {
        NativeBridge& bridge = session().device.bridge;
        listening_ = keep(bridge.results.on<ShareResult>(shareActionCallback));
        if (!bridge.request(way, content))
            shareActionCallback({});
    }

private:
    static void shareActionCallback(const ShareResult& result)
    {
        showTips(result.success ? tr("SHAREHELPER_TIPS_P2") : tr("SHAREHELPER_TIPS_P3"));
        if (result.success)
            session().send(msg::socialShareSuccess());
    }

    Started listening_;
};

const Provides picker(openShareSelect, [](const Share& share) { open<ShareSelect>(share); });
const Provides jump(shareJump,
                    [](const Share& share) { std::visit([](const auto& kind) { follow(kind); }, share); });
const Provides sheet(requestShareAction, [](const std::string& text) {
    session().part<ShareSheet>().request(native::requestShareAction,
                                         JsonWriter().member("defaultText", text));
});
const Provides qq(requestQQShare, [](const JsonWriter& content) {
    session().part<ShareSheet>().request(native::onRequestQGShare, content);
});
const CellActions button({{.button = CellButton::ShareEvents, .run = shareTile}});

} // namespace
} // namespace mail
