// The buttons for what is selected on the city's map: a building, a grove. They slide up in place of the
// display's lower part, and go when something else is tapped, dragged or opened, or with Escape.
#pragma once

#include "city/buildings/on_plot.hpp"
#include "city/city_feature.hpp"
#include "data/end_time.hpp"
#include "game/building_options.hpp"

#include <optional>
#include <string>

struct BarButton
{
    std::string_view id; // its node's name
    std::string_view icon;
    OptionCaption caption;
    std::optional<std::int64_t> price{};
    std::optional<EndTime> end{};
    bool highlighted = false;
    std::function<void()> then;
};
struct BarContents
{
    std::string title;
    std::vector<BarButton> buttons{};
};

class OptionBar : public CityFeature
{
public:
    explicit OptionBar(CityView& city);

    // The contents are asked for again whenever they may have changed; without a title nothing is left to
    // show. False if that is selected already. Meanwhile the signs of all others are hidden.
    bool show(const OnPlot& selected, std::function<BarContents()> contents);
    void clearnButton();
    // nullptr while the bar is away.
    [[nodiscard]] const Node* selected() const { return contents_ ? selected_.get() : nullptr; }

private:
    void showSigns(const Node* only);
    void refresh();
    void fill(const std::vector<BarButton>& buttons);

    Panel& bar_;
    Weak<Node> selected_;
    std::function<BarContents()> contents_;
    std::vector<std::string_view> shown_; // ids, to leave the buttons alone that stay
};
