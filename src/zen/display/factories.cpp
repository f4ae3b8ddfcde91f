// The resources that need no more than to be made or found by name.

#include "display/state.h"

#include <zen/light.h>
#include <zen/pattern.h>

#include <cstring>

namespace {

template<class Named>
Named* findNamed(const ZenList& list, const char* name)
{
    if (!name)
        return nullptr;
    for (const ZenLink* link = list.first; link; link = link->next) {
        Named* object = static_cast<Named*>(link->value);
        if (object->name() && std::strcmp(object->name(), name) == 0)
            return object;
    }
    return nullptr;
}

} // namespace

ZenEnvironment* ZenDirector::environment(const ZenRGB& ambient, const float alpha, const float constant,
                                         const float linear, const float quadratic, unsigned long localViewer,
                                         unsigned long twoSided)
{
    auto* made = new ZenEnvironment(this, ambient, alpha, constant, linear, quadratic, localViewer, twoSided);
    m_state->environments.append(made);
    return made;
}

ZenPattern* ZenDirector::pattern(const char* name) const
{
    return findNamed<ZenPattern>(m_state->patterns, name);
}

ZenPattern* ZenDirector::pattern(const char* name, unsigned long width, unsigned long height, const unsigned char* bits)
{
    auto* made = new ZenPattern(rootCanvas(), width, height, bits);
    m_state->patterns.insert(made);
    made->setName(name);
    made->use();
    return made;
}

ZenCursor* ZenDirector::cursor(const char* name)
{
    if (ZenCursor* known = findNamed<ZenCursor>(m_state->cursors, name))
        return known;
    auto* made = new ZenCursor(this, name);
    if (addCursor(made))
        return made;
    delete made;
    return nullptr;
}

ZenLineStyle* ZenDirector::lineStyle(unsigned short count, const unsigned char* dashes, unsigned short offset,
                                     unsigned short mask)
{
    return new ZenLineStyle(this, count, dashes, offset, mask);
}

ZenLineStyle* ZenDirector::lineStyle(const char* name) const
{
    ZenLineStyle* known = findNamed<ZenLineStyle>(m_state->lineStyles, name);
    return known ? known : defaultLineStyle();
}

ZenBitmap* ZenDirector::bitmap(const char* name) const
{
    return findNamed<ZenBitmap>(m_state->bitmaps, name);
}
