/*
 * Gives the program a graphics context without a window and turns a canvas into a bitmap with it.
 * A context has to be current before a frame is made or drawn. The frame then takes the drawing
 * for as long as it lives, and its pixels are read back before it goes.
 */
#include "engine/draw/offscreen.hpp"

#include "engine/draw/renderer.hpp"
#include "engine/draw/texture.hpp"

#include <cstring>
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

namespace {

// One that needs no screen, where there is such a one.
EGLDisplay findDisplay()
{
    // Asking without a display gives null where EGL doesn't know such a question; the default
    // display is then taken.
    const char* const extensions = eglQueryString(EGL_NO_DISPLAY, EGL_EXTENSIONS);
    return extensions && std::strstr(extensions, "EGL_MESA_platform_surfaceless")
               ? eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)
               : eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

EGLContext makeContext(EGLDisplay display)
{
    // A surface type of 0 asks for none. Left out, EGL would look for configurations that can draw
    // to windows.
    constexpr EGLint WANTED[]{EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
    constexpr EGLint VERSION[]{EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // The order matters: a display is initialised before it is asked for configurations, and the
    // API is bound before the context is made. The search can succeed and still find nothing,
    // hence the look at `count`.
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr) ||
        !eglBindAPI(EGL_OPENGL_ES_API) || !eglChooseConfig(display, WANTED, &config, 1, &count) || count == 0)
        return EGL_NO_CONTEXT;
    return eglCreateContext(display, config, EGL_NO_CONTEXT, VERSION);
}

} // namespace

bool useOffscreenContext(std::string* problem)
{
    // These are made once, each from the one before, so a failure is kept and later calls fail
    // too. Making the context current is repeated, since another may have taken its place.
    static const EGLDisplay display = findDisplay();
    static const EGLContext context = makeContext(display);
    static const int number = Texture::newContext();
    if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
        if (problem)
            *problem = "there is no OpenGL ES 3 for drawing into memory";
        return false;
    }
    Texture::setContext(number);
    return true;
}

MemoryFrame::MemoryFrame(int width, int height)
{
    glGenFramebuffers(1, &frame_);
    // The frame stays bound after this, so that what is drawn next lands in it.
    glBindFramebuffer(GL_FRAMEBUFFER, frame_);
    glGenRenderbuffers(1, &colours_);
    glBindRenderbuffer(GL_RENDERBUFFER, colours_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colours_);
}

MemoryFrame::~MemoryFrame()
{
    // Afterwards frame 0 is bound, whichever one was before.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &frame_);
    glDeleteRenderbuffers(1, &colours_);
}

Bitmap drawToMemory(const Canvas& canvas, int width, int height)
{
    const MemoryFrame frame(width, height);
    drawCanvas(canvas, width, height);

    Bitmap image{width, height, {}};
    const std::size_t row = std::size_t(width) * 4;
    std::vector<std::uint8_t> upsideDown(row * std::size_t(height));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // OpenGL gives the lowest row first, so the loop copies from the end: of three rows it takes
    // 2, 1, then 0.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    image.rgba.reserve(upsideDown.size());
    for (auto end = upsideDown.end(); end != upsideDown.begin(); end -= std::ptrdiff_t(row))
        image.rgba.insert(image.rgba.end(), end - std::ptrdiff_t(row), end);
    return image;
}
