#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/pattern.h>

ZenPattern::ZenPattern(ZenCanvas* canvas, unsigned long width, unsigned long height, const unsigned char* bits) :
    ZenResource(canvas->director(), nullptr), m_bits(bits, bits + width * height), m_depth(canvas->depth()),
    m_width(width), m_height(height)
{
    internal(canvas);
}

ZenPattern::~ZenPattern()
{
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

void* ZenPattern::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->makePattern(const_cast<ZenPattern*>(this)); });
}

unsigned long ZenPattern::remove(const ZenCanvas* canvas)
{
    delete static_cast<ZenBitmap*>(takeRealisation(canvas));
    return 0;
}
