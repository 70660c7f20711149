/*
 * Places rectangles on as few pages as a simple greedy search finds, without turning them. Sizes
 * are widened by a gap and taken from the tallest down; each goes to the first page with room, at
 * the highest free spot there, and a new page is opened if none has any. Results keep the order of
 * the input, and pages are cut down to what was used.
 */
#include "artpack/packing.hpp"

#include <algorithm>
#include <numeric>
#include <optional>

namespace {

// A page that is filled from the top: it knows only how far down each stretch of its width is taken.
class Page
{
public:
    explicit Page(int width, int height) : height_(height), skyline_{{0, 0, width}} {}

    // Changes the page only if there is room. Of equally high spots the leftmost wins, as the
    // search runs from the left and a later one must be strictly higher up.
    std::optional<Place> add(Size size)
    {
        std::optional<Place> best;
        for (std::size_t first = 0; first < skyline_.size(); ++first) {
            const std::optional<int> y = fit(first, size.width);
            if (y && *y + size.height <= height_ && (!best || *y < best->y))
                best = Place{0, skyline_[first].x, *y};
        }
        if (best)
            take(best->x, size.width, best->y + size.height);
        return best;
    }

    // The box around everything placed, gaps included; untouched stretches at the right don't
    // count.
    [[nodiscard]] Size used() const
    {
        Size size;
        for (const Stretch& stretch : skyline_) {
            size.height = std::max(size.height, stretch.y);
            if (stretch.y > 0)
                size.width = stretch.x + stretch.width;
        }
        return size;
    }

private:
    // Stretches lie from left to right without holes and together cover the page's width.
    struct Stretch
    {
        int x, y, width;
    };

    // How far down something must lie that begins at this stretch.
    [[nodiscard]] std::optional<int> fit(std::size_t index, int width) const
    {
        // With stretches 50 wide at depth 40 and 30 wide at depth 20, a width of 60 from the first
        // must lie at 40. Running off the right edge means no fit.
        int y = 0;
        for (; width > 0; ++index) {
            if (index == skyline_.size())
                return std::nullopt;
            y = std::max(y, skyline_[index].y);
            width -= skyline_[index].width;
        }
        return y;
    }

    // Here x is the start of a stretch, as add passes it. Taking 60 by 30 from an empty page 256
    // wide leaves 60 at depth 30 and 196 at depth 0. Space covered from above is given up.
    void take(int x, int width, int bottom)
    {
        std::vector<Stretch> next;
        for (const Stretch& old : skyline_) {
            const int end = old.x + old.width;
            if (old.x < x)
                next.push_back({old.x, old.y, std::min(end, x) - old.x});
            if (old.x <= x && x < end)
                next.push_back({x, bottom, width});
            if (end > x + width) {
                const int from = std::max(old.x, x + width);
                next.push_back({from, old.y, end - from});
            }
        }
        skyline_ = std::move(next);
    }

    int height_;
    std::vector<Stretch> skyline_;
};

// Rounds up to a multiple of GAP and adds one more: with a GAP of 4, 10 and 12 become 16, and 13
// becomes 20.
int withGap(int length)
{
    return (length + 2 * GAP - 1) / GAP * GAP;
}

// Small sheets get small pages, so that little memory lies idle.
int pageWidth(const std::vector<Size>& sizes)
{
    long area = 0;
    int widest = 0;
    for (const Size& size : sizes) {
        area += static_cast<long>(withGap(size.width)) * withGap(size.height);
        widest = std::max(widest, withGap(size.width));
    }
    int width = 256;
    // Doubles until a square of that width could hold the total area: 20 pictures of 104 by 104
    // with their gaps need 216320 pixels, so 256 is too small and 512 will do.
    while (width < MAX_PAGE && (width < widest || static_cast<long>(width) * width < area))
        width *= 2;
    return width;
}

} // namespace

Packing pack(const std::vector<Size>& sizes)
{
    std::vector<std::size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0U);
    // Stable, so that equal heights keep their order and the same input gives the same pages.
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return sizes[a].height > sizes[b].height; });

    const int width = pageWidth(sizes);
    std::vector<Page> pages;
    Packing packing;
    packing.places.resize(sizes.size());
    for (const std::size_t index : order) {
        const Size size{withGap(sizes[index].width), withGap(sizes[index].height)};
        std::optional<Place> place;
        // Earlier pages are tried again, so that small pictures can fill what tall ones left free.
        for (std::size_t page = 0; page < pages.size() && !place; ++page) {
            place = pages[page].add(size);
            if (place)
                place->page = static_cast<int>(page);
        }
        if (!place) {
            // At least as large as the picture, even beyond MAX_PAGE, so the first add to a new
            // page can't fail.
            pages.emplace_back(std::max(width, size.width), std::max(MAX_PAGE, size.height));
            place = pages.back().add(size);
            place->page = static_cast<int>(pages.size()) - 1;
        }
        packing.places[index] = *place;
    }
    for (const Page& page : pages)
        packing.pages.push_back(page.used());
    // A lone picture has no neighbour to keep away from, so its page drops the gap.
    if (sizes.size() == 1)
        packing.pages.front() = sizes.front();
    return packing;
}
