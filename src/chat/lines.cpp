#include "chat/lines.hpp"

#include "chat/translation.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "game/notice_text.hpp"
#include "game/share_text.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"

namespace chat {
namespace {

constexpr NoticeId RALLY_CALLED{1002}, RALLY_FEARED{1003};
constexpr float WIDEST_WORDS = 420;

bool isShare(const MsgData& line)
{
    return isShareKind(line.noticeId.number());
}

bool isRallyCall(const MsgData& line)
{
    return line.noticeId == RALLY_CALLED || line.noticeId == RALLY_FEARED;
}

bool isHeralds(const MsgData& line)
{
    return !line.isTyped() && !isShare(line) && (!isRallyCall(line) || line.name.empty());
}

bool isBright(Colour colour)
{
    return 3 * colour.r + 6 * colour.g + colour.b > 10 * 140;
}

// The words of who has a title come in a colour of the server's, and on a ground that it can be read on.
bool isOnDark(const MsgData& line)
{
    return line.isTyped() ? line.title && isBright(line.title->contentColor) : !isShare(line);
}

std::vector<MarkupRun> withLink(std::vector<MarkupRun> words, const MsgData& line)
{
    return parsePosition(std::move(words),
                         textLook(isOnDark(line) ? "text light-green" : "text good").colour);
}

std::string tagOf(const MsgData& line)
{
    const std::string server = line.camp.empty() ? "" : line.camp + " ";
    if (!line.degree || line.familyName.empty())
        return line.trumpet != 0 ? concat(server, '[', tr("USE_ROAM"), ']') : server;
    return concat(server, '[', line.familyName, "] ", alliancedegree(*line.degree));
}

// A rank and an alliance take what the name leaves them.
void fitTag(const Form& row)
{
    constexpr float ROOM = 430, GAP = 6, LEAST = 60;
    row.the<Panel>("Panel_speaker").arrange(); // the flag is as large as its picture before
    float left = ROOM;
    for (const char* const other : {"Image_fall", "Image_flag", "Text_name", "Text_honour"})
        if (const Node& node = row.the<Node>(other); node.visible())
            left -= node.size().width + GAP;
    row.the<Text>("Text_tag").setWidest(std::max(LEAST, left));
}

void showSpeaker(const Form& row, const MsgData& line)
{
    showFace(row, line.faceIcon);
    if (isHeralds(line))
        row.setPicture("Image_face", "icon/horn");
    row.setShown("Image_fall", line.fall);
    showFlag(row, "Image_flag", line.degree && !line.familyName.empty() ? line.familyFlag : FlagId());
    const std::string tag = tagOf(line);
    row.setShown("Text_tag", !tag.empty());
    row.setText("Text_tag", tag);
    row.setText("Text_name", line.name.empty() ? tr("MAIL_SYSTEM") : line.name);
    row.the<Text>("Text_name").setColourName(isHeralds(line) ? "bad" : isMySelf(line) ? "teal" : "ink");
    row.setShown("Text_honour", line.title.has_value());
    if (line.title) {
        row.setText("Text_honour", concat('[', line.title->titleName, ']'));
        const Colour colour = line.title->titleColor; // this ground is always light
        row.the<Text>("Text_honour").setColour(isBright(colour) ? colour * Colour::hex(0x707070) : colour);
    }
    fitTag(row);
}

std::string_view bubbleOf(const MsgData& line)
{
    if (isOnDark(line))
        return "board";
    if (line.share)
        return "row-gold";
    return isMySelf(line) ? "say-own" : "say";
}

} // namespace

std::vector<MarkupRun> wordsOf(const MsgData& line, bool leads)
{
    if (line.isTyped()) {
        const std::string text = line.showTranslate ? *line.contentTranslate : line.rebuildChatString();
        const std::vector<MarkupRun> words{
            plainRun(text, line.title ? line.title->contentColor : textLook("text").colour)};
        return leads ? withLink(words, line) : words;
    }
    std::vector<MarkupRun> words;
    if (line.share)
        words = formatShareRichTextString(*line.share);
    else if (!isShare(line))
        words = getNoticeWithCfg(line.noticeId, line.content);
    if (words.empty())
        return {
            plainRun(tr("CHAT_CANT_BE_SHOWN"), textLook(isOnDark(line) ? "text mist" : "text faint").colour)};
    return leads && isRallyCall(line) ? withLink(std::move(words), line) : words;
}

std::optional<Tile> placeIn(const MsgData& line)
{
    for (const MarkupRun& run : wordsOf(line))
        if (run.place)
            return run.place;
    return std::nullopt;
}

bool isMySelf(const MsgData& line)
{
    return line.uid == session().user.lord.uid && !isHeralds(line);
}

void showLine(Node& row, const MsgData& line, bool leads)
{
    const Form form(row);
    showSpeaker(form, line);
    showAge(form, line);
    auto& words = form.the<RichText>("Text_content");
    words.setWrapWidth(0);
    words.show(richRuns(wordsOf(line, leads)));
    if (words.size().width > WIDEST_WORDS)
        words.setWrapWidth(WIDEST_WORDS);
    form.the("Panel_bubble").setLook(bubbleOf(line));
    form.setShown("Image_go", leads && (line.share || (isRallyCall(line) && placeIn(line))));
    form.setShown("Button_translate", !isMySelf(line) && offersTranslation(line));
}

void showAge(const Form& row, const MsgData& line)
{
    row.setText("Text_time", timeAgo(session().serverClock.now() - line.date));
}

} // namespace chat
