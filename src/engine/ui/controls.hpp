// Check box, slider, loading bar and progress ring. None of them calls back when it is set by code.
#pragma once

#include "engine/ui/button.hpp"

class CheckBox : public Button
{
public:
    CheckBox();
    void setChecked(bool checked);
    [[nodiscard]] bool checked() const { return checked_; }
    void onChange(std::function<void(bool)> call) { change_ = std::move(call); }

protected:
    CheckBox(const CheckBox& other) : Button(other), checked_(other.checked_) {}
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new CheckBox(*this)); }
    void onClicked() override;

private:
    bool checked_ = false;
    std::function<void(bool)> change_;
};

// A trough that fills from the left. Beyond 100 per cent it stays full.
class Bar : public Panel
{
public:
    Bar();
    void setLook(std::string_view look) override;
    void setPercent(float percent);
    [[nodiscard]] float percent() const { return percent_; }

protected:
    Bar(const Bar& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Bar(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onResize() override;
    // How far the filling reaches, from the left.
    [[nodiscard]] virtual float reached() const;
    void refreshFilling();

private:
    NodePtr filling_;
    float margin_ = 0;
    float least_ = 0;
    float percent_ = 0;
};

// Whole steps from 0 to the highest value.
class Slider : public Bar
{
public:
    Slider();
    void setHighest(int highest);
    [[nodiscard]] int highest() const { return highest_; }
    void setLowest(int lowest);
    [[nodiscard]] int lowest() const { return lowest_; }
    void setValue(int value); // silent
    [[nodiscard]] int value() const { return value_; }

    void onChange(std::function<void(int)> call) { change_ = std::move(call); }
    void onRelease(std::function<void(int)> call) { release_ = std::move(call); }

    Answer touch(Touch& touch) override;
    [[nodiscard]] bool hit(Vec2 own) const override;

protected:
    Slider(const Slider& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Slider(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

    [[nodiscard]] float reached() const override;

private:
    void follow(Vec2 finger);

    NodePtr knob_;
    int lowest_ = 0;
    int highest_ = 100;
    int value_ = 0;
    int finger_ = -1;
    bool held_ = false;
    bool dragging_ = false;
    std::function<void(int)> change_;
    std::function<void(int)> release_;
};

// A pie of its picture, from the top clockwise.
using Ring = WidgetOf<RadialProgress>;
