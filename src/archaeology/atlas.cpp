// The atlas: its books on a wheel, the entries of one on the left page, the chosen one and its recipe on the
// right.
#include "archaeology/pieces.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "game/material_info.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "kit/copies.hpp"
#include "kit/icons.hpp"
#include "kit/pointer.hpp"
#include "kit/selection_grid.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "net/msg/items.hpp"

namespace archaeology {
namespace {

constexpr Seconds COMPOSING = 1.7s, GAIN_STANDS = 0.7s, GAIN_FLIES = 0.7s;
constexpr Seconds POPPED_IN = 0.4s, WHEEL_TURNS = 0.2s;

// Where the player was last, until he signs out.
struct Bookmark
{
    int mAppBookMenuId = 1;
    ItemId mAppBookId;
};

Bookmark& bookmark()
{
    return session().user.get<Bookmark>();
}

const AtlasPart& atlas()
{
    return session().user.get<AtlasPart>();
}

const BookRow* entryOf(ItemId item)
{
    return session().config.all<BookRow>().find(item);
}

bool isOpened(ItemId entry)
{
    const auto record = atlas().bookAtlas.find(entry);
    return record != atlas().bookAtlas.end() && record->second.status == 1;
}

// An entry that opens is pushed whatever book it is in.
std::vector<ItemId> entriesOfBook()
{
    std::vector<ItemId> entries;
    for (const auto& [id, record] : atlas().bookAtlas)
        if (entryOf(id) && entryOf(id)->bookId == atlas().bookHandId)
            entries.push_back(id);
    std::ranges::stable_sort(entries, {}, [](ItemId id) { return entryOf(id)->order; });
    return entries;
}

std::string getButtonName(const BookRow& entry)
{
    constexpr std::string_view NAMES[]{"ARCH_FORGE"_key, "ARCH_CALL"_key, "ARCH_TAMER"_key, "ARCH_BUILD"_key};
    const bool named = entry.buttonname >= 1 && entry.buttonname <= std::ssize(NAMES);
    return tr(named ? NAMES[entry.buttonname - 1] : "ARCH_COMPOUND"_key);
}

void showEntryCell(Node& node, ItemId item)
{
    const Form cell(node);
    const BookRow& entry = *entryOf(item);
    const bool unlocked = isArchItemUnlocked(entry);
    const bool taken = entry.isUnique() && getArchItemHaveNum(item) > 0;
    const std::int64_t possible = getBookNum(entry.recipe);
    showItem(cell.the("Image_quity"), item, {}, ItemTap::Nothing);
    cell.the<Image>("Image_icon").setGrey(!unlocked);
    cell.setShown("Panel_lockMask", !unlocked);
    cell.setShown("Image_Bar", unlocked && isOpened(item) && possible > 0 && !taken);
    cell.setText("Text_Num", std::min<std::int64_t>(possible, entry.isUnique() ? 1 : 99));
    cell.setShown("Image_owned", taken);
}

// The better piece is put on at once.
void setDressEquip(ItemId made)
{
    const ItemRow& item = session().config[made];
    if (!getDressEquip(item))
        return;
    for (const EtcItemData* const find : findsOfKind(item.useType))
        if (find->defid == made && !find->isWorn())
            return session().send(msg::bookEquip(find->uid));
}

Request compound(ItemId entry, int count)
{
    return msg::bookCompound(BookId(entry.number()), count);
}

bool isGuided()
{
    return session().user.get<GuidePart>().isCurrentInGuideState;
}

class ArchLayer : public Screen
{
public:
    explicit ArchLayer(ItemId wanted) : Screen("archLayer", {.popIn = "bg"})
    {
        leadsTo("Button_carryabout", openBackpackMaterials);
        onClick("Button_Altas", [this] { press(); });
        bookWheel().onChoose([this](int place) { turnTo(books_[std::size_t(place)]); });
        on(MsgCode::BOOK_INIT, [this](const Content&) { setBookData(); });
        on(MsgCode::BOOK_COMPOUND, [](const Content& c) { setDressEquip(ItemId(c["defId"].toInt())); });
        keepFresh([this] { refresh(); });
        setBookData();
        if (wanted)
            after(POPPED_IN, [this, wanted] { setGuideView(wanted); });
    }

private:
    void onExit() override
    {
        if (composeNum_ > 0)
            session().send(compound(target_, std::exchange(composeNum_, 0)));
        Screen::onExit();
    }

