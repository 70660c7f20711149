// Figures and effects made of parts that move by keys; see figure.hpp for their files. A file is read once,
// however many play it. What is hidden or off the screen costs nothing, but its time goes on.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/scene/node.hpp"

#include <functional>
#include <memory>

struct Figure;

class Armature : public Node
{
public:
    explicit Armature(std::string_view figure);
    ~Armature() override;
    [[nodiscard]] static bool exists(std::string_view figure);

    enum class Repeat
    {
        AsFile, // looped, unless the file says that the movement is played once
        Once,
        Loop
    };
    // A movement that the figure does not know changes nothing, and gives back false.
    bool play(std::string_view movement, Repeat repeat = Repeat::AsFile);
    bool play(int movement, Repeat repeat = Repeat::AsFile); // by its place in the file
    void stop();                                             // stays in its pose
    [[nodiscard]] bool playing() const;
    [[nodiscard]] std::string_view movement() const;
    [[nodiscard]] bool has(std::string_view movement) const;
    [[nodiscard]] Seconds length() const; // of the running movement, at speed 1
    void setSpeed(float speed);
    [[nodiscard]] float speed() const { return speed_; }

    // At the end of each round, also of the only one.
    void onLoop(std::function<void()> call);
    // When a movement that is played once is over. It then stays in its last pose.
    void onEnd(std::function<void()> call);

protected:
    Armature(const Armature& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Armature(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onEnter() override;
    void onExit() override;

private:
    friend class ArmatureWatch;
    // Seconds since the movement began, at speed 1. In days a float would get too coarse for single frames.
    [[nodiscard]] double played() const;
    [[nodiscard]] float poseTime() const;
    void rebase(double played);
    void watch();
    bool report();

    std::shared_ptr<const Figure> figure_;
    int movement_ = -1;
    bool once_ = false;
    bool stopped_ = false;
    float speed_ = 1;
    double played_ = 0; // at the moment `since_`
    Millis since_{0};
    std::int64_t rounds_ = 0; // that the call-back has heard of
    std::function<void()> loop_;
    std::function<void()> end_;
};
