#include <zen/canvas.h>
#include <zen/cursor.h>
#include <zen/director.h>

ZenCursor::~ZenCursor()
{
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

// One serves all windows of the display, and still does when its name is no longer that of a shape.
void* ZenCursor::internal(const ZenCanvas*) const
{
    return handle(director()->rootCanvas(),
                  [this](ZenCanvas* maker) { maker->makeCursor(const_cast<ZenCursor*>(this)); });
}
