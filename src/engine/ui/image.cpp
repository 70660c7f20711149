#include "engine/ui/image.hpp"

#include "engine/base/text.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/style.hpp"

void Image::fit(std::optional<float> width, std::optional<float> height)
{
    const Size before = size();
    Widget::fit(width, height);
    if (size() == before)
        placeChildren(*this, bounds());
}

void Image::onResize()
{
    WidgetOf::onResize();
    placeChildren(*this, bounds());
}

Text::Text(std::string_view text, std::string_view look) : WidgetOf(text)
{
    setLook(look);
}

void Text::setLook(std::string_view words)
{
    look_ = words;
    setStyle(textLook(words));
}

void Text::setColourName(std::string_view word)
{
    setLook(concat(std::string_view(look_).substr(0, look_.find(' ')), ' ', word));
}

void Text::fit(std::optional<float> width, std::optional<float> height)
{
    setBox({width.value_or(0), height.value_or(0)});
}
