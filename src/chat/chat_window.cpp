// The chat window: a tab for each channel, its lines, and where the player writes.
#include "chat/line_list.hpp"
#include "chat/lines.hpp"
#include "chat/trumpets.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/open/chat.hpp"
#include "game/open/mail.hpp"
#include "game/qq_identity.hpp"
#include "kit/countdown.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/map_geometry.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "model/alliance.hpp"
#include "model/cross_status.hpp"
#include "model/map.hpp"
#include "net/msg/chat.hpp"
#include "rules/chat.hpp"

namespace chat {
namespace {

using enum ChatChannel;

constexpr Millis FRIEND_REQUESTS_APART = 20s;

struct ChannelTab
{
    ChatChannel channel;
    std::string_view tab;
    std::string_view badge{};
    Request (*say)(std::string_view) = nullptr;
    std::string_view sendButton{};
};
// In the order of the channels and of the layout.
constexpr ChannelTab TABS[] = {{World, "chat_world", "world_notread", msg::worldChat, "Button_send"},
                               {Alliance, "chat_union", "union_notread", msg::famliyChat, "Button_send_unit"},
                               {Trumpet, "chat_trumpet"},
                               {Camp, "chat_camp", "camp_notread", msg::Camp_Chat_Info, "Button_send"},
                               {Cross, "chat_Cross", "Cross_notread", msg::Cross_Chat_Info, "Button_send"},
                               {System, "chat_System", "system_notread"}};

ChatRing& ringOf(ChatChannel channel)
{
    return session().user.get<ChatPart>()[channel];
}

// Who types a place doesn't say on which map. At the war it is one there, unless that map has no such place.
MapKind mapMeantBy(Tile place)
{
    const bool atWar = gameMapKind() == MapKind::Cross && isPointLegal(gameMap().grid, place);
    return atWar ? MapKind::Cross : MapKind::Home;
}

// A line that names a place leads to its speaker or there.
class ChooseView : public Screen
{
public:
    ChooseView(Tile place, const std::function<void()>& showSpeaker)
        : Screen("chatChoose", {.popIn = "Panel_Choose"})
    {
        setText("Text_point", coordinatesText(place));
        setShown("Button_info", bool(showSpeaker));
        onClick("Button_info", [this, showSpeaker] {
            close();
            showSpeaker();
        });
        onClick("Button_jump", [this, place] {
            close();
            jumpToPlace({place, mapMeantBy(place)});
        });
    }
};

enum class Offered
{
    AsUsual,
    AllTabs // also the trumpets', which players aren't shown
};

class weChatView : public Screen
{
public:
    explicit weChatView(Offered offered = Offered::AsUsual)
        : Screen("chatView", {.popIn = "bg_frame"}), input_(the<TextInput>("Input_line")),
          trumpets_(showPage<TrumpetBar>("bg_input_cross"))
    {
        const bool all = offered == Offered::AllTabs;
        setShown("chat_trumpet", all);
        for (const char* const tab : {"chat_camp", "chat_Cross"})
            setShown(tab, all || session().user.get<CrossStatusPart>().isAway());
        the<Tabs>("Panel_tabs").onChoose([this](int index) { setChannel(TABS[index]); });

        input_.setLimit(LONGEST_LINE);
        const std::string words = tr("CHATVIEW_LIMIT", ""); // in the letters of the player's language
        input_.setPlaceholder(tr("CHATVIEW_LIMIT", mostLike(words, words.size(), LONGEST_LINE)));
        input_.onReturn([this] { sendAndGoOn(); });
        for (const char* const button : {"Button_send", "Button_send_unit"})
            onClick(button, [this] { say(); });

        on<ChatLineCame>([this](const ChatLineCame& came) { hear(came); });
        on<AllianceLeft>([this](const AllianceLeft&) {
            if (current_->channel == Alliance)
                setChannel(TABS[0]);
        });
        setChannel(TABS[0]);
        keepFresh([this] { showBadges(); });
    }

private:
    void onExit() override
    {
        readChannel(session(), std::nullopt);
        Screen::onExit();
    }

    // --- Channels ---

    void setChannel(const ChannelTab& tab)
    {
        if (tab.channel == Alliance && !hasAlliance())
            showTips(tr("ALLIANCE_NOT_ADD_YOU"));
        else if (current_ != &tab) {
            if (current_)
                drafts_[current_->channel] = input_.text();
            current_ = &tab;
            input_.setText(drafts_[tab.channel]);
            showChannel();
        }
        the<Tabs>("Panel_tabs").choose(int(current_->channel));
    }

    void showChannel()
    {
        const ChatChannel channel = current_->channel;
        if (!current_->say)
            input_.end();
        setShown("bg_input", current_->say != nullptr);
        setShown("bg_input_cross", channel == Trumpet);
        setShown("Text_readOnly", channel == System);
        for (const std::string_view button : {"Button_send", "Button_send_unit"})
            setShown(button, button == current_->sendButton);
        if (channel == Trumpet)
            trumpets_.flushPackageTrumpet();
        LineList::OnTap tapped;
        if (channel == World || channel == Alliance)
            tapped = [this](const MsgData& line) { follow(line); };
        showPage<LineList>("bg_right", channel, std::move(tapped));
        showCoolDown();
        readChannel(session(), channel);
    }

