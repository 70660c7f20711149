#include "start/notice.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "kit/rich_markup.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "start/login_server.hpp"

namespace {

constexpr std::size_t LONGEST_NOTICE = 5 * LONGEST_MARKUP; // what matters most may stand last

class NoticeLayer : public Screen
{
public:
    explicit NoticeLayer(std::string_view text) : Screen("noticeLayer", {.popIn = "bg", .layer = POPUPZODER})
    {
        the<RichText>("Rich_notice").show(richRuns(parseRichText(text, LONGEST_NOTICE)));
    }
};

} // namespace

void checkHaveNotice(Owner& owner, bool tapped)
{
    const auto show = [tapped](const HttpReply& reply) {
        Settings& settings = session().device.settings;
        const Json notice = reply.json();
        const std::int64_t id = notice["id"].toInt();
        const std::string text = notice["content"].toText();
        const bool isNew = id > parseInt(settings.get(keys::noticeId)).value_or(0);
        if (!text.empty() && (tapped || isNew)) {
            open<NoticeLayer>(text);
            if (notice.has("id"))
                settings.set(keys::noticeId, concat(id));
        } else if (tapped) {
            showTips(reply.ok() ? tr("USE_NOTICE_NOT") : tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
        }
    };
    const std::string url = loginServer().notice(texts().language());
    if (tapped)
        owner.get(url, show);
    else // nobody waits for it
        owner.keep(session().device.network.get(url, show));
}
