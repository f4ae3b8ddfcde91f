#include "display/state.h"
#include "gl/markers.h"
#include "gl/visual.h"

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

ZenGlVisual ZenChooseGlVisual(const ZenDirector& director)
{
    bool& isMissing = director.state().glVisualIsMissing;
    if (isMissing)
        return nullptr;
    Display* const display = director.display();
    ZenGlVisual visual(glXChooseVisual(display, DefaultScreen(display), director.get3dRendererConfig()));
    isMissing = !visual;
    if (isMissing)
        ZenError("ZenDirector::initContext : Can't find a visual.\n");
    return visual;
}

// Makes the context at its first use: OpenGL takes longer to start than everything else, and most windows never need
// it.
__GLXcontextRec* ZenDirector::glContext() const
{
    if (!m_state->glContext && !m_state->closed)
        if (const ZenGlVisual visual = ZenChooseGlVisual(*this))
            m_state->glContext = glXCreateContext(m_state->display, visual.get(), nullptr, True);
    return m_state->glContext;
}

// What the context shares with those of the windows exists until the windows are closed.
void ZenDirector::closeContext()
{
    if (GLXContext context = std::exchange(m_state->glContext, nullptr))
        m_state->gl.destroyContext(context);
}

void ZenView::chooseGlVisual()
{
    ZenGlSide::endPass();
    const ZenGlVisual visual = ZenChooseGlVisual(*m_director);
    if (!visual)
        return;
    m_glContext = glXCreateContext(m_director->display(), visual.get(), m_director->glContext(), True);
    if (m_glContext) {
        m_visual = visual->visual;
        m_depth = static_cast<unsigned short>(visual->depth);
    }
}

// The first 3D window of a director makes what all its 3D windows share.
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
