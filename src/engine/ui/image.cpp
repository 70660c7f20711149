#include "engine/ui/image.hpp"

#include "engine/base/text.hpp"
#include "engine/ui/style.hpp"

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
