// What the tutorial lays over the scene. It keeps every touch away, but for those on what its hand points at.
#pragma once

#include "engine/base/scoped.hpp"
#include "engine/ui/panel.hpp"
#include "kit/form.hpp"
#include "kit/pointer.hpp"

namespace guide {

enum class Speaker
{
    Adviser,
    Enemy
};

class GuideView : public Node
{
public:
    GuideView(std::function<void()> tapped, std::function<void()> skip);

    // Each of these three is called in every frame for as long as it holds.
    void showDialog(std::string_view text, Speaker speaker);
    void showGuideView(Node& target, float slack); // so far beside it, a touch still counts
    void showNothing(std::string_view tip);        // a text's key for whoever taps meanwhile; may be empty

private:
    enum class Face
    {
        None,
        Dialog,
        Highlight
    };
    void turnTo(Face face, Millis deaf);
    void offerSkip();
    [[nodiscard]] bool listens() const;
    void turnPage();
    [[nodiscard]] Answer begin(Vec2 place);
    Answer touch(Touch& touch) override;
    Answer wheel(WheelTurn& turn) override;
    void onEnter() override;
    void onResize() override { doLayout(layout_, size()); }

    const std::function<void()> tapped_; // the dialog, or the target
    Panel& layout_;
    const Form form_;
    Hand& hand_;
    Face face_ = Face::None;
    std::string text_;
    std::string_view tip_;
    Weak<Node> target_;
    Rect area_; // in which touches get through
    Millis listensFrom_{0};
    std::optional<int> passing_; // the finger that is let through
    Scoped return_;
};

} // namespace guide
