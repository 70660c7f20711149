// The real name behind an account, as China asks for it. The login server judges it and gives the reward.
#include "data/config/constants.hpp"
#include "data/texts.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "rules/typed_text.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"
#include "start/sign_in.hpp"

namespace settings {
namespace {

constexpr std::size_t OLD_LENGTH = 15, LENGTH = 18;
constexpr Verdict VERDICTS[] = {{-1, "CERTIFICATION_NO_ACCOUNT"_key}, {-2, "CERTIFICATION_NO_SERVER"_key},
                                {-3, "CERTIFICATION_LENGTH"_key},     {-4, "CERTIFICATION_FAILED"_key},
                                {-5, "CERTIFICATION_HAS_CARD"_key},   {-6, "CERTIFICATION_CARD_USED"_key},
                                {-7, "CERTIFICATION_BAD_DATA"_key},   {-8, "CERTIFICATION_NO_LORD"_key},
                                {-9, "CERTIFICATION_NO_REWARD"_key}};

class CertificationView : public Screen
{
public:
    CertificationView() : Screen("certificationView", {.popIn = "bg"})
    {
        const auto reward = std::int64_t(constant(session().config, ConstKey::CK_ID_CERTIFICATION_REWARDS));
        setText("Text_reward", concat('x', reward));
        setShown("Panel_reward", reward > 0);
        onClick("Button_ok", [this] { sendCertification(); });
        onClick("Button_cancel", [this] { close(); });
        sendOnReturn(*this, {"Input_IDCardNumber", "Input_name"}, "Button_ok");
        setView();
    }

private:
    void setView()
    {
        const int state = session().user.lord.IDCertification;
        const bool minor = state == CERTIFIED_MINOR;
        setShown("Panel_form", state == NOT_CERTIFIED);
        setShown("Panel_result", state != NOT_CERTIFIED);
        setPicture("Image_result", minor ? "icon/warning" : "icon/tick");
        setText("Text_infos", minor ? tr("CERTIFICATION_MINOR") : tr("CERTIFICATION_ADULT"));
        the<Text>("Text_infos").setColourName(minor ? "bad" : "ink");
    }

    void sendCertification()
    {
        const std::string& card = the<TextInput>("Input_IDCardNumber").text();
        if (isNotIDNumber(card) || (card.size() != OLD_LENGTH && card.size() != LENGTH))
            return showTips(tr("CERTIFICATION_BAD_FORM"));
        const std::string& holder = the<TextInput>("Input_name").text();
        session().part<AccountRequests>().get(
            asPlayer(loginServer().idCard(storedAccount().name, lastLoginSID(), card, holder)),
            [form = Weak<CertificationView>(this)](const HttpReply& answer) {
                const LoginReply reply(answer);
                if (!reply.ok())
                    return tellVerdict(answer, VERDICTS);
                const bool adult = reply.cn.isBool() && reply.cn.toBool();
                session().user.lord.IDCertification = adult ? CERTIFIED_ADULT : CERTIFIED_MINOR;
                ::showMessageDialog(tr("CERTIFICATION_DONE"), {});
                if (form)
                    form->setView();
            });
    }
};

} // namespace

void openCertificationView()
{
    open<CertificationView>();
}

} // namespace settings
