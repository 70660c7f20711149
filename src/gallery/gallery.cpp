/*
 * Puts the widget gallery on a stage, or one layout alone. openGallery loads the configuration,
 * adds a backdrop and the gallery's layout, and then fills the pages in Panel_pages by their
 * position; two further pages are built elsewhere and appended, and the tabs show one page at a
 * time. showLayout puts a single layout with sample contents over the same backdrop. The handlers
 * keep bare pointers and references to widgets, so they rely on these living as long as the
 * handlers do.
 */
#include "gallery/gallery.hpp"

#include "data/texts.hpp"
#include "engine/anim/figure.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/widgets.hpp"
#include "gallery/pages.hpp"
#include "gallery/samples.hpp"
#include "kit/gallery_entry.hpp"
#include "model/session.hpp"

#include <algorithm>

namespace gallery {
namespace {

// Row indices run from 0 to 9999, and the texts from "Row 1" to "Row 10000".
constexpr int MANY_ROWS = 10'000;
constexpr float USUAL_WIDTH = 440;

// A layout that sets neither width nor height gets the whole stage. Any other is centred: one
// without a width is first laid out 440 wide at its own height, and one that lacks only the height
// is taken as it was loaded. The root of the layout must have a placement, as it is used
// unchecked.
Panel& addScreen(Stage& stage, std::string_view layout)
{
    Panel& screen = stage.scene().add(loadLayout(layout));
    const Placement& place = *screen.placement();
    if (!place.across.size && !place.up.size) {
        doLayout(screen, stage.size());
        return screen;
    }
    if (!place.across.size) // as wide as whoever uses it
        doLayout(screen, {USUAL_WIDTH, screen.size().height});
    // A cell or another part of a screen stands in the middle.
    screen.setAnchor({0.5f, 0.5f});
    // The anchor is the middle of the screen, so on a stage of 640 by 960 that middle comes to
    // (320, 480).
    screen.setPosition({stage.size().width / 2, stage.size().height / 2});
    return screen;
}

// Beside a large window only the top of the city's display stays.
void clearFor(const Panel& screen, const Panel& backdrop)
{
    // Looks at direct children only. A child that is not a Panel gives a null pointer here and
    // does not count.
    const auto isLarge = [](const NodePtr& child) {
        const auto* const panel = dynamic_cast<const Panel*>(child.get());
        return panel && panel->look() == "window-list";
    };
    const bool large = std::ranges::any_of(screen.children(), isLarge);
    // Both names must exist in the backdrop, since the result of find is used at once.
    for (const std::string_view name : {"Panel_lord", "Panel_20"})
        backdrop.find(name)->setVisible(!large);
}

// --- Controls ---

void setUpControls(const Panel& page)
{
    // The handlers below each hold a copy of say, and with it this pointer, after setUpControls
    // has returned. The text is on the same page as the widgets that report to it.
    auto* const heard = page.find<Text>("Text_heard");
    const auto say = [heard](std::string_view text) { heard->setText(text); };
    // The handlers keep name as a view. That works because it points to a string literal, which
    // outlasts the loop; a view of a string built here would not.
    for (const std::string_view name :
         {"Button_plain", "Button_gold", "Button_dimmed", "Button_round", "Button_plus", "Button_close2"})
        page.find<Button>(name)->onClick([say, name] { say(concat(name, " was tapped")); });
    // Locked for a second, as a button is while it waits for an answer.
    page.find<Button>("Button_red")->onClick([say, button = page.find<Button>("Button_red")] {
        button->lock(1s);
        say("Button_red is locked for a second");
    });
    for (const std::string_view name : {"CheckBox_on", "CheckBox_off"})
        page.find<CheckBox>(name)->onChange(
            [say, name](bool on) { say(concat(name, on ? " is on" : " is off")); });

    showAmount(page);
    page.find<Slider>("Slider_amount")->onRelease([say](int value) {
        say(concat("Slider_amount was released at ", value));
    });
    for (const std::string_view name : {"TextField_name", "TextField_number", "TextField_letter"})
        page.find<TextInput>(name)->onChange(
            [say, name](const std::string& text) { say(concat(name, ": ", text)); });
    page.find<WebView>("Panel_web")->open("https://www.debian.org/");
}

// --- Lists ---

void toggle(ListView& list, const Node& row)
{
    // A row is recognised by its address. Unfolding uses a copy of Panel_unfolded, so the pattern
    // stays in the list for the next row.
    if (list.unfolded() == &row)
        list.fold();
    else
        list.unfold(row, copyOf(*list.find("Panel_unfolded")));
}

void setUpLists(const Panel& page)
{
    auto* const table = page.find<TableView>("Table_many");
    table->show(MANY_ROWS, [table](Node& row, int index) {
        row.find<Text>("Text_row")->setText(concat("Row ", index + 1));
        // Cells are counted from 0: in "Row 1" the button scrolls to cell 100, which reads "Row
        // 101".
        row.find<Button>("Button_more")->onClick([table, index] { table->scrollToCell(index + 100, 0.4s); });
    });
    table->onTap([table](int index) { table->mark(index); });

    auto* const list = page.find<ListView>("List_unfolding");
    list->show(12, [list](Node& row, int index) {
        row.find<Text>("Text_row")->setText(concat("Unfolds ", index + 1));
        // The cast to a reference throws if the row of the layout is not a Widget. The handler
        // keeps the row's address, which toggle compares with the unfolded row.
        dynamic_cast<Widget&>(row).onClick([list, &row] { toggle(*list, row); });
    });

    page.find<WheelList>("Wheel_book")->show(9, [](Node& item, int index) {
        item.find<Text>("Text_item")->setText(concat("Chapter ", index + 1));
    });
    page.find<TableView>("Table_across")->show(40, fillItem);
}

// --- Text and looks ---

void showRichText(RichText& rich, std::string_view ending)
{
    // The link shows the same text again in the same widget, with another ending, and so replaces
    // the very text that holds it. The new text has such a link too, so it can be tapped again.
    rich.show({rich::text("Rich text mixes "), rich::text("sizes", "head"), rich::text(", "),
               rich::text("colours", "text bad"), rich::text(" and pictures "),
               rich::picture("icon/trophy", 26), rich::text(" in its lines, and a part of it "),
               rich::link(rich::text("can be tapped", "text good"),
                          [&rich] { showRichText(rich, ", as it was."); }),
               rich::text(ending)});
}

void setUpText(const Panel& page)
{
    showRichText(*page.find<RichText>("Rich_battle"),
                 ". What players write, such as #n or <b>, stays as it is.");
}

void setUpLooks(const Panel& page)
{
    page.find("Image_spinner")->run(act::forever(act::rotateBy(1s, 360)));
}

// --- Figures ---

class FigureShow
{
public:
    // Looks up its widgets once and keeps references to them, so all four must be on the page.
    explicit FigureShow(const Panel& page)
        : names_(figureNames()), table_(*page.find<TableView>("Table_figures")),
          ground_(*page.find<Panel>("Panel_figure")), caption_(*page.find<Text>("Text_movement")),
          speed_(*page.find<Slider>("Slider_speed"))
    {}

