// The alliance's group on QQ: its leader binds or releases it, its members join it. The phone does all that.
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/alliance.hpp"
#include "game/qq_identity.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "rules/typed_text.hpp"
#include "settings/requests.hpp"

namespace settings {
namespace {

constexpr std::int64_t FIRST_CODE = 221001;
constexpr std::string_view CODES[] = {"QQ_221001"_key, "QQ_221002"_key, "QQ_221003"_key, "QQ_221004"_key,
                                      "QQ_221005"_key, "QQ_221006"_key, "QQ_221007"_key, "QQ_221008"_key,
                                      "QQ_221009"_key, "QQ_221010"_key, "QQ_221011"_key, "QQ_221012"_key};

struct GroupRequest
{
    NativeMethod method;
    std::string_view code; // where its answer has the result
    std::string_view done;
    std::string_view failed;
};
// By QQGroupResult::Request.
constexpr GroupRequest REQUESTS[] = {
    {native::onRequestQGJoinGameGroup, "ret", "QQ_GROUP_JOINED"_key, "QQ_GROUP_JOIN_FAILED"_key},
    {native::onRequestQGBindGameGroup, "ret", "QQ_BOUND"_key, "QQ_GROUP_BIND_FAILED"_key},
    {native::onRequestQGUnbindGameGroup, "retCode", "QQ_GROUP_UNBOUND"_key, "QQ_GROUP_UNBIND_FAILED"_key},
    {native::onRequestQGCheckBindGameGroup, "retCode", "", "QQ_SYSTEM_ERROR"_key}};

void switchQGRetMsgTips(const std::string& retCode)
{
    if (!isPureNumber(retCode))
        return;
    const std::int64_t place = parseInt(retCode).value_or(0) - FIRST_CODE;
    showTips(tr(place >= 0 && place < std::ssize(CODES) ? CODES[place] : "QQ_SYSTEM_ERROR"_key));
}

// The player hears of a failure.
bool hasSucceeded(const QQGroupResult& result)
{
    const GroupRequest& request = REQUESTS[result.request];
    const Json code = result.response[request.code];
    if (result.done && code.toInt(-1) == 0)
        return true;
    showTips(tr(request.failed));
    switchQGRetMsgTips(code.toText());
    return false;
}

void askPhone(QQGroupResult::Request request, PhoneWait& wait)
{
    const auto& alliance = ownAlliance().famliyInit;
    if (!alliance)
        return;
    JsonWriter group = JsonWriter()
                           .member("groupid", alliance->uid)
                           .member("zoneid", lastLoginSID())
                           .member("roleid", session().user.lord.uid);
    if (request == QQGroupResult::Bind)
        group.member("groupname", alliance->name);
    session().device.bridge.request(REQUESTS[request].method, group);
    wait.begin();
}

class QQGroupSelectView : public Screen
{
public:
    explicit QQGroupSelectView(const Json& group) : Screen("Layer_qqGroupSelectPanel", {.popIn = "bg_frame"})
    {
        const bool isBind = !group["gc"].toText().empty() && !group["group_name"].toText().empty() &&
                            !group["group_key"].toText().empty();
        const bool leads = ownDegree() == DEGREE_LEADER;
        setText("Text_group", isBind ? group["group_name"].toText() : tr("QQ_GROUP_NONE"));
        onClick("Button_joinGroup", [this, isBind] {
            isBind ? askPhone(QQGroupResult::Join, wait_) : showTips(tr("QQ_GROUP_ASK_LEADER"));
        });
        setActive("Button_joinGroup", !leads);
        offerToLeader("Button_bindGroup", !isBind, QQGroupResult::Bind, "QQ_GROUP_ASK_BIND"_key);
        offerToLeader("Button_unbindGroup", isBind, QQGroupResult::Unbind, "QQ_GROUP_ASK_UNBIND"_key);
        on<AllianceLeft>([this](const AllianceLeft&) { close(); });
        keep(session().device.bridge.results.on<QQGroupResult>(
            [this](const QQGroupResult& result) { receive(result); }));
    }

private:
    void offerToLeader(std::string_view button, bool possible, QQGroupResult::Request request,
                       std::string_view question)
    {
        the<Button>(button).setDimmed(!possible || ownDegree() != DEGREE_LEADER);
        onClick(button, [this, possible, request, question] {
            if (ownDegree() != DEGREE_LEADER)
                showTips(tr("QQ_GROUP_LEADER_ONLY"));
            else if (possible)
                confirm(tr(question), [this, request] { askPhone(request, wait_); });
        });
    }

    void receive(const QQGroupResult& result)
    {
        wait_.end();
        if (result.request == QQGroupResult::Check || !hasSucceeded(result))
            return;
        showTips(tr(REQUESTS[result.request].done));
        close();
    }

    PhoneWait wait_;
};

// Whether the alliance has a group decides what the panel offers.
class GroupCheck : public Owner
{
public:
    void begin()
    {
        listening_ =
            keep(session().device.bridge.results.on<QQGroupResult>([this](const QQGroupResult& result) {
                if (result.request != QQGroupResult::Check)
                    return;
                wait_.end();
                if (hasSucceeded(result) && hasAlliance())
                    open<QQGroupSelectView>(result.response);
            }));
        askPhone(QQGroupResult::Check, wait_);
    }

private:
    Started listening_;
    PhoneWait wait_;
};

const Provides qqGroup(openAllianceQQGroup, [] {
    if (checkQQIdentity())
        session().part<GroupCheck>().begin();
});

} // namespace
} // namespace settings
