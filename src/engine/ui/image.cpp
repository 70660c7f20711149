/*
 * Lays the children of a picture out within its bounds, lets a picture tell the canvas when it
 * covers the whole view, and turns style words into the look of a text.
 */
#include "engine/ui/image.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/texture.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/style.hpp"

void Image::fit(std::optional<float> width, std::optional<float> height)
{
    const Size before = size();
    Widget::fit(width, height);
    // onResize places the children too, so this is for a fit that left the size as it was.
    if (size() == before)
        placeChildren(*this, bounds());
}

// A picture that fills the stage hides all beneath, once it is there itself.
void Image::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    const Rect view = canvas.view();
    const bool fills = placement() && placement()->covers && colour.a == 255 && canvas.clip() == view &&
                       place.bounds(bounds()).intersection(view) == view;
    if (fills && picture() && picture()->texture && picture()->texture->ready())
        canvas.cover();
    WidgetOf::paint(canvas, place, colour);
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
    // Keeps the first word and puts the colour behind it: "num bad" with "good" becomes "num
    // good". A look without a space is kept whole.
    setLook(concat(std::string_view(look_).substr(0, look_.find(' ')), ' ', word));
}

void Text::fit(std::optional<float> width, std::optional<float> height)
{
    setBox({width.value_or(0), height.value_or(0)});
}
