/*
 * Draws a canvas with OpenGL ES: its vertices go to the card in one piece, and each batch then
 * draws its range of quads with its own texture, shader and clip. Programs, buffers and the white
 * texture are made when first needed and belong to one context; when another becomes current, they
 * are made again. Textures can be loaded ahead within a time budget, or a caller can have batches
 * left out whose textures aren't ready.
 */
#include "engine/draw/renderer.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/shader.hpp"
#include "engine/draw/texture.hpp"

#include <cstddef>
#include <GLES3/gl3.h>
#include <unordered_map>

namespace {

constexpr const char* VERTEX_PROGRAM = R"(#version 300 es
uniform vec4 view;
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 tint;
out vec2 uv;
out vec4 colour;
void main()
{
    gl_Position = vec4(place * view.xy + view.zw, 0.0, 1.0);
    uv = texturePlace;
    colour = tint;
}
)";

// This opens a function that the plain, the grey or an effect's own source fills, and FRAGMENT_END
// closes it. Such a source is therefore only a body: it uses these parameter names and must return
// a colour.
constexpr const char* FRAGMENT_HEAD = R"(#version 300 es
precision mediump float;
uniform sampler2D picture;
uniform sampler2D second;
uniform highp vec4 values;
in highp vec2 uv;
in vec4 colour;
out vec4 result;
vec4 paint(sampler2D picture, highp vec2 uv, vec4 colour, sampler2D second, highp vec4 values)
{
)";

constexpr const char* PLAIN_PAINT = "return texture(picture, uv) * colour;";
constexpr const char* GREY_PAINT = R"(
    vec4 texel = texture(picture, uv);
    return vec4(vec3(dot(texel.rgb, vec3(0.299, 0.587, 0.114))), texel.a) * colour;
)";

constexpr const char* FRAGMENT_END = R"(
}
void main()
{
    result = paint(picture, uv, colour, second, values);
}
)";

struct Program
{
    // 0 stands for a program that couldn't be made.
    GLuint name = 0;
    GLint view = 0;
    GLint values = 0;
};

bool compile(GLuint program, GLenum kind, const std::string& source)
{
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader); // lives on with the program
    GLint good = 0;
    // The shader can still be asked, because being attached to the program keeps it alive.
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good)
        return true;
    char reason[512] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    logError("a shader is wrong: ", std::string_view(reason));
    return false;
}

Program makeProgram(const std::string& paint)
{
    Program program{glCreateProgram()};
    // Both compile steps log their own failure. The empty result is stored like any other, so a
    // wrong shader isn't compiled again for each frame.
    if (!compile(program.name, GL_VERTEX_SHADER, VERTEX_PROGRAM) ||
        !compile(program.name, GL_FRAGMENT_SHADER, FRAGMENT_HEAD + paint + FRAGMENT_END)) {
        glDeleteProgram(program.name);
        return {};
    }
    glLinkProgram(program.name);
    // Uniforms are set on the program in use, so this comes first. The picture is always read from
    // unit 0 and the second texture from unit 1, which Card::use and Card::draw keep to.
    glUseProgram(program.name);
    glUniform1i(glGetUniformLocation(program.name, "picture"), 0);
    glUniform1i(glGetUniformLocation(program.name, "second"), 1);
    program.view = glGetUniformLocation(program.name, "view");
    program.values = glGetUniformLocation(program.name, "values");
    return program;
}

// One white pixel for quads without a texture: multiplied by it, a tint stays as it is, so they
// need no shader of their own.
GLuint makeWhite()
{
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, 1, 1);
    const std::uint32_t white = 0xFFFFFFFF;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    return name;
}

bool isLoaded(const Canvas::Batch& batch)
{
    return (!batch.texture || batch.texture->ready()) &&
           (!batch.effect.texture || batch.effect.texture->ready());
}

// What lies on the graphics card, and what was last switched there.
class Card
{
public:
    void draw(const Canvas& canvas, int pixelWidth, int pixelHeight, Unloaded unloaded);

private:
    void make();
    void makeCorners(std::size_t count);
    void upload(std::span<const Vertex> all);
    void use(const Effect& effect, bool grey);
    void clip(const Rect& rect) const;

    int context_ = 0;
    GLuint layout_ = 0;
    GLuint vertices_ = 0;
    GLuint corners_ = 0;
    std::size_t quads_ = 0; // that `corners_` suffices for
    GLuint white_ = 0;
    GLuint repeating_ = 0;
    std::unordered_map<const char*, Program> programs_; // by where their source lies
    Rect view_;
    float density_ = 1;
};

