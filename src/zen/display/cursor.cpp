#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/pattern.h>

ZenCursor::~ZenCursor()
{
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

void* ZenCursor::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->makeCursor(const_cast<ZenCursor*>(this)); });
}
