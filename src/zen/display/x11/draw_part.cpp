#include "display/draw_part.h"
#include "display/pixels.h"
#include "display/whole.h"
#include "display/x11/context.h"

#include <zen/counted.h>

namespace {

void copy(const ZenCanvas& from, const ZenCanvas& to, const Zen2dRect& rect, const Zen2dPoint& place)
{
    const ZenScratchContext context(*from.director(), from.drawable());
    XSetGraphicsExposures(from.director()->display(), context, False);
    XCopyArea(from.director()->display(), from.drawable(), to.drawable(), context, rect.x, rect.y, rect.w, rect.h,
              place.x, place.y);
}

} // namespace

void ZenDrawPart(const ZenCanvas& window, const Zen2dRect& part, const std::function<void()>& draw)
{
    const Zen2dRect all = ZenWholeOf(window);
    const ZenUse<ZenBitmap> kept(new ZenBitmap(&window, all.w, all.h, window.depth()));
    copy(window, *kept, all, all);
    draw();
    copy(window, *kept, part, part);
    copy(*kept, window, all, all);
}

// Marks the line by the lowest bit of its pixels, and looks whether the marks stay.
std::optional<bool> ZenDrawsOnLine(const ZenCanvas& window, const Zen2dRect& line, const std::function<void()>& draw)
{
    Display* const display = window.director()->display();
    const ZenUse<ZenBitmap> copies(new ZenBitmap(&window, line.w, 3ul * line.h, window.depth()));
    const auto keep = [&](unsigned int number) { copy(window, *copies, line, {0, static_cast<int>(number * line.h)}); };
    const ZenScratchContext context(*window.director(), window.drawable());
    XFillRectangle(display, copies->drawable(), context, 0, 0, line.w, 3 * line.h);
    keep(0);
    XSetFunction(display, context, GXinvert);
    XSetPlaneMask(display, context, 1);
    XFillRectangle(display, window.drawable(), context, line.x, line.y, line.w, line.h);
    keep(1);
    draw();
    keep(2);

    const ZenPixels pixels(*copies, ZenWholeOf(*copies));
    for (unsigned int y = 0; pixels && y < line.h; ++y)
        for (unsigned int x = 0; x < line.w; ++x)
            if (const unsigned long marked = pixels.value(x, line.h + y); pixels.value(x, y) != marked)
                return pixels.value(x, 2 * line.h + y) != marked;
    return {}; // other windows cover it
}
