/*
 * Keeps the handles of a resource in a chain with one cell for each key canvas. Canvases that
 * share root resources all have the root canvas as their key, so a handle added for one of them is
 * found for the others. hasInternal and add work out the key themselves, while takeRealisation
 * expects it from its caller.
 */
#include "foundation/chain.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/resource.h>

ZenResource::ZenResource(ZenDirector* director, const char* name) : m_director(director), m_name(name) {}

ZenResource::~ZenResource()
{
    ZenDeleteChain(m_realisations);
}

void ZenResource::setName(const char* name)
{
    m_name = name;
}

const ZenCanvas* ZenResource::keyOf(const ZenCanvas* canvas)
{
    return canvas->sharesRootResources() ? canvas->director()->rootCanvas() : canvas;
}

ZenResource::Realisation* ZenResource::realisation(const ZenCanvas* key) const
{
    Realisation* made = m_realisations;
    while (made && made->canvas != key)
        made = made->next;
    return made;
}

unsigned long ZenResource::hasInternal(const ZenCanvas* canvas) const
{
    return realisation(keyOf(canvas)) != nullptr;
}

void ZenResource::add(const ZenCanvas* canvas, void* handle)
{
    const ZenCanvas* key = keyOf(canvas);
    // The first handle of a key stays, and a later one is ignored.
    if (!realisation(key))
        ZenChainEnd(m_realisations) = new Realisation{key, handle, 0, nullptr};
}

// Deletes the cell but not what the handle refers to, which is left to the caller.
void* ZenResource::takeRealisation(const ZenCanvas* key)
{
    Realisation** place = &m_realisations;
    while (*place && (*place)->canvas != key)
        place = &(*place)->next;
    if (!*place)
        return nullptr;
    const Realisation* made = ZenDetachCell(*place);
    void* handle = made->handle;
    delete made;
    return handle;
}
