// Plays through the stage as a finger would: for tests, for the keyboard, and for whoever drives the game
// from a shell. What is hidden, covered or off the screen can't be tapped, and the answer says why.
#pragma once

#include "engine/scene/stage.hpp"

#include <functional>
#include <string>
#include <string_view>

class Driver
{
public:
    // `frames` lets that many frames pass; without it the caller advances the stage.
    explicit Driver(Stage& stage, std::function<void(int)> frames = {})
        : stage_(stage), frames_(std::move(frames))
    {}

    // Names may be paths ("Panel_a/Button_ok") and are counted with "#": "Button_go#2" is the third one.
    // An empty answer means that it worked; otherwise it says why not.
    std::string tap(std::string_view name);
    std::string tap(Node& node);
    std::string tap(Vec2 place);
    // The finger stays down for as long as `meanwhile` runs.
    std::string hold(std::string_view name, const std::function<void()>& meanwhile);
    std::string drag(std::string_view name, Vec2 way);
    std::string wheel(std::string_view name, float steps);
    std::string pinch(std::string_view name, float factor);
    std::string type(std::string_view text);
    std::string key(std::string_view name); // "Return", "Left", "Shift+Left", "Ctrl+V" …

    [[nodiscard]] Node* find(std::string_view name) const;
    // Whether it could be tapped now.
    [[nodiscard]] bool shows(std::string_view name) const { return target(name).problem.empty(); }
    // The same, but a text only has to be on the screen.
    [[nodiscard]] bool hasAppeared(std::string_view name) const;
    // All that can be read on a node and inside it, from top to bottom.
    [[nodiscard]] std::string text(std::string_view name) const;
    [[nodiscard]] std::string tree(std::string_view name = "") const;

private:
    struct Target
    {
        Node* node = nullptr;
        Vec2 place;
        std::string problem;
    };
    [[nodiscard]] Target target(std::string_view name) const;
    [[nodiscard]] Target target(Node& node) const;
    std::string tap(const Target& target);
    void pass(int frames);

    Stage& stage_;
    std::function<void(int)> frames_;
};
