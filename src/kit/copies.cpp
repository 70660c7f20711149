#include "kit/copies.hpp"

#include "kit/form.hpp"

void showCopies(Node& holder, std::string_view layout, std::size_t count,
                const std::function<void(Node&, std::size_t)>& fill)
{
    while (holder.children().size() > count)
        holder.children().back()->remove();
    while (holder.children().size() < count)
        holder.add(holder.children().empty() ? loadLayout(layout) : holder.children().front()->clone());
    for (std::size_t index = 0; index < count; ++index)
        fill(*holder.children()[index], index);
}
