/*
 * Carries pixels from a picture file or from memory to the graphics card. A picture file is
 * decoded into a few halved levels, on another thread if startReading was called in time, then
 * allocate makes room on the card and uploadRows fills it level by level. The levels in memory,
 * the rows still waiting and the number of the owning context are the state that all these steps
 * share. Pages have one level, which stays in memory, so they can be filled again without a file.
 */
#include "engine/draw/texture.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/texture_options.hpp"
#include "engine/draw/textures.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <GLES3/gl3.h>

namespace {

// Sheets leave room around their pictures for this many halvings.
constexpr int MIPMAPS = 2;
// Bounds one call of uploadPiece, so that loading can pause between calls. A sheet 1024 rows high
// takes 4 + 2 + 1 = 7 pieces with its halvings.
constexpr int ROWS_A_PIECE = 256;

// Half as wide and high, each pixel the mean of four. Drivers can do this too, but some slowly, and all of
// them on the thread that draws.
Bitmap halved(const Bitmap& image)
{
    // An odd last column or row is left out: 5 by 3 becomes 2 by 1. The caller stops at a side of
    // 1, so no side becomes 0.
    Bitmap half{image.width / 2, image.height / 2, {}};
    half.rgba.resize(std::size_t(half.width) * std::size_t(half.height) * 4);
    const auto row = std::size_t(image.width) * 4;
    std::uint8_t* to = half.rgba.data();
    for (int y = 0; y < half.height; ++y) {
        const std::uint8_t* from = image.at(0, 2 * y);
        // The added 2 rounds to the nearest: a sum of 10 gives 3, one of 9 gives 2.
        for (int x = 0; x < half.width; ++x, from += 8)
            for (std::size_t channel = 0; channel < 4; ++channel)
                *to++ = std::uint8_t(
                    (from[channel] + from[channel + 4] + from[channel + row] + from[channel + row + 4] + 2) /
                    4);
    }
    return half;
}

// Runs on another thread when startReading starts it, so it touches nothing but its arguments.
std::vector<Bitmap> readLevels(const std::filesystem::path& file, int width, int height)
{
    std::string problem;
    const std::optional<std::string> content = readFile(file, &problem);
    std::optional<Bitmap> image = content ? readBitmap(*content) : std::nullopt;
    // The index or the file's head promised this size, and the places of pictures are reckoned
    // from it. Anything else is replaced by clear pixels of the promised size, so drawing goes on.
    if (!image || image->width != width || image->height != height) {
        logError("can't read the picture ", file.string(), problem.empty() ? "" : ": ", problem);
        image =
            Bitmap{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
    }
    std::vector<Bitmap> levels;
    levels.push_back(std::move(*image));
    while (levels.size() <= MIPMAPS && levels.back().width > 1 && levels.back().height > 1)
        levels.push_back(halved(levels.back()));
    return levels;
}

std::vector<std::string> reducedSheets;

// Decides both the format in allocate and the sum in bytes(), which must agree.
bool isReduced(const std::filesystem::path& file)
{
    const std::string sheet = file.stem().string();
    return std::ranges::any_of(reducedSheets,
                               [&sheet](const std::string& start) { return sheet.starts_with(start); });
}

} // namespace

void reduceSheets(std::vector<std::string> beginnings)
{
    // Storage on the card keeps the format it was made with, so the pictures must be loaded again
    // for a new choice to show.
    if (beginnings != reducedSheets)
        textures().dropAll();
    reducedSheets = std::move(beginnings);
}

Texture::Texture(std::filesystem::path file, int width, int height)
    : file_(std::move(file)), format_(Format::Colour), width_(width), height_(height)
{}

Texture::Texture(Format format, int width, int height) : format_(format), width_(width), height_(height)
{
    levels_.push_back(
        {width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * pixelSize())});
}

Texture::~Texture()
{
    drop();
}

std::size_t Texture::bytes() const
{
    if (!onThisCard())
        return 0;
    const std::size_t whole = std::size_t(width_) * std::size_t(height_) * pixelSize();
    // The halvings add a quarter and a sixteenth: 1024 by 1024 takes 5,505,024 bytes, or half of
    // that with 16 bits a pixel.
    return isPage() ? whole : (whole + whole / 4 + whole / 16) / (isReduced(file_) ? 2 : 1);
}

