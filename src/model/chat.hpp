// The newest lines of each channel, and how many of them the player hasn't read.
#pragma once

#include "data/config/notices.hpp"
#include "data/end_time.hpp"
#include "data/share.hpp"
#include "engine/base/colour.hpp"

#include <array>
#include <deque>

class Session;

enum class ChatChannel
{
    World,
    Alliance,
    Trumpet,
    Camp,
    Cross,
    System
};

// What others have written is cut to a line's length, and holds no line breaks.
struct MsgData
{
    [[nodiscard]] bool isTyped() const { return noticeId == NoticeId(); }
    // The line as its author typed it.
    [[nodiscard]] std::string rebuildChatString() const;
    [[nodiscard]] std::string transUid() const;

    std::int64_t serial = 0; // of this session: the later it came, the higher
    PlayerId uid;
    std::string name; // empty where the system speaks
    Millis date{0};
    std::vector<std::string> content; // its pieces, or the values of its notice
    NoticeId noticeId;                // none where a player typed it
    std::optional<Share> share;       // if it is of the kind that `noticeId` says

    std::string familyName;
    std::optional<int> degree;
    FlagId familyFlag;
    std::optional<std::int64_t> fightNum;
    std::string camp; // the speaker's server
    std::string openId;
    HeroId faceIcon;
    int trumpet = 0;   // its kind, on that channel
    bool fall = false; // the speaker's city

    struct Title
    {
        std::string titleName;
        Colour titleColor;
        Colour contentColor;
    };
    std::optional<Title> title;

    std::optional<std::string> contentTranslate;
    bool showTranslate = false;
};

struct ChatRing
{
    std::deque<MsgData> lines; // the oldest first
    int unread = 0;            // trumpets don't count
    EndTime coolDown;          // since the player's own last line
};

struct ChatPart
{
    [[nodiscard]] ChatRing& operator[](ChatChannel channel) { return rings[std::size_t(channel)]; }
    [[nodiscard]] MsgData* find(std::int64_t serial);
    [[nodiscard]] int getTotalNoRead() const;

    std::array<ChatRing, 6> rings;
    std::int64_t lastSerial = 0;
    std::optional<ChatChannel> reading; // what comes there is read at once
};

// The player looks at that channel from now on, or at none. It is read up to now, as is the one before.
void readChannel(Session& session, std::optional<ChatChannel> channel);

// Camp and cross-server chat end with the war: what was unread there couldn't be read any more.
void forgetWarChat(Session& session);

// Raised for each new line, but not for those of a record.
struct ChatLineCame
{
    ChatChannel channel;
    const MsgData& line;
};
