#include "display/state.h"
#include "gl/markers.h"

#include <zen/report.h>
#include <zen/view.h>

#include <cstring>
#include <utility>

#include <GL/gl.h>
#include <GL/glx.h>

int* ZenDirector::get3dRendererConfig() const
{
    static int config[] = {
        GLX_RGBA, GLX_DOUBLEBUFFER, GLX_RED_SIZE, 1, GLX_GREEN_SIZE, 1, GLX_BLUE_SIZE, 1, GLX_DEPTH_SIZE, 1, None};
    return config;
}

void ZenDirector::initContext()
{
    Display* const display = m_state->display;
    XVisualInfo* const visual = glXChooseVisual(display, DefaultScreen(display), get3dRendererConfig());
    if (!visual) {
        ZenError("ZenDirector::initContext : Can't find a visual.\n");
        return;
    }
    m_state->glContext = glXCreateContext(display, visual, nullptr, True);
    XFree(visual);
}

// The marker lists go with it: the windows that shared them are closed by now.
void ZenDirector::closeContext()
{
    if (GLXContext context = std::exchange(m_state->glContext, nullptr))
        m_state->gl.destroyContext(context);
}

void ZenView::chooseGlVisual()
{
    ZenGlSide::endPass();
    Display* const display = m_director->display();
    XVisualInfo* const visual = glXChooseVisual(display, DefaultScreen(display), m_director->get3dRendererConfig());
    if (!visual)
        return;
    m_glContext = glXCreateContext(display, visual, m_director->glContext(), True);
    if (m_glContext) {
        m_visual = visual->visual;
        m_depth = static_cast<unsigned short>(visual->depth);
    }
    XFree(visual);
}

// Makes what all 3D windows of a director share, in the first of them.
void ZenView::initContext()
{
    ZenDirectorState& state = m_director->state();
    if (!m_glContext || state.markerLists || !state.gl.makeCurrent(m_drawable, m_glContext))
        return;
    state.markerLists = glGenLists(kMarkerCount);
    if (state.markerLists)
        _ZenCreateOGLMarkerFonts(state.markerLists);
    else
        ZenError("ZenView::initContext : Can't create marker list.\n");
    const char* const version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
    if (version && std::strncmp(version, "1.1", 3) == 0)
        state.glVersion = 11;
    ZenGlSide::release();
}

void ZenView::closeContext()
{
    m_director->state().gl.destroyContext(m_glContext);
    m_glContext = nullptr;
}
