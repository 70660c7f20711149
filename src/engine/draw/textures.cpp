/*
 * Finds pictures by name and manages the textures behind them. A name is sought among the known
 * pictures, which begin with the frames of the sheets, then as a file, and at last gets a tile
 * without a texture; what picture() gives is remembered. Preloading turns names into textures at
 * once and leaves the reading and uploading to a job that spreads over frames. Pictures point into
 * their store, so forgetPictures adds a new generation and keeps the old ones alive.
 */
#include "engine/draw/textures.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/art_index.hpp"
#include "engine/draw/texture.hpp"
#include "engine/draw/texture_options.hpp"
#include "engine/io/files.hpp"

#include <list>
#include <unordered_map>
#include <unordered_set>

namespace {

constexpr Size TILE{64, 64}; // stands for a picture that is missing
// Counts the texture that is up next, so at most three more are decoded while it is awaited.
constexpr std::size_t READ_AHEAD = 4;

// Lets the map be searched by a string_view without making a string first. Both kinds of string
// have the same hash for the same text.
struct TextHash
{
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};

// The picture keeps the addresses of the frame and the texture, so neither may move afterwards.
Picture toPicture(const art::Frame& frame, Texture& texture)
{
    const auto across = float(texture.width());
    const auto down = float(texture.height());
    Picture picture;
    picture.texture = &texture;
    // Starts at the lower edge and runs upwards: y 10 and h 20 in a texture 100 high give 0.3 and
    // -0.2.
    picture.uv = {float(frame.x) / across, float(frame.y + frame.h) / down, float(frame.w) / across,
                  -float(frame.h) / down};
    picture.size = {frame.width - 2 * frame.air, frame.height - 2 * frame.air};
    // The frame counts from the top in pixels, the picture from the bottom in units. With height
    // 50, top 4, h 80, scale 2 and air 5 the lower edge is 50 - 42 - 5 = 3.
    picture.drawn = {float(frame.left) / frame.scale - frame.air,
                     frame.height - float(frame.top + frame.h) / frame.scale - frame.air,
                     float(frame.w) / frame.scale, float(frame.h) / frame.scale};
    picture.air = frame.air;
    picture.sliced = frame.sliced;
    picture.slice = {frame.sliceX, frame.sliceY};
    picture.frame = &frame;
    return picture;
}

Job bringToCard(std::vector<Texture*> wanted, bool allKnown)
{
    if (Texture::context() == 0) // nothing is drawn
        co_return allKnown;
    // The nullptr put in beforehand makes empty entries fall out just as repeated ones do.
    std::unordered_set<Texture*> known{nullptr};
    std::erase_if(wanted, [&known](Texture* texture) { return !known.insert(texture).second; });
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        for (std::size_t ahead = i; ahead < std::min(i + READ_AHEAD, wanted.size()); ++ahead)
            wanted[ahead]->startReading();
        while (!wanted[i]->isRead())
            co_await nextFrame();
        while (!wanted[i]->uploadPiece())
            co_await nextSlice();
    }
    co_return allKnown;
}

// The last one counts; the others stay for whoever holds a picture of theirs.
std::list<Textures>& generations()
{
    // A list never moves its elements, so references to older generations stay good when one is
    // added.
    static std::list<Textures> all(1);
    return all;
}

} // namespace

// The textures are held by pointer and the map keeps its entries in place, so pictures stay valid
// while both grow.
struct Textures::Store
{
    art::Index index;
    std::vector<std::unique_ptr<Texture>> all;
    std::unordered_map<std::string, Picture, TextHash, std::equal_to<>> pictures;

    void readSheets();
    // A picture that is a file of its own, or nothing.
    const Picture* findFile(std::string_view name);
    const Picture* find(std::string_view name)
    {
        const auto known = pictures.find(name);
        return known != pictures.end() ? &known->second : findFile(name);
    }
};

