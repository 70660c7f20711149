/*
 * Opens an SDL window with an OpenGL ES context and lets a stage live in it. Each frame hears the
 * waiting events, fits the stage to the window, advances it and then shows it. Showing fills a
 * spare canvas and compares it with the one on the screen, so that an unchanged picture costs no
 * drawing; after drawing, the two canvases change places. Without a window the same frames run
 * with events alone, and shots are drawn in an offscreen context.
 */
#include "engine/draw/window.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/faces.hpp"
#include "engine/draw/offscreen.hpp"
#include "engine/draw/renderer.hpp"
#include "engine/draw/texture.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/canvas.hpp"

#include <array>
#include <cstring>
#include <ranges>
#include <SDL.h>
#include <thread>

namespace {

constexpr Size LEAST_SIZE{800, 450}; // the smallest texts can still be read
// Part of a frame's 16.7 ms; what isn't loaded by then is left for the next frames.
constexpr Millis LOADING_A_FRAME(6);
constexpr Millis LOADING_AT_START(1000); // nothing moves yet that could stutter
// Rounded down to 16,666 microseconds.
constexpr auto FRAME = std::chrono::microseconds(1'000'000 / 60);
constexpr int SHADED_FRAMES = 3; // the land beneath a window moves a third as often
// Four frames a second keep events and the stage going while nothing is drawn.
constexpr auto HIDDEN_FRAME = std::chrono::milliseconds(250);

// The quads of a canvas from one on, with all that decides how they look.
struct Part
{
    // Only referred to, so the canvas must outlive the part.
    const Canvas& canvas;
    std::uint32_t from = 0;

    [[nodiscard]] std::span<const Vertex> vertices() const
    {
        return canvas.vertices().subspan(std::size_t(from) * 4);
    }
    // Numbers the quads anew from the start of the part, so that parts beginning at different
    // places can be compared. From 10 on, a batch of the quads 8 to 12 becomes 3 quads from 0.
    [[nodiscard]] std::vector<Canvas::Batch> batches() const
    {
        std::vector<Canvas::Batch> found;
        for (Canvas::Batch batch : canvas.batches()) {
            const std::uint32_t end = batch.firstQuad + batch.quadCount;
            if (end <= from)
                continue;
            const std::uint32_t first = std::max(batch.firstQuad, from);
            batch.firstQuad = first - from;
            batch.quadCount = end - first;
            found.push_back(batch);
        }
        return found;
    }
};

// Compares the vertices byte by byte, so the slightest movement counts as a change. Empty parts
// are kept from memcmp, which must not be given a null pointer.
bool looksLike(const Part& a, const Part& b)
{
    const auto x = a.vertices();
    const auto y = b.vertices();
    return a.canvas.view() == b.canvas.view() && a.canvas.density() == b.canvas.density() &&
           x.size() == y.size() && (x.empty() || std::memcmp(x.data(), y.data(), x.size_bytes()) == 0) &&
           a.batches() == b.batches();
}

// The last quad of plain colour over the whole picture, such as the shade beneath a window; or the first quad
// of all.
std::uint32_t findShade(const Canvas& canvas)
{
    const Rect view = canvas.view();
    const auto vertices = canvas.vertices();
    // Goes from the topmost batch down, since only what lies above the last shade has to be
    // compared exactly.
    for (const Canvas::Batch& batch : canvas.batches() | std::views::reverse) {
        // A texture, an effect or a narrower clip could let what lies beneath show in full
        // somewhere.
        if (batch.texture || batch.effect.shader || batch.clip != view)
            continue;
        // Tests and then counts down, so the quads run from the last of the batch to its first,
        // even if that is 0.
        for (std::uint32_t quad = batch.firstQuad + batch.quadCount; quad-- > batch.firstQuad;) {
            // The first and third vertices are opposite corners.
            const Vertex& low = vertices[std::size_t(quad) * 4];
            const Vertex& high = vertices[std::size_t(quad) * 4 + 2];
            if (low.x <= view.x && low.y <= view.y && high.x >= view.right() && high.y >= view.top())
                return quad;
        }
    }
    // Also the answer when there is no shade; either way nothing lies beneath quad 0 that could be
    // treated apart.
    return 0;
}

void fill(Canvas& canvas, const Stage& stage, int pixelHeight)
{
    const Size size = stage.size();
    // The density is in pixels for one unit: 1080 pixels for a stage 720 high give 1.5.
    canvas.begin({0, 0, size.width, size.height}, float(pixelHeight) / size.height);
    stage.draw(canvas);
}

// Always false, so that a failing step can report and return in one line.
bool fail(std::string* problem, std::string_view what)
{
    if (problem)
        *problem = concat(what, ": ", SDL_GetError());
    return false;
}

void setIcon(SDL_Window* window, const Bitmap& icon)
{
    // The surface uses these pixels without copying them and wants them writable, so this copy
    // must live until the surface is freed.
    std::vector<std::uint8_t> pixels = icon.rgba;
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface); // copies it
    SDL_FreeSurface(surface);
}

