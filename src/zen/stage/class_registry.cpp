/*
 * Keeps a table from class names to their ZenClassInfo, and answers whether an actor belongs to a
 * class by climbing from its own class to the bases. A class knows its base by name only and looks
 * it up when first asked, so classes can register in any order.
 */
#include <zen/actor.h>
#include <zen/class_info.h>
#include <zen/report.h>
#include <zen/table.h>

#include <cstring>

// Made by the first registration, which may come from the static objects of any file. Never deleted.
static ZenStringHashTable* registry = nullptr;

static int serials = 0;

// Copies both names. A base name of fewer than three characters counts as no base.
ZenClassInfo::ZenClassInfo(const char* name, const char* baseName, Reader reader) :
    m_name(strdup(name)), m_baseName(baseName && std::strlen(baseName) >= 3 ? strdup(baseName) : nullptr),
    m_reader(reader), m_serial(serials++)
{
}

const ZenClassInfo* ZenClassInfo::base() const
{
    // A lookup that finds nothing is repeated at the next call, because the base may register
    // later.
    if (!m_base && m_baseName)
        m_base = ZenGetClassInfo(m_baseName);
    return m_base;
}

ZenClassInfo* ZenInsertNewType(const char* name, ZenClassInfo* info)
{
    if (!registry)
        registry = new ZenStringHashTable(1000);
    registry->put(strdup(name), info);
    return info;
}

// Several classes may share one `kept`; the base among them wins. If it holds B, whose base is A,
// and A arrives, A replaces B and the message names B. If A is there first, B is refused and
// reported.
void ZenKeepClassInfo(ZenClassInfo*& kept, ZenClassInfo* info)
{
    const ZenClassInfo* const other = kept;
    if (!other || std::strcmp(other->name(), info->name()) == 0) {
        kept = info;
        return;
    }
    const ZenClassInfo* above = other; // classes register in any order
    while (above && !(above->baseName() && std::strcmp(above->baseName(), info->name()) == 0))
        above = above->base();
    if (above)
        kept = info;
    ZenError("%s has no _classInfo of its own: it is saved as %s.\n", (above ? other : info)->name(), kept->name());
}

ZenClassInfo* ZenGetClassInfo(const char* name)
{
    return registry ? static_cast<ZenClassInfo*>(registry->get(name)) : nullptr;
}

ZenStringHashTable* ZenGetHashTypes()
{
    return registry;
}

unsigned long ZenActor::isSubtypeOf(const char* name) const
{
    if (const ZenClassInfo* info = ZenGetClassInfo(name))
        return isSubtypeOf(info);
    return static_cast<unsigned long>(ZenError("Unknown requested type %s in isSubtypeOf", name));
}

unsigned long ZenActor::isSubtypeOf(const ZenClassInfo* info) const
{
    const ZenClassInfo* own = classInfo();
    if (!own)
        return static_cast<unsigned long>(ZenError("Unknown proposed type %s in isSubtypeOf", "(unregistered)"));
    // Compares pointers, beginning with the actor's own class, so a class counts as a subtype of
    // itself.
    while (own && own != info)
        own = own->base();
    return own != nullptr;
}
