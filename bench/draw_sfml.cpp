/*
 * Draws the sprites with SFML, as one sf::Sprite each, into a render texture. The constructor
 * fixes each sprite's picture and origin; draw sets place, angle and colour from flightOf, draws
 * them all and waits for the end. Both leave no context current behind them, so that the next side
 * can take up its own.
 */
#include "draw_sides.hpp"

#include <GLES3/gl3.h>
#include <SFML/Graphics.hpp>

namespace {

class WithSfml : public Drawer
{
public:
    WithSfml()
    {
        target_.create(WIDTH, HEIGHT);
        sf::Image image;
        image.create(SHEET_SIDE, SHEET_SIDE, sheetPixels().data());
        sheet_.loadFromImage(image);
        sheet_.setSmooth(true);
        constexpr int COLUMNS = SHEET_SIDE / SPRITE_SIDE;
        for (int i = 0; i < SPRITES; ++i) {
            const int frame = flightOf(i, 0).frame;
            // Keeps a pointer to sheet_, not a copy, so sheet_ has to stay where it is.
            sf::Sprite& sprite = sprites_.emplace_back(sheet_);
            sprite.setTextureRect(
                {frame % COLUMNS * SPRITE_SIDE, frame / COLUMNS * SPRITE_SIDE, SPRITE_SIDE, SPRITE_SIDE});
            sprite.setOrigin(SPRITE_SIDE / 2.f, SPRITE_SIDE / 2.f);
        }
        leave();
    }

    void draw(int time) override
    {
        target_.setActive(true);
        target_.clear();
        for (int i = 0; i < SPRITES; ++i) {
            const Flight flight = flightOf(i, time);
            sf::Sprite& sprite = sprites_[std::size_t(i)];
            // SFML's y points down, the flight's up; the origin set in the constructor makes this
            // the sprite's middle.
            sprite.setPosition(flight.x, HEIGHT - flight.y);
            sprite.setRotation(flight.degrees);
            sprite.setColor({flight.red, flight.green, flight.blue});
            target_.draw(sprite);
        }
        target_.display();
        glFinish();
        leave();
    }

private:
    // Each side has its own context. A render texture never lets go of its one, but another takes its place.
    void leave()
    {
        other_.setActive(true);
        other_.setActive(false);
    }

    sf::Context other_;
    sf::RenderTexture target_;
    sf::Texture sheet_;
    std::vector<sf::Sprite> sprites_;
};

} // namespace

std::unique_ptr<Drawer> drawWithSfml()
{
    return std::make_unique<WithSfml>();
}