// Without a display SDL would draw where nobody sees it, unless somebody asks for that by SDL_VIDEODRIVER.
bool isSeen()
{
    // Must be called after SDL's video has started, since before that there is no driver name.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return SDL_GetHint(SDL_HINT_VIDEODRIVER) || (driver != "offscreen" && driver != "dummy");
}

// By itself a window takes two thirds of the screen, but not less than the size that screens are drawn for.
Size fitToScreen(std::optional<Size> wish)
{
    constexpr float TITLE_BAR = 40;
    SDL_Rect usable;
    if (SDL_GetDisplayUsableBounds(0, &usable) != 0)
        return wish.value_or(DESIGN_SIZE);
    // Leaves room for the title bar, which isn't part of the size given to SDL.
    const Size room{float(usable.w), float(usable.h) - TITLE_BAR};
    const float largest = std::min(room.width / DESIGN_SIZE.width, room.height / DESIGN_SIZE.height);
    // If the design fits 1.8 times, the window takes 1.2; at 1.2 it takes 1 rather than 0.8; at
    // 0.9 it takes 0.9, as more wouldn't fit.
    const float share = std::min(largest, std::max(1.f, largest * 2 / 3));
    const Size size = wish.value_or(Size{DESIGN_SIZE.width * share, DESIGN_SIZE.height * share});
    // A wished size is cut to the room as well.
    return {std::min(size.width, room.width), std::min(size.height, room.height)};
}

// Ctrl, or a Mac's command key. Ctrl and Alt together are the AltGr of some systems, which writes signs.
bool makesShortcuts(int held)
{
    return (held & (KMOD_CTRL | KMOD_GUI)) != 0 && (held & KMOD_ALT) == 0;
}

std::string nameOf(const SDL_Keysym& key)
{
    if (key.sym == SDLK_AC_BACK)
        return "Escape"; // Android's button
    if (key.sym == SDLK_KP_ENTER)
        return "Return";
    // Where the layout writes another script, the key goes by its place: shortcuts lie where they always do.
    const bool otherScript = key.sym > 0x7F && (key.sym & SDLK_SCANCODE_MASK) == 0;
    // Keys that write nothing, such as the arrows, carry the mask and keep their own names. On a
    // Russian layout the key at the place of C has the code 0x441 and is called "C".
    return otherScript ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

} // namespace

// All that touches SDL. It reads the callbacks through the window around it, so they can be set or
// changed after opening.
struct Window::Inside
{
    Window& outside;
    Size size;          // in the system's units
    Size asWindow;      // the last one that wasn't the whole screen
    Uint32 systems = 0; // SDL's, that were started for this window
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // The picture that stands on the screen, and the next one.
    std::array<Canvas, 2> canvases;
    // The other canvas, 1 - shown, is free to be filled.
    std::size_t shown = 0;
    bool outdated = true; // what is on the screen must be drawn again
    int unchanged = 0;    // frames since then in which only what lies beneath a shade moved
    // Until then loading may take the longer time for the start.
    bool drawnOnce = false;
    // Tells whether the scene on the screen is still the current one, without keeping it alive.
    Weak<Node> shownScene;
    bool hidden = false;
    bool ended = false;
    std::vector<SDL_FingerID> fingers; // a finger's number is its place here
    int heldKeys = 0;                  // as of the last event heard; SDL's own state is ahead of a slow frame

    explicit Inside(Window& around) : outside(around) {}
    ~Inside();
    bool open(const WindowOptions& options, std::string* problem);
    void hear(const SDL_Event& event, Stage& stage);
    void hearWindow(const SDL_WindowEvent& event, Stage& stage);
    void hearFinger(const SDL_TouchFingerEvent& event, Stage& stage);
    void hearKey(const SDL_KeyboardEvent& event);
    void hearText(std::string_view text) const;
    void hearComposing(std::string_view text) const;
    void setHidden(bool away, Stage& stage);
    void show(Stage& stage);
    // SDL counts from the top, the stage from the bottom. In a window of 1600 by 900 with a stage
    // of 1280 by 720, the point 400, 225 becomes 320, 540.
    [[nodiscard]] Vec2 toStage(const Stage& stage, float x, float y) const
    {
        return {x / size.width * stage.size().width, (1 - y / size.height) * stage.size().height};
    }
};

