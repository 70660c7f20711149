#include "kit/scroll_row.hpp"

namespace {
constexpr float IN_SIGHT = 3;
}

std::unique_ptr<ScrollView> createScrollRow(std::vector<NodePtr> widgets)
{
    auto view = std::make_unique<ScrollView>();
    if (widgets.empty())
        return view;
    const Size slot = widgets.front()->size();
    view->setDirection(Direction::Horizontal);
    view->setScrollBar(false);
    view->setSize({IN_SIGHT * slot.width, slot.height});
    view->setContentSize({float(widgets.size()) * slot.width, slot.height});
    Vec2 middle{slot.width / 2, slot.height / 2};
    for (NodePtr& node : widgets) {
        if (auto* const widget = node->asWidget())
            widget->setPlacement(nullptr); // its slot holds, not the place in its layout
        node->setAnchor({0.5f, 0.5f});
        node->setPosition(middle);
        view->content().add(std::move(node));
        middle.x += slot.width;
    }
    view->scrollToStart();
    return view;
}
