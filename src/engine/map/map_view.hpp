// A land larger than the window, under fingers and mouse: dragged, thrown, pinched, and zoomed with the
// wheel. What stands on the land is a child of land() and lies in the land's own pixels, from its lower left
// corner.
#pragma once

#include "engine/base/scoped.hpp"
#include "engine/map/camera.hpp"
#include "engine/scene/node.hpp"

#include <functional>
#include <optional>
#include <vector>

// How a journey of the camera ended.
enum class Arrival
{
    Arrived,
    Replaced, // by another one
    Refused   // it never began
};

class MapView : public Node
{
public:
    explicit MapView(CameraRules rules);
    [[nodiscard]] Node& land() { return land_; }
    [[nodiscard]] const Camera& camera() const { return camera_; }
    [[nodiscard]] const CameraRules& rules() const { return rules_; }
    void setCamera(Camera camera);

    // Puts a point of the land in the middle of the window, or as near to it as the edges allow.
    void lookAt(Vec2 onLand);

    struct Journey
    {
        float speed = 2048; // window pixels a second
        bool waits = false; // refused, not replaced, while another one is under way
    };
    using Report = std::function<void(Arrival)>;
    // Goes there; `report` is called once in every case, unless the map itself is gone. Fingers wait
    // meanwhile.
    void travelTo(Vec2 onLand, Report report = {}) { travelTo(onLand, std::move(report), Journey{}); }
    void travelTo(Vec2 onLand, Report report, Journey journey);
    // About the middle of the window. Code may zoom beyond the limits that hold for fingers.
    void zoomTo(float zoom, Seconds time, Report report = {});
    [[nodiscard]] bool travelling() const { return bool(travel_.place); }

    // While the handle lives, no finger moves the land; taps go on.
    [[nodiscard]] Scoped hold();

    void onTap(std::function<void(Vec2 onLand)> call) { tap_ = std::move(call); }
    // True when a finger comes down on the land or on what stands there, false when the last one has left.
    void onTouch(std::function<void(bool touched)> call) { touched_ = std::move(call); }
    // The land begins to move under one finger or two.
    void onDrag(std::function<void()> call) { drag_ = std::move(call); }
    // The land lies elsewhere than before, whatever moved it.
    void onMove(std::function<void()> call) { move_ = std::move(call); }

    Answer touch(Touch& touch) override;
    Answer wheel(WheelTurn& turn) override;

protected:
    void onEnter() override;
    void onExit() override;
    void onResize() override;

private:
    struct Finger
    {
        int id;
        Vec2 place;
    };
    struct Travel
    {
        std::function<Camera(float share)> place; // none: the camera stands
        Seconds length{0};
        Seconds passed{0};
        Report report;
    };
    void startTravel(Travel travel);
    void frame(Seconds time);
    void glide(Seconds time);
    void followWheel(Seconds time);
    void fingerCame(const Touch& touch);
    void fingerMoved(Touch& touch);
    void fingerLeft(const Touch& touch);
    void forgetFingers();
    void beginDrag();
    void pinch(Vec2 from, Vec2 to, Vec2 other);

    CameraRules rules_;
    Node& land_;
    Camera camera_;
    Size window_; // that the camera was last fitted to
    std::vector<Finger> fingers_;
    bool tapping_ = false; // the touch under way has not moved yet
    bool dragged_ = false; // it moves the land
    int holds_ = 0;
    Glide glide_;
    double ticksDue_ = 0;
    Millis lastFrame_{0};
    Travel travel_;
    struct Wheeled
    {
        float zoom;
        Vec2 place; // of the cursor, under which the land stays
    };
    std::optional<Wheeled> wheeled_; // where the wheel has turned the zoom, which follows smoothly
    Scoped frames_;
    std::function<void(Vec2)> tap_;
    std::function<void(bool)> touched_;
    std::function<void()> drag_;
    std::function<void()> move_;
};