Window::Inside::~Inside()
{
    if (window) {
        // From here on textures that outlive the window regard their names as void and leave the
        // card alone.
        Texture::setContext(0);
        SDL_GL_DeleteContext(context);
        SDL_DestroyWindow(window);
    }
    // Still 0 if starting failed, and then nothing is stopped.
    SDL_QuitSubSystem(systems);
}

// May stop at any step; the destructor then clears away what was made so far.
bool Window::Inside::open(const WindowOptions& options, std::string* problem)
{
    size = options.size.value_or(DESIGN_SIZE);
    // The hints and the attributes below are set before the things they influence are made.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // one tap is one touch
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // else what is composed is cut after 31 bytes
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // it comes as a key
    // Without a window there are events all the same: the system's wish that the program end.
    const Uint32 needed = options.headless ? SDL_INIT_EVENTS : SDL_INIT_VIDEO;
    if (SDL_InitSubSystem(needed) != 0)
        return fail(problem, "there is no screen");
    systems = needed;
    if (options.headless)
        return true;
    if (!isSeen()) {
        SDL_SetError("--headless plays without one");
        return fail(problem, "there is no screen");
    }
    size = asWindow = fitToScreen(options.size);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (options.fullscreen ? Uint32(SDL_WINDOW_FULLSCREEN_DESKTOP) : 0u);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                              int(size.width), int(size.height), flags);
    if (!window)
        return fail(problem, "no window could be opened");
    SDL_SetWindowMinimumSize(window, int(std::min(size.width, LEAST_SIZE.width)),
                             int(std::min(size.height, LEAST_SIZE.height)));
    if (options.icon)
        setIcon(window, *options.icon);
    context = SDL_GL_CreateContext(window);
    if (!context)
        return fail(problem, "there is no OpenGL ES 3");
    // A new number makes textures that were loaded for an earlier context load again.
    Texture::setContext(Texture::newContext());
    SDL_GL_SetSwapInterval(1);
    // SDL may begin with text input switched on; setTyping decides about it later.
    SDL_StopTextInput();
    int width = 0;
    int height = 0;
    SDL_GetWindowSize(window, &width, &height); // the system may have given another one
    size = {float(width), float(height)};
    return true;
}

void Window::Inside::hear(const SDL_Event& event, Stage& stage)
{
    const auto position = [&](int x, int y) { return toStage(stage, float(x), float(y)); };
    switch (event.type) {
    case SDL_QUIT:
        ended = true;
        break;
    case SDL_WINDOWEVENT:
        hearWindow(event.window, stage);
        break;
    case SDL_APP_LOWMEMORY:
        if (outside.onLowMemory)
            outside.onLowMemory();
        break;
    case SDL_APP_DIDENTERBACKGROUND:
        setHidden(true, stage);
        break;
    case SDL_APP_DIDENTERFOREGROUND:
        setHidden(false, stage);
        break;
    case SDL_RENDER_DEVICE_RESET: // a phone took the graphics card away and gave it back empty
        // Names from before the loss no longer count, so each texture is brought to the card again
        // at its next use.
        Texture::setContext(Texture::newContext());
        outdated = true;
        break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
            stage.touchBegan(MOUSE, position(event.button.x, event.button.y));
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            stage.touchEnded(MOUSE);
        break;
    case SDL_MOUSEMOTION:
        // Only dragging is passed on; a mouse moving without its left button held isn't a touch.
        if ((event.motion.state & SDL_BUTTON_LMASK) != 0)
            stage.touchMoved(MOUSE, position(event.motion.x, event.motion.y));
        break;
    case SDL_MOUSEWHEEL:
        stage.wheel(position(event.wheel.mouseX, event.wheel.mouseY),
                    {event.wheel.preciseX, event.wheel.preciseY});
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        hearFinger(event.tfinger, stage);
        break;
    case SDL_TEXTINPUT:
        hearText(event.text.text);
        break;
    case SDL_TEXTEDITING:
        hearComposing(event.edit.text);
        break;
    case SDL_TEXTEDITING_EXT:
        hearComposing(event.editExt.text);
        // With this kind of event the text belongs to the receiver, who must free it after use.
        SDL_free(event.editExt.text);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Taken from releases too, or hearText would go on refusing letters after a shortcut.
        heldKeys = event.key.keysym.mod;
        if (event.type == SDL_KEYDOWN)
            hearKey(event.key);
        break;
    default:
        break;
    }
}

