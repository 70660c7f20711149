/*
 * Draws a sheet's pictures, packs them onto textures and writes these, with an index of where each
 * picture lies, into a cache folder named by the key. drawSheet gathers the pictures; storePages
 * lays them out, copies their pixels and adds index lines through writeFrame. All of it goes into
 * an Entry's own folder, which finish renames once the index is closed and checked. An exception
 * before that makes Entry's destructor remove the folder.
 */
#include "artpack/sheet.hpp"

#include "artpack/drawing.hpp"
#include "artpack/packing.hpp"

#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <span>
#include <stdexcept>
#include <tuple>

namespace fs = std::filesystem;

namespace {

void writeFrame(std::ostream& out, const art::Frame& frame, const std::string& name)
{
    out << "frame " << name;
    for (const int value : {frame.x, frame.y, frame.w, frame.h, frame.left, frame.top})
        out << ' ' << value;
    out << ' ' << frame.width << ' ' << frame.height << ' ' << frame.scale;
    if (frame.air > 0)
        out << " air=" << frame.air;
    if (frame.sliced)
        out << " slice=" << frame.sliceX << ',' << frame.sliceY;
    if (!frame.mask.empty()) {
        // Two hex digits for each byte, high half first: 60 becomes 3c.
        out << " mask=";
        for (const std::uint8_t byte : frame.mask)
            out << "0123456789abcdef"[byte >> 4] << "0123456789abcdef"[byte & 15];
    }
    out << '\n';
}

// "title-slide-1" for title/slide-1.
std::string fileName(std::string name)
{
    // A slash would ask for a subfolder, which nothing here creates.
    std::replace(name.begin(), name.end(), '/', '-');
    return name;
}

// A cache entry in the making: a folder that gets its name when all of it is there, so that builds that run
// at the same time never see half of one.
class Entry
{
public:
    Entry(const fs::path& cache, const std::string& key)
        : final_(cache / key), folder_(cache / (key + "." + std::to_string(getpid())))
    {
        fs::create_directories(folder_);
    }
    ~Entry()
    {
        // After a successful rename nothing is left here to remove. The error code keeps file
        // system errors from being thrown out of the destructor.
        std::error_code ignored;
        fs::remove_all(folder_, ignored);
    }
    Entry(const Entry&) = delete;
    Entry& operator=(const Entry&) = delete;

    [[nodiscard]] const fs::path& folder() const { return folder_; }

    void finish()
    {
        std::error_code taken; // another build was faster, with the same result
        // Renaming onto a folder that holds files fails, so the entry that came first stays and
        // the destructor drops this one.
        fs::rename(folder_, final_, taken);
        if (taken && !fs::exists(final_))
            throw fs::filesystem_error("can't store pictures", final_, taken);
    }

private:
    fs::path final_, folder_;
};

void storePages(const fs::path& folder, const std::string& name, const std::string& key, bool opaque,
                std::span<Picture> pictures, std::ostream& index)
{
    // parts, sizes and packing.places all go by the index of pictures.
    std::vector<Rect> parts;
    std::vector<Size> sizes;
    for (const Picture& picture : pictures) {
        const bool cutRims = !picture.whole && !picture.frame.sliced && !opaque;
        parts.push_back(cutRims ? picture.image.visiblePart()
                                : Rect{0, 0, picture.image.width(), picture.image.height()});
        sizes.push_back({parts.back().w, parts.back().h});
    }
    const Packing packing = pack(sizes);
    for (std::size_t page = 0; page < packing.pages.size(); ++page) {
        // One page gets no number; two pages of city with a key that starts 3f9a0c12 give
        // city-1.3f9a0c12.png and city-2.3f9a0c12.png.
        const std::string number = packing.pages.size() > 1 ? "-" + std::to_string(page + 1) : "";
        const std::string file = name + number + "." + key.substr(0, 8) + (opaque ? ".jpg" : ".png");
        const Size size = packing.pages[page];
        index << "texture " << file << ' ' << size.width << ' ' << size.height << '\n';
        Image texture(size.width, size.height);
        for (std::size_t i = 0; i < pictures.size(); ++i) {
            const Place& place = packing.places[i];
            if (place.page != static_cast<int>(page))
                continue;
            const Rect& part = parts[i];
            texture.copyFrom(pictures[i].image, part, place.x, place.y);
            art::Frame frame = pictures[i].frame;
            std::tie(frame.x, frame.y, frame.w, frame.h) = std::tuple(place.x, place.y, part.w, part.h);
            // Where the part began in the full picture: with 5 clear columns and 3 clear rows cut
            // off, left is 5 and top is 3.
            std::tie(frame.left, frame.top) = std::tuple(part.x, part.y);
            writeFrame(index, frame, frame.name);
            // Other names point to the same pixels, so they cost an index line but no room.
            for (const std::string& other : pictures[i].otherNames)
                writeFrame(index, frame, other);
        }
        if (opaque)
            writeJpeg(texture, folder / file);
        else
            writePng(texture, folder / file);
    }
}

} // namespace

void drawSheet(const Sheet& sheet, const std::string& key, const fs::path& cache)
{
    std::vector<Picture> pictures;
    for (const Source& source : sheet.sources)
        std::ranges::move(drawSource(source), std::back_inserter(pictures));
    Entry entry(cache, key);
    std::ofstream index(entry.folder() / "index.txt");
    // Each picture is packed alone and named after itself, yet all share one index.
    if (sheet.single) {
        for (Picture& picture : pictures)
            storePages(entry.folder(), fileName(picture.frame.name), key, sheet.opaque, {&picture, 1}, index);
    } else {
        storePages(entry.folder(), fileName(sheet.name), key, sheet.opaque, pictures, index);
    }
    // Closing flushes the last lines, so a full disk shows in the check below, before finish gives
    // the entry its name.
    index.close();
    if (!index)
        throw std::runtime_error("can't write " + (entry.folder() / "index.txt").string());
    entry.finish();
}
