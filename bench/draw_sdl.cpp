/*
 * Draws the flying sprites through SDL's 2D renderer, into a texture the size of the view behind a
 * hidden window. The constructor makes the renderer and the sheet and sets the target once; each
 * draw then clears it, copies the sprites one by one and reads back a pixel. Constructor and draw
 * both end by letting go of the GL context, so that the next side can take up its own.
 */
#include "draw_sides.hpp"

#include <SDL.h>

namespace {

class WithSdl : public Drawer
{
public:
    WithSdl()
    {
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        // Textures take this hint over when they are created, so it has to be set before the
        // sheet.
        SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
        window_ = SDL_CreateWindow("", 0, 0, WIDTH, HEIGHT, SDL_WINDOW_HIDDEN);
        renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE);
        target_ =
            SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, WIDTH, HEIGHT);
        sheet_ = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, SHEET_SIDE,
                                   SHEET_SIDE);
        SDL_UpdateTexture(sheet_, nullptr, sheetPixels().data(), SHEET_SIDE * 4);
        SDL_SetTextureBlendMode(sheet_, SDL_BLENDMODE_BLEND);
        SDL_SetRenderTarget(renderer_, target_);
        SDL_GL_MakeCurrent(window_, nullptr); // each side has its own context
    }
    ~WithSdl() override
    {
        // Frees the renderer's textures too.
        SDL_DestroyRenderer(renderer_);
        SDL_DestroyWindow(window_);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    void draw(int time) override
    {
        constexpr int COLUMNS = SHEET_SIDE / SPRITE_SIDE;
        SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
        SDL_RenderClear(renderer_);
        for (int i = 0; i < SPRITES; ++i) {
            const Flight flight = flightOf(i, time);
            const SDL_Rect from{flight.frame % COLUMNS * SPRITE_SIDE, flight.frame / COLUMNS * SPRITE_SIDE,
                                SPRITE_SIDE, SPRITE_SIDE};
            // SDL counts y from the top and wants the upper left corner: with a height of 720 and
            // sides of 8, y = 100 gives 616. The null centre below turns the sprite about its
            // middle.
            const SDL_FRect to{flight.x - SPRITE_SIDE / 2.f, HEIGHT - flight.y - SPRITE_SIDE / 2.f,
                               SPRITE_SIDE, SPRITE_SIDE};
            SDL_SetTextureColorMod(sheet_, flight.red, flight.green, flight.blue);
            SDL_RenderCopyExF(renderer_, sheet_, &from, &to, flight.degrees, nullptr, SDL_FLIP_NONE);
        }
        // Reading a pixel waits until all is drawn.
        const SDL_Rect one{0, 0, 1, 1};
        std::uint32_t pixel = 0;
        SDL_RenderReadPixels(renderer_, &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
        SDL_GL_MakeCurrent(window_, nullptr);
    }

private:
    SDL_Window* window_ = nullptr;
    SDL_Renderer* renderer_ = nullptr;
    SDL_Texture* target_ = nullptr;
    SDL_Texture* sheet_ = nullptr;
};

} // namespace

std::unique_ptr<Drawer> drawWithSdl()
{
    return std::make_unique<WithSdl>();
}
