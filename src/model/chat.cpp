#include "model/chat.hpp"

#include "data/settings_keys.hpp"
#include "model/session.hpp"
#include "net/msg/chat.hpp"
#include "rules/chat.hpp"

namespace {

using enum ChatChannel;

constexpr std::size_t LONGEST_NAME = 32, MOST_PIECES = 8;

struct Rules
{
    const Setting<std::string_view>* readTime;
    bool coolsDown;
};
// In the order of the channels.
constexpr Rules RULES[] = {{&keys::WorldChatTipsTimes, true},
                           {&keys::AllianceChatTipsTimes, false},
                           {nullptr, false},
                           {&keys::CampChatTipsTimes, true},
                           {&keys::CrossChatTipsTimes, true},
                           {&keys::SystemChatTipsTimes, false}};

const Rules& rulesOf(ChatChannel channel)
{
    return RULES[std::size_t(channel)];
}

// --- Reading a line ---

std::string oneLine(const Json& value, std::size_t characters)
{
    std::u32string text = fromUtf8(value.toText()).substr(0, characters);
    std::ranges::replace_if(
        text, [](char32_t c) { return c < U' ' || c == U'\u0085' || c == U'\u2028' || c == U'\u2029'; },
        U' ');
    return toUtf8(text);
}

std::vector<std::string> piecesOf(const Json& content)
{
    if (!content.isArray())
        return {oneLine(content, LONGEST_LINE)};
    std::vector<std::string> pieces;
    for (std::size_t i = 0; i < std::min(content.size(), MOST_PIECES); ++i)
        pieces.push_back(oneLine(content.at(i), LONGEST_LINE));
    return pieces;
}

std::optional<Colour> colourOf(const Json& value)
{
    const std::string digits = value.toText();
    std::uint32_t rgb = 0;
    const char* const end = digits.data() + digits.size();
    if (digits.size() != 6 || std::from_chars(digits.data(), end, rgb, 16).ptr != end)
        return std::nullopt;
    return Colour::hex(rgb);
}

std::optional<MsgData::Title> titleOf(const Json& entry)
{
    const std::string name = oneLine(entry["titleName"], LONGEST_NAME);
    const std::optional<Colour> own = colourOf(entry["titleColor"]), words = colourOf(entry["contentColor"]);
    return !name.empty() && own && words ? std::optional(MsgData::Title{name, *own, *words}) : std::nullopt;
}

MsgData readLine(const Json& entry)
{
    MsgData line;
    line.name = oneLine(entry["name"], LONGEST_NAME);
    line.familyName = oneLine(entry["familyName"], LONGEST_NAME);
    line.camp = oneLine(entry["camp"], LONGEST_NAME);
    line.degree = numberIn<int>(entry["degree"]);
    line.fightNum = numberIn<std::int64_t>(entry["fightNum"]);
    line.title = titleOf(entry);
    take(entry["noticeId"], line.noticeId);
    take(entry["familyFlag"], line.familyFlag);
    take(entry["openId"], line.openId);
    take(entry["faceIcon"], line.faceIcon);
    take(entry["fall"], line.fall);
    if (!isShareKind(line.noticeId.number()))
        line.content = piecesOf(entry["content"]);
    else if (auto share = readShare(entry["content"]); share && kindOf(*share) == line.noticeId.number())
        line.share = std::move(share);
    return line;
}

MsgData readTrumpet(const Json& entry)
{
    MsgData line;
    line.name = oneLine(entry["nm"], LONGEST_NAME);
    line.familyName = oneLine(entry["fsn"], LONGEST_NAME);
    line.camp = oneLine(entry["sn"], LONGEST_NAME);
    line.degree = numberIn<int>(entry["deg"]);
    line.content = {oneLine(entry["ct"], LONGEST_LINE)};
    line.trumpet = int(entry["tp"].toInt() % 10);
    return line;
}

// The server's own words may bring colours, as in "<txt0019,ff0000>words&". The chat has others.
std::string withoutColours(std::string_view text)
{
    std::string words;
    bool coloured = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::size_t end = text[i] == '<' ? text.find('>', i) : std::string_view::npos;
        if (end != std::string_view::npos) {
            coloured = true;
            i = end;
        } else if (text[i] == '&' && coloured) {
            coloured = false;
        } else {
            words += text[i];
        }
    }
    return words;
}

// --- The rings ---

const MsgData& append(ChatPart& chat, ChatChannel channel, const Json& entry)
{
    std::deque<MsgData>& lines = chat[channel].lines;
    if (lines.size() >= LINES_KEPT)
        lines.pop_front();
    MsgData& line = lines.emplace_back(channel == Trumpet ? readTrumpet(entry) : readLine(entry));
    if (channel == System && line.isTyped())
        std::ranges::transform(line.content, line.content.begin(), withoutColours);
    line.serial = ++chat.lastSerial;
    line.uid = PlayerId(entry["uid"].toInt());
    line.date = Millis(entry["date"].toInt());
    return line;
}