void Window::Inside::hearWindow(const SDL_WindowEvent& event, Stage& stage)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        size = {float(event.data1), float(event.data2)};
        // The size of the whole screen must not replace the one to return to.
        if (!outside.fullscreen())
            asWindow = size;
        outdated = true;
        break;
    case SDL_WINDOWEVENT_EXPOSED:
        outdated = true;
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        setHidden(true, stage);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        setHidden(false, stage);
        break;
    // The release of a button or finger may go to another window, so touches under way end here.
    case SDL_WINDOWEVENT_FOCUS_LOST:
        stage.touchesCancelled();
        break;
    default:
        break;
    }
}

// Gives SDL's finger numbers small ones that stay the same for the whole touch. With A and B down
// as MOUSE + 1 and MOUSE + 2, A is lifted and C comes down: C takes MOUSE + 1 and B keeps its own.
void Window::Inside::hearFinger(const SDL_TouchFingerEvent& event, Stage& stage)
{
    constexpr SDL_FingerID FREE = -1;
    auto place = std::ranges::find(fingers, event.fingerId);
    if (event.type == SDL_FINGERDOWN && place == fingers.end()) {
        place = std::ranges::find(fingers, FREE);
        if (place == fingers.end())
            place = fingers.insert(place, FREE);
        *place = event.fingerId;
    }
    // A finger whose beginning wasn't heard is passed over.
    if (place == fingers.end())
        return;
    const int number = MOUSE + 1 + int(place - fingers.begin());
    // Fingers are given as shares of the window from 0 to 1, unlike the mouse, so the window's
    // size isn't needed.
    const Vec2 position{event.x * stage.size().width, (1 - event.y) * stage.size().height};
    if (event.type == SDL_FINGERDOWN) {
        stage.touchBegan(number, position);
    } else if (event.type == SDL_FINGERMOTION) {
        stage.touchMoved(number, position);
    } else {
        *place = FREE;
        stage.touchEnded(number);
    }
}

void Window::Inside::hearKey(const SDL_KeyboardEvent& event)
{
    // Only the first press counts, or holding the key would switch back and forth. The new size
    // arrives later as an event.
    if (event.keysym.sym == SDLK_F11 && event.repeat == 0)
        SDL_SetWindowFullscreen(window, outside.fullscreen() ? 0 : Uint32(SDL_WINDOW_FULLSCREEN_DESKTOP));
    else if (outside.onKey)
        outside.onKey({.name = nameOf(event.keysym),
                       .shift = (event.keysym.mod & KMOD_SHIFT) != 0,
                       .control = makesShortcuts(event.keysym.mod),
                       .repeated = event.repeat != 0});
}

void Window::Inside::hearText(std::string_view text) const
{
    // Some systems write the letter of a shortcut as well.
    if (outside.onText && !makesShortcuts(heldKeys))
        outside.onText(text);
}

void Window::Inside::hearComposing(std::string_view text) const
{
    if (outside.onComposing)
        outside.onComposing(text);
}

void Window::Inside::setHidden(bool away, Stage& stage)
{
    // Minimizing and hiding can both be reported for one change; the callbacks hear of it once.
    if (away == hidden)
        return;
    hidden = away;
    outdated = true;
    shownScene = {}; // its pictures may be freed meanwhile, and come back together
    if (away)
        stage.touchesCancelled();
    if (const auto& call = away ? outside.onBackground : outside.onForeground)
        call();
}

