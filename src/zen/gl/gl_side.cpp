/*
 * Keeps track of which OpenGL context the library has made current, for which director and for
 * which pass. makeCurrent() ends the running pass before it switches, and release() gives the
 * context up. Display lists can be deleted only where they exist, so deleteLists() lets them wait
 * for a context that shares them. showPart() copies part of the back buffer to a window, and finds
 * out once whether the driver shows more than that.
 */
#include "display/draw_part.h"
#include "display/state.h"
#include "display/whole.h"

#include <cstring>
#include <string_view>
#include <utility>

#include <GL/gl.h>
#include <GL/glx.h>

namespace {

// One record for all directors. It owns nothing: a pass removes itself when it is destroyed, and
// destroyContext() clears the record before its context goes.
struct {
    GLXContext context = nullptr;
    ZenDirector* director = nullptr;
    ZenGlPass* pass = nullptr;
    ZenGlSide::Objects objects = ZenGlSide::Objects::Shared;
} current;

// False when the application uses OpenGL with a context of its own.
bool isOurs()
{
    // Without the first test, two null contexts would count as equal.
    return current.context && glXGetCurrentContext() == current.context;
}

// Needs a current context: glGetString() gives null without one, and the answer is then false.
bool hasSoftwareRenderer()
{
    const auto* const renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view name = renderer ? renderer : "";
    return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

} // namespace

ZenGlPass::~ZenGlPass()
{
    // Another pass may have begun since, and must stay.
    if (current.pass == this)
        current.pass = nullptr;
}

bool ZenGlSide::makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass, Objects objects)
{
    // The old pass has to end while its own context is still current.
    endPass();
    if (!glXMakeCurrent(m_director->display(), window, context))
        return false;
    current = {context, m_director, pass, objects};
    // The same numbers can mean other lists in a context that does not share them, so the waiting
    // ones are deleted only here.
    if (objects == Objects::Shared)
        for (const Lists& lists : std::exchange(m_waiting, {}))
            destroy(lists);
    return true;
}

void ZenGlSide::endPass()
{
    // The pass is taken out first, so that a call of endPass() from within end() does nothing.
    if (ZenGlPass* const pass = std::exchange(current.pass, nullptr))
        pass->end();
}

void ZenGlSide::release()
{
    endPass();
    // A context of the application stays current; only the record is cleared.
    if (isOurs())
        glXMakeCurrent(current.director->display(), None, nullptr);
    current = {};
}

bool ZenGlSide::hasContext() const
{
    return isOurs() && current.director == m_director;
}

bool ZenGlSide::hasLists() const
{
    return hasContext() && current.objects == Objects::Shared;
}

void ZenGlSide::destroyContext(__GLXcontextRec* context)
{
    // GLX puts off destroying a context that is still current, and the record would keep a pointer
    // to it.
    if (current.context == context)
        release();
    glXDestroyContext(m_director->display(), context);
}

bool ZenGlSide::canShowParts()
{
    // Empty means not asked yet, and a null function means asked but not available. The extension
    // is looked up first because glXGetProcAddressARB() may return an address even for functions
    // that the driver lacks.
    if (!m_showPart) {
        _XDisplay* const display = m_director->display();
        const char* const extensions = glXQueryExtensionsString(display, DefaultScreen(display));
        const bool has = extensions && std::strstr(extensions, "GLX_MESA_copy_sub_buffer");
        const auto* const name = reinterpret_cast<const GLubyte*>("glXCopySubBufferMESA");
        m_showPart = has ? reinterpret_cast<ShowPart>(glXGetProcAddressARB(name)) : nullptr;
    }
    return *m_showPart != nullptr;
}

// Without a graphics card, Mesa 25 shows the whole buffer, which would wipe out what Xlib has drawn beside the part.
// Cards show only the part, perhaps later.
void ZenGlSide::showPart(const ZenCanvas& window, const Zen2dRect& part)
{
    if (!canShowParts())
        return;
    // If the part ends at 100 in a window 300 high, it begins at 200 for OpenGL.
    const auto show = [&] { // OpenGL's coordinates begin at the bottom of the window
        (*m_showPart)(m_director->display(), window.drawable(), part.x,
                      static_cast<int>(window.height()) - part.bottom(), static_cast<int>(part.w),
                      static_cast<int>(part.h));
    };
    if (!m_showsAll.has_value() && !hasSoftwareRenderer())
        m_showsAll = false;
    if (m_showsAll.has_value())
        return *m_showsAll ? ZenDrawPart(window, part, show) : show();

    const Zen2dRect all = ZenWholeOf(window);
    // The line to watch is the row just above the part, or the one below if the part begins at the
    // top.
    Zen2dRect beside(0, part.y > 0 ? part.y - 1 : part.bottom(), all.w, 1);
    if (!all.contains(beside)) // the part is as high as the window
        beside = {part.x > 0 ? part.x - 1 : part.right(), 0, 1, all.h};
    ZenDrawPart(window, part, [&] { m_showsAll = ZenDrawsOnLine(window, beside, show); });
}

const ZenEnvironment* ZenGlSide::environment()
{
    // The environment of the pass goes before the default of the director. Null if there is
    // neither a pass with one nor a director.
    const ZenEnvironment* const own = current.pass ? current.pass->environment() : nullptr;
    return own || !current.director ? own : current.director->defaultEnvironment();
}

void ZenGlSide::destroy(const Lists& lists)
{
    glDeleteLists(lists.first, lists.count);
    // Textures are filed under the number of their list: for 3 lists from 5 on, 5, 6 and 7 are
    // looked up. extract() also removes the entry, since OpenGL may give the number to a new list.
    for (int i = 0; i < lists.count; ++i)
        if (const auto texture = m_textures.extract(lists.first + static_cast<unsigned int>(i)))
            glDeleteTextures(1, &texture.mapped());
}

void ZenGlSide::deleteLists(unsigned long first, int count)
{
    const Lists lists{static_cast<unsigned int>(first), count};
    // With another context current, or none, the lists wait for the next makeCurrent() with shared
    // objects.
    if (hasLists())
        destroy(lists);
    else if (m_director->state().glContext) // without this context, all lists are gone
        m_waiting.push_back(lists);
}
