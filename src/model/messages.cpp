#include "model/messages.hpp"

#include <algorithm>

namespace {

// Filled before main() by every Handles of the program.
std::unordered_map<MsgCode, std::vector<MessageHandler>>& handlers()
{
    static std::unordered_map<MsgCode, std::vector<MessageHandler>> all;
    return all;
}

void apply(Session& session, const Content& content)
{
    const auto found = handlers().find(content.code());
    if (found == handlers().end())
        return;
    for (const MessageHandler handle : found->second)
        guarded(concat("taking in ", nameOf(content.code())), [&] { handle(session, content); });
}

} // namespace

Handles::Handles(std::initializer_list<std::pair<MsgCode, MessageHandler>> own)
{
    for (const auto& [code, handler] : own) {
        std::vector<MessageHandler>& known = handlers()[code];
        if (std::ranges::count(known, handler) > 0) // it would take the message in twice
            declaredTwice(concat("a handler of the message ", nameOf(code)));
        known.push_back(handler);
    }
}

Scoped Messages::on(MsgCode code, std::function<void(const Content&)> listener)
{
    return listeners_[code].add(std::move(listener));
}

void Messages::receive(Session& session, const Content& content)
{
    apply(session, content);
    const auto audience = listeners_.find(content.code());
    if (audience != listeners_.end())
        audience->second.call(content);
}
