// What the display tells of the chat: the newest lines at home, and how many are unread.
#include "chat/lines.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/chat_line.hpp"
#include "kit/owner.hpp"
#include "model/alliance.hpp"

namespace chat {
namespace {

void showOnDisplay(const ChatLineCame& came)
{
    const auto& [channel, line] = came;
    if (channel != ChatChannel::World && channel != ChatChannel::System && channel != ChatChannel::Alliance)
        return;
    popNewMsg(channel == ChatChannel::Alliance ? "USE_ALLIANCE"_key
              : channel == ChatChannel::System ? "MAIL_SYSTEM"_key
                                               : "CHATVIEW_WORLD_CHAT"_key,
              line.name, line.isTyped() ? line.rebuildChatString() : plainText(wordsOf(line)));
}

struct Listener : Owner
{
    Listener()
    {
        on<ChatLineCame>(showOnDisplay);
        on<AllianceLeft>([](const AllianceLeft&) {
            session().user.get<ChatPart>()[ChatChannel::Alliance] = {};
            forgetMsgs("USE_ALLIANCE"_key);
        });
    }
};
const InEverySession<Listener> listener;

const DisplayHints unread({{"Panel_chatBoard",
                            [] { return Hint::number(session().user.get<ChatPart>().getTotalNoRead()); }}});

} // namespace
} // namespace chat
