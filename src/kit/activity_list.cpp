#include "kit/activity_list.hpp"

#include "engine/ui/lists.hpp"

void revealTile(TableView& list, int place)
{
    constexpr float AROUND = 10; // the frame of the selected one
    const Rect tile = list.placeOf(place);
    const float top = list.content().size().height - tile.y - tile.height;
    const float lowest = top + tile.height + AROUND - list.size().height;
    list.scrollTo({0, std::min(std::max(list.offset().y, lowest), top - AROUND)}, 0.15s);
}

void showMark(Node& dot, PageMark mark)
{
    dot.setVisible(mark != NO_MARK);
    static_cast<Panel&>(dot).setLook(mark == MARK_UNSEEN ? "dot-new" : "dot");
}
