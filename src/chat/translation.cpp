#include "chat/translation.hpp"

#include "data/profile.hpp"
#include "data/texts.hpp"
#include "kit/dialogs.hpp"
#include "kit/tips.hpp"
#include "rules/chat.hpp"
#include "start/login_server.hpp"

namespace chat {
namespace {

constexpr int TRANSLATED = 1;
constexpr std::size_t LONGEST_TRANSLATION = 4 * LONGEST_LINE;

enum class Script
{
    None, // digits, signs, pictures
    Latin,
    Cyrillic,
    Chinese,
    Other
};

Script scriptOf(char32_t c)
{
    if ((c >= U'A' && c <= U'Z') || (c >= U'a' && c <= U'z') || (c >= 0xC0 && c < 0x370) ||
        (c >= 0x1E00 && c < 0x1F00))
        return Script::Latin;
    if (c >= 0x400 && c < 0x530)
        return Script::Cyrillic;
    if (c >= 0x4E00 && c < 0xA000)
        return Script::Chinese;
    const bool isLetter =
        (c >= 0x370 && c < 0x2000) || (c >= 0x3040 && c < 0x3100) || (c >= 0xAC00 && c < 0xD7B0);
    return isLetter ? Script::Other : Script::None;
}

bool isForeign(std::string_view text)
{
    const std::string& language = texts().language();
    const Script own = language == "hans" ? Script::Chinese
                       : language == "ru" ? Script::Cyrillic
                                          : Script::Latin;
    int surplus = 0; // of foreign letters
    for (const char32_t character : fromUtf8(text))
        if (const Script script = scriptOf(character); script != Script::None)
            surplus += script == own ? -1 : 1;
    return surplus > 0;
}

const LanguageRow* targetLanguage()
{
    if (session().device.profile.translateUrl.empty())
        return nullptr;
    return session().config.all<LanguageRow>().find(texts().language());
}

} // namespace

bool offersTranslation(const MsgData& line)
{
    return line.isTyped() && (targetLanguage() || isForeign(line.rebuildChatString()));
}

void translate(Owner& asker, MsgData& line, const std::function<void(const MsgData&)>& turned)
{
    if (line.contentTranslate) {
        line.showTranslate = !line.showTranslate;
        return turned(line);
    }
    const LanguageRow* const target = targetLanguage();
    if (!target)
        return showTips(tr("CHAT_NO_TRANSLATOR"));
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
