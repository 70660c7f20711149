#include "chat/translation.hpp"

#include "data/profile.hpp"
#include "data/texts.hpp"
#include "kit/dialogs.hpp"
#include "rules/chat.hpp"
#include "start/login_server.hpp"

namespace chat {
namespace {

constexpr int TRANSLATED = 1;
constexpr std::size_t LONGEST_TRANSLATION = 4 * LONGEST_LINE;

const LanguageRow* targetLanguage()
{
    if (session().device.profile.translateUrl.empty())
        return nullptr;
    return session().config.all<LanguageRow>().find(texts().language());
}

} // namespace

bool offersTranslation(const MsgData& line)
{
    return line.isTyped() && targetLanguage();
}

void translate(Owner& asker, MsgData& line, const std::function<void(const MsgData&)>& turned)
{
    if (line.contentTranslate) {
        line.showTranslate = !line.showTranslate;
        return turned(line);
    }
    const LanguageRow* const target = targetLanguage();
    if (!target)
        return;
    asker.get(loginServer().googleTranslateUrl(line.rebuildChatString(), target->gtCode, line.transUid()),
              [serial = line.serial, turned](const HttpReply& reply) {
                  const Json answer = reply.json();
                  if (answer["rs"].toInt() != TRANSLATED) {
                      showTipsMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
                  } else if (MsgData* const asked = session().user.get<ChatPart>().find(serial)) {
                      asked->contentTranslate =
                          toUtf8(fromUtf8(answer["cn"]["source"].toText()).substr(0, LONGEST_TRANSLATION));
                      asked->showTranslate = true;
                      turned(*asked);
                  }
              });
}

} // namespace chat