    void showBadges()
    {
        for (const ChannelTab& tab : TABS) {
            if (tab.badge.empty())
                continue;
            const int unread = ringOf(tab.channel).unread;
            setShown(tab.badge, unread > 0);
            Form(the(tab.badge)).setText("Text_unread", concat(tr("FORTLAYER_NEWADDDESC26"), unread));
        }
    }

    // --- Writing ---

    // At a keyboard one line follows the other.
    void sendAndGoOn()
    {
        widget(current_->sendButton).click();
        input_.begin();
    }

    // The words stay until they come back as a line: whatever fails, nothing has to be typed again. Who
    // writes the next line meanwhile writes it in their place.
    void say()
    {
        const std::string text = input_.text();
        if (trim(text).empty())
            return showTips(tr("MAIL_CONENT_NOT_SEND"));
        if (text.size() > LONGEST_LINE)
            return showTips(tr("MAIL_CONENT_SEND", mostLike(text, text.size(), LONGEST_LINE)));
        said_[current_->channel] = text;
        input_.propose(text);
        // What has failed is there to be mended, not to be replaced.
        send(current_->say(text).answerNames("uid", session().user.lord.uid),
             {.ended = [this, text](Outcome outcome) {
                 if (outcome != Outcome::Answered && input_.text() == text)
                     input_.setText(text);
             }});
    }

    void hear(const ChatLineCame& came)
    {
        if (came.channel == Trumpet && current_->channel == Trumpet)
            trumpets_.flushPackageTrumpet();
        if (!isMySelf(came.line) || !came.line.isTyped())
            return;
        const std::string said = std::exchange(said_[came.channel], "");
        if (came.channel != current_->channel && drafts_[came.channel] == said)
            drafts_[came.channel].clear();
        else if (input_.text() == said)
            input_.setText("");
        showCoolDown();
    }

    void showCoolDown()
    {
        const EndTime end = ringOf(current_->channel).coolDown;
        const bool ready = end.over(session().device.clock);
        setActive("Button_send", ready);
        auto& label = the<Text>("Text_countdown");
        if (ready) {
            stopCountDown(label);
            return label.setText(tr("USE_SEND"));
        }
        ::countDown(label, {.end = end,
                            .then = [this] { showCoolDown(); },
                            .format =
                                [](Millis left) {
                                    return concat(std::chrono::ceil<std::chrono::seconds>(left).count());
                                }});
    }

    // --- A tap on a line. What follows holds a copy, for the line may leave its ring meanwhile ---

    void follow(const MsgData& line)
    {
        if (line.share)
            return confirm(tr("LAYER_SHARESELECT_TIPS_P6"),
                           [this, share = *line.share] { jumpToShareInfos(share); });
        const std::optional<Tile> place = placeIn(line);
        std::function<void()> showSpeaker;
        if (line.isTyped() && !isMySelf(line) && line.uid != PlayerId())
            showSpeaker = [this, line] { popupInfoView(line); };
        if (place && line.isTyped())
            openChild<ChooseView>(*place, showSpeaker);
        else if (place)
            jumpToPlace({*place, MapKind::Home});
        else if (showSpeaker)
            showSpeaker();
    }

    void jumpToShareInfos(const Share& share)
    {
        shareJump(share);
        if (!std::holds_alternative<SharedReport>(share))
            close();
    }

    void popupInfoView(const MsgData& line)
    {
        auto& card = openChild<LordCard>(
            LordFacts{line.uid, line.name, line.fightNum, line.familyName, line.degree, line.faceIcon});
        card.bringUpToDate();
        if (!line.openId.empty() && isQQEdition())
            card.offerFriendship(
                [this, &card, openId = line.openId] { popupQQMakeFriendView(card, openId); });
    }

    void popupQQMakeFriendView(Screen& card, std::string_view openId)
    {
        const Device& device = session().device;
        if (!checkQQIdentity())
            return;
        if (!nextFriendRequest_.over(device.clock))
            return showTips(tr("CHAT_FRIEND_TOO_FAST"));
        nextFriendRequest_ = EndTime(device.clock, FRIEND_REQUESTS_APART);
        device.bridge.request(
            native::onRequestQGMakeFriend,
            JsonWriter().member("fopenid", openId).member("flabel", "").member("addmessage", ""));
        card.close();
    }

    TextInput& input_;
    TrumpetBar& trumpets_;
    const ChannelTab* current_ = nullptr;
    std::map<ChatChannel, std::string> said_;   // what is under way
    std::map<ChatChannel, std::string> drafts_; // of the other channels
    EndTime nextFriendRequest_;
};

const Provides window(showWeChat, [] { openOnce<weChatView>(); });
const GalleryEntry everyTab("Chat with trumpets", [] { open<weChatView>(Offered::AllTabs); });

} // namespace
} // namespace chat
