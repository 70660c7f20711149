// The lord's bag, and the finds of archaeology. Both come whole at sign-in, then stack by stack.
#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "model/events.hpp"
#include "model/ocean.hpp"
#include "model/reconnect.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "net/process.hpp"

namespace {

using Stacks = std::map<StackId, EtcItemData>;

ItemsPart& itemsOf(Session& session)
{
    return session.user.get<ItemsPart>();
}

// How many more there are. What was worn counts as new.
std::int64_t store(Stacks& stacks, const Json& record)
{
    const EtcItemData stack(record);
    if (!stack.uid || !stack.defid)
        return 0;
    const EtcItemData before = std::exchange(stacks[stack.uid], stack);
    return stack.count - (before.isWorn() ? 0 : before.count);
}

void tellGain(Session& session, const Content& c, std::int64_t gain)
{
    const ItemRow* const item = session.config.find(ItemId(c["iteminfo"]["defId"].toInt()));
    if (!item || gain <= 0)
        return;
    const std::string words = concat(item->name, " x ", numberText(gain));
    session.signals.raise(
        ShortNews{causeOf(c) == Process::HandedOver ? tr("BACKPACK_OBTAINED", words) : words});
}

bool isFindAtHome(const Session& session, const Content& c)
{
    return causeOf(c) == Process::DugUp && !session.crossMapShown && !session.user.get<OceanManger>().ncId;
}

void initUserBackPack(Session& session, const Content& c)
{
    for (const Json record : c["list"])
        store(itemsOf(session).pkg, record);
}

void userBackPackChange(Session& session, const Content& c)
{
    const std::int64_t gain = store(itemsOf(session).pkg, c["iteminfo"]);
    if (isFindAtHome(session, c) || causeOf(c) == Process::HandedOver)
        tellGain(session, c, gain);
}

void initUserBookPkg(Session& session, const Content& c)
{
    for (const Json record : c["list"])
        store(itemsOf(session).bookEquipData, record);
    itemsOf(session).heroEquips = c["equip"];
}

void userBookPkgChange(Session& session, const Content& c)
{
    const std::int64_t gain = store(itemsOf(session).bookEquipData, c["iteminfo"]);
    if (isFindAtHome(session, c) || causeOf(c) == Process::ItemUsed || causeOf(c) == Process::Forged)
        tellGain(session, c, gain);
}

void removeFromPkg(Session& session, const Content& c)
{
    if (const auto gone = itemsOf(session).pkg.extract(StackId(c["uid"].toInt())))
        session.signals.raise(StackUsedUp{gone.mapped().defid});
}

void removeFromBookPkg(Session& session, const Content& c)
{
    itemsOf(session).bookEquipData.erase(StackId(c["uid"].toInt()));
}

const ForgottenOnReconnect stacks(
    [](Session& session) -> auto& { return itemsOf(session).pkg; },
    [](Session& session) -> auto& { return itemsOf(session).bookEquipData; });

const Handles backpack({
    {MsgCode::ROLE_BACKPACK_ITEM, initUserBackPack},
    {MsgCode::ROLE_BACKPACK_ITEM_ADD, userBackPackChange},
    {MsgCode::ROLE_BACKPACK_ITEM_CHANGE, userBackPackChange},
    {MsgCode::ROLE_BACKPACK_ITEM_REMOVE, removeFromPkg},
    {MsgCode::ROLE_BOOK_ITEM, initUserBookPkg},
    {MsgCode::ROLE_BOOK_ITEM_ADD, userBookPkgChange},
    {MsgCode::ROLE_BOOK_ITEM_CHANGE, userBookPkgChange},
    {MsgCode::ROLE_BOOK_ITEM_REMOVE, removeFromBookPkg},
});

} // namespace
