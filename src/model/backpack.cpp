// The lord's bag. It comes whole at sign-in, then stack by stack.
#include "data/player/items.hpp"
#include "model/events.hpp"
#include "model/session.hpp"

namespace {

constexpr int DUG_UP = 48; // what has filled the bag, as the server numbers it
constexpr int HANDED_OVER = 220;

void store(Session& session, const Json& record)
{
    const EtcItemData stack(record);
    if (stack.uid && stack.defid)
        session.user.get<ItemsPart>().pkg[stack.uid] = stack;
}

void initUserBackPack(Session& session, const Content& c)
{
    for (const Json record : c["list"])
        store(session, record);
}

void userBackPackChange(Session& session, const Content& c)
{
    const auto& bag = session.user.get<ItemsPart>().pkg;
    const StackId uid(c["iteminfo"]["uid"].toInt());
    const auto countNow = [&] { return bag.contains(uid) ? bag.at(uid).count : 0; };
    const std::int64_t before = countNow();
    store(session, c["iteminfo"]);

    const std::int64_t gain = countNow() - before;
    const std::int64_t cause = c["processValue"].toInt();
    if (gain <= 0 || !(cause == HANDED_OVER || (cause == DUG_UP && !session.crossMapShown)))
        return;
    if (const ItemRow* const item = session.config.find(bag.at(uid).defid))
        session.signals.raise(ShortNews{concat(item->name, " x ", gain)});
}

void userBackPackRemove(Session& session, const Content& c)
{
    session.user.get<ItemsPart>().pkg.erase(StackId(c["uid"].toInt()));
}

// The list that follows doesn't name what was used up meanwhile.
void forgetOnReconnect(Session& session, const Content& c)
{
    if (c["v"].toInt(-1) == 0)
        session.user.get<ItemsPart>().pkg.clear();
}

const Handles backpack({
    {MsgCode::ROLE_BACKPACK_ITEM, initUserBackPack},
    {MsgCode::ROLE_BACKPACK_ITEM_ADD, userBackPackChange},
    {MsgCode::ROLE_BACKPACK_ITEM_CHANGE, userBackPackChange},
    {MsgCode::ROLE_BACKPACK_ITEM_REMOVE, userBackPackRemove},
    {MsgCode::AUTH_SIGN_RELOGIN, forgetOnReconnect},
});

} // namespace
