#include "chat/line_list.hpp"

#include "chat/lines.hpp"
#include "chat/translation.hpp"
#include "data/texts.hpp"

namespace chat {
namespace {

constexpr Seconds AGES_EVERY = 5s;

ChatPart& chatPart()
{
    return session().user.get<ChatPart>();
}

} // namespace

LineList::LineList(ChatChannel channel, OnTap tapped)
    : Screen("chatLines"), channel_(channel), tapped_(std::move(tapped)), list_(the<ListView>("List_lines"))
{
    if (channel == ChatChannel::System)
        setText("Text_nothing", tr("CHAT_NO_NEWS"));
    keepFresh([this] { catchUp(); });
    every(AGES_EVERY, [this] { showAges(); });
}

void LineList::onEnter()
{
    Screen::onEnter();
    list_.scrollToEnd();
}

void LineList::catchUp()
{
    const std::deque<MsgData>& lines = chatPart()[channel_].lines;
    setShown("Panel_nothing", lines.empty());
    const std::int64_t shown = rows_.empty() ? 0 : rows_.back().serial;
    if (shown == (lines.empty() ? 0 : lines.back().serial))
        return;
    // Who reads further up at home keeps the same lines in sight.
    const bool follows =
        list_.atEnd() || !(channel_ == ChatChannel::World || channel_ == ChatChannel::Alliance ||
                           channel_ == ChatChannel::System);
    const float offset = list_.offset().y;
    const float dropped = dropRowsBefore(lines.empty() ? shown + 1 : lines.front().serial);
    for (const MsgData& line : lines)
        if (line.serial > shown)
            addRow(line);
    if (follows)
        list_.scrollToEnd();
    else if (dropped > 0)
        list_.scrollTo({0, offset - dropped});
}

// Tells how much shorter the list has become.
float LineList::dropRowsBefore(std::int64_t serial)
{
    float height = 0;
    for (; !rows_.empty() && rows_.front().serial < serial; rows_.pop_front()) {
        height += rows_.front().node->size().height + list_.content().flow().gap.y;
        rows_.front().node->remove();
    }
    return height;
}

void LineList::addRow(const MsgData& line)
{
    NodePtr made = copyOf(the<Node>(isMySelf(line) ? "Button_ownItem" : "Button_otherItem"));
    made->setName("Button_item");
    showLine(*made, line, bool(tapped_));
    Node& row = list_.insert(std::move(made));
    rows_.push_back({line.serial, &row});

    const auto withLine = [serial = line.serial](auto call) {
        return [serial, call] {
            if (MsgData* const found = chatPart().find(serial))
                call(*found);
        };
    };
    if (tapped_)
        dynamic_cast<Widget&>(row).onClick(withLine(tapped_));
    Form(row).onClick("Button_translate", withLine([this](MsgData& foreign) {
                          translate(*this, foreign, [this](const MsgData& turned) { showAgain(turned); });
                      }));
}

void LineList::showAgain(const MsgData& line)
{
    const bool wasAtEnd = list_.atEnd();
    if (const auto row = std::ranges::find(rows_, line.serial, &Row::serial); row != rows_.end())
        showLine(*row->node, line, bool(tapped_));
    if (wasAtEnd)
        list_.scrollToEnd();
}

void LineList::showAges()
{
    for (const Row& row : rows_)
        if (const MsgData* const line = chatPart().find(row.serial))
            showAge(Form(*row.node), *line);
}

} // namespace chat
