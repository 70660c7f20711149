// The lines of one channel. A row is built once, when its line comes, and goes with it.
#pragma once

#include "kit/screen.hpp"
#include "model/chat.hpp"

namespace chat {

class LineList : public Screen
{
public:
    using OnTap = std::function<void(const MsgData&)>;
    // It begins at the newest line. Without a call-back its lines lead nowhere.
    LineList(ChatChannel channel, OnTap tapped);

protected:
    void onEnter() override;

private:
    struct Row
    {
        std::int64_t serial;
        Node* node;
    };

    void catchUp();
    [[nodiscard]] float dropRowsBefore(std::int64_t serial);
    void addRow(const MsgData& line);
    void showAgain(const MsgData& line);
    void showAges();

    const ChatChannel channel_;
    const OnTap tapped_;
    ListView& list_;
    std::deque<Row> rows_;
};

} // namespace chat
