// The backpack, equipment and the atlas.
#pragma once

#include "net/request.hpp"

namespace msg {

inline Request itemUse(std::int64_t itemUid, int amount)
{
    return Request(ROLE_BACKPACK_USE).with("itemUid", itemUid).with("amount", amount);
}
inline Request heroExplain(std::int64_t itemUid, int amount)
{
    return Request(ROLE_BACKPACK_HERO_EXPLAIN).with("itemUid", itemUid).with("amount", amount);
}
inline Request AntientHeroCompose(std::int64_t itemUid, int amount)
{
    return Request(ANTICENTHERO_COMPOSE).with("itemUid", itemUid).with("amount", amount);
}
inline Request initBook(int menuId = 1) { return Request(BOOK_INIT).with("id", menuId); }
inline Request bookCompound(int bookId, int count = 1)
{
    return Request(BOOK_COMPOUND).with("id", bookId).with("num", count);
}
inline Request bookEquip(std::int64_t uid, std::optional<int> index = {})
{
    return Request(BOOK_EQUIP).with("uid", uid).with("index", index);
}
inline Request bookUnEquip(std::int64_t uid, std::optional<int> index = {})
{
    return Request(BOOK_UN_EQUIP).with("uid", uid).with("index", index);
}
inline Request EquipUnLoad(std::int64_t uid) { return Request(EQUIP_UN_LOAD).with("uid", uid); }
inline Request bookEquipRefined(std::int64_t itemUid)
{
    return Request(MSG_REFINED).with("itemUid", itemUid);
}
inline Request bookEquipAddtion(std::int64_t itemUid, int scrollId)
{
    return Request(MSG_EQUIPADDITION).with("itemUid", itemUid).with("defId", scrollId);
}
inline Request determineBookEquipAddtion(std::int64_t itemUid)
{
    return Request(MSG_DETERMINE_ADDTION).with("itemUid", itemUid);
}
inline Request equipResolve(std::int64_t itemUid, int count = 1)
{
    return Request(MSG_EQUIP_RESOLVE).with("itemId", itemUid).with("num", count);
}

} // namespace msg
