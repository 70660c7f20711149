#include "engine/draw/art_index.hpp"
#include "tests/built_file.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

// A project of a few drawings, with a cache of its own.
class ArtPack : public testing::Test
{
protected:
    void SetUp() override
    {
        write("ui/paint.svg", R"(<svg xmlns="http://www.w3.org/2000/svg"><linearGradient id="gold">
            <stop stop-color="#FF8000"/></linearGradient></svg>)");
        write("ui/button.svg",
              R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30" data-air="4"
            data-slice="14 10"><rect x="4" y="4" width="32" height="22" fill="url(paint.svg#gold)"/></svg>)svg");
        write("hut.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="80">
            <rect id="wall" x="40" y="20" width="20" height="40" fill="#00F"/>
            <rect id="shadow" x="60" y="50" width="20" height="10" fill="#000" opacity=".3"/></svg>)");
        write("sheets/all.txt", "ui ui/*.svg scale=2\ncity hut.svg scale=1.5 mask\n");
    }

    void write(const fs::path& file, const std::string& text) const
    {
        fs::create_directories((folder_ / file).parent_path());
        std::ofstream(folder_ / file) << text;
    }
    [[nodiscard]] std::string read(const fs::path& file) const
    {
        std::ifstream in(folder_ / file);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    // What the program says; it ends well or says why not.
    [[nodiscard]] std::string run() const
    {
        const std::string command =
            "cd " + folder_.string() + " && XDG_CACHE_HOME=$PWD/cache \"" + builtFile("artpack").string() +
            "\" . art -j 2 --turn /usr/bin/env > said.txt 2>&1 || echo failed >> said.txt";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return read("said.txt");
    }
    [[nodiscard]] art::Frame frame(std::string_view name) const
    {
        const std::optional<art::Index> index = art::readIndex(read("art/index.txt"));
        const auto found = std::ranges::find(index.value().frames, name, &art::Frame::name);
        return found == index->frames.end() ? art::Frame{} : *found;
    }

    const TestFolder kept_{"artpack"};
    const fs::path folder_ = kept_;
};

} // namespace

TEST_F(ArtPack, TellsHowAPieceIsStretchedAndWhatOfAPictureCanBeTapped)
{
    EXPECT_EQ(run(), "drew 3 pictures for 2 sheets\n");
    const art::Frame button = frame("ui/button");
    EXPECT_EQ(std::tuple(button.w, button.h, button.width, button.air), std::tuple(80, 60, 40, 4));
    EXPECT_TRUE(button.sliced);
    EXPECT_EQ(std::pair(button.sliceX, button.sliceY), std::pair(14.F, 10.F));

    const art::Frame hut = frame("hut");
    EXPECT_EQ(std::tuple(hut.left, hut.top, hut.w, hut.h),
              std::tuple(60, 30, 60, 60)); // without its clear rims
    EXPECT_TRUE(hut.hit(50, 40));
    EXPECT_FALSE(hut.hit(20, 40));
    EXPECT_FALSE(hut.hit(70, 55)); // a shadow
    EXPECT_FALSE(hut.hit(50, 81));
}

TEST_F(ArtPack, DrawsOnlyWhatChanged)
{
    ASSERT_EQ(run(), "drew 3 pictures for 2 sheets\n");
    EXPECT_EQ(run(), "");
    fs::remove_all(folder_ / "art");
    EXPECT_EQ(run(), ""); // another build folder
    EXPECT_EQ(frame("hut").w, 60);

    // A colour that the button takes from another file.
    write("ui/paint.svg", R"(<svg xmlns="http://www.w3.org/2000/svg"><linearGradient id="gold">
        <stop stop-color="#00FF00"/></linearGradient></svg>)");
    EXPECT_EQ(run(), "drew 2 pictures for 1 sheets\n");
    const auto pictures = std::distance(fs::directory_iterator(folder_ / "art"), {});
    EXPECT_EQ(pictures, 3); // the index and two textures; the old one is gone
}

TEST_F(ArtPack, AFeatureTakesItsPicturesOutOfACommonSheet)
{
    write("sheets/all.txt", "ui ui/*.svg rest\n");
    write("sheets/shop.txt", "shop-* ui/button.svg scale=3\n");
    EXPECT_EQ(run(), "drew 2 pictures for 2 sheets\n");
    EXPECT_EQ(frame("ui/button").w, 120);
}

TEST_F(ArtPack, ExplainsWhatIsWrong)
{
    const struct
    {
        const char* sheets;
        const char* reason;
    } cases[] = {
        {"ui ui/*.png\n", "all.txt:1: no file is called ui/*.png"},
        {"ui ui/*.svg scael=2\n", "all.txt:1: unknown option scael=2"},
        {"a hut.svg\nb hut.svg\n", "two pictures are called hut"},
        {"a hut.svg\nb ui/*.svg\na hut.svg as=shed\n", "all.txt:3: there is a sheet a already"},
    };
    for (const auto& [sheets, reason] : cases) {
        write("sheets/all.txt", sheets);
        const std::string said = run();
        EXPECT_NE(said.find(reason), std::string::npos) << said;
        EXPECT_NE(said.find("failed"), std::string::npos);
    }
}

TEST(ArtIndex, RefusesADamagedOne)
{
    const std::string good = "cairnhold-art 1\ntexture a.png 8 8\nframe a 0 0 8 8 0 0 8 8 1 mask=c0c0\n";
    ASSERT_TRUE(art::readIndex(good));
    EXPECT_FALSE(art::readIndex("cairnhold-art 2\n"));
    EXPECT_FALSE(art::readIndex(good.substr(0, good.size() - 3)));                // half a mask
    EXPECT_FALSE(art::readIndex("cairnhold-art 1\nframe a 0 0 8 8 0 0 8 8 1\n")); // no texture
    EXPECT_FALSE(art::readIndex("cairnhold-art 1\ntexture a.png 8 8\nframe a 0 0 8\n"));
}
