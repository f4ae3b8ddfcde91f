#include <zen/accelerator.h>
#include <zen/cast.h>

ZenAccelerator::ZenAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers) :
    m_type(type), m_code(code), m_modifiers(modifiers)
{
}

ZenAccelerator::~ZenAccelerator()
{
    for (ZenCast* cast : ZenCast::all())
        cast->remove(this);
}

// Num Lock is a state of the keyboard, not a key that is held down. It counts only for accelerators that ask for it.
unsigned long ZenAccelerator::match(const ZenEvent& event) const
{
    const unsigned short ignored = ZenMod2Modifier & ~m_modifiers;
    return event.type == m_type && event.code == m_code &&
           (m_modifiers == ZenAnyModifiers || (event.modifiers & ~ignored) == m_modifiers);
}

void ZenAccelerator::input2d(ZenStage*, const ZenEvent&) {}

void ZenAccelerator::input3d(ZenTheater*, ZenScene*, const ZenEvent&) {}
