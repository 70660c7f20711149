// The head-up display of the city and the maps: one frame, cityScene.layout, into which features put their
// buttons (buttons.hpp) and whatever else they show there (part.hpp). Every indicator is a function of the
// data, shown anew whenever that has changed.
#pragma once

#include "display/buttons.hpp"
#include "display/part.hpp"

// Raised before a tap on the display does its work: a menu that is open on the scene closes.
struct DisplayTapped
{
    const Node* widget = nullptr; // none when it is the tutorial that wants the menu closed
};

class Display : public Node, private Owner
{
public:
    Display(Size window, DisplayScenes scene, const DisplayContents& contents = displayContents());

    [[nodiscard]] DisplayScenes scene() const { return scene_; }
    // Like Form::onClick, and raises DisplayTapped.
    static void onTap(Node& widget, std::function<void()> call);

    // The icon of "food", "lumber", "stone", "gold" or "diamond" grows for a moment.
    void ResUIAction(std::string_view resource);
    // Where a window stands, the upper row comes out of its shade for a while: something flies there.
    void showArrivals(Seconds time);
    // Makes room for a menu at the lower edge.
    void showBottom(bool shown);
    // The same for one in the middle, which reaches over the queues too.
    void makeRoom(bool made);

    // The button of a feature, shown or not; nullptr if this scene has none.
    [[nodiscard]] Node* buttonOf(OpenButtonID feature) const;
    // Shows the buttons that are due, with their dots, without waiting for the data to change.
    void switchButtons();

protected:
    void onResize() override { doLayout(layout_, size()); }
    void onExit() override;

private:
    struct Placed
    {
        DisplayButton button;
        Node* node;
    };
    void addButtons(std::vector<DisplayButton> buttons);
    void showFace(Node& node, const ButtonFace& face);
    void showHints();
    void retreat(bool away);
    void lift(bool up);

    const DisplayScenes scene_;
    Panel& layout_;
    std::vector<Placed> buttons_;
    std::vector<DisplayHint> hints_;
    DisplayParts parts_;
    bool away_ = false;   // but for the upper row: a window stands on the scene
    bool lifted_ = false; // above that window
    Started lowering_;
};

// Of the running scene; nullptr if that has none.
[[nodiscard]] Display* currentDisplay();
