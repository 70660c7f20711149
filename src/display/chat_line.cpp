#include "display/chat_line.hpp"

#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/open/chat.hpp"

#include <utility>

namespace {

struct ChatLinesChanged
{};

struct ChatLine
{
    std::string channel;
    std::string words;
};

struct ChatLines
{
    ChatLine newest;
    ChatLine former;
};

class ChatBoard : public DisplayPart
{
public:
    explicit ChatBoard(Display& display) : DisplayPart(display)
    {
        Display::onTap(the("Panel_chatBoard"), [] { showWeChat(); });
        on<ChatLinesChanged>([this](const ChatLinesChanged&) { show(); });
        show();
    }

private:
    void show()
    {
        const ChatLines& lines = session().part<ChatLines>();
        setText("Text_chat", lines.newest.words.empty() ? tr("CHATVIEW_CHAT") : lines.newest.words);
        setText("Text_chat_0", lines.former.words);
        setShown("Text_chat_0", !lines.former.words.empty());
    }
};
const OnDisplay<ChatBoard> chatBoard(EVERYWHERE);

} // namespace

void popNewMsg(std::string_view channel, std::string_view sender, std::string_view text)
{
    ChatLines& lines = session().part<ChatLines>();
    const std::string name(sender.empty() ? tr("MAIL_SYSTEM") : sender);
    lines.former =
        std::exchange(lines.newest, {std::string(channel),
                                     concat('[', tr(channel), "] ", tr("LABEL_AND_VALUE", name, text))});
    session().signals.raise(ChatLinesChanged{});
}

void forgetMsgs(std::string_view channel)
{
    ChatLines& lines = session().part<ChatLines>();
    if (lines.former.channel == channel)
        lines.former = {};
    if (lines.newest.channel == channel)
        lines.newest = std::exchange(lines.former, {});
    session().signals.raise(ChatLinesChanged{});
}
