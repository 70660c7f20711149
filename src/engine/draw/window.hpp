// The window with its graphics context, or the same picture without any window. It hands input to the stage
// and draws it, sixty times a second at most; a frame that looks like the last one isn't drawn again.
#pragma once

#include "engine/base/geometry.hpp"
#include "engine/draw/bitmap.hpp"
#include "engine/scene/stage.hpp"

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

struct WindowOptions
{
    std::string title{};
    std::optional<Bitmap> icon{}; // for the title bar and the list of programs
    // In the system's units; on dense screens a unit has several pixels. Without a wish it suits the screen,
    // and it is never larger than that.
    std::optional<Size> size{};
    bool fullscreen = false;
    bool headless = false; // no display needed: draws into memory
};

class Window
{
public:
    // Nothing where no window can be had; `problem` then says why.
    [[nodiscard]] static std::unique_ptr<Window> open(const WindowOptions& options,
                                                      std::string* problem = nullptr);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // What the stage must be as large as: stageSizeFor the window.
    [[nodiscard]] Size stageSize() const;
    // F11 changes between the full screen and a window, which then has its former size.
    [[nodiscard]] bool fullscreen() const;
    [[nodiscard]] Size sizeAsWindow() const;

    // Calls `frames` sixty times a second at most, until it gives false.
    void run(const std::function<bool()>& frames);
    // One frame without waiting: input, then the stage moves on and is drawn. False when the user has closed
    // the window or `quit` was called.
    bool frame(Stage& stage);
    void quit();

    // The stage as it stands, drawn once: as a PNG file, or as pixels.
    [[nodiscard]] bool saveShot(const Stage& stage, const std::filesystem::path& file,
                                std::string* problem = nullptr);
    [[nodiscard]] std::optional<Bitmap> takeShot(const Stage& stage, std::string* problem = nullptr);

    // Called when the game leaves the screen, and when it comes back.
    std::function<void()> onBackground;
    std::function<void()> onForeground;
    std::function<void()> onLowMemory; // a phone ends programs that then free nothing
    std::function<void(const Key&)> onKey;
    // While somebody types: text as it comes, and what an input method is still working on.
    std::function<void(std::string_view)> onText;
    std::function<void(std::string_view)> onComposing;

    // Shows a phone's keyboard. Each call throws away what is half composed, such as an accent that waits for
    // its letter.
    void setTyping(bool typing);
    void setTypingPlace(const Rect& onStage); // an input method shows its proposals beside it
    [[nodiscard]] static std::string clipboard();
    static void setClipboard(const std::string& text);

private:
    struct Inside;
    Window();
    std::unique_ptr<Inside> inside_;
};
