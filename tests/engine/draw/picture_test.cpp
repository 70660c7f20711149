#include "pictures.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/label.hpp"
#include "engine/draw/masked_sprite.hpp"
#include "engine/draw/nine_slice.hpp"
#include "engine/draw/particles.hpp"
#include "engine/draw/renderer.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/draw/texture.hpp"
#include "engine/draw/texture_options.hpp"
#include "engine/ui/image.hpp"
#include "tests/expected_log.hpp"

namespace {

constexpr Colour RED{255, 0, 0};
constexpr Colour BLUE{0, 0, 255};
constexpr Colour GREEN{0, 255, 0};
constexpr Colour BLACK{0, 0, 0};
constexpr Colour ORANGE{255, 128, 0};

using PictureTest = DrawTest;

TEST_F(PictureTest, ANineSliceKeepsItsCornersAndDrawsItsAirOutside)
{
    at(scene_.make<NineSlice>("test/frame", Size{100, 50}), 10, 10);
    at(scene_.make<NineSlice>("test/frame", Size{8, 8}), 130, 10);
    const Bitmap image = shot();
    EXPECT_EQ(pixel(image, 11, 11), RED);
    EXPECT_EQ(pixel(image, 108, 58), RED);
    EXPECT_EQ(pixel(image, 22, 22), BLUE) << "the corners don't grow with the node";
    EXPECT_EQ(pixel(image, 60, 30), BLUE);
    EXPECT_EQ(pixel(image, 9, 30), GREEN);
    EXPECT_EQ(pixel(image, 60, 61), GREEN);
    EXPECT_EQ(pixel(image, 7, 30), BLACK);

    EXPECT_EQ(pixel(image, 130, 10), RED);
    EXPECT_EQ(pixel(image, 133, 13), BLUE) << "half as large as its drawing, it keeps its middle";
}

TEST_F(PictureTest, NothingIsSeenOfWhereTheSlicesMeet)
{
    NineSlice& half = at(scene_.make<NineSlice>("test/half", Size{53.3f, 41.7f}), 20.4f, 10.6f);
    half.setScale(1.37f);
    const Bitmap image = shot();
    for (int y = 20; y < 60; ++y)
        for (int x = 30; x < 85; ++x)
            ASSERT_EQ(pixel(image, x, y), (Colour{128, 128, 128})) << x << ", " << y;
}

TEST_F(PictureTest, ClearRimsDontDarkenWhatLiesBehind)
{
    scene_.make<ColourBox>(WHITE, Size{200, 200});
    at(scene_.make<Sprite>("test/half"), 20.5f, 20.5f).setScale(3.3f);
    const Bitmap image = shot();
    for (int x = 10; x < 90; ++x)
        ASSERT_GE(pixel(image, x, 40).r, 254) << x;
}

TEST_F(PictureTest, WhatWasCutOffAPictureKeepsItsPlace)
{
    Sprite& island = at(scene_.make<Sprite>("test/island"), 0, 0);
    EXPECT_EQ(island.size(), (Size{24, 24}));
    island.setSize({96, 48}); // scaled as a whole, in the middle
    const Bitmap image = shot();
    EXPECT_EQ(pixel(image, 24 + 28, 28), ORANGE);
    EXPECT_EQ(pixel(image, 24 + 20, 28), BLACK);
    EXPECT_EQ(pixel(image, 24 + 28, 20), BLACK);

    EXPECT_TRUE(island.hit({5, 5}));
    island.setHitsPicture(true);
    EXPECT_TRUE(island.hit({24 + 28, 38}));
    EXPECT_FALSE(island.hit({24 + 4, 4}));
}

TEST_F(PictureTest, LooksAndColoursPassDown)
{
    at(scene_.make<Sprite>("test/island"), 0, 0).setGrey(true);
    Node& parent = at(scene_.make<Node>(), 40, 0);
    parent.setOpacity(0.5f);
    parent.setTint({128, 255, 255});
    parent.make<Sprite>("test/island");
    const Bitmap image = shot();
    const int grey = int(0.299 * 255 + 0.587 * 128);
    EXPECT_NEAR(pixel(image, 14, 14).r, grey, 1);
    EXPECT_EQ(pixel(image, 14, 14).r, pixel(image, 14, 14).b);
    EXPECT_NEAR(pixel(image, 54, 14).r, 64, 1);
    EXPECT_NEAR(pixel(image, 54, 14).g, 64, 1);
}

TEST_F(PictureTest, NodesThatClipCutEverythingInThem)
{
    Node& list = at(scene_.make<Node>(), 10, 10);
    list.setSize({50, 50});
    list.setClips(true);
    Node& inner = at(list.make<Node>(), 20, 20);
    inner.setSize({100, 10});
    inner.setClips(true);
    at(inner.make<ColourBox>(RED, Size{200, 200}), -100, -100);
    at(scene_.make<ColourBox>(BLUE, Size{5, 5}), 100, 100);
    const Bitmap image = shot();
    EXPECT_EQ(pixel(image, 30, 30), RED);
    EXPECT_EQ(pixel(image, 59, 39), RED);
    EXPECT_EQ(pixel(image, 29, 35), BLACK);
    EXPECT_EQ(pixel(image, 60, 35), BLACK);
    EXPECT_EQ(pixel(image, 40, 40), BLACK);
    EXPECT_EQ(pixel(image, 102, 102), BLUE) << "clipping ends with its node";
}

TEST_F(PictureTest, ProgressGoesRoundFromTheTop)
{
    RadialProgress& progress = at(scene_.make<RadialProgress>("test/half"), 0, 0);
    progress.setProgress(0.3f);
    const Bitmap image = shot();
    EXPECT_EQ(pixel(image, 12, 12).r, 128);
    EXPECT_EQ(pixel(image, 14, 6).r, 128);
    EXPECT_EQ(pixel(image, 9, 2).r, 0);
    EXPECT_EQ(pixel(image, 4, 12).r, 0);
}

TEST_F(PictureTest, AMissingPictureShowsATileAndIsListedOnce)
{
    const ExpectedLog missing("there is no picture test/nowhere");
    EXPECT_FALSE(textures().has("test/nowhere"));
    scene_.make<Sprite>("test/nowhere");
    scene_.make<Sprite>("test/nowhere");
    EXPECT_EQ(missing.lines().size(), 1u);
    EXPECT_FALSE(textures().has("test/nowhere"));
    EXPECT_NE(pixel(shot(), 2, 2), BLACK);
}

TEST_F(PictureTest, TexturesAreLoadedAheadAndComeBackAfterTheyWereDropped)
{
    const ExpectedLog missing("there is no picture test/none");
    scene_.make<Sprite>("test/frame");
    const Bitmap before = shot();
    textures().dropAll();
    EXPECT_EQ(textures().bytes(), 0);

    std::optional<bool> loaded;
    std::optional<bool> loadedMissing;
    const Scoped loading =
        stage_.jobs().start(textures().preload({"test/frame"}), [&](bool done) { loaded = done; });
    const Scoped failing =
        stage_.jobs().start(textures().preload({"test/none"}), [&](bool done) { loadedMissing = done; });
    for (int i = 0; i < 5000 && !loaded; ++i) {
        stage_.advance();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(loaded, true);
    EXPECT_EQ(loadedMissing, false);
    EXPECT_GE(textures().bytes(), 64 * 64 * 4);
    textures().dropUnused(2);
    EXPECT_GT(textures().bytes(), 0) << "it was loaded to be drawn soon";
    EXPECT_EQ(shot().rgba, before.rgba);

    textures().dropUnused(2);
    EXPECT_GT(textures().bytes(), 0) << "it was just drawn";
    textures().dropUnused(2);
    EXPECT_EQ(textures().bytes(), 0);
}

TEST_F(PictureTest, AReducedSheetTakesHalfTheMemory)
{
    scene_.make<Sprite>("test/frame");
    textures().dropAll();
    const Bitmap fine = shot();
    const std::size_t whole = textures().bytes();
    reduceSheets({""});
    const Bitmap coarse = shot();
    EXPECT_EQ(textures().bytes(), whole / 2);
    EXPECT_TRUE(
        std::ranges::equal(fine.rgba, coarse.rgba, [](int a, int b) { return std::abs(a - b) <= 32; }));
    reduceSheets({});
}

TEST_F(PictureTest, AFrameGoesOnWhileItsSheetIsDecoded)
{
    const Sprite& sprite = scene_.make<Sprite>("test/frame");
    (void)shot();
    textures().dropAll();
    Canvas canvas;
    canvas.begin({0, 0, 1280, 720});
    stage_.draw(canvas);

    drawCanvas(canvas, 1280, 720, Unloaded::LeaveOut);
    EXPECT_FALSE(sprite.picture()->texture->ready());
    for (int frame = 0; frame < 5000 && !loadTextures(canvas, 0ms); ++frame)
        std::this_thread::sleep_for(1ms);
    EXPECT_TRUE(sprite.picture()->texture->ready());
}

TEST_F(PictureTest, NothingIsDrawnBeneathAPictureThatCoversTheStage)
{
    scene_.make<Sprite>("test/frame");
    Image& hall = scene_.make<Image>("test/frame");
    Placement covering;
    covering.covers = true;
    hall.setPlacement(std::make_shared<Placement>(covering));
    hall.setSize({1280, 720});
    const auto countQuads = [this] {
        Canvas canvas;
        canvas.begin({0, 0, 1280, 720});
        stage_.draw(canvas);
        return canvas.vertices().size() / 4;
    };
    textures().dropAll();
    EXPECT_EQ(countQuads(), 2U) << "it isn't there yet";
    (void)shot();
    EXPECT_EQ(countQuads(), 1U);
    hall.setOpacity(0.5f);
    EXPECT_EQ(countQuads(), 2U);
}

TEST_F(PictureTest, HiddenPicturesAndWholeFamiliesAreLoadedAhead)
{
    scene_.make<Node>().make<Sprite>("test/frame").setVisible(false);
    (void)shot();
    for (const bool byName : {false, true}) {
        textures().dropAll();
        const Scoped loading =
            stage_.jobs().start(byName ? textures().preload({"test/*"}) : preloadPictures(scene_));
        for (int i = 0; i < 5000 && stage_.jobs().any(); ++i) {
            stage_.advance();
            std::this_thread::sleep_for(1ms);
        }
        EXPECT_TRUE(textures().picture("test/frame").texture->ready()) << byName;
    }
}

TEST_F(PictureTest, APictureIsCutToItsNodeOrToACircle)
{
    Sprite& covering = at(scene_.make<Sprite>("test/half"), 100, 100);
    covering.setSize({100, 40});
    covering.setFit(Fit::Cover);
    Sprite& face = at(scene_.make<Sprite>("test/half"), 300, 100);
    face.setSize({100, 100});
    face.setRadius(50);
    const Bitmap image = shot();
    const Colour half{128, 128, 128};
    EXPECT_EQ(pixel(image, 150, 138), half);
    EXPECT_EQ(pixel(image, 150, 142), BLACK);
    EXPECT_EQ(pixel(image, 350, 150), half);
    EXPECT_EQ(pixel(image, 318, 118), half);
    EXPECT_EQ(pixel(image, 312, 112), BLACK);
}

TEST_F(PictureTest, AStruckTextHasALineThroughIt)
{
    Label& price = at(scene_.make<Label>("1   1"), 100, 100);
    const Vec2 middle = price.boundsInParent().centre();
    EXPECT_EQ(pixel(shot(), int(middle.x), int(middle.y) - 1), BLACK);
    price.setStruck(true);
    EXPECT_NE(pixel(shot(), int(middle.x), int(middle.y) - 1), BLACK);
}

TEST_F(PictureTest, AMaskedPictureIsSeenOnlyOnItsStencil)
{
    ColourBox& stencil = at(scene_.make<ColourBox>(GREEN, Size{100, 20}), 100, 100);
    at(scene_.make<MaskedSprite>("test/island", stencil), 100, 0)
        .setSize({120, 120}); // orange at 160…200, 60…100
    at(scene_.make<MaskedSprite>("test/island", stencil), 60, 30).setSize({120, 120}); // at 120…160, 90…130
    const Bitmap image = shot();
    EXPECT_EQ(pixel(image, 140, 110), ORANGE);
    EXPECT_EQ(pixel(image, 110, 110), GREEN);
    EXPECT_EQ(pixel(image, 140, 125), BLACK);
    EXPECT_EQ(pixel(image, 180, 80), BLACK);
}

TEST_F(PictureTest, ABurstOfParticlesRemovesItself)
{
    const ToleratedLog withoutSheets("there is no picture icon/food");
    at(scene_.make<Particles>("collection_food"), 600, 300);
    clock_.pass(20ms);
    stage_.advance();
    clock_.pass(300ms);
    stage_.advance();
    const Bitmap image = shot();
    EXPECT_TRUE(std::ranges::any_of(image.rgba, [](std::uint8_t part) { return part != 0 && part != 255; }));
    clock_.pass(2s);
    stage_.advance();
    EXPECT_TRUE(scene_.children().empty());
}

} // namespace