void Card::make()
{
    *this = {};
    // The names of the former context mean nothing in this one, so they were forgotten above and
    // not deleted. The layout is bound before the attributes are described, and each of those
    // remembers the vertex buffer bound at that time.
    context_ = Texture::context();
    glGenVertexArrays(1, &layout_);
    glBindVertexArray(layout_);
    glGenBuffers(1, &vertices_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    const auto attribute = [](GLuint place, GLint count, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(place);
        // Bytes are scaled to between 0 and 1, so 255 arrives in the shader as 1.0; floats pass
        // unchanged.
        glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
    glGenBuffers(1, &corners_);
    white_ = makeWhite();
    // A sampler takes precedence over a texture's own settings. Its wrapping is left at OpenGL's
    // default, which repeats.
    glGenSamplers(1, &repeating_);
    glSamplerParameteri(repeating_, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glSamplerParameteri(repeating_, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

// Two triangles for each quad; the same for every frame.
void Card::makeCorners(std::size_t count)
{
    std::vector<GLuint> indices;
    indices.reserve(count * 6);
    // The second quad has the vertices 4 to 7 and becomes 4, 5, 6 and 4, 6, 7.
    for (GLuint first = 0; first < count * 4; first += 4)
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    // The layout remembers this binding, so it must be bound by now; upload sees to that.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners_);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLuint)), indices.data(),
                 GL_STATIC_DRAW);
    quads_ = count;
}

void Card::upload(std::span<const Vertex> all)
{
    glBindVertexArray(layout_);
    // Half as much again is kept in reserve, so slow growth doesn't rebuild the indices each time:
    // 5000 quads make room for 7500, and the least is 6144.
    if (all.size() / 4 > quads_)
        makeCorners(std::max(all.size() / 4, std::size_t(4096)) * 3 / 2);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(all.size_bytes()), all.data(), GL_STREAM_DRAW);
}

void Card::use(const Effect& effect, bool grey)
{
    // An effect's shader goes before grey, which then has no influence.
    const char* const source = effect.shader ? effect.shader->body().c_str()
                               : grey        ? GREY_PAINT
                                             : PLAIN_PAINT;
    // The key is the address and not the text, so a shader's source must stay in its place while
    // it is in use.
    auto found = programs_.find(source);
    if (found == programs_.end())
        found = programs_.emplace(source, makeProgram(source)).first;
    // Only an effect falls back. Without that condition a plain program that failed would call
    // this for ever.
    if (found->second.name == 0 && effect.shader)
        return use({}, grey); // a wrong one shows the picture as it is
    const Program* program = &found->second;
    glUseProgram(program->name);
    // Leads from the stage to -1 to 1. A view from 100 with a width of 400 gives the factor 0.005
    // and the offset -1.5, so 100 becomes -1 and 500 becomes 1.
    glUniform4f(program->view, 2 / view_.width, 2 / view_.height, -1 - 2 * view_.x / view_.width,
                -1 - 2 * view_.y / view_.height);
    glUniform4fv(program->values, 1, effect.values.data());
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, effect.texture ? effect.texture->onCard() : white_);
    glBindSampler(1, repeating_);
    // Back to unit 0, since Card::draw binds each batch's picture to whichever unit is active.
    glActiveTexture(GL_TEXTURE0);
}

void Card::clip(const Rect& rect) const
{
    const auto pixel = [this](float units) { return GLint(std::lround(units * density_)); };
    const GLint left = pixel(rect.x - view_.x);
    const GLint bottom = pixel(rect.y - view_.y);
    // The edges are rounded, not the width, so clips that touch on the stage touch on the screen.
    // At a density of 1.5, from 1 to 4 is pixel 2 to 6, and a neighbour starts at 6.
    glScissor(left, bottom, pixel(rect.right() - view_.x) - left, pixel(rect.top() - view_.y) - bottom);
}

void Card::draw(const Canvas& canvas, int pixelWidth, int pixelHeight, Unloaded unloaded)
{
    if (context_ != Texture::context())
        make();
    view_ = canvas.view();
    density_ = canvas.density();
    glViewport(0, 0, pixelWidth, pixelHeight);
    // Clearing heeds the scissor, and the last clip of the frame before would leave the rest
    // uncleared.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    // Fits colours that already have their alpha multiplied in.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    upload(canvas.vertices());
    // Starts empty for each canvas, so the first batch drawn sets its shader, and with it this
    // canvas's view, as well as its clip.
    const Canvas::Batch* last = nullptr;
    for (const Canvas::Batch& batch : canvas.batches()) {
        if (batch.quadCount == 0 || batch.clip.empty())
            continue;
        if (unloaded == Unloaded::LeaveOut && !isLoaded(batch))
            continue;
        if (!last || batch.effect != last->effect || batch.grey != last->grey)
            use(batch.effect, batch.grey);
        if (!last || batch.clip != last->clip)
            clip(batch.clip);
        glBindTexture(GL_TEXTURE_2D, batch.texture ? batch.texture->onCard() : white_);
        // The offset is in bytes: quad 10 starts at 10 * 6 * 4 = 240.
        glDrawElements(GL_TRIANGLES, GLsizei(batch.quadCount * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(batch.firstQuad) * 6 * sizeof(GLuint)));
        // Batches that were skipped don't get here, so the next one is compared with what was
        // really set on the card.
        last = &batch;
    }
}

} // namespace

void startReading(const Canvas& canvas)
{
    for (const Canvas::Batch& batch : canvas.batches())
        if (batch.texture)
            batch.texture->startReading();
}

bool loadTextures(const Canvas& canvas, Millis budget)
{
    // One deadline for all textures together, so the budget doesn't grow with their number.
    const auto deadline = std::chrono::steady_clock::now() + budget;
    startReading(canvas);
    bool all = true;
    // It goes on after one that isn't ready, so the others are asked as well. The result is true
    // only if none is outstanding.
    for (const Canvas::Batch& batch : canvas.batches())
        for (Texture* const texture : {batch.texture, batch.effect.texture})
            if (texture && !texture->loadUntil(deadline))
                all = false;
    return all;
}

void drawCanvas(const Canvas& canvas, int pixelWidth, int pixelHeight, Unloaded unloaded)
{
    startReading(canvas);
    // Lives from the first drawing on, and keeps programs and buffers from one frame to the next.
    static Card card;
    card.draw(canvas, pixelWidth, pixelHeight, unloaded);
}