ChatChannel sortedInto(ChatChannel channel, const Json& entry)
{
    return channel == World && entry.has("sys") ? System : channel;
}

bool counts(const ChatPart& chat, ChatChannel channel)
{
    return rulesOf(channel).readTime && chat.reading != channel;
}

template<ChatChannel SENT_TO>
void addLine(Session& session, const Content& entry)
{
    ChatPart& chat = session.user.get<ChatPart>();
    const ChatChannel channel = sortedInto(SENT_TO, entry);
    const MsgData& line = append(chat, channel, entry);
    if (counts(chat, channel))
        ++chat[channel].unread;
    if (rulesOf(channel).coolsDown && line.uid == session.user.lord.uid && line.isTyped())
        chat[channel].coolDown = EndTime(session.device.clock, CHAT_COOL_DOWN);
    session.signals.raise(ChatLineCame{channel, line});
}

// A record repeats what is known after a reconnect, so it takes the place of that.
void refill(Session& session, ChatChannel channel, const Json& list)
{
    if (!isList(list))
        return;
    ChatPart& chat = session.user.get<ChatPart>();
    ChatRing& ring = chat[channel];
    ring.lines.clear();
    for (const Json entry : list)
        if (sortedInto(channel == System ? World : channel, entry) == channel)
            append(chat, channel, entry);
    ring.unread = 0;
    if (!counts(chat, channel))
        return;
    const Millis read(parseInt(session.device.settings.get(*rulesOf(channel).readTime)).value_or(0));
    ring.unread = int(std::ranges::count_if(ring.lines, [read](const MsgData& l) { return l.date > read; }));
}

void flushChatMsg(Session& session, const Content& record)
{
    refill(session, Trumpet, record["broadList"]);
    refill(session, Alliance, record["familyList"]);
    refill(session, World, record["worldList"]);
    refill(session, System, record["worldList"]);
}

void addCrossRecord(Session& session, const Content& record)
{
    refill(session, Cross, record["worldList"]);
    refill(session, Camp, record["campList"]);
}

void askForCrossRecord(Session& session, const Content&)
{
    if (session.cross.state() == Connection::State::Connected)
        session.send(msg::Cross_Chat_Record());
}

const Handles chatLines({
    {MsgCode::GET_CHAT_RECORD, flushChatMsg},
    {MsgCode::CROSS_CHAT_RECORD, addCrossRecord},
    {MsgCode::MSG_CROSS_PLAYER_ENTRY, askForCrossRecord},
    {MsgCode::WORLD_CHAT_INFO, addLine<World>},
    {MsgCode::FAMLIY_CHAT_INFO, addLine<Alliance>},
    {MsgCode::CROSS_CHAT_TRUMPET, addLine<Trumpet>},
    {MsgCode::CAMOP_CHAT_INFO, addLine<Camp>},
    {MsgCode::CROSS_CHAT_INFO, addLine<Cross>},
});

} // namespace

std::string MsgData::rebuildChatString() const
{
    std::string text;
    for (const std::string& piece : content)
        text += piece;
    return text;
}

std::string MsgData::transUid() const
{
    return concat(uid.number(), date.count());
}

MsgData* ChatPart::find(std::int64_t serial)
{
    for (ChatRing& ring : rings)
        if (const auto line = std::ranges::find(ring.lines, serial, &MsgData::serial);
            line != ring.lines.end())
            return &*line;
    return nullptr;
}

int ChatPart::getTotalNoRead() const
{
    int total = 0;
    for (const ChatRing& ring : rings)
        total += ring.unread;
    return total;
}

void forgetWarChat(Session& session)
{
    ChatPart& chat = session.user.get<ChatPart>();
    chat[Camp] = chat[Cross] = {};
}

void readChannel(Session& session, std::optional<ChatChannel> channel)
{
    ChatPart& chat = session.user.get<ChatPart>();
    for (const std::optional<ChatChannel> read : {std::exchange(chat.reading, channel), channel}) {
        if (!read || !rulesOf(*read).readTime)
            continue;
        ChatRing& ring = chat[*read];
        ring.unread = 0;
        // The server's clock is only known roughly.
        const Millis newest = ring.lines.empty() ? Millis(0) : ring.lines.back().date;
        session.device.settings.set(*rulesOf(*read).readTime,
                                    concat(std::max(newest, session.serverClock.now()).count()));
    }
    session.changed();
}
