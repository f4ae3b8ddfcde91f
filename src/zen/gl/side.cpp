/*
 * Keeps one record of the context, director and pass that hold OpenGL, shared by the whole
 * process. makeCurrent() ends the old pass, switches, fills the record and then deletes the
 * display lists that waited for a context. hasContext() compares the record with what GLX reports,
 * since the application may have switched contexts itself.
 */
#include "display/state.h"

#include <cstring>
#include <utility>

#include <GL/gl.h>
#include <GL/glx.h>

namespace {

struct {
    GLXContext context = nullptr;
    ZenDirector* director = nullptr;
    ZenGlPass* pass = nullptr;
} current;

// The application may use OpenGL on its own as well.
bool isOurs()
{
    return current.context && glXGetCurrentContext() == current.context;
}

} // namespace

ZenGlPass::~ZenGlPass()
{
    // A pass that dies while it is recorded must leave the record, or the next endPass() would
    // call a destroyed object.
    if (current.pass == this)
        current.pass = nullptr;
}

bool ZenGlSide::makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass)
{
    // The old pass ends before the switch, while its context can still be current. It stays ended
    // even if the switch fails.
    endPass();
    if (!glXMakeCurrent(m_director->display(), window, context))
        return false;
    current = {context, m_director, pass};
    for (const Lists& lists : m_waiting)
        glDeleteLists(lists.first, lists.count);
    m_waiting.clear();
    return true;
}

void ZenGlSide::endPass()
{
    // The record is cleared before end() runs, so a nested endPass() finds nothing to end.
    if (ZenGlPass* const pass = std::exchange(current.pass, nullptr))
        pass->end();
}

void ZenGlSide::release()
{
    endPass();
    if (isOurs())
        glXMakeCurrent(current.director->display(), None, nullptr);
    current = {};
}

bool ZenGlSide::hasContext() const
{
    return isOurs() && current.director == m_director;
}

void ZenGlSide::destroyContext(__GLXcontextRec* context)
{
    if (current.context == context)
        release();
    glXDestroyContext(m_director->display(), context);
}

bool ZenGlSide::canShowParts()
{
    // Unset means not asked yet, null means not available, so the extensions are searched once.
    if (!m_showPart) {
        _XDisplay* const display = m_director->display();
        const char* const extensions = glXQueryExtensionsString(display, DefaultScreen(display));
        const bool has = extensions && std::strstr(extensions, "GLX_MESA_copy_sub_buffer");
        const auto* const name = reinterpret_cast<const GLubyte*>("glXCopySubBufferMESA");
        m_showPart = has ? reinterpret_cast<ShowPart>(glXGetProcAddressARB(name)) : nullptr;
    }
    return *m_showPart != nullptr;
}

void ZenGlSide::showPart(unsigned long window, int x, int y, int width, int height)
{
    if (canShowParts())
        (*m_showPart)(m_director->display(), window, x, y, width, height);
}

const ZenEnvironment* ZenGlSide::environment()
{
    const ZenEnvironment* const own = current.pass ? current.pass->environment() : nullptr;
    return own || !current.director ? own : current.director->defaultEnvironment();
}

void ZenGlSide::deleteLists(unsigned long first, int count)
{
    const Lists lists{static_cast<unsigned int>(first), count};
    if (hasContext())
        glDeleteLists(lists.first, lists.count);
    else if (m_director->state().glContext) // without it there are no lists any more
        m_waiting.push_back(lists);
}
