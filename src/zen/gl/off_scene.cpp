// Scenes that are drawn into a bitmap instead of a window.

#include "display/state.h"
#include "gl/scene_gl.h"
#include "gl/visual.h"

#include <zen/canvas.h>
#include <zen/off_scene.h>
#include <zen/outline.h>
#include <zen/stream.h>

#include <algorithm>
#include <memory>
#include <utility>

#include <GL/gl.h>
#include <GL/glx.h>

static const zeninitZenOffScene registration("ZenOffScene", "ZenScene");

ZenOffScene::ZenOffScene(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, 0, makeUp)
{
    initOffScreen();
    initPS();
}

ZenOffScene::ZenOffScene(const ZenScene& scene) : ZenActorClass(scene)
{
    // A copied scene has its original size. The picture gets the size of the window, which may have been resized since.
    const Zen2dRect view = scene.viewRect();
    // Calls the method of ZenFrame directly, because the one of this class would already build the
    // bitmap and context that are made below. An empty view is left out, since scaling to it would
    // leave no size at all.
    if (view.w && view.h)
        ZenFrame::apply2d(ZenCompute2dMatrix(bbox2d(nullptr), view));
    initOffScreen();
    initPS();
}

// The copy gets a bitmap and a context of its own. Sharing the handles would make both destructors
// free them.
ZenOffScene::ZenOffScene(const ZenOffScene& other) : ZenOffScene(static_cast<const ZenScene&>(other)) {}

ZenOffScene::ZenOffScene(ZenIStream& in) : ZenActorClass(in)
{
    initOffScreen();
    initPS();
}

ZenOffScene::~ZenOffScene()
{
    // This has to happen here, while the base class is still whole: closeOffScreen() needs the
    // director.
    disconnect();
    closeOffScreen();
}

void ZenOffScene::write(ZenOStream& out) const
{
    // The picture itself is not written. The constructor that reads a stream makes a new bitmap.
    ZenScene::write(out);
    out.writeComments("ZenOffScene class", 1);
}

void ZenOffScene::closeOffScreen()
{
    endRendering();
    _XDisplay* const display = director()->display();
    // The context must not be current while its drawable goes away. The GLX pixmap is destroyed
    // before the bitmap that it was made from. Each handle is cleared as it is taken, so another
    // call finds nothing to free; initOffScreen() relies on this, as it begins with such a call.
    ZenGlSide::release();
    if (const unsigned long canvas = std::exchange(m_canvas, 0ul))
        glXDestroyGLXPixmap(display, canvas);
    if (GLXContext context = std::exchange(m_context, nullptr))
        director()->state().gl.destroyContext(context);
    m_bitmap = nullptr;
}

// Makes a context that shares nothing. Many servers refuse indirect contexts: one is tried only when the server gives
// no direct context.
void ZenOffScene::initOffScreen()
{
    closeOffScreen();
    useDoubleBuffer(0);
    abortDrawingTheater();
    _XDisplay* const display = director()->display();
    const ZenGlVisual visual = ZenChooseGlVisual(*director());
    // Without a visual there is no canvas, and pixels() then returns null.
    if (!visual)
        return;
    for (const bool direct : {true, false})
        if (!m_context)
            m_context = glXCreateContext(display, visual.get(), nullptr, direct);
    if (m_context) {
        const Zen2dRect size = viewRect();
        // X refuses pixmaps without width or height, so an empty view gets one pixel. The depth
        // has to be that of the visual, or GLX would not accept the bitmap.
        m_bitmap = new ZenBitmap(director()->rootCanvas(), std::max(size.w, 1u), std::max(size.h, 1u),
                                 static_cast<unsigned long>(visual->depth));
        m_canvas = glXCreateGLXPixmap(display, visual.get(), m_bitmap->drawable());
        if (director()->state().gl.makeCurrent(m_canvas, m_context, nullptr, ZenGlSide::Objects::Own)) {
            // There is a single buffer, which OpenGL calls the front one; pixels() reads the same.
            // A new pixmap has undefined contents until it is cleared.
            glDrawBuffer(GL_FRONT);
            glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
            glFlush();
        }
        ZenGlSide::release();
        porthole(size);
    }
}

