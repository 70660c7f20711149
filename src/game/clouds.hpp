// Two banks of cloud that close over a scene before it is left, and part over the next one. Put them above
// everything else; while they can be seen, nothing below them can be touched.
#pragma once

#include "engine/scene/node.hpp"
#include "kit/owner.hpp"

class Clouds : public Node
{
public:
    explicit Clouds(Size window);
    void cloudClose(std::function<void()> then);
    void cloudOpen(std::function<void()> then);
    void shut(); // closed at once

protected:
    void onResize() override;

private:
    void place(float closed);
    void move(float from, float to, std::function<void()> then);

    Node* left_ = nullptr;
    Node* right_ = nullptr;
    float closed_ = 0; // from 0, gone, to 1
};

// A scene that begins under closed clouds and is left under them.
class CloudedScene : public Node, public Owner
{
public:
    CloudedScene(std::string_view name, Size window);
    // The clouds close, and `then` asks for another scene. They part again if the connection is lost
    // meanwhile.
    virtual void cloudClose(std::function<void()> then);

protected:
    void cloudOpen(std::function<void()> then);
    void onResize() override;

private:
    Clouds& clouds_;
    bool leaving_ = false;
};

// Leaves the running scene, whichever it is: behind its clouds, and by switchOnAnswer.
void leaveScene(std::function<void()> load);
// From any map to the lord's city.
void goCityView();