    // --- Books and entries ---

    WheelList& bookWheel() { return the<WheelList>("Panel_List"); }

    void refresh()
    {
        initLeftList();
        if (shownBook_ == atlas().bookHandId)
            grid_.show(entriesOfBook());
    }

    void initLeftList()
    {
        std::vector<int> books;
        for (const int book : atlas().bookHand)
            if (session().config.all<BookMenuRow>().find(book))
                books.push_back(book);
        if (books == books_)
            return;
        books_ = books;
        showEach(bookWheel(), books_, [this](const Form& item, int id) {
            const BookMenuRow& book = *session().config.all<BookMenuRow>().find(id);
            item.setText("Text_Name", book.name);
            item.setPicture("Image_Icon", "thing/" + book.icon);
            item.setPicture("Image_cover", "stage/tome-" + book.cover);
            item.onClick("Image_cover", [this, id] { turnTo(id); });
        });
        turnWheel(0s);
    }

    void turnWheel(Seconds time)
    {
        if (const auto book = std::ranges::find(books_, bookmark().mAppBookMenuId); book != books_.end())
            bookWheel().choose(int(book - books_.begin()), time);
    }

    void turnTo(int book, ItemId entry = {})
    {
        if (book == shownBook_ && book == bookmark().mAppBookMenuId)
            return grid_.select(entry);
        stopAnimation();
        bookmark() = {book, entry};
        turnWheel(WHEEL_TURNS);
        // It would still make what stood on the old pages.
        send(msg::initBook(book), {.locks = "Button_Altas"});
    }

    void setBookData()
    {
        if (atlas().bookHandId != bookmark().mAppBookMenuId)
            return; // the wheel has gone on, and another answer follows
        if (const BookMenuRow* const book = session().config.all<BookMenuRow>().find(atlas().bookHandId))
            setText("title", book->name);
        const ItemId remembered = bookmark().mAppBookId;
        shownBook_ = atlas().bookHandId;
        grid_.showAnew(entriesOfBook());
        grid_.select(remembered);
    }

    void setGuideView(ItemId wanted)
    {
        if (Node* const cell = grid_.cellOf(wanted))
            pointAt(*cell);
        else if (atlas().bookAtlas.contains(wanted))
            showTips(tr("ARCH_NOT_FIND_GOODS"));
    }

    // --- The right page ---

    void setRight(std::optional<ItemId> item)
    {
        setShown("Panel_entry", item.has_value());
        if (item != std::optional(shown_))
            stopAnimation();
        else if (awaitsAnswer_)
            return; // the materials leave the bag before the answer comes
        if (!item)
            return;
        shown_ = *item;
        if (shownBook_ == bookmark().mAppBookMenuId)
            bookmark().mAppBookId = shown_;
        const ItemRow& row = session().config[shown_];
        the("pitch_quilty").setLook(concat("rim", getQuality(row.quality).substr(std::size("cell") - 1)));
        setPicture("pitch_icon", getItemIcon(shown_));
        setText("pitch__name", row.name);
        setText("pitch_details", row.describe);
        showOwned(*entryOf(shown_));
        setReduce();
    }

    void showOwned(const BookRow& entry)
    {
        const std::int64_t owned = getArchItemHaveNum(entry.id);
        const bool taken = entry.isUnique() && owned > 0;
        const bool locked = !isArchItemUnlocked(entry) && !taken;
        setShown("Panel_have", locked || owned > 0);
        setText("pitch_have", taken    ? tr("ALREADY_POSSESS")
                              : locked ? tr("ARCHLAYER_PITCH_HAVE_P2", entry.lv)
                                       : concat(tr("POSSESS"), ' ', owned));
        the<Text>("pitch_have").setColourName(locked ? "light-red" : "light-green");
    }

    // The recipe and the button, without what is being composed.
    void setReduce()
    {
        const BookRow& entry = *entryOf(shown_);
        showCopies(
            the("pitch_group_node"), "archMaterial", entry.recipe.size(), [&](Node& cell, std::size_t place) {
                const auto [material, need] = entry.recipe[place];
                showMaterial(Form(cell), material, getArchItemHaveNum(material) - composeNum_ * need, need);
                Form(cell).onClick("pitch_group_quality", [this, item = material] { archInfo(item); });
            });
        const bool taken = entry.isUnique() && getArchItemHaveNum(entry.id) + composeNum_ > 0;
        const bool busy = composeNum_ > 0 && !isGuided();
        setText("Button_Altas", getButtonName(entry));
        setActive("Button_Altas",
                  isArchItemUnlocked(entry) && getBookNum(entry.recipe) > composeNum_ && !taken && !busy);
    }

