// The steps of a redraw: the scene makes its context current, sets its camera and its lights, and shows the finished
// picture.

#include "display/state.h"
#include "gl/light_state.h"
#include "gl/scene_gl.h"
#include "gl/short_forms.h"

#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/view.h>

#include <algorithm>
#include <cmath>

#include <GL/gl.h>
#include <GL/glx.h>

namespace {

const Zen3dRect kWhole(0, 0, 1, 1); // the porthole that is as large as the window

// The length of a part of the window may be calculated as 122.99999 pixels, which means 123.
int pixels(float length)
{
    return ZenTruncate(length + std::copysign(0.01f, length));
}

void cutTo(const Zen3dRect& rect)
{
    glScissor(pixels(rect.x), pixels(rect.y), pixels(rect.w), pixels(rect.h));
}

// Converts a rectangle to OpenGL's coordinates, which begin at the bottom of the window.
Zen3dRect fromBottom(const Zen2dRect& rect, unsigned int height)
{
    return {static_cast<float>(rect.x), static_cast<float>(static_cast<int>(height) - rect.bottom()),
            static_cast<float>(rect.w), static_cast<float>(rect.h)};
}

} // namespace

void ZenSceneGl::end()
{
    renders = false;
}

const ZenEnvironment* ZenSceneGl::environment() const
{
    return scene->environment();
}

void ZenScene::renderLights(unsigned long fixed) const
{
    for (std::size_t i = 0; i < m_lights.size(); ++i)
        if ((m_lights[i]->fixed() != 0) == (fixed != 0))
            m_lights[i]->render3d(static_cast<unsigned short>(i), this);
}

void ZenScene::beginRendering(const Zen2dRegion*) const
{
    const unsigned long canvas = drawingCanvas();
    if (!canvas || !context() || !getTheater())
        return;
    ZenSceneGl& gl = *m_gl;
    const Zen2dRect view = viewRect();
    const bool isCurrent = gl.renders && glXGetCurrentContext() == context() && glXGetCurrentDrawable() == canvas;
    if (!isCurrent) {
        const auto objects = isOffScreenRenderer() ? ZenGlSide::Objects::Own : ZenGlSide::Objects::Shared;
        if (!director()->state().gl.makeCurrent(canvas, context(), &gl, objects))
            return;
        gl.renders = true;
    }

    // After a window was resized, its buffers get the new size only when they are exchanged.
    if (gl.width && (gl.width != view.w || gl.height != view.h) && !isOffScreenRenderer())
        glXSwapBuffers(director()->display(), canvas);
    gl.width = view.w;
    gl.height = view.h;
    ZenEnable(GL_DEPTH_TEST, hasDepthTest()); // the interactive mode may have changed this meanwhile
    gl.pen.forget();                          // hooks may use OpenGL, too
    if (isCurrent)
        return;

    gl.pen.window = window();
    gl.pen.lighting = m_lighting != 0;
    gl.pen.texturing = m_texturing != 0;
    gl.viewportIsOld = true;
    glDisable(GL_SCISSOR_TEST);
    glDrawBuffer(isOffScreenRenderer() ? GL_FRONT : GL_BACK);
    ZenEnable(GL_DITHER, m_dithers);
    ZenSwitchOffLights();
    ZenEnable(GL_BLEND, m_transparency != ZenTransparencyOff);
    if (m_transparency != ZenTransparencyOff)
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    if (m_lighting) {
        ZenEnvironment* const own = m_environment;
        ZenEnvironment* const ambient = own ? own : director()->defaultEnvironment();
        if (ambient)
            ambient->render3d(this);
    }
    glEnable(GL_NORMALIZE);
    glDepthFunc(GL_LEQUAL);

    // Faces are moved back, so that lines on them are whole, up to three pixels wide. The second value counts the
    // smallest steps of the depth buffer, but depths are calculated with no more than 24 bits.
    int bits = 0;
    glGetIntegerv(GL_DEPTH_BITS, &bits);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, std::ldexp(16.f, std::max(bits - 24, 0)));
    glPointSize(3);
}

void ZenScene::endRendering() const
{
    if (m_gl && m_gl->renders)
        ZenGlSide::endPass();
}

