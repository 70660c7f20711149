// The backpack: what the lord has at the left, the chosen thing on show at the right.
#include "game/open/backpack.hpp"
#include "bag/item_use.hpp"
#include "bag/item_ways.hpp"
#include "data/config/item_uses.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "game/buy_dialog.hpp"
#include "game/coordinates.hpp"
#include "game/open/lord.hpp"
#include "game/rewards.hpp"
#include "kit/icons.hpp"
#include "kit/item_popups.hpp"
#include "kit/selection_grid.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/world.hpp"
#include "net/process.hpp"

namespace {

constexpr std::string_view BACKPACKVIEW_ITEM = "Button_items", BACKPACKVIEW_MATERIAL = "Button_materials";
constexpr int LEAST_SLOTS = 16;
constexpr Seconds SCROLLING = 0.1s;

// Where an item is found.
class ItemSourceView : public Screen
{
public:
    explicit ItemSourceView(const ItemRow& item) : Screen("itemSource", {.popIn = "arch_Info_bg"})
    {
        showItem(the("Image_item"), item.id, {}, ItemTap::Nothing);
        setText("Text_name", item.name);
        setText("Text_source", item.source);
        onClick("arch_Info_bg", [this] { close(); });
    }
};

bool canUse(const EtcItemData& stack)
{
    const ItemRow& item = session().config[stack.defid];
    if (!item.isUse)
        return isMiracleToken(item.id) && stack.count >= TOKENS_FOR_ONE;
    return bag::isUsableIn(currentGameState(), item);
}

std::string captionOfUse(const ItemRow& item)
{
    if (!item.isUse)
        return tr("ARCH_COMPOUND");
    return tr(item.useType == ITEM_USE_TYPE_HEROFRAGMENT ? "ADDITIONEQUIPVIEW_TEXTBREAKOUT"_key
                                                         : "USE_WEAR"_key);
}

void tellNewHome(const Content&)
{
    const HomePart& home = session().user.home;
    if (!session().user.get<GuidePart>().isCurrentInGuideState)
        showTips(tr("BACKPACKGE_RAND_MOVE_END", coordinatesText({home.x, home.y})));
}

class BackpackView : public TabbedScreen
{
public:
    explicit BackpackView(std::string_view tab, ItemId wanted = {})
        : TabbedScreen("backpackdialog", {.popIn = "bg_frame"})
    {
        onClick("Button_user", [this] { useSelected(); });
        onClick("Button_from", [this] { openChild<ItemSourceView>(session().config[selected_.defid]); });
        const auto turn = [this] { grid_.showAnew(initBackPack()); };
        setTabs({{.button = std::string(BACKPACKVIEW_ITEM), .chosen = turn},
                 {.button = std::string(BACKPACKVIEW_MATERIAL), .chosen = turn}},
                tab);
        keepFresh([this] { refresh(); });
        for (const MsgCode code : {MsgCode::ROLE_BACKPACK_ITEM_ADD, MsgCode::ROLE_BACKPACK_ITEM_CHANGE,
                                   MsgCode::ROLE_BACKPACK_ITEM_REMOVE})
            on(code, [this](const Content& c) { getGoodsAnimation(c); });
        if (wanted)
            after(SCROLLING, [this, wanted] { pointAt(wanted); });
    }

private:
    // --- The grid ---

    std::vector<StackId> initBackPack()
    {
        const ItemsPart& items = session().user.get<ItemsPart>();
        const bool materials = chosenTab() == BACKPACKVIEW_MATERIAL;
        listed_ = materials ? items.bookEquipData : items.pkg;
        std::vector<StackId> order;
        for (const auto& [uid, stack] : listed_)
            if (!materials || session().config[stack.defid].type == ITEM_BOOK_TYPE)
                order.push_back(uid);
        std::ranges::sort(order, {}, [this](StackId uid) {
            const ItemRow& item = session().config[listed_.at(uid).defid];
            return std::tuple(item.sort, item.quality, item.id, uid);
        });
        return order;
    }

    void refresh()
    {
        if (!holds_)
            grid_.show(initBackPack());
    }

    void showCell(Node& node, StackId uid)
    {
        const Form cell(node);
        const EtcItemData& stack = listed_[uid];
        showItem(cell.the("Image_quality"), stack.defid, stack.count, ItemTap::Nothing);
        cell.setShown("Text_count", true);
        cell.setShown("Panel_pointer", uid == pointed_);
    }

    static void showEmptyCell(Node& node)
    {
        showNoItem(Form(node).the("Image_quality"));
        Form(node).setShown("Panel_pointer", false);
    }

    void pointAt(ItemId item)
    {
        const auto found =
            std::ranges::find(listed_, item, [](const auto& entry) { return entry.second.defid; });
        if (found == listed_.end())
            return showTips(tr("NOT_FIND_NEED_PROP"));
        pointed_ = found->first;
        grid_.scrollTo(pointed_, SCROLLING);
        the<TableView>("Table_items").refresh();
    }

