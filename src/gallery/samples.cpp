#include "gallery/samples.hpp"

#include "engine/ui/widgets.hpp"

#include <array>

namespace gallery {
namespace {

struct Item
{
    std::string_view quality; // nothing: an empty place
    std::string_view icon;
    std::string_view count;
};

struct Letter
{
    std::string_view icon;
    std::string_view title;
    std::string_view from;
    bool isNew;
    std::vector<Item> gifts;
};

constexpr std::array<Item, 17> ITEMS{{
    {"orange", "heroes", ""},
    {"purple", "potion", "12"},
    {"purple", "shield", ""},
    {"blue", "key", "3"},
    {"blue", "bow", ""},
    {"green", "speed", "24"},
    {"green", "food", "50K"},
    {"green", "wood", "50K"},
    {"green", "stone", "20K"},
    {"green", "gold", "10K"},
    {"lime", "speed", "80"},
    {"lime", "bread", "35"},
    {"lime", "horse", "6"},
    {"grey", "axe", "4"},
    {"grey", "book", "9"},
    {"grey", "letter", "2"},
    {"red", "ring", ""},
}};
constexpr int PLACES = 54;
constexpr int CHOSEN = 5;
constexpr int LETTERS = 10;
constexpr int PREVIEW_ROWS = 30; // any list scrolls

const std::array<Letter, 4>& letters()
{
    static const std::array<Letter, 4> all{{
        {"trophy",
         "You won the battle at Amber Ford",
         "Battle report · 4 minutes ago",
         true,
         {{"purple", "potion", "2"}, {"blue", "key", ""}, {"green", "food", "50K"}}},
        {"gift",
         "A gift from your alliance",
         "Alliance · 1 hour ago",
         true,
         {{"orange", "heroes", ""}, {"green", "wood", "20K"}}},
        {"eagle", "Your scouts are back", "Scout report · 3 hours ago", false, {}},
        {"alliance", "The Silver Oaks want peace", "Letter from Mirela · yesterday", false, {}},
    }};
    return all;
}

void showItem(Node& cell, const Item& item)
{
    dynamic_cast<Panel&>(cell).setLook(item.quality.empty() ? "panel" : concat("cell-", item.quality));
    auto* const icon = cell.find<Image>("Image_icon");
    icon->setVisible(!item.icon.empty());
    if (!item.icon.empty())
        icon->setPicture(concat("icon/", item.icon));
    cell.find<Text>("Text_count")->setText(item.count);
}

void fillLetter(Node& row, int index)
{
    const Letter& letter = letters()[std::size_t(index) % letters().size()];
    row.find<Image>("Image_kind")->setPicture(concat("icon/", letter.icon));
    row.find("Image_new")->setVisible(letter.isNew);
    row.find("Text_title")->setOpacity(letter.isNew ? 1 : 0.75f);
    row.find<Text>("Text_title")->setText(letter.title);
    row.find<Text>("Text_from")->setText(letter.from);
    Node& gifts = *row.find("Panel_gifts");
    gifts.removeChildren();
    for (const Item& item : letter.gifts) {
        std::unique_ptr<Panel> cell = loadLayout("galleryCell");
        cell->setSize({64, 64});
        showItem(*cell, item);
        gifts.add(std::move(cell));
    }
}

void fillGrid(TableView& table, Node& screen)
{
    table.show(PLACES, fillItem);
    table.mark(CHOSEN);
    Node& chosen = *screen.find("Panel_chosen");
    const auto choose = [&chosen, &table](int index) {
        if (index >= int(ITEMS.size()))
            return;
        table.mark(index);
        showItem(chosen, {ITEMS[std::size_t(index)].quality, ITEMS[std::size_t(index)].icon, ""});
    };
    choose(CHOSEN);
    table.onTap(choose);
    showAmount(screen);
}

void fillLists(Node& group)
{
    for (const NodePtr& child : group.children()) {
        if (auto* const table = dynamic_cast<TableView*>(child.get()))
            table->show(PREVIEW_ROWS, [](Node&, int) {});
        else if (auto* const list = dynamic_cast<ListView*>(child.get()); list && list->count() == 0)
            list->show(PREVIEW_ROWS, [](Node&, int) {});
        else
            fillLists(*child);
    }
}

} // namespace

void fillItem(Node& cell, int index)
{
    showItem(cell, index < int(ITEMS.size()) ? ITEMS[std::size_t(index)] : Item{});
}

void showAmount(const Node& screen)
{
    auto* const slider = screen.find<Slider>("Slider_amount");
    slider->onChange([slider, text = screen.find<Text>("Text_amount")](int value) {
        text->setText(concat(value, " of ", slider->highest()));
    });
}

void fillSample(Node& screen)
{
    if (auto* const table = screen.find<TableView>("Table_items"); table && screen.name() == "galleryGrid")
        fillGrid(*table, screen);
    else if (auto* const rows = screen.find<TableView>("Table_letters");
             rows && screen.name() == "galleryList")
        rows->show(LETTERS, fillLetter);
    else
        fillLists(screen);
}

} // namespace gallery
