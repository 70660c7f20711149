// The backpack, equipment and the atlas.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using BookId = Id<struct BookRow>;

namespace msg {

inline Request itemUse(StackId itemUid, int amount)
{
    return Request(ROLE_BACKPACK_USE).with("itemUid", itemUid).with("amount", amount);
}
inline Request heroExplain(StackId itemUid, int amount)
{
    return Request(ROLE_BACKPACK_HERO_EXPLAIN).with("itemUid", itemUid).with("amount", amount);
}
inline Request AntientHeroCompose(StackId itemUid, int amount)
{
    return Request(ANTICENTHERO_COMPOSE).with("itemUid", itemUid).with("amount", amount);
}
inline Request initBook(int menuId = 1) { return Request(BOOK_INIT).with("id", menuId); }
inline Request bookCompound(BookId bookId, int count = 1)
{
    return Request(BOOK_COMPOUND).with("id", bookId).with("num", count);
}
inline Request bookEquip(StackId uid, std::optional<int> index = {})
{
    return Request(BOOK_EQUIP).with("uid", uid).with("index", index);
}
inline Request bookUnEquip(StackId uid, std::optional<int> index = {})
{
    return Request(BOOK_UN_EQUIP).with("uid", uid).with("index", index);
}
inline Request EquipUnLoad(StackId uid) { return Request(EQUIP_UN_LOAD).with("uid", uid); }
inline Request bookEquipRefined(StackId itemUid) { return Request(MSG_REFINED).with("itemUid", itemUid); }
inline Request bookEquipAddtion(StackId itemUid, ItemId scrollId)
{
    return Request(MSG_EQUIPADDITION).with("itemUid", itemUid).with("defId", scrollId);
}
inline Request determineBookEquipAddtion(StackId itemUid)
{
    return Request(MSG_DETERMINE_ADDTION).with("itemUid", itemUid);
}
inline Request equipResolve(StackId itemUid, int count = 1)
{
    return Request(MSG_EQUIP_RESOLVE).with("itemId", itemUid).with("num", count);
}

} // namespace msg
