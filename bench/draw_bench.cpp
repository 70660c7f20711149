// What drawing costs: our nodes beside a hand-written loop and other libraries, labels, hidden nodes, and the
// time from start to the first picture.
#include "compare.hpp"
#include "draw_sides.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/bitmap.hpp"
#include "engine/draw/label.hpp"
#include "engine/draw/offscreen.hpp"
#include "engine/draw/renderer.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/io/files.hpp"

#include <cstdlib>
#include <EGL/egl.h>
#include <GLES3/gl3.h>

namespace fs = std::filesystem;

namespace {

constexpr Rect VIEW{0, 0, WIDTH, HEIGHT};

// Each side draws with a context of its own: ours is the current one for as long as this lives.
class OurTurn
{
public:
    OurTurn()
    {
        if (!useOffscreenContext())
            std::exit(1);
        // Made on the first turn, when a context is current, and never destroyed: a destructor at
        // the program's exit would find no context to work in.
        [[maybe_unused]] static const auto& frame = *new MemoryFrame(WIDTH, HEIGHT); // ends with its context
    }
    ~OurTurn()
    {
        // Waits for the drawing to end, so that its time falls to this side and not to the next
        // one; then the thread is free for the context of SDL or SFML.
        glFinish();
        eglMakeCurrent(eglGetCurrentDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    }
    OurTurn(const OurTurn&) = delete;
    OurTurn& operator=(const OurTurn&) = delete;
};

void draw(const Canvas& canvas)
{
    const OurTurn turn;
    drawCanvas(canvas, WIDTH, HEIGHT);
}

// The squares of the sheet, each a picture by name: "bench/0" and so on.
void writeSheet(const fs::path& folder)
{
    std::string index = concat("cairnhold-art 1\ntexture sheet.png ", SHEET_SIDE, " ", SHEET_SIDE, "\n");
    constexpr int COLUMNS = SHEET_SIDE / SPRITE_SIDE;
    // Picture i lies in column i % COLUMNS and row i / COLUMNS; the other sides turn a frame
    // number into a place on the sheet in the same way.
    for (int i = 0; i < COLUMNS * COLUMNS; ++i)
        index += concat("frame bench/", i, " ", i % COLUMNS * SPRITE_SIDE, " ", i / COLUMNS * SPRITE_SIDE,
                        " ", SPRITE_SIDE, " ", SPRITE_SIDE, " 0 0 ", SPRITE_SIDE, " ", SPRITE_SIDE, " 1\n");
    if (!writePng({SHEET_SIDE, SHEET_SIDE, sheetPixels()}, folder / "art" / "sheet.png") ||
        !writeFile(folder / "art" / "index.txt", index))
        std::exit(1);
}

class WithNodes : public Drawer
{
public:
    // The scene owns the sprites and sprites_ only points at them. Each picture is chosen here
    // once, at time 0, so flightOf has to give a sprite the same frame at all times for this side
    // to draw what ByHand draws.
    WithNodes()
    {
        for (int i = 0; i < SPRITES; ++i) {
            Sprite& sprite = scene_.make<Sprite>(concat("bench/", flightOf(i, 0).frame));
            sprite.setAnchor({0.5f, 0.5f});
            sprites_.push_back(&sprite);
        }
    }
    // All that a frame costs outside of the graphics library.
    void fill(int time)
    {
        for (int i = 0; i < SPRITES; ++i) {
            const Flight flight = flightOf(i, time);
            Sprite& sprite = *sprites_[std::size_t(i)];
            sprite.setPosition({flight.x, flight.y});
            sprite.setRotation(flight.degrees);
            sprite.setTint({flight.red, flight.green, flight.blue});
        }
        canvas_.begin(VIEW);
        scene_.draw(canvas_);
    }
    void draw(int time) override
    {
        // The :: below reaches the free function, which this method's name hides.
        fill(time);
        ::draw(canvas_);
    }

private:
    Node scene_;
    std::vector<Sprite*> sprites_;
    Canvas canvas_;
};

void measureSprites()
{
    WithNodes nodes;
    // ByHand makes its GL objects in our context, so a turn is needed around its making; it ends
    // before SDL and SFML make contexts of theirs.
    std::unique_ptr<Drawer> byHand;
    {
        const OurTurn turn;
        byHand = drawByHand();
    }
    const std::unique_ptr<Drawer> sdl = drawWithSdl();
    const std::unique_ptr<Drawer> sfml = drawWithSfml();
    // The first side alone moves the time on; compare runs the sides in turn, so the others draw
    // the same moment. If another side came first, the ++ would have to move with it.
    int time = 0;
    compare("20,000 moving, turned, tinted sprites of 8 × 8 from one sheet",
            {{"one loop, one vertex buffer, one call",
              [&] {
                  const OurTurn turn;
                  byHand->draw(++time);
              }},
             {"nodes", [&] { nodes.draw(time); }, {.ratio = 1.1}},
             {"nodes, outside of the GL calls", [&] { nodes.fill(time); }, {.milliseconds = 3}},
             {"SDL's renderer", [&] { sdl->draw(time); }},
             {"SFML's sprites", [&] { sfml->draw(time); }}});
}

void measureLabels()
{
    Node scene;
    std::vector<Label*> labels;
    for (int i = 0; i < 1000; ++i) {
        Label& label = scene.make<Label>("00:00:00", TextStyle{.font = Font::Number, .size = 18});
        label.setPosition({float(i % 16) * 80, float(i / 16) * 11});
        labels.push_back(&label);
    }
    Canvas canvas;
    int time = 0;
    compare("1,000 labels, 100 of which change each frame",
            {{"outside of the GL calls",
              [&] {
                  ++time;
                  for (int i = 0; i < 100; ++i) {
                      // Counts down from 23:59:59: at time 1 and i = 0 it is 86,299 s, or
                      // 23:58:19. That goes to label 100, and each frame takes the next hundred,
                      // so a label changes once in ten frames.
                      const int left = 86'399 - (time * 100 + i) % 86'400;
                      char text[16];
                      std::snprintf(text, sizeof text, "%02d:%02d:%02d", left / 3600, left / 60 % 60,
                                    left % 60);
                      labels[std::size_t(time * 100 + i) % labels.size()]->setText(text);
                  }
                  canvas.begin(VIEW);
                  scene.draw(canvas);
              },
              {.milliseconds = 2}}});
}

// 500 sprites that are seen, and as many more that are not.
void addSprites(Node& scene, int unseen)
{
    for (int i = 0; i < 500 + unseen; ++i) {
        Sprite& sprite = scene.make<Sprite>(concat("bench/", i % 64));
        sprite.setSize({40, 40});
        sprite.setPosition({float(i * 131 % 1240), float(i * 71 % 680)});
        // Of the 9,500 extra ones half are hidden, and half stay visible but stand far to the
        // left, so both ways of not being seen are measured.
        if (i >= 500 && i % 2 == 0)
            sprite.setVisible(false);
        else if (i >= 500)
            sprite.setPosition({-5000, 0});
    }
}

void measureUnseen()
{
    Node few;
    Node many;
    addSprites(few, 0);
    addSprites(many, 9500);
    Canvas canvas;
    const auto frame = [&](const Node& scene) {
        canvas.begin(VIEW);
        scene.draw(canvas);
        draw(canvas);
    };
    compare("Nodes that are hidden or off-screen",
            {{"500 nodes", [&] { frame(few); }},
             {"500 nodes and 9,500 unseen ones", [&] { frame(many); }, {.ratio = 1.1}}},
            101);
}

void measureStart(const fs::path& program, const fs::path& folder)
{
    // The game's program is sought beside this one. std::system waits until it has ended, so the
    // time includes its closing down. Its output is thrown away, and a failure shows just the
    // command.
    const std::string command =
        concat("'", (program.parent_path() / "cairnhold").string(), "' --data '", folder.string(),
               "' --shot '", (folder / "first.png").string(), "' >/dev/null 2>&1");
    compare("From start to the first picture",
            {{"the game, its realm included",
              [&] {
                  if (std::system(command.c_str()) != 0) {
                      std::printf("This failed: %s\n", command.c_str());
                      std::exit(1);
                  }
              },
              {.milliseconds = 500}}},
            11);
}

} // namespace

// RGBA, row by row: x = 10, y = 20 gives 40, 80, 235, 255. With alpha at 255 throughout, colours
// are the same whether multiplied by it or not, which suits ByHand's blending with GL_ONE.
std::vector<std::uint8_t> sheetPixels()
{
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < SHEET_SIDE; ++y)
        for (int x = 0; x < SHEET_SIDE; ++x)
            pixels.insert(pixels.end(),
                          {std::uint8_t(x * 4), std::uint8_t(y * 4), std::uint8_t(255 - x * 2), 255});
    return pixels;
}

int main(int, char** arguments)
{
    const fs::path folder =
        fs::temp_directory_path() /
        concat("bench-draw-", std::chrono::steady_clock::now().time_since_epoch().count());
    // The start is measured while folder holds no sheet yet; the sheet must be written and put in
    // front before measureSprites and measureUnseen ask for bench/ pictures.
    measureStart(arguments[0], folder);
    writeSheet(folder);
    resources().addInFront(folder);
    measureSprites();
    measureLabels();
    measureUnseen();
    fs::remove_all(folder);
}
