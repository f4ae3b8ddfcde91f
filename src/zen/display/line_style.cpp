#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/line_style.h>

ZenLineStyle::ZenLineStyle(ZenDirector* director, unsigned short count, const unsigned char* dashes,
                           unsigned short offset, unsigned short mask) :
    ZenResource(director, nullptr),
    m_dashes(dashes, dashes + count), m_offset(offset), m_mask(mask)
{
}

ZenLineStyle::~ZenLineStyle()
{
    director()->remove(this);
}

// The X server has no object for a line style: the graphics contexts of the makeups hold its dashes.
void* ZenLineStyle::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->makeLineStyle(const_cast<ZenLineStyle*>(this)); });
}

unsigned long ZenLineStyle::remove(const ZenCanvas* canvas)
{
    takeRealisation(canvas);
    return 0;
}
