// Two banks of cloud that close over a scene before it is left, and part over the next one. Put them above
// everything else; while they can be seen, nothing below them can be touched.
#pragma once

#include "engine/scene/node.hpp"

#include <functional>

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
