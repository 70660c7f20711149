// The least that can be done: one loop fills one vertex buffer, one call draws it.
#include "draw_sides.hpp"

#include <cmath>
#include <cstddef>
#include <GLES3/gl3.h>
#include <numbers>

namespace {

// Pixels become clip space: with 1280 by 720, (640, 360) lands on (0, 0), and y points up. The
// size is written out here, so it has to be changed together with WIDTH and HEIGHT.
constexpr const char* VERTEX_PROGRAM = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 tint;
out vec2 uv;
out vec4 colour;
void main()
{
    gl_Position = vec4(place * vec2(2.0 / 1280.0, 2.0 / 720.0) - 1.0, 0.0, 1.0);
    uv = texturePlace;
    colour = tint;
}
)";

constexpr const char* FRAGMENT_PROGRAM = R"(#version 300 es
precision mediump float;
uniform sampler2D picture;
in highp vec2 uv;
in vec4 colour;
out vec4 result;
void main() { result = texture(picture, uv) * colour; }
)";

// Goes to the graphics library as it lies in memory, 16 bytes of floats and 4 of colour; the
// attribute pointers in ByHand's constructor must follow any change.
struct Corner
{
    float x, y, u, v;
    std::uint8_t red, green, blue, alpha;
};

class ByHand : public Drawer
{
public:
    // Needs a current context, which measureSprites provides by an OurTurn around drawByHand.
    ByHand()
    {
        program_ = glCreateProgram();
        for (const auto& [kind, source] :
             {std::pair{GL_VERTEX_SHADER, VERTEX_PROGRAM}, std::pair{GL_FRAGMENT_SHADER, FRAGMENT_PROGRAM}}) {
            const GLuint shader = glCreateShader(GLenum(kind));
            glShaderSource(shader, 1, &source, nullptr);
            glCompileShader(shader);
            glAttachShader(program_, shader);
        }
        glLinkProgram(program_);

        glGenTextures(1, &sheet_);
        glBindTexture(GL_TEXTURE_2D, sheet_);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, SHEET_SIDE, SHEET_SIDE, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     sheetPixels().data());
        glGenerateMipmap(GL_TEXTURE_2D); // read like the game's pictures, which are often drawn smaller
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);

        glGenVertexArrays(1, &layout_);
        // Bound before the buffers are described: the vertex array records the attribute pointers
        // and the index buffer, so that draw gets both back by binding it.
        glBindVertexArray(layout_);
        glGenBuffers(1, &corners_);
        glBindBuffer(GL_ARRAY_BUFFER, corners_);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner),
                              reinterpret_cast<const void*>(offsetof(Corner, u)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner),
                              reinterpret_cast<const void*>(offsetof(Corner, red)));
        // Two triangles from four corners: the second sprite gives 4, 5, 6 and 4, 6, 7. These stay
        // the same in all frames and are sent once.
        std::vector<GLuint> order;
        for (GLuint first = 0; first < SPRITES * 4; first += 4)
            order.insert(order.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
        GLuint indices = 0;
        glGenBuffers(1, &indices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(order.size() * sizeof(GLuint)), order.data(),
                     GL_STATIC_DRAW);
        for (GLuint attribute = 0; attribute < 3; ++attribute)
            glEnableVertexAttribArray(attribute);
    }

    void draw(int time) override
    {
        for (int i = 0; i < SPRITES; ++i)
            put(flightOf(i, time), &filled_[std::size_t(i) * 4]);
        // The nodes draw in the same context between two of these calls, so the state is set anew
        // each time.
        glViewport(0, 0, WIDTH, HEIGHT);
        glDisable(GL_SCISSOR_TEST);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glClear(GL_COLOR_BUFFER_BIT);
        glUseProgram(program_);
        glBindTexture(GL_TEXTURE_2D, sheet_);
        glBindVertexArray(layout_);
        glBindBuffer(GL_ARRAY_BUFFER, corners_);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(filled_.size() * sizeof(Corner)), filled_.data(),
                     GL_STREAM_DRAW);
        glDrawElements(GL_TRIANGLES, SPRITES * 6, GL_UNSIGNED_INT, nullptr);
        // Until here the calls may only have been queued; the wait brings the drawing itself into
        // the time.
        glFinish();
    }

private:
    static void put(const Flight& flight, Corner* corner)
    {
        constexpr float HALF = SPRITE_SIDE / 2.f;
        constexpr float PART = float(SPRITE_SIDE) / SHEET_SIDE;
        constexpr int COLUMNS = SHEET_SIDE / SPRITE_SIDE;
        // The degrees turn clockwise while y points up, hence the minus. At 90 with HALF = 4,
        // cosine is 0 and sine -4, so the upper right corner (1, 1) goes to (4, -4), the lower
        // right.
        const float angle = -flight.degrees * std::numbers::pi_v<float> / 180;
        const float cosine = std::cos(angle) * HALF;
        const float sine = std::sin(angle) * HALF;
        const float u = float(flight.frame % COLUMNS) * PART;
        const float v = float(flight.frame / COLUMNS) * PART;
        const auto at = [&](float x, float y, float cornerU, float cornerV) -> Corner {
            return {flight.x + x * cosine - y * sine,
                    flight.y + x * sine + y * cosine,
                    cornerU,
                    cornerV,
                    flight.red,
                    flight.green,
                    flight.blue,
                    255};
        };
        // Rows of the sheet run downwards, y upwards: the lower corners take the larger v.
        corner[0] = at(-1, -1, u, v + PART);
        corner[1] = at(1, -1, u + PART, v + PART);
        corner[2] = at(1, 1, u + PART, v);
        corner[3] = at(-1, 1, u, v);
    }

    // Has its full size from the start, four corners a sprite, so draw overwrites it and allocates
    // nothing for it.
    std::vector<Corner> filled_ = std::vector<Corner>(SPRITES * 4);
    GLuint program_ = 0;
    GLuint sheet_ = 0;
    GLuint layout_ = 0;
    GLuint corners_ = 0;
};

} // namespace

std::unique_ptr<Drawer> drawByHand()
{
    return std::make_unique<ByHand>();
}