void ZenScene::renderProjectionMatrix(const Zen2dRegion* region) const
{
    ZenSceneGl& gl = *m_gl;
    if (!gl.renders)
        return;
    const ZenCamera& camera = *currentCamera();
    ZenLoadMatrix(GL_PROJECTION, camera.mapping());
    if (m_lighting) { // fixed lights move with the viewer
        ZenLoadMatrix(GL_MODELVIEW, Zen3dMatrix());
        renderLights(1);
    }
    ZenLoadMatrix(GL_MODELVIEW, camera.orientation());

    const Zen2dRect all = viewRect();
    const auto width = static_cast<float>(all.w), height = static_cast<float>(all.h);
    const Zen3dRect part(m_porthole.x * width, m_porthole.y * height, m_porthole.w * width, m_porthole.h * height);
    if (gl.viewportIsOld) {
        const Zen3dRect port = camera.ratio() ? part.square(0) : part;
        glViewport(pixels(port.x), pixels(port.y), pixels(port.w), pixels(port.h));
        gl.viewportIsOld = false;
        gl.scissors = {};
    }
    gl.drawn = all;
    if (region && gl.drawsPart) {
        gl.drawn = region->box;
        gl.drawn.intersection(all);
    }
    Zen3dRect cut = part;
    if (gl.drawsPart)
        cut.intersection(fromBottom(gl.drawn, all.h));
    const bool cuts = gl.drawsPart || m_porthole != kWhole;
    ZenEnable(GL_SCISSOR_TEST, cuts);
    if (cuts && cut != gl.scissors) {
        cutTo(cut);
        gl.scissors = cut;
    }
    if (m_lighting)
        renderLights(0);

    gl.settings = 1U << (m_lighting ? std::min<std::size_t>(m_lights.size(), kLights) : 0);
    unsigned int bit = 2U << kLights;
    for (const bool isOn : {m_transparency != ZenTransparencyOff, hasDepthTest() != 0, cuts}) {
        gl.settings |= isOn ? bit : bit << 1;
        bit <<= 2;
    }
}

void ZenScene::renderClear(const Zen2dRegion*) const
{
    if (!m_gl->renders)
        return;
    const ZenColor* const background = makeUp()->background();
    glClearColor(background->red(), background->green(), background->blue(), 0);
    const bool leavesRoom = m_porthole != kWhole; // the rest of the window gets the background, too
    if (leavesRoom)
        cutTo(fromBottom(m_gl->drawn, viewRect().h));
    glClear(GL_COLOR_BUFFER_BIT | (hasDepthTest() ? GL_DEPTH_BUFFER_BIT : 0));
    if (leavesRoom)
        cutTo(m_gl->scissors);
}

unsigned long ZenScene::bitblit(const Zen2dRegion& region, unsigned long toFront) const
{
    if (!m_gl->renders)
        return static_cast<unsigned long>(ZenError("ZenScene::bitblit : Bad rendering context.\n"));
    if (!doubleBuffer() || !toFront)
        return 0;
    Zen2dRect part = region.box;
    part.intersection(viewRect());
    return showPicture(part);
}

// Every scene is drawn in the back buffer, of which all or a part is then shown. Drawing in the front buffer is no
// choice, because drivers differ in what they keep there.
unsigned long ZenScene::showPicture(const Zen2dRect& part) const
{
    if (isOffScreenRenderer() || (m_gl->drawsPart && (part.w == 0 || part.h == 0)))
        return 0;
    if (m_gl->drawsPart)
        director()->state().gl.showPart(*window(), part);
    else
        glXSwapBuffers(director()->display(), drawingCanvas());
    return 1;
}

void ZenScene::flushRendering() const
{
    if (!m_gl->renders)
        return;
    if (!doubleBuffer())
        showPicture(m_gl->drawn);
    glFlush();
}

void ZenScene::wait() const
{
    if (glXGetCurrentContext()) {
        glFinish();
        glXWaitGL();
    }
    glXWaitX();
}

// A part can be drawn alone only when the buffers have the size of the window, and when the server can show a part.
void ZenScene::setPartialUpdate(bool partial) const
{
    const Zen2dRect view = viewRect();
    m_gl->drawsPart = partial && !isOffScreenRenderer() && m_gl->width == view.w && m_gl->height == view.h &&
                      director()->state().gl.canShowParts();
}

bool ZenScene::drawsPart() const
{
    return m_gl->drawsPart;
}

__GLXcontextRec* ZenScene::context() const
{
    const ZenView* const view = window();
    return view ? view->glContext() : nullptr;
}

unsigned long ZenScene::drawingCanvas() const
{
    const ZenView* const view = window();
    return view ? view->drawable() : 0;
}
