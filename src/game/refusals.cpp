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

enum AlertType
{
    DIALOG = 1,
    RED_TIP = 2,
    WHITE_TIP = 3
};

std::map<std::string_view, bool (*)(const Refusal&)>& handlers()
{
    static std::map<std::string_view, bool (*)(const Refusal&)> all; // filled before main()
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

void show(const Refusal& refusal, std::int64_t type)
{
    if (type == DIALOG)
        showTipsMessageDialog(refusal.text);
    else
        showTips(refusal.text, type == WHITE_TIP ? Tip::White : Tip::Red);
}

class Refusals : public Owner
{
public:
    Refusals()
    {
        on<ServerRefused>([](const ServerRefused& event) {
            const Refusal refusal = read(event.alert);
            const std::int64_t type =
                refusal.name == "TROOP_FULL" ? std::int64_t(DIALOG) : event.alert["alertType"].toInt();
            if (type < DIALOG || type > WHITE_TIP)
                return logInfo("the refusal ", refusal.name, " is of a kind that isn't shown: ", type);
            const auto handler = handlers().find(refusal.name);
            if (handler == handlers().end() || !handler->second(refusal))
                show(refusal, type);
        });
    }
};
const InEverySession<Refusals> refusals;

// --- Those with a way past them that needs no screen ---

const OnRefusal lowLevel({"CHAT_LEVEL_NOT_ENOUGH", "SET_JOINPAK_LEVEL_NOT_ENOUGH"},
                         [](const Refusal& refusal) {
                             showTips(refusal.text);
                             return true;
                         });

template<Request (*REQUEST)()>
bool offer(const Refusal& refusal)
{
    showMessageDialog(refusal.text, [](Choice choice) {
        if (choice == Choice::Ok)
            session().send(REQUEST());
    });
    return true;
}
const OnRefusal tooMuchLand({"LAND_THAN_MAX"}, offer<msg::randlandInfo>);
const OnRefusal shielded({"PROTECTED_IN_PVP"}, offer<msg::cancalprotectstate>);

} // namespace

OnRefusal::OnRefusal(std::initializer_list<std::string_view> names, bool (*handle)(const Refusal&))
{
    for (const std::string_view name : names)
        if (!handlers().emplace(name, handle).second)
            declaredTwice(concat("the handler of the refusal ", name));
}
