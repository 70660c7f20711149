#include "game/refusals.hpp"

#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "kit/dialogs.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "net/msg/city.hpp"
#include "net/msg/world.hpp"

#include <map>

namespace {

struct Handler
{
    Alert way;
    bool (*handle)(const Refusal&);
};

std::map<std::string_view, Handler>& handlers()
{
    static std::map<std::string_view, Handler> all; // filled before main()
    return all;
}

// A text has numbered places or one for the first argument; what doesn't fit is shown without.
std::string words(std::string_view name, const std::vector<std::string>& arguments)
{
    if (!errorText(name))
        logWarning("there are no words for the refusal ", name);
    const std::string_view text = errorText(name).value_or(name);
    if (const auto fitted = fitAlertMsg(text, arguments))
        return *fitted;
    return arguments.empty() ? std::string(text) : formatText(text, {arguments.front()});
}

Refusal read(const Content& alert)
{
    Refusal refusal{.name = alert["alert"].toText(), .text = {}, .arguments = {}};
    for (const Json argument : alert["content"])
        refusal.arguments.push_back(argument.toText());
    refusal.text = words(refusal.name, refusal.arguments);
    return refusal;
}

void show(const Refusal& refusal, Alert way)
{
    if (way == Alert::Dialog)
        showTipsMessageDialog(refusal.text);
    else
        showTips(refusal.text, way == Alert::WhiteTip ? Tip::White : Tip::Red);
}

class Refusals : public Owner
{
public:
    Refusals()
    {
        on<ServerRefused>([](const ServerRefused& event) {
            const Refusal refusal = read(event.alert);
            const std::int64_t type = event.alert["alertType"].toInt();
            const Alert way = refusal.name == "TROOP_FULL" ? Alert::Dialog : Alert(type);
            if (way < Alert::Dialog || way > Alert::WhiteTip)
                return logInfo("the refusal ", refusal.name, " is of a kind that isn't shown: ", type);
            const auto handler = handlers().find(refusal.name);
            if (handler == handlers().end() || handler->second.way != way || !handler->second.handle(refusal))
                show(refusal, way);
        });
    }
};
const InEverySession<Refusals> refusals;

// --- Those with a way past them that needs no screen ---

const OnRefusal lowLevel(Alert::RedTip, {"CHAT_LEVEL_NOT_ENOUGH", "SET_JOINPAK_LEVEL_NOT_ENOUGH"},
                         [](const Refusal& refusal) {
                             showTips(refusal.text);
                             return true;
                         });

template<Request (*REQUEST)()>
bool offer(const Refusal& refusal)
{
    confirm(refusal.text, [] { session().send(REQUEST()); });
    return true;
}
// The server suggests land of the home world only.
const OnRefusal tooMuchLand(Alert::Dialog, {"LAND_THAN_MAX"}, [](const Refusal& refusal) {
    if (!session().crossMapShown)
        return offer<msg::randlandInfo>(refusal);
    showTips(tr("CROSS_LAND_FULL"), Tip::Red);
    return true;
});
const OnRefusal shielded(Alert::Dialog, {"PROTECTED_IN_PVP"}, offer<msg::cancalprotectstate>);

} // namespace

OnRefusal::OnRefusal(Alert way, std::initializer_list<std::string_view> names, bool (*handle)(const Refusal&))
{
    for (const std::string_view name : names)
        if (!handlers().emplace(name, Handler{way, handle}).second)
            declaredTwice(concat("the handler of the refusal ", name));
}
