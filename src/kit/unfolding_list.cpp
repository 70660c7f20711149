#include "kit/unfolding_list.hpp"

#include "engine/base/log.hpp"

namespace {

constexpr Seconds TURNING = 0.12s;
constexpr int TURN = 0xF01D; // the key of the action

int unfoldedIndex(const ListView& list)
{
    for (int i = 0; list.unfolded() && i < list.count(); ++i)
        if (list.row(i) == list.unfolded())
            return i;
    return -1;
}

// Folds all for an index without a row.
void unfold(ListView& list, const UnfoldingRows& rows, int index)
{
    list.fold();
    const Node* const details = list.find("Panel_details");
    if (!details)
        return logError(list.name(), " has no Panel_details");
    if (const Node* const row = list.row(index)) {
        NodePtr panel = copyOf(*details);
        rows.fillDetails(*panel, index);
        list.unfold(*row, std::move(panel));
    }
    for (int i = 0; i < list.count(); ++i)
        if (Node* const arrow = list.row(i)->find("Image_fold"))
            arrow->run(act::rotateTo(TURNING, i == index ? 90 : 0), TURN);
}

} // namespace

void showUnfolding(ListView& list, UnfoldingRows given)
{
    const auto rows = std::make_shared<const UnfoldingRows>(std::move(given));
    const int before = unfoldedIndex(list), now = rows->unfolded.value_or(before);
    const Vec2 offset = list.offset();
    list.show(rows->count, [&](Node& row, int index) {
        rows->fill(Form(row), index);
        Form::onClick(dynamic_cast<Widget&>(row), [&list, rows, index] {
            if (!rows->unfolds || rows->unfolds(index))
                unfold(list, *rows, unfoldedIndex(list) == index ? -1 : index);
        });
    });
    if (before < 0)
        return;
    const bool unfolds = list.row(now) && (!rows->unfolds || rows->unfolds(now));
    unfold(list, *rows, unfolds ? now : -1);
    if (now == before)
        list.scrollTo(offset);
}