    void setRightUI(std::optional<StackId> uid)
    {
        const EtcItemData before = std::exchange(selected_, uid ? listed_[*uid] : EtcItemData());
        session().user.get<ChosenInBackpack>().uid = selected_.uid;
        if (before.uid != selected_.uid && std::exchange(pointed_, StackId()))
            the<TableView>("Table_items").refresh();
        const ItemRow& item = session().config[selected_.defid];
        setShown("Image_thing", uid.has_value());
        setShown("Panel_words", uid.has_value());
        setShown("Text_empty", !uid);
        setShown("Button_user", uid && canUse(selected_));
        setShown("Button_from", !item.source.empty());
        if (!uid)
            return;
        setPicture("Image_thing", getItemIcon(item.id));
        setText("Text_name", item.name);
        setText("Text_describe", item.describe);
        setText("Button_user", captionOfUse(item));
    }

    // --- Using ---

    void useSelected()
    {
        const EtcItemData stack = selected_;
        const ItemRow& item = session().config[stack.defid];
        if (item.useType == RAND_PLACE_CITYMOVE)
            return moveAtRandom(stack.uid);
        if (item.useType == ITEM_USE_TYPE_RENAME)
            return openLordChangeName(NameChange::TYPE_NORMAL, {});
        if (const bag::ItemWay* const way = bag::wayOf(item)) {
            if (way->closesBag)
                close();
            return way->follow();
        }
        if (stack.count > 1)
            openChild<bag::BackpackUse>(stack, [this, stack](int count) { return beginUse(stack, count); });
        else if (const std::optional<std::string> clash = buffClashOf(item))
            confirm(*clash, [this, stack] { useOne(stack); });
        else
            useOne(stack);
    }

    void moveAtRandom(StackId uid)
    {
        confirm(tr("BACKPACKGE_RAND_MOVE"), [this, uid] {
            askInScene(msg::randPlaceMoveCity(uid), tellNewHome);
            close();
        });
    }

    void useOne(const EtcItemData& stack)
    {
        // With the answer the next item takes its place.
        send(bag::useOf(stack, 1), {.locks = "Button_user", .rests = true, .ended = beginUse(stack, 1)});
    }

    bag::BackpackUse::Ended beginUse(const EtcItemData& stack, int count)
    {
        used_ = stack;
        mUseNum_ = count;
        return [this, parts = bag::partsOf(stack.defid, count)](Outcome outcome) {
            if (outcome == Outcome::Answered)
                getItemAnim(parts); // no message tells of those
            else
                used_ = {};
        };
    }

    // What a use has brought. Boxes tell it once they have left the bag, so a refusal shows nothing.
    void getGoodsAnimation(const Content& c)
    {
        if (!used_.uid || chosenTab() != BACKPACKVIEW_ITEM || causeOf(c) == Process::DugUp)
            return;
        const ItemRow& item = session().config[used_.defid];
        if (item.useType != ITEM_USE_TYPE_BOX)
            return showGain(EtcItemData(c["iteminfo"]));
        const auto& stacks = session().user.get<ItemsPart>().pkg;
        if (stacks.contains(used_.uid) && stacks.at(used_.uid).count >= used_.count)
            return;
        used_ = {};
        holds_ = true;
        openChild<GiftDetailCell>(item.contents, OpenedBoxes{.count = mUseNum_}).keep(Scoped([this] {
            holds_ = false;
            refresh();
        }));
    }

    void showGain(const EtcItemData& stack)
    {
        if (!stack.uid)
            return;
        const std::int64_t gain = stack.count - std::exchange(listed_[stack.uid], stack).count;
        if (gain > 0)
            getItemAnim({{stack.defid, gain}});
    }

    std::map<StackId, EtcItemData> listed_; // as the grid shows them
    EtcItemData selected_;
    StackId pointed_;
    EtcItemData used_; // as it was before the last use
    int mUseNum_ = 1;
    bool holds_ = false; // the grid waits until the player has seen what the boxes held
    SelectionGrid<StackId> grid_{the<TableView>("Table_items"),
                                 {.fill = [this](Node& cell, StackId uid) { showCell(cell, uid); },
                                  .selected = [this](std::optional<StackId> uid) { setRightUI(uid); },
                                  .leastSlots = LEAST_SLOTS,
                                  .fillEmpty = showEmptyCell}};
};

const Provides items(openBackpackView, [] { openOnce<BackpackView>(BACKPACKVIEW_ITEM); });
const Provides atItem(openBackpackAt, [](ItemId item) { open<BackpackView>(BACKPACKVIEW_ITEM, item); });
const Provides finds(openBackpackMaterials, [] { open<BackpackView>(BACKPACKVIEW_MATERIAL); });

const DisplayButtons button({{.name = "bagBtn",
                              .place = DisplayPlace::Menu,
                              .order = 20,
                              .icon = "backpack",
                              .caption = "IMG_CITY_ITEM"_key,
                              .open = [] { openBackpackView(); }}});

// The server may move a city whose lord hasn't asked for it.
const OpensUnasked moved(MsgCode::ROLE_ORIGIN_UPDATE, IN_CITY, tellNewHome);

} // namespace
