// Buttons and tabs. The contents of a button are children like any other and go down with a press.
#pragma once

#include "engine/ui/image.hpp"
#include "engine/ui/panel.hpp"

// What a finger needs, also where the drawing is smaller.
inline constexpr float SMALLEST_TOUCH = 64;

class Button : public Panel
{
public:
    Button();
    explicit Button(std::string_view look) : Button() { setLook(look); }

    void setLook(std::string_view look) override;

    // The main text; made when first set.
    void setCaption(std::string_view caption);
    [[nodiscard]] std::string caption() const;
    // A picture on the button, in place of the old one.
    void setPicture(std::string_view picture);

    // Grey, whether or not it takes touches.
    void setDimmed(bool dimmed);
    [[nodiscard]] bool dimmed() const { return dimmed_; }
    // Both at once: bright and enabled, or grey and dead.
    void setActive(bool active);

    // The one of several that is on, such as a tab.
    void setChosen(bool chosen);
    [[nodiscard]] bool chosen() const { return chosen_; }

    [[nodiscard]] bool hit(Vec2 own) const override;

protected:
    Button(const Button& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Button(*this)); }
    void onPressed(bool pressed) override;
    void onClicked() override;
    void beforeArranging() override { raise(); }
    void afterArranging() override { sink(); }
    [[nodiscard]] Text* captionText() const;

private:
    void refresh();
    void sink();
    void raise();

    bool down_ = false;
    bool dimmed_ = false;
    bool chosen_ = false;
    float depth_ = 0;
    std::vector<Weak<Node>> sunk_; // what went down with the press
};

// Buttons of which one is chosen. They are its children, counted from 0.
class Tabs : public Panel
{
public:
    Tabs() = default;

    // Heard when a tap chooses another one.
    void onChoose(std::function<void(int)> call) { choose_ = std::move(call); }
    void choose(int index);
    [[nodiscard]] int chosen() const { return chosen_; }
    [[nodiscard]] Button* tab(int index) const;

protected:
    friend class Button;
    Tabs(const Tabs& other) : Panel(other), chosen_(other.chosen_) {}
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Tabs(*this)); }
    void afterArranging() override;
    void tapped(const Button& button);

private:
    std::function<void(int)> choose_;
    int chosen_ = 0;
};
