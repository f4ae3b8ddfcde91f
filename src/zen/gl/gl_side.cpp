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
    ZenGlSide::Objects objects = ZenGlSide::Objects::Shared;
} current;

// False when the application uses OpenGL with a context of its own.
bool isOurs()
{
    return current.context && glXGetCurrentContext() == current.context;
}

} // namespace

ZenGlPass::~ZenGlPass()
{
    if (current.pass == this)
        current.pass = nullptr;
}

bool ZenGlSide::makeCurrent(unsigned long window, __GLXcontextRec* context, ZenGlPass* pass, Objects objects)
{
    endPass();
    if (!glXMakeCurrent(m_director->display(), window, context))
        return false;
    current = {context, m_director, pass, objects};
    if (objects == Objects::Shared)
        for (const Lists& lists : std::exchange(m_waiting, {}))
            destroy(lists);
    return true;
}

void ZenGlSide::endPass()
{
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

bool ZenGlSide::hasLists() const
{
    return hasContext() && current.objects == Objects::Shared;
}

void ZenGlSide::destroyContext(__GLXcontextRec* context)
{
    if (current.context == context)
        release();
    glXDestroyContext(m_director->display(), context);
}

bool ZenGlSide::canShowParts()
{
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

void ZenGlSide::destroy(const Lists& lists)
{
    glDeleteLists(lists.first, lists.count);
    for (int i = 0; i < lists.count; ++i)
        if (const auto texture = m_textures.extract(lists.first + static_cast<unsigned int>(i)))
            glDeleteTextures(1, &texture.mapped());
}

void ZenGlSide::deleteLists(unsigned long first, int count)
{
    const Lists lists{static_cast<unsigned int>(first), count};
    if (hasLists())
        destroy(lists);
    else if (m_director->state().glContext) // without this context, all lists are gone
        m_waiting.push_back(lists);
}
