#include "model/finds.hpp"

#include "engine/base/find.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"

namespace {

void takeOpenBooks(Session& session, const Content& c)
{
    std::set<int>& books = session.user.get<AtlasPart>().bookHand;
    books.clear();
    for (const Json& book : c["menu"])
        books.insert(int(book.toInt()));
}

void bookInit(Session& session, const Content& c)
{
    takeOpenBooks(session, c);
    AtlasPart& atlas = session.user.get<AtlasPart>();
    atlas.bookHandId = int(c["menuId"].toInt());
    atlas.bookAtlas.clear();
    for (const Json& entry : c["list"]) {
        const ItemId id(entry["id"].toInt());
        atlas.bookAtlas[id] = {id, int(entry["open"].toInt())};
    }
}

void bookMenuAdd(Session& session, const Content& c)
{
    session.user.get<AtlasPart>().bookHand.insert(int(c["id"].toInt()));
}

void bookAdd(Session& session, const Content& c)
{
    const ItemId id(c["id"].toInt());
    session.user.get<AtlasPart>().bookAtlas[id] = {id, 1};
}

EtcItemData* enhancedBy(Session& session, const Content& c)
{
    return findIn(session.user.get<ItemsPart>().bookEquipData, StackId(c["itemUid"].toInt()));
}

void updateBookDataHoleNum(Session& session, const Content& c)
{
    if (EtcItemData* const artifact = enhancedBy(session, c))
        take(c["holeNum"], artifact->holeNum);
}

void updateBookDataTmpAttInfo(Session& session, const Content& c)
{
    if (EtcItemData* const artifact = enhancedBy(session, c))
        artifact->tmpPro = readAttributes(c["pro"]);
}

void updateBookDataAttInfo(Session& session, const Content& c)
{
    if (EtcItemData* const artifact = enhancedBy(session, c)) {
        artifact->pro = readAttributes(c["pro"]);
        artifact->tmpPro.clear();
    }
}

const Handles archaeology({
    {MsgCode::ROLE_INFO, takeOpenBooks},
    {MsgCode::BOOK_INIT, bookInit},
    {MsgCode::BOOK_MENU_ADD, bookMenuAdd},
    {MsgCode::BOOK_ADD, bookAdd},
    {MsgCode::MSG_REFINED, updateBookDataHoleNum},
    {MsgCode::MSG_EQUIPADDITION, updateBookDataTmpAttInfo},
    {MsgCode::MSG_DETERMINE_ADDTION, updateBookDataAttInfo},
    {MsgCode::SERVANT_PVE_ARCHAEOLOGY_ACTION,
     [](Session& s, const Content& c) {
         s.user.get<AtlasPart>().asdefficiency = c["efficiency"].toNumber();
     }},
});

const std::map<StackId, EtcItemData>& allFinds()
{
    return session().user.get<ItemsPart>().bookEquipData;
}

int qualityOf(const EtcItemData& find)
{
    return session().config[find.defid].quality;
}

bool beatsWorn(const ItemRow& item)
{
    const EtcItemData* const worn = getEquip(item.useType);
    return !worn || item.quality > qualityOf(*worn);
}

// A better tool or piece makes the lesser ones needless.
bool isWorthMaking(const BookRow& entry)
{
    const ItemRow& item = session().config[entry.id];
    if (item.useType == ITEM_USE_TYPE_NONE || item.useType == ITEM_USE_TYPE_ANIMAL)
        return false;
    if (getBookNum(entry.recipe) == 0 || getArchItemHaveNum(item.id) >= item.maxPile)
        return false;
    return isArchItemUnlocked(entry) &&
           (item.useType == ITEM_USE_TYPE_HERO || !isWearable(item) || beatsWorn(item));
}

} // namespace

const EtcItemData* findOf(StackId uid)
{
    return findIn(allFinds(), uid);
}

Finds findsWhere(const std::function<bool(const ItemRow&)>& wanted)
{
    Finds finds;
    for (const auto& [uid, find] : allFinds())
        if (const ItemRow* const item = session().config.find(find.defid);
            item && wanted(*item) && (find.count > 0 || !find.isWorn()))
            finds.push_back(&find);
    std::ranges::stable_sort(finds, std::greater(), [](const EtcItemData* find) {
        return std::pair(find->isWorn(), qualityOf(*find));
    });
    return finds;
}

Finds findsOfKind(int useType)
{
    return findsWhere([useType](const ItemRow& item) { return item.useType == useType; });
}

std::vector<StackId> uidsOf(const Finds& finds)
{
    std::vector<StackId> uids;
    for (const EtcItemData* const find : finds)
        uids.push_back(find->uid);
    return uids;
}

const EtcItemData* getEquip(int useType)
{
    const Finds finds = findsOfKind(useType);
    return !finds.empty() && finds.front()->isWorn() ? finds.front() : nullptr;
}

bool bagHoldsBetter(int useType)
{
    return std::ranges::any_of(findsOfKind(useType), [](const EtcItemData* find) {
        return !find->isWorn() && beatsWorn(session().config[find->defid]);
    });
}

std::int64_t getArchItemHaveNum(ItemId item)
{
    std::int64_t count = 0;
    for (const auto& [uid, find] : allFinds())
        count += find.defid == item ? find.count : 0;
    return count;
}

bool betterThan(ItemId tool)
{
    const ItemRow& asked = session().config[tool];
    return !findsWhere([&asked](const ItemRow& item) { return servesAs(item, asked); }).empty();
}

std::int64_t getBookNum(const ItemAmounts& recipe)
{
    std::optional<std::int64_t> least;
    for (const auto& [material, need] : recipe) {
        bool held = false;
        for (const auto& [uid, find] : allFinds())
            if (find.defid == material && !find.isWorn()) {
                held = true;
                least = std::min(least.value_or(find.count), find.count / need);
            }
        if (!held)
            return 0;
    }
    return least.value_or(0);
}

bool isArchItemUnlocked(const BookRow& entry)
{
    return bHaveLevelBuilding(standingBuildings(), BUILDING_TYPE_BLACKSMITH, entry.lv);
}

ItemId haveArchItemsToForge()
{
    const std::set<int>& open = session().user.get<AtlasPart>().bookHand;
    const BookRow* first = nullptr;
    for (const BookRow& entry : session().config.all<BookRow>()) {
        const bool sooner =
            !first || std::pair(entry.bookId, entry.order) < std::pair(first->bookId, first->order);
        if (sooner && open.contains(entry.bookId) && isWorthMaking(entry))
            first = &entry;
    }
    return first ? first->id : ItemId();
}

bool getDressEquip(const ItemRow& made)
{
    const bool isPutOn = isWearable(made) || made.useType == ITEM_USE_TYPE_BOOKMENU;
    return isPutOn && made.useType != ITEM_USE_TYPE_HERO && beatsWorn(made);
}
