#include "engine/ui/button.hpp"

#include <algorithm>
#include <utility>

namespace {

constexpr std::string_view CAPTION = "Text_caption";
constexpr std::string_view PICTURE = "Image_picture";
constexpr float CAPTION_MARGIN = 12;
constexpr float SMALLEST_CAPTION = 16;
constexpr Colour PRESSED_TINT{215, 215, 215, 255};

std::shared_ptr<const Placement> captionPlace(float drop)
{
    auto place = std::make_shared<Placement>();
    place->across.near = place->across.far = Length{0, CAPTION_MARGIN};
    place->up.near = Length{0, -drop};
    place->up.far = Length{0, drop};
    return place;
}

void setGrey(const Node& group, bool grey)
{
    for (const NodePtr& child : group.children()) {
        if (auto* const picture = dynamic_cast<Sprite*>(child.get()))
            picture->setGrey(grey);
        setGrey(*child, grey);
    }
}

} // namespace

Button::Button()
{
    setEnabled(true);
    setSound("tap");
    setAnchor({0.5f, 0.5f});
}

Button::Button(const Button& other) : Panel(other), dimmed_(other.dimmed_), chosen_(other.chosen_) {}

void Button::setLook(std::string_view look)
{
    Panel::setLook(look);
    refresh();
}

Text* Button::captionText() const
{
    for (const NodePtr& child : children())
        if (child->name() == CAPTION)
            return dynamic_cast<Text*>(child.get());
    return nullptr;
}

std::string Button::caption() const
{
    const Text* const text = captionText();
    return text ? text->text() : "";
}

void Button::setCaption(std::string_view caption)
{
    Text* text = captionText();
    if (!text) {
        text = &make<Text>();
        text->setName(CAPTION);
        const Style* const style = look().empty() ? nullptr : findStyle(look());
        text->setPlacement(captionPlace(style ? style->textDrop : 0));
        text->setAlign(Align::Middle, Align::Middle);
        text->setWrap(Wrap::Never);
        text->setSmallestSize(SMALLEST_CAPTION);
        refresh();
    }
    text->setText(caption);
    arrange();
}

void Button::setPicture(std::string_view name)
{
    auto* image = dynamic_cast<Image*>(find(PICTURE));
    if (!image) {
        image = &make<Image>();
        image->setName(PICTURE);
        image->setAnchor({0.5f, 0.5f});
        image->setPlacement(std::make_shared<Placement>());
    }
    image->setPicture(name);
    arrange();
}

void Button::setDimmed(bool dimmed)
{
    if (std::exchange(dimmed_, dimmed) == dimmed)
        return;
    if (!dimmed)
        setGrey(*this, false);
    refresh();
}

void Button::setActive(bool active)
{
    setEnabled(active);
    setDimmed(!active);
}

void Button::setChosen(bool chosen)
{
    if (std::exchange(chosen_, chosen) != chosen)
        refresh();
}

bool Button::hit(Vec2 own) const
{
    const Vec2 around{std::max(0.f, SMALLEST_TOUCH - size().width) / 2,
                      std::max(0.f, SMALLEST_TOUCH - size().height) / 2};
    const Rect reach{-around.x, -around.y, size().width + 2 * around.x, size().height + 2 * around.y};
    // A name or a price that sticks out of the button belongs to it.
    return reach.contains(own) || std::ranges::any_of(children(), [own](const NodePtr& child) {
               return child->visible() && dynamic_cast<const Panel*>(child.get()) &&
                      child->boundsInParent().contains(own);
           });
}

void Button::onPressed(bool pressed)
{
    down_ = pressed;
    refresh();
}

void Button::onClicked()
{
    if (auto* const tabs = dynamic_cast<Tabs*>(parent()))
        tabs->tapped(*this);
}

void Button::refresh()
{
    const Style* const style = this->look().empty() ? nullptr : findStyle(this->look());
    const bool hasGround = style && !style->picture.empty();
    if (dimmed_ && (!hasGround || style->dimmed.empty()))
        setGrey(*this, true); // else a picture may be grey for a reason of its own
    if (hasGround) {
        const std::string& normal = chosen_ && !style->chosen.empty() ? style->chosen : style->picture;
        if (dimmed_)
            setGround(style->dimmed.empty() ? normal : style->dimmed, style->dimmed.empty());
        else if (down_)
            setGround(style->pressed.empty() ? normal : style->pressed, false,
                      style->pressed.empty() ? PRESSED_TINT : WHITE);
        else
            setGround(normal);
    } else {
        setTint(down_ ? PRESSED_TINT : WHITE);
    }
    if (Text* const caption = captionText())
        caption->setLook(!style || style->text.empty() ? "button"
                         : dimmed_                     ? style->dimmedText
                                                       : style->text);
    raise();
    depth_ = style && down_ ? style->pressDepth : 0;
    sink();
}

void Button::sink()
{
    if (depth_ == 0)
        return;
    for (const NodePtr& child : children()) {
        child->setPosition(child->position() - Vec2{0, depth_});
        sunk_.emplace_back(child.get());
    }
}

void Button::raise()
{
    for (const Weak<Node>& child : std::exchange(sunk_, {}))
        if (child)
            child->setPosition(child->position() + Vec2{0, depth_});
}

Button* Tabs::tab(int index) const
{
    for (const NodePtr& child : children())
        if (auto* const button = dynamic_cast<Button*>(child.get()); button && index-- == 0)
            return button;
    return nullptr;
}

void Tabs::choose(int index)
{
    chosen_ = index;
    for (int i = 0; Button* const button = tab(i); ++i)
        button->setChosen(i == index);
}

void Tabs::afterArranging()
{
    choose(chosen_);
}

void Tabs::tapped(const Button& button)
{
    int index = 0;
    while (tab(index) && tab(index) != &button)
        ++index;
    if (index == chosen_)
        return;
    choose(index);
    if (const auto call = choose_)
        call(index);
}