    void archInfo(ItemId material)
    {
        openChild<MaterialInfo>(material, [this](ItemId entry) { turnTo(entryOf(entry)->bookId, entry); });
    }

    // --- Composing ---

    void press()
    {
        const BookRow& entry = *entryOf(shown_);
        if (!isOpened(entry.id))
            return showTips(tr("ARCH_ATLAS_OPEN_TWO"));
        if (entry.isUnique() || isGuided() || getBookNum(entry.recipe) == 1)
            return compose(entry.id, 1);
        constexpr std::int64_t MOST_AT_ONCE = 999;
        // A late page may turn behind the question.
        pickNumber(int(std::min(getBookNum(entry.recipe), MOST_AT_ONCE)),
                   [this, made = entry.id](int count) { compose(made, count); });
    }

    // While the bar runs, more is added to the same request.
    void compose(ItemId made, int count)
    {
        if (count < 1)
            return;
        target_ = made;
        const bool runs = composeNum_ > 0;
        composeNum_ += count;
        setText("loading_num", concat(" x ", composeNum_));
        setShown("arch_amintion", true);
        setReduce();
        if (runs)
            return;
        countDown("LoadingBar_Book",
                  EndTime(session().device.clock, std::chrono::duration_cast<Millis>(COMPOSING)));
        bar_ = after(COMPOSING, [this] {
            showCompound();
            stopAnimation();
        });
    }

    // Sends what is under way, if anything is.
    void stopAnimation()
    {
        setShown("arch_amintion", false);
        if (composeNum_ == 0)
            return;
        awaitsAnswer_ = true;
        send(compound(target_, std::exchange(composeNum_, 0)),
             {.locks = "Button_Altas", .ended = [this](Outcome) {
                  awaitsAnswer_ = false;
                  refresh();
              }});
        bar_.stop();
    }

    // What is put on flies to the bag's button, a book to the wheel.
    void showCompound()
    {
        const ItemRow& item = session().config[target_];
        const auto middleOf = [this](std::string_view name) {
            const Node& widget = the<Node>(name);
            return widget.convertTo(*this, widget.bounds().centre());
        };
        Node& gain = addGain(*this, middleOf("pitch_icon"), target_, concat("x ", composeNum_));
        if (!getDressEquip(item))
            return gain.run(act::sequence(act::delay(GAIN_STANDS), act::removeSelf()));
        const Vec2 goal =
            middleOf(item.useType == ITEM_USE_TYPE_BOOKMENU ? "Panel_List" : "Button_carryabout");
        gain.run(act::sequence(act::delay(GAIN_STANDS),
                               act::parallel(act::moveTo(GAIN_FLIES, goal), act::scaleTo(GAIN_FLIES, 0.3f)),
                               act::removeSelf()));
    }

    std::vector<int> books_; // on the wheel
    int shownBook_ = 0;      // in the grid
    ItemId shown_;           // on the right page
    ItemId target_;
    int composeNum_ = 0;
    bool awaitsAnswer_ = false;
    Started bar_;
    SelectionGrid<ItemId> grid_{
        the<TableView>("Node_6"),
        {.fill = showEntryCell, .selected = [this](std::optional<ItemId> item) { setRight(item); }}};
};

void askForBook(ItemId wanted)
{
    askInScene(msg::initBook(bookmark().mAppBookMenuId),
               [wanted](const Content&) { openOnce<ArchLayer>(wanted); });
}

const Provides atBookmark(openAtlas, [] { askForBook({}); });

const Provides atEntry(goToForgeArchItem, [](ItemId item) {
    const BookRow* const entry = entryOf(item);
    if (!entry)
        return;
    if (!atlas().bookHand.contains(entry->bookId))
        return showTips(tr("TCN1_NULLPIC"));
    bookmark() = {entry->bookId, item};
    askForBook(item);
});

} // namespace
} // namespace archaeology