// Brings the stage to the screen if there is something new to see. Each early return leaves the
// shown canvas as it was, so it keeps matching the screen for the next comparison.
void Window::Inside::show(Stage& stage)
{
    // The tidying stands first so that it happens in every frame, even if the picture is outdated
    // already.
    outdated = tidyGlyphPages() || outdated;
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    Canvas& next = canvases[1 - shown];
    fill(next, stage, height);
    const bool complete = loadTextures(next, drawnOnce ? LOADING_A_FRAME : LOADING_AT_START);
    textures().setLagging(!complete);
    // A scene already on the screen goes on without the pictures that are still loading.
    if (!complete && shownScene.get() != &stage.scene())
        return; // a scene appears whole; until then the last one's picture stays
    if (!outdated && looksLike({next}, {canvases[shown]}))
        return;
    const std::uint32_t shade = findShade(next);
    // If only what lies beneath the shade differs, two frames are skipped and the third is drawn,
    // 20 a second instead of 60. A change in the shade or above it is drawn at once.
    if (!outdated && shade > 0 && ++unchanged < SHADED_FRAMES &&
        looksLike({next, shade}, {canvases[shown], findShade(canvases[shown])}))
        return;
    unchanged = 0;
    drawCanvas(next, width, height, Unloaded::LeaveOut);
    SDL_GL_SwapWindow(window);
    shown = 1 - shown;
    // Pictures were left out, so the next frame must draw even if its canvas is the same.
    outdated = !complete;
    drawnOnce = true;
    shownScene = &stage.scene();
}

Window::Window() : inside_(std::make_unique<Inside>(*this)) {}
Window::~Window() = default;

std::unique_ptr<Window> Window::open(const WindowOptions& options, std::string* problem)
{
    std::unique_ptr<Window> window(new Window);
    // On failure the window is destroyed on return, which also closes what was opened.
    return window->inside_->open(options, problem) ? std::move(window) : nullptr;
}

Size Window::stageSize() const
{
    return stageSizeFor(inside_->size);
}

bool Window::fullscreen() const
{
    // The flag for a full screen at desktop size contains this one, so both kinds are noticed.
    return inside_->window && (SDL_GetWindowFlags(inside_->window) & SDL_WINDOW_FULLSCREEN) != 0;
}

Size Window::sizeAsWindow() const
{
    return inside_->asWindow;
}

void Window::run(const std::function<bool()>& frames)
{
    auto next = std::chrono::steady_clock::now();
    while (frames()) {
        const auto now = std::chrono::steady_clock::now();
        // Counts from the last planned time, so small delays don't add up. With a frame planned at
        // 100 ms, one done at 110 is followed at 116.7; one done at 130 is followed at once,
        // without catching up on what was missed.
        next = std::max(next + (inside_->hidden ? HIDDEN_FRAME : FRAME), now);
        std::this_thread::sleep_until(next);
    }
}

// Events come first, since they can change the size that the stage is then fitted to. After a wish
// to end, the stage still advances once but is no longer shown.
bool Window::frame(Stage& stage)
{
    SDL_Event event;
    while (SDL_PollEvent(&event) != 0)
        inside_->hear(event, stage);
    if (stage.size() != stageSize())
        stage.resize(stageSize());
    stage.advance();
    if (inside_->window && !inside_->hidden && !inside_->ended)
        inside_->show(stage);
    return !inside_->ended;
}

void Window::quit()
{
    // Takes effect when the current or next frame returns false, which ends run if its function
    // passes that on.
    inside_->ended = true;
}

bool Window::saveShot(const Stage& stage, const std::filesystem::path& file, std::string* problem)
{
    const std::optional<Bitmap> shot = takeShot(stage, problem);
    return shot && writePng(*shot, file, problem);
}

// Draws the stage anew into memory, so it works without a window and doesn't change what is on the
// screen. With a window the shot has its real pixels, which can be more than its size in units.
std::optional<Bitmap> Window::takeShot(const Stage& stage, std::string* problem)
{
    int width = int(inside_->size.width);
    int height = int(inside_->size.height);
    if (inside_->window)
        SDL_GL_GetDrawableSize(inside_->window, &width, &height);
    Canvas canvas;
    fill(canvas, stage, height);
    startReading(canvas); // while the graphics context is made
    if (!inside_->window && !useOffscreenContext(problem))
        return std::nullopt;
    return drawToMemory(canvas, width, height);
}

void Window::setTyping(bool typing)
{
    if (inside_->window)
        typing ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Window::setTypingPlace(const Rect& onStage)
{
    if (!inside_->window)
        return;
    // From stage units to the window's. With a window 900 high and a stage of 720 it is 1.25, and
    // a field whose top is at 200 begins 900 - 250 = 650 from the upper edge.
    const float scale = inside_->size.height / stageSize().height;
    const SDL_Rect field{int(onStage.x * scale), int(inside_->size.height - onStage.top() * scale),
                         int(onStage.width * scale), int(onStage.height * scale)};
    SDL_SetTextInputRect(&field);
}

std::string Window::clipboard()
{
    // SDL hands over memory of its own, which must go back through SDL_free once copied.
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Window::setClipboard(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}