void ZenOffScene::apply2d(const Zen2dMatrix& matrix)
{
    const Zen2dRect before = bbox2d(nullptr);
    ZenFrame::apply2d(matrix);
    // A bitmap cannot change its size, so a new one is made and the old picture is lost. When the
    // box stays the same, the picture is kept.
    if (bbox2d(nullptr) == before)
        return;
    initOffScreen();
    initPS();
}

void ZenOffScene::on()
{
    m_on = 1;
    abortDrawingTheater();
}

void ZenOffScene::off()
{
    m_on = 0;
    abortDrawingTheater();
}

unsigned char* ZenOffScene::pixels(Zen2dRect& rect, ZenImageType type, unsigned char* buffer) const
{
    // The first row is the top one here, while image() asks for the bottom row first, the order of
    // OpenGL.
    return pixels(rect, type, buffer, 1);
}

unsigned char* ZenOffScene::pixels(Zen2dRect& rect, ZenImageType type, unsigned char* buffer,
                                   unsigned long topDown) const
{
    // `rect` is changed to the part inside the view, and gets the size 0 whenever the result is
    // null. Callers must use the changed size to read the result.
    if (m_canvas && getTheater())
        rect.intersection(viewRect());
    else
        rect.w = 0;
    if (rect.w && rect.h)
        beginRendering(nullptr);
    if (rect.w == 0 || rect.h == 0 || !gl().renders) {
        rect.w = rect.h = 0;
        return nullptr;
    }

    // Always reads colours: when OpenGL reads luminance, it adds up the channels, which makes bright colours white.
    const std::size_t count = static_cast<std::size_t>(rect.w) * rect.h;
    const auto all = std::make_unique<unsigned char[]>(4 * count);
    // The application may have its own settings for packing, so they are saved, replaced by plain
    // ones, and restored after reading.
    glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
    for (const GLenum parameter :
         {GL_PACK_SWAP_BYTES, GL_PACK_LSB_FIRST, GL_PACK_ROW_LENGTH, GL_PACK_SKIP_ROWS, GL_PACK_SKIP_PIXELS})
        glPixelStorei(parameter, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadBuffer(GL_FRONT);
    glReadPixels(rect.x, rect.y, static_cast<int>(rect.w), static_cast<int>(rect.h), GL_RGBA, GL_UNSIGNED_BYTE,
                 all.get());
    glPopClientAttrib();

    // The caller owns this array and must free it with delete[]. The value of `type` serves as the
    // number of bytes per pixel, and must match what the loop below writes. A buffer from the
    // caller needs the same room.
    if (!buffer)
        buffer = new unsigned char[count * type];
    unsigned char* to = buffer;
    for (unsigned int row = 0; row < rect.h; ++row) {
        // OpenGL delivers the bottom row first. With three rows, topDown takes them as 2, 1, 0.
        const unsigned char* from = all.get() + 4ul * rect.w * (topDown ? rect.h - 1 - row : row);
        for (unsigned int i = 0; i < rect.w; ++i, from += 4) {
            // Grey is a weighted sum whose weights add up to 100, so white stays 255, and pure
            // green gives 59 * 255 / 100 = 150.
            if (type >= ZenColorImage)
                to = std::copy_n(from, 3, to);
            else
                *to++ = static_cast<unsigned char>((30 * from[0] + 59 * from[1] + 11 * from[2]) / 100);
            if (type == ZenLuminanceAlpha || type == ZenColorAlpha)
                *to++ = from[3];
        }
    }
    return buffer;
}

ZenImage* ZenOffScene::image(ZenImageType type, const char* name, unsigned long mipmap) const
{
    Zen2dRect rect = viewRect();
    // Takes over the array that pixels() allocates, and frees it on return.
    const std::unique_ptr<unsigned char[]> read(pixels(rect, type, nullptr, 0));
    return read ? director()->image(type, rect.w, rect.h, read.get(), name, mipmap) : nullptr;
}
