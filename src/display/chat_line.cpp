#include "display/chat_line.hpp"

#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/open/chat.hpp"

#include <utility>

namespace {

struct LineAdded
{};

struct ChatLines
{
    std::string newest;
    std::string former;
};

class ChatBoard : public DisplayPart
{
public:
    explicit ChatBoard(Display& display) : DisplayPart(display)
    {
        Display::onTap(the("Panel_chatBoard"), [] { showWeChat(); });
        on<LineAdded>([this](const LineAdded&) { show(); });
        show();
    }

private:
    void show()
    {
        const ChatLines& lines = session().part<ChatLines>();
        setText("Text_chat", lines.newest.empty() ? tr("CHATVIEW_CHAT") : lines.newest);
        setText("Text_chat_0", lines.former);
        setShown("Text_chat_0", !lines.former.empty());
    }
};
const OnDisplay<ChatBoard> chatBoard(EVERYWHERE);

} // namespace

void popNewMsg(std::string_view channel, std::string_view sender, std::string_view text)
{
    ChatLines& lines = session().part<ChatLines>();
    const std::string name(sender.empty() ? tr("MAIL_SYSTEM") : sender);
    lines.former =
        std::exchange(lines.newest, concat('[', tr(channel), "] ", tr("LABEL_AND_VALUE", name, text)));
    session().signals.raise(LineAdded{});
}
