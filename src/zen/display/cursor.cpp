#include <zen/canvas.h>
#include <zen/cursor.h>
#include <zen/director.h>

ZenCursor::~ZenCursor()
{
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

// All windows share one X cursor, which keeps its shape when the name of the ZenCursor changes.
void* ZenCursor::internal(const ZenCanvas*) const
{
    return handle(director()->rootCanvas(),
                  [this](ZenCanvas* maker) { maker->makeCursor(const_cast<ZenCursor*>(this)); });
}
