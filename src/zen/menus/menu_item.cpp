/*
 * Holds what one entry of a popup menu shows: a text, a bitmap, an actor or, when empty, a
 * separator line. The four share one variant, so setting one releases the one before, and label(),
 * bitmap() and actor() return null for the other kinds. sizes() and draw2d() ask these in turn and
 * fall through to the separator. A submenu is kept beside the content and does not depend on its
 * kind.
 */
#include "gadgets/label_text.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/outline.h>
#include <zen/popup_menu.h>

#include <utility>

unsigned long ZenMenuItemCallback::activate(ZenPopupMenu*, ZenMenuItem*)
{
    return 0;
}

ZenMenuItem::ZenMenuItem() : m_content(std::monostate()) {}

ZenMenuItem::ZenMenuItem(const char* label) : m_content(ZenText(label ? label : "")) {}

// The actor and the submenu are duplicated, since each item owns its own. The callback is taken
// over as it is.
ZenMenuItem::ZenMenuItem(const ZenMenuItem& other) :
    checked(other.checked), sensitive(other.sensitive), blocking(other.blocking), callback(other.callback),
    callbackName(other.callbackName)
{
    if (const char* const text = other.label())
        setLabel(text);
    else if (other.bitmap())
        m_content = std::get<Bitmap>(other.m_content);
    else if (const ZenActor* const actor = other.actor())
        setActor(actor->copy());
    else
        clean();
    if (other.m_menu)
        setMenu(other.m_menu.get(), 1);
}

ZenMenuItem::ZenMenuItem(ZenMenuItem&&) noexcept = default;
ZenMenuItem& ZenMenuItem::operator=(ZenMenuItem&&) noexcept = default;
ZenMenuItem::~ZenMenuItem() = default;

ZenMenuItem& ZenMenuItem::operator=(const ZenMenuItem& other)
{
    // The copy is complete before anything here is replaced, so assigning an item to itself works.
    return *this = ZenMenuItem(other);
}

const char* ZenMenuItem::label() const
{
    return kind() == Label ? std::get<Label>(m_content).get() : nullptr;
}

ZenBitmap* ZenMenuItem::bitmap() const
{
    return kind() == Bitmap ? static_cast<ZenBitmap*>(std::get<Bitmap>(m_content)) : nullptr;
}

ZenActor* ZenMenuItem::actor() const
{
    return kind() == Actor ? std::get<Actor>(m_content).get() : nullptr;
}

void ZenMenuItem::setLabel(const char* text)
{
    m_content = ZenText(text ? text : "");
}

void ZenMenuItem::setBitmap(ZenBitmap* bitmap)
{
    m_content = ZenFileBitmap(bitmap);
}

void ZenMenuItem::setActor(ZenActor* actor)
{
    m_content = std::unique_ptr<ZenActor>(actor);
}

void ZenMenuItem::clean()
{
    m_content = std::monostate();
}

// With `copy` set, the caller keeps its menu; otherwise the item takes it over. Null removes the
// submenu.
ZenPopupMenu* ZenMenuItem::setMenu(ZenPopupMenu* menu, unsigned long copy)
{
    m_menu.reset(menu && copy ? static_cast<ZenPopupMenu*>(menu->copy()) : menu);
    return m_menu.get();
}

void ZenMenuItem::sizes(ZenMakeUp* makeUp, unsigned long& width, unsigned long& height) const
{
    if (const char* const text = label()) {
        // Measures the translated text, as draw2d() shows it; the bare label could have another
        // width.
        const ZenLabelText measured(makeUp->font(), ZenGetMessage(makeUp->director(), text), 0, 1);
        width = static_cast<unsigned long>(measured.width());
        height = static_cast<unsigned long>(measured.height());
    } else if (const ZenBitmap* const bitmap = this->bitmap()) {
        width = bitmap->width();
        height = bitmap->height();
    } else if (const ZenActor* const actor = this->actor()) {
        const Zen2dRect box = actor->bbox2d(nullptr);
        width = box.w;
        height = box.h;
    } else {
        width = 10;
        // As high as the two lines of 2 that draw2d() puts around the middle.
        height = 4;
    }
}

void ZenMenuItem::draw2d(ZenCanvas* canvas, ZenMakeUp* text, ZenMakeUp* light, ZenMakeUp* dark, Zen2dRect& rect,
                         const Zen2dRegion* clip) const
{
    if (const char* const label = this->label()) {
        canvas->clipString(text, rect, ZenGetMessage(canvas->director(), label), -1, ZenLeft, 1, nullptr);
    } else if (const ZenBitmap* const bitmap = this->bitmap()) {
        canvas->clipBitmap(text, rect, bitmap, ZenLeft, 0, nullptr);
    } else if (const ZenActor* const actor = this->actor()) {
        // Maps the actor's own box onto the item's place, wherever the actor was before. The
        // canvas clip is set for the actor's drawing and put back afterwards.
        const Zen2dMatrix matrix = ZenCompute2dMatrix(actor->bbox2d(nullptr), rect);
        Zen2dRegion before;
        canvas->getClip(before);
        canvas->setClip(clip);
        actor->draw2d(canvas, &matrix);
        canvas->setClip(&before);
    } else {
        const int middle = rect.y + static_cast<int>(rect.h / 2);
        canvas->rectangle(light, {rect.x, middle - 2, rect.w, 2}, 1, nullptr);
        canvas->rectangle(dark, {rect.x, middle, rect.w, 2}, 1, nullptr);
    }
}
