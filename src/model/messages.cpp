#include "model/messages.hpp"

#include <unordered_map>

namespace {

// Filled before main() by every Handles of the program.
std::unordered_map<MsgCode, MessageHandler>& handlers()
{
    static std::unordered_map<MsgCode, MessageHandler> all;
    return all;
}

void apply(Session& session, const Content& content)
{
    const auto handler = handlers().find(content.code());
    if (handler == handlers().end())
        return;
    try {
        handler->second(session, content);
    } catch (const std::exception& error) {
        logError("the message ", nameOf(content.code()), " could not be applied: ", error.what());
    }
}

} // namespace

Handles::Handles(std::initializer_list<std::pair<MsgCode, MessageHandler>> own)
{
    for (const auto& [code, handler] : own)
        if (!handlers().emplace(code, handler).second)
            logError("two features handle the message ", nameOf(code));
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
