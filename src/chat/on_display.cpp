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

struct Shown
{
    ChatChannel channel;
    std::string_view title;
};
constexpr Shown SHOWN[] = {{ChatChannel::World, "CHATVIEW_WORLD_CHAT"_key},
                           {ChatChannel::System, "MAIL_SYSTEM"_key},
                           {ChatChannel::Alliance, "USE_ALLIANCE"_key}};

void showOnDisplay(const ChatLineCame& came)
{
    const auto& [channel, line] = came;
    const auto* const shown = std::ranges::find(SHOWN, channel, &Shown::channel);
    if (shown != std::end(SHOWN))
        popNewMsg(shown->title, line.name,
                  line.isTyped() ? line.rebuildChatString() : plainText(wordsOf(line)));
}

// What was said while the lord was away. After a lost link it repeats what is shown.
void showRecord()
{
    std::vector<std::pair<ChatChannel, const MsgData*>> newest;
    for (const auto& [channel, title] : SHOWN) {
        forgetMsgs(title);
        if (const auto& lines = session().user.get<ChatPart>()[channel].lines; !lines.empty())
            newest.emplace_back(channel, &lines.back());
    }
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
