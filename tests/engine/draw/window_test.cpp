#include "pictures.hpp"

#include "engine/draw/shader.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/canvas.hpp"

#include <cstdlib>
#include <SDL.h>

namespace {

// A real window of SDL's, on a screen that exists only in memory.
class WindowTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        makeTestPictures();
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
    }
    void SetUp() override
    {
        std::string problem;
        window_ = Window::open({.size = Size{640, 360}}, &problem);
        ASSERT_TRUE(window_) << problem;
    }
    static void push(
        Uint32 type, const std::function<void(SDL_Event&)>& fill = [](SDL_Event&) {})
    {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    }

    ManualClock clock_;
    std::unique_ptr<Window> window_;
    Stage stage_{clock_};
};

// Writes down what it feels.
class Pad : public Node
{
public:
    Pad()
    {
        setSize({5000, 5000});
        setTouchable(true);
    }
    Answer touch(Touch& touch) override
    {
        const char* const phases[]{"began", "moved", "ended", "cancelled"};
        felt += concat(phases[int(touch.phase)], touch.finger, " ", int(touch.position.x), ",",
                       int(touch.position.y), "; ");
        return Answer::Keep;
    }
    std::string felt;
};

TEST_F(WindowTest, MouseAndFingersReachTheStageInItsOwnUnits)
{
    Pad& pad = stage_.scene().make<Pad>();
    const auto mouse = [](SDL_Event& event) {
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = 320;
        event.button.y = 90;
    };
    const auto finger = [](SDL_FingerID id, float x) {
        return [=](SDL_Event& event) {
            event.tfinger.fingerId = id;
            event.tfinger.x = x;
        };
    };
    push(SDL_MOUSEBUTTONDOWN, mouse);
    push(SDL_MOUSEBUTTONUP, mouse);
    push(SDL_FINGERDOWN, finger(70, 0));
    push(SDL_FINGERDOWN, finger(71, 0.5f));
    push(SDL_FINGERUP, finger(70, 0));
    push(SDL_FINGERDOWN, finger(72, 0.25f)); // takes the number that is free again
    push(SDL_APP_DIDENTERBACKGROUND);
    EXPECT_TRUE(window_->frame(stage_));
    EXPECT_EQ(pad.felt,
              "began0 640,540; ended0 640,540; began1 0,720; began2 640,720; ended1 0,720; began1 320,720; "
              "cancelled1 320,720; cancelled2 640,720; ");
}

TEST_F(WindowTest, ShortcutsLieWhereTheyAlwaysDoAndWriteNothing)
{
    std::string heard;
    window_->onKey = [&](const Key& key) { heard += concat(key.control ? "Ctrl+" : "", key.name, ' '); };
    window_->onText = [&](std::string_view text) { heard += concat('"', text, "\" "); };
    const auto press = [&](SDL_Keycode writes, SDL_Scancode place, SDL_Keymod held, const char* text) {
        push(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym = {place, writes, Uint16(held), 0}; });
        push(SDL_TEXTINPUT, [&](SDL_Event& event) { SDL_strlcpy(event.text.text, text, 32); });
        EXPECT_TRUE(window_->frame(stage_));
        return std::exchange(heard, {});
    };
    EXPECT_EQ(press(0x43C, SDL_SCANCODE_V, KMOD_LCTRL, "м"), "Ctrl+V ");
    EXPECT_EQ(press('a', SDL_SCANCODE_Q, KMOD_LCTRL, "a"), "Ctrl+A ") << "where the French have theirs";
    EXPECT_EQ(press('q', SDL_SCANCODE_Q, SDL_Keymod(KMOD_LCTRL | KMOD_LALT), "@"), "Q \"@\" ");
}

TEST_F(WindowTest, TheStageFollowsTheWindow)
{
    push(SDL_WINDOWEVENT, [](SDL_Event& event) {
        event.window.event = SDL_WINDOWEVENT_SIZE_CHANGED;
        event.window.data1 = 600;
        event.window.data2 = 600;
    });
    EXPECT_TRUE(window_->frame(stage_));
    EXPECT_EQ(stage_.size(), (Size{1280, 1280}));
    push(SDL_QUIT);
    EXPECT_FALSE(window_->frame(stage_));
}

TEST_F(WindowTest, PicturesOutliveTheGraphicsContext)
{
    stage_.scene().make<Sprite>("test/frame");
    const std::optional<Bitmap> before = window_->takeShot(stage_);
    push(SDL_RENDER_DEVICE_RESET);
    EXPECT_TRUE(window_->frame(stage_));
    const std::optional<Bitmap> after = window_->takeShot(stage_);
    ASSERT_TRUE(before && after);
    EXPECT_EQ(before->rgba, after->rgba);
}

// Shows its picture through a shader that takes the red away by the first value.
class Filtered : public Sprite
{
public:
    using Sprite::Sprite;

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override
    {
        static const Shader shader(
            "return texture(picture, uv) * vec4(values.x, 1.0, 1.0, 1.0) * texture(second, uv * 9.0);");
        canvas.useEffect({&shader, picture()->texture, {0.5f, 0, 0, 0}});
        Sprite::paint(canvas, place, colour);
        canvas.useEffect({});
    }
};

using ShaderTest = DrawTest;

TEST_F(ShaderTest, AnEffectDrawsWithItsOwnProgram)
{
    at(scene_.make<Filtered>("test/island"), 0, 0);
    at(scene_.make<Sprite>("test/island"), 30, 0);
    const Bitmap image = shot();
    EXPECT_NE(pixel(image, 14, 14), pixel(image, 44, 14));
    EXPECT_LE(pixel(image, 14, 14).r, 128);
    EXPECT_EQ(pixel(image, 44, 14), (Colour{255, 128, 0}));
}

} // namespace
