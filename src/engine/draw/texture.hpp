// The pixels behind pictures and glyphs, as the graphics card has them. They are brought there when somebody
// first draws them, and once more after the card has lost them, as phones do.
#pragma once

#include "engine/draw/bitmap.hpp"

#include <filesystem>
#include <future>
#include <utility>

class Texture
{
public:
    enum class Format : std::uint8_t
    {
        Colour,
        Coverage, // one byte a pixel; reads as white that is more or less clear
    };

    // Read from a file when needed.
    Texture(std::filesystem::path file, int width, int height);
    // An empty page that is filled bit by bit. It keeps its pixels in memory too.
    Texture(Format format, int width, int height);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    [[nodiscard]] int width() const { return width_; }
    [[nodiscard]] int height() const { return height_; }
    // What it takes on the card now.
    [[nodiscard]] std::size_t bytes() const;

    // Writes into a page: rows from the top, without gaps.
    void put(int x, int y, int width, int height, const std::uint8_t* pixels);

    // Loading without a wait: start reading, and once it is read upload piece by piece until that gives true.
    void startReading();
    [[nodiscard]] bool isRead() const;
    [[nodiscard]] bool uploadPiece();
    // Both of that, as far as the time allows; true when it is ready.
    bool loadUntil(std::chrono::steady_clock::time_point deadline);
    // Drawing it would not wait for the disk.
    [[nodiscard]] bool ready() const { return isPage() || (onThisCard() && levels_.empty()); }

    // The card's name for the pixels; what isn't there yet is loaded now.
    [[nodiscard]] unsigned onCard();
    void drop();
    // How often this was asked since it was last drawn or loaded ahead, this time included.
    [[nodiscard]] int countIdle() { return ++idle_; }

    // Each graphics context has a number; the card's names from another one mean nothing. 0: there is none.
    [[nodiscard]] static int newContext() { return ++contexts_; }
    static void setContext(int number) { context_ = number; }
    [[nodiscard]] static int context() { return context_; }

private:
    [[nodiscard]] bool isPage() const { return file_.empty(); }
    [[nodiscard]] std::size_t pixelSize() const { return format_ == Format::Colour ? 4 : 1; }
    [[nodiscard]] bool onThisCard() const { return name_ != 0 && owner_ == context_; }
    void allocate();
    void uploadRows(int count);

    struct Rows
    {
        int from = 0;
        int to = 0;
    };

    static inline int contexts_ = 0;
    static inline int context_ = 0;

    std::filesystem::path file_;
    Format format_;
    int width_;
    int height_;
    std::future<std::vector<Bitmap>> reading_;
    std::vector<Bitmap> levels_; // the whole picture and its halvings, while they wait for the card
    int level_ = 0;              // which of them is under way
    Rows waiting_;               // what the card doesn't have yet of that one
    unsigned name_ = 0;
    int owner_ = 0;
    int idle_ = 0;
};
