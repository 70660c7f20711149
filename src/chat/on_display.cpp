// What the display tells of the chat: the newest lines at home, and how many are unread.
#include "chat/lines.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/chat_line.hpp"
#include "kit/owner.hpp"
#include "model/alliance.hpp"
#include "net/codes.hpp"

#include <algorithm>
#include <utility>
#include <vector>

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

// What was said while the lord was away.
void showRecord()
{
    std::vector<std::pair<ChatChannel, const MsgData*>> newest;
    for (const ChatChannel channel : {ChatChannel::World, ChatChannel::System, ChatChannel::Alliance})
        if (const auto& lines = session().user.get<ChatPart>()[channel].lines; !lines.empty())
            newest.emplace_back(channel, &lines.back());
    std::ranges::sort(newest, {}, [](const auto& came) { return came.second->date; });
    for (const auto& [channel, line] : newest)
        showOnDisplay({channel, *line});
}

struct Listener : Owner
{
    Listener()
    {
        on<ChatLineCame>(showOnDisplay);
        on(MsgCode::GET_CHAT_RECORD, [](const Content&) { showRecord(); });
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