void Textures::Store::readSheets()
{
    std::string problem;
    const std::optional<std::string> text = resources().read("art/index.txt", &problem);
    std::optional<art::Index> read = text ? art::readIndex(*text) : std::nullopt;
    if (!read) {
        logError("there are no sheets of pictures: ", text ? "art/index.txt is damaged" : problem);
        return;
    }
    index = std::move(*read);
    // Textures of sheets come first and in the order of the index, because frames name them by
    // number. A sheet whose file isn't found still gets its place, to keep the numbers right.
    for (const art::Texture& sheet : index.textures)
        all.push_back(std::make_unique<Texture>(resources().find("art/" + sheet.file).value_or(sheet.file),
                                                sheet.width, sheet.height));
    pictures.reserve(index.frames.size());
    for (const art::Frame& frame : index.frames)
        pictures.emplace(frame.name, toPicture(frame, *all[std::size_t(frame.texture)]));
}

// Reads the file only for its measures; the pixels are read later by the texture. A name that is
// nowhere isn't remembered here, but by the tile that picture() makes.
const Picture* Textures::Store::findFile(std::string_view name)
{
    for (const std::string_view ending : {"", ".png", ".jpg"}) {
        const auto path = resources().find(concat("art/", name, ending));
        const auto content = path ? readFile(*path) : std::nullopt;
        const auto image = content ? readBitmapSize(*content) : std::nullopt;
        if (!image)
            continue;
        all.push_back(std::make_unique<Texture>(*path, image->width, image->height));
        const Size size{float(image->width), float(image->height)};
        Picture picture;
        picture.texture = all.back().get();
        picture.uv = {0, 1, 1, -1};
        picture.size = size;
        picture.drawn = {0, 0, size.width, size.height};
        return &pictures.emplace(name, picture).first->second;
    }
    return nullptr;
}

bool Picture::hit(Vec2 point) const
{
    // The frame counts from the upper left corner of the whole drawing, air included: with height
    // 40 and air 5 the point 0, 0 becomes 5, 45.
    return frame ? frame->hit(point.x + air, size.height + air - point.y)
                 : Rect{0, 0, size.width, size.height}.contains(point);
}

Textures::Textures() : store_(std::make_unique<Store>())
{
    store_->readSheets();
}

Textures::~Textures() = default;

const Picture& Textures::picture(std::string_view name)
{
    if (const Picture* found = store_->find(name))
        return *found;
    logWarning("there is no picture ", name);
    const auto tile = store_->pictures.emplace(name, Picture{}).first;
    tile->second.size = TILE;
    tile->second.drawn = {0, 0, TILE.width, TILE.height};
    // Views the key in the map, since the caller's name may not last.
    tile->second.missing = tile->first;
    return tile->second;
}

bool Textures::has(std::string_view name)
{
    const Picture* const found = store_->find(name);
    return found && found->missing.empty();
}

Job Textures::preload(std::vector<std::string> names)
{
    std::vector<Texture*> wanted;
    bool allKnown = true;
    for (const std::string& name : names) {
        if (name.ends_with('*')) {
            const std::string_view start(name.data(), name.size() - 1);
            // Many frames share a sheet, which is then listed many times; bringToCard keeps one of
            // each.
            for (const art::Frame& frame : store_->index.frames)
                if (frame.name.starts_with(start))
                    wanted.push_back(store_->all[std::size_t(frame.texture)].get());
        } else {
            // A missing picture has no texture, which makes the result of the job false.
            wanted.push_back(picture(name).texture);
            allKnown = allKnown && wanted.back();
        }
    }
    return bringToCard(std::move(wanted), allKnown);
}

Job preloadTextures(std::vector<Texture*> wanted)
{
    return bringToCard(std::move(wanted), true);
}

// Frees the whole texture, and with it every other picture of the same sheet.
void Textures::drop(std::string_view name)
{
    const Picture* const found = store_->find(name);
    for (const auto& texture : store_->all)
        if (found && texture.get() == found->texture)
            texture->drop();
}

void Textures::dropAll()
{
    for (const auto& texture : store_->all)
        texture->drop();
}

void Textures::dropUnused(int calls)
{
    // Asking also counts: with calls at 3, a texture goes at the third call after its last use.
    for (const auto& texture : store_->all)
        if (texture->countIdle() >= calls)
            texture->drop();
}

std::size_t Textures::bytes() const
{
    std::size_t sum = 0;
    for (const auto& texture : store_->all)
        sum += texture->bytes();
    return sum;
}

Textures& textures()
{
    return generations().back();
}

void forgetPictures()
{
    // Frees the card's memory of the old generation first. Pictures still held from it load again
    // when drawn.
    textures().dropAll();
    generations().emplace_back();
}