    // The handlers hold self, and these copies keep the object alive once openGallery has let go
    // of its own pointer. This cannot be done in the constructor, where no shared_ptr to the
    // object exists yet.
    void start(const std::shared_ptr<FigureShow>& self, const Panel& page)
    {
        table_.show(int(names_.size()), [self](Node& row, int index) {
            row.find<Text>("Text_name")->setText(self->names_[std::size_t(index)]);
        });
        table_.onTap([self](int index) { self->choose(index); });
        page.find<Button>("Button_next")->onClick([self] { self->next(); });
        // The slider has whole numbers only, so it counts tenths: 10 is normal speed, 25 is two
        // and a half times as fast.
        speed_.onChange([self](int value) { self->armature_->setSpeed(float(value) / 10); });
        choose(0);
    }

private:
    void choose(int index)
    {
        if (index >= int(names_.size()))
            return;
        table_.mark(index);
        // The ground owns the figure, so this ends the old one and armature_ has to be set again
        // right away.
        ground_.removeChildren();
        const std::string& name = names_[std::size_t(index)];
        armature_ = &ground_.make<Armature>(name);
        armature_->setPosition({ground_.size().width / 2, ground_.size().height / 3});
        // The figure's reach is to fill 70 percent of the ground's height, but at no more than
        // double size. On a ground 400 high, a reach of 350 gives 280 / 350 = 0.8, while a reach
        // of 100 would give 2.8 and is held at 2. The lower bound of 1 prevents a division by
        // zero.
        armature_->setScale(
            std::min(2.f, ground_.size().height * 0.7f / std::max(1.f, loadFigure(name)->reach)));
        // The speed belongs to the armature, so a new one has to be told what the slider says.
        armature_->setSpeed(float(speed_.value()) / 10);
        // next counts up before it plays, so from -1 it begins with movement 0.
        movement_ = -1;
        next();
    }
    void next()
    {
        // The number of movements is not asked for: play says no when there is none of that
        // number, and the round starts over. With three movements the order is 0, 1, 2, then 3
        // fails and 0 plays.
        if (!armature_->play(++movement_, Armature::Repeat::Loop)) {
            movement_ = 0;
            armature_->play(movement_, Armature::Repeat::Loop);
        }
        caption_.setText(armature_->movement());
    }