void Texture::put(int x, int y, int width, int height, const std::uint8_t* pixels)
{
    const std::size_t row = std::size_t(width) * pixelSize();
    for (int i = 0; i < height; ++i)
        std::copy_n(
            pixels + std::size_t(i) * row, row,
            &levels_[0].rgba[(std::size_t(y + i) * std::size_t(width_) + std::size_t(x)) * pixelSize()]);
    // One span covers all changes: rows 20 to 30 waiting and a put at 10 to 15 give 10 to 30, and
    // those between go up again unchanged.
    waiting_ = waiting_.from < waiting_.to
                   ? Rows{std::min(waiting_.from, y), std::max(waiting_.to, y + height)}
                   : Rows{y, y + height};
}

void Texture::startReading()
{
    // Pages always have a level in memory and so never get here.
    if (!onThisCard() && levels_.empty() && !reading_.valid())
        reading_ = std::async(std::launch::async, readLevels, file_, width_, height_);
}

bool Texture::isRead() const
{
    return !reading_.valid() || reading_.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

bool Texture::uploadPiece()
{
    // Without a context there is nothing to do; true lets the loops of the callers end.
    if (context_ == 0)
        return true;
    idle_ = 0;
    if (!onThisCard())
        allocate();
    if (waiting_.from < waiting_.to)
        uploadRows(ROWS_A_PIECE);
    return waiting_.from >= waiting_.to;
}

bool Texture::loadUntil(std::chrono::steady_clock::time_point deadline)
{
    startReading();
    if (reading_.valid() && reading_.wait_until(deadline) != std::future_status::ready)
        return false;
    while (!uploadPiece())
        if (std::chrono::steady_clock::now() >= deadline)
            return false;
    return true;
}

unsigned Texture::onCard()
{
    idle_ = 0;
    if (!onThisCard())
        allocate();
    // Each round finishes one level, since no level has more rows than the first.
    while (waiting_.from < waiting_.to)
        uploadRows(height_);
    return name_;
}

void Texture::allocate()
{
    // Levels left from an unfinished upload are used again from the first one on. Otherwise this
    // waits for the reading thread or reads here.
    if (levels_.empty())
        levels_ = reading_.valid() ? reading_.get() : readLevels(file_, width_, height_);
    owner_ = context_;
    level_ = 0;
    waiting_ = {0, height_};
    glGenTextures(1, &name_);
    glBindTexture(GL_TEXTURE_2D, name_);
    const GLenum colours = isReduced(file_) ? GL_RGBA4 : GL_RGBA8;
    glTexStorage2D(GL_TEXTURE_2D, GLsizei(levels_.size()), format_ == Format::Colour ? colours : GL_R8,
                   width_, height_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, isPage() ? GL_LINEAR : GL_LINEAR_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (format_ == Format::Coverage)
        for (const GLenum channel :
             {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

void Texture::uploadRows(int count)
{
    const Bitmap& level = levels_[std::size_t(level_)];
    const int rows = std::min(count, waiting_.to - waiting_.from);
    glBindTexture(GL_TEXTURE_2D, name_);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, level_, 0, waiting_.from, level.width, rows,
                    format_ == Format::Colour ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE,
                    &level.rgba[std::size_t(waiting_.from) * std::size_t(level.width) * pixelSize()]);
    waiting_.from += rows;
    // A page stops here and keeps its level; a file's picture goes on to the next halving, and
    // frees its memory after the last.
    if (isPage() || waiting_.from < waiting_.to)
        return;
    if (++level_ < int(levels_.size()))
        waiting_ = {0, levels_[std::size_t(level_)].height};
    else
        levels_.clear();
}

void Texture::drop()
{
    // A name from another context is only forgotten, because here it could belong to something
    // else.
    if (onThisCard())
        glDeleteTextures(1, &name_);
    name_ = 0;
    if (!isPage())
        levels_.clear();
}
