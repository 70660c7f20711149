#include "pictures.hpp"

#include "engine/io/files.hpp"

#include <cstdlib>
#include <random>

namespace {

namespace fs = std::filesystem;

constexpr int SHEET = 64;

void fill(Bitmap& image, int x, int y, int width, int height, Colour colour)
{
    for (int row = y; row < y + height; ++row) {
        for (int column = x; column < x + width; ++column) {
            std::uint8_t* pixel = &image.rgba[(std::size_t(row) * SHEET + std::size_t(column)) * 4];
            pixel[0] = colour.r;
            pixel[1] = colour.g;
            pixel[2] = colour.b;
            pixel[3] = colour.a;
        }
    }
}

} // namespace

void makeTestPictures()
{
    static bool made = false;
    if (std::exchange(made, true))
        return;
    static const fs::path folder = testing::TempDir() + "draw-test-" + std::to_string(std::random_device{}());
    std::atexit([] { fs::remove_all(folder); });

    Bitmap sheet{SHEET, SHEET, std::vector<std::uint8_t>(SHEET * SHEET * 4)};
    // test/frame: red corners of 4, the rest blue, around it 2 pixels of green shadow.
    fill(sheet, 0, 0, 20, 20, {0, 255, 0, 255});
    fill(sheet, 2, 2, 16, 16, {0, 0, 255, 255});
    for (const auto& [x, y] : {std::pair{2, 2}, {14, 2}, {2, 14}, {14, 14}})
        fill(sheet, x, y, 4, 4, {255, 0, 0, 255});
    // test/half: white, half clear.
    fill(sheet, 24, 0, 16, 16, {128, 128, 128, 128});
    // test/island: orange in the middle of a picture that is clear around it and was cut down to its island.
    fill(sheet, 44, 0, 8, 8, {255, 128, 0, 255});

    ASSERT_TRUE(writePng(sheet, folder / "art" / "sheet.png"));
    ASSERT_TRUE(writeFile(folder / "art" / "index.txt",
                          "cairnhold-art 1\n"
                          "texture sheet.png 64 64\n"
                          "frame test/frame 0 0 20 20 0 0 20 20 1 air=2 slice=6,6\n"
                          "frame test/half 24 0 16 16 0 0 16 16 1 slice=4,4\n"
                          "frame test/island 44 0 8 8 12 4 24 24 1 mask=001800000000\n"));
    resources().addInFront(folder);
}