    std::vector<std::string> names_;
    TableView& table_;
    Panel& ground_;
    Text& caption_;
    Slider& speed_;
    Armature* armature_ = nullptr;
    int movement_ = 0;
};

// --- Screens ---

void openSample(std::string_view layout)
{
    // Any of the three buttons closes the sample; a layout need not have them all.
    Panel& screen = addScreen(session().device.stage, layout);
    fillSample(screen);
    for (const std::string_view name : {"Button_close", "Button_no", "Button_yes"})
        if (auto* const button = screen.find<Button>(name))
            button->onClick([&screen] { screen.remove(); });
}

const GalleryEntry upgrade("Look: upgrade", [] { openSample("galleryUpgrade"); });
const GalleryEntry letters("Look: letters", [] { openSample("galleryList"); });
const GalleryEntry items("Look: items", [] { openSample("galleryGrid"); });
const GalleryEntry dialog("Look: dialog", [] { openSample("galleryDialog"); });

// "Look: items" has the button Button_Lookitems.
void setUpScreens(const Panel& page)
{
    for (const auto& [title, open] : GalleryEntry::all()) {
        // Each entry gets its own copy of Button_entry, which must be a Button, or the cast
        // throws.
        auto& button =
            dynamic_cast<Button&>(page.find("Panel_entries")->add(copyOf(*page.find("Button_entry"))));
        std::string name(title);
        // The parameter is an unsigned char because std::isalnum is undefined for negative values,
        // which a plain char can have.
        std::erase_if(name, [](unsigned char c) { return !std::isalnum(c); });
        button.setName(concat("Button_", name));
        button.setCaption(title);
        button.onClick(open);
    }
}

} // namespace

// The order matters: the samples flag and the configuration come before the first layout and page,
// and the pages from the layout are filled before others are appended. Panel_pages must bring at
// least six Panels, in the order used here.
void openGallery(Stage& stage)
{
    uiServices().samples = true;
    session().config.loadAll(resources(), texts().language());
    const Panel& backdrop = addScreen(stage, "galleryBackdrop");
    Panel& gallery = addScreen(stage, "gallery");
    clearFor(gallery, backdrop);
    // This is the panel's own list of children, not a copy. So the tab handler also reaches the
    // pages added further down, and can still use the list after this function has returned.
    const auto& pages = gallery.find("Panel_pages")->children();
    const auto page = [&pages](std::size_t index) -> const Panel& {
        return static_cast<Panel&>(*pages[index]);
    };
    setUpControls(page(0));
    setUpLists(page(1));
    setUpText(page(2));
    setUpLooks(page(3));
    const auto figures = std::make_shared<FigureShow>(page(4));
    figures->start(figures, page(4));
    setUpScreens(page(5));
    auto& holder = *gallery.find<Panel>("Panel_pages");
    // A tab's number is a position in Panel_pages, so the order of these two calls decides which
    // tab opens which page. They start hidden because the handler sets visibility only when a tab
    // is chosen.
    holder.add(makeEffectsPage()).setVisible(false);
    holder.add(makeKitPage()).setVisible(false);
    holder.arrange();

    gallery.find<Tabs>("Panel_tabs")->onChoose([&pages](int chosen) {
        for (std::size_t i = 0; i < pages.size(); ++i)
            pages[i]->setVisible(int(i) == chosen);
    });
    gallery.find<Button>("Button_close")->setVisible(false);
}

bool showLayout(Stage& stage, std::string_view name)
{
    // Only the part before the first dot is looked up, so "dialog.wide" passes if there is a
    // "dialog"; a name without a dot is looked up whole. The binary search relies on layoutNames()
    // being sorted.
    if (!std::ranges::binary_search(layoutNames(), name.substr(0, name.find('.'))))
        return false;
    uiServices().samples = true;
    Panel& backdrop = addScreen(stage, "galleryBackdrop");
    Panel& screen = addScreen(stage, name);
    fillSample(screen);
    clearFor(screen, backdrop);
    return true;
}

} // namespace gallery
