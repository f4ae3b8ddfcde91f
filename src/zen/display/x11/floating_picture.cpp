#include "display/floating_picture.h"

#include "display/pixels.h"
#include "display/state.h"
#include "display/whole.h"
#include "display/x11/context.h"

#include <zen/color.h>
#include <zen/director.h>

#include <utility>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/extensions/shape.h>

namespace {

// Has the server keep what is covered in the windows of this program: all that lies below would be drawn again at each
// motion. It stays so, since each change has partly covered windows drawn again.
void keepCovered(const ZenDirector* director)
{
    XSetWindowAttributes attributes{};
    attributes.backing_store = WhenMapped;
    for (const ZenWatch<ZenView>& window : director->state().usedWindows)
        if (window && window->drawable())
            XChangeWindowAttributes(director->display(), window->drawable(), CWBackingStore, &attributes);
}

bool isBare(const ZenBitmap& picture, unsigned long background)
{
    const Zen2dRect all = ZenWholeOf(picture);
    const ZenPixels pixels(picture, all);
    for (unsigned int y = 0; pixels && y < all.h; ++y)
        for (unsigned int x = 0; x < all.w; ++x)
            if (pixels.value(x, y) != background)
                return false;
    return true;
}

// Letters begin anew all the time, while the lines of a drawing go on from row to row.
bool hasLetters(const XRectangle* parts, int count)
{
    const auto right = [](const XRectangle& part) { return part.x + part.width; };
    const auto bottom = [](const XRectangle& part) { return part.y + part.height; };
    int beginnings = 0;                          // parts that touch none above them
    for (int i = 0, above = 0; i < count; ++i) { // row by row, from left to right
        while (std::pair(bottom(parts[above]), right(parts[above])) < std::pair<int, int>(parts[i].y, parts[i].x))
            ++above;
        beginnings += bottom(parts[above]) != parts[i].y || parts[above].x > right(parts[i]);
    }
    return beginnings > count / 50;
}

// Slanting lines have a part in each row. Steep ones have higher parts, which would overlap if they grew, too. Returns
// about how many parts are left.
int joinRows(XRectangle* parts, int count, int rows)
{
    int heights = 0;
    for (int i = 0; i < count; ++i) {
        heights += std::min<int>(parts[i].height, rows);
        if (parts[i].height >= rows)
            continue;
        const int end = parts[i].y + parts[i].height + rows - 1;
        parts[i].y -= parts[i].y % rows;
        parts[i].height = end - end % rows - parts[i].y;
    }
    return heights / rows;
}

} // namespace

ZenFloatingPicture::ZenFloatingPicture(ZenDirector* director) :
    m_director(director), m_screenWidth(director->screenWidth()), m_screenHeight(director->screenHeight())
{
    keepCovered(director);
    Display* const display = director->display();
    const ZenCanvas& like = *director->rootCanvas();
    XSetWindowAttributes attributes{};
    attributes.override_redirect = True;
    attributes.border_pixel = 0;
    attributes.colormap = like.colormap();
    m_window = XCreateWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, like.depth(), InputOutput,
                             static_cast<Visual*>(like.visual()), CWOverrideRedirect | CWBorderPixel | CWColormap,
                             &attributes);
    // So desktops give it no shadow.
    const Atom dnd = XInternAtom(display, "_NET_WM_WINDOW_TYPE_DND", False);
    XChangeProperty(display, m_window, XInternAtom(display, "_NET_WM_WINDOW_TYPE", False), XA_ATOM, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(&dnd), 1);
    XShapeCombineRectangles(display, m_window, ShapeInput, 0, 0, nullptr, 0, ShapeSet, Unsorted);
}

ZenFloatingPicture::~ZenFloatingPicture()
{
    if (m_director && m_director->display())
        XDestroyWindow(m_director->display(), m_window);
}

void ZenFloatingPicture::show(const ZenGhost::Picture& picture, const Zen2dPoint& place, unsigned long changes)
{
    if (std::exchange(m_changes, changes) != changes || picture.area != m_picture.area)
        m_part = {};
    m_picture = picture;
    const Zen2dRect screen(-place.x, -place.y, m_screenWidth, m_screenHeight);
    Zen2dRect seen = m_picture.area;
    seen.intersection(screen);
    const bool isSeen = seen.w && seen.h, needsDrawing = isSeen && !m_part.contains(seen);
    ZenUse<ZenBitmap> drawn;
    if (needsDrawing) {
        m_part = m_picture.area;
        m_part.intersection(screen.grown(m_screenHeight / 4));
        drawn = draw();
    }

    Display* const display = m_director->display();
    XWindowChanges next{};
    next.x = isSeen ? place.x + m_part.x : m_screenWidth; // X has 16-bit coordinates
    next.y = place.y + m_part.y;
    next.stack_mode = Above;
    XConfigureWindow(display, m_window, CWX | CWY | CWStackMode, &next);
    if (drawn) {
        XMapWindow(display, m_window);
        const ZenScratchContext copy(*m_director.get(), m_window);
        XCopyArea(display, drawn->drawable(), m_window, copy, 0, 0, m_part.w, m_part.h, 0, 0);
        XSetWindowBackgroundPixmap(display, m_window, drawn->drawable()); // for what is uncovered later
    } else if (needsDrawing) {
        XUnmapWindow(display, m_window);
    }
}

// Draws the picture on two backgrounds, whose pixels differ in one bit. Where they still differ then, nothing was
// drawn, and the window gets a hole.
ZenUse<ZenBitmap> ZenFloatingPicture::draw()
{
    Display* const display = m_director->display();
    const ZenCanvas* const like = m_director->rootCanvas();
    const unsigned int width = m_part.w, height = m_part.h;
    const auto drawOn = [&](unsigned long background) {
        const ZenUse<ZenBitmap> bitmap(new ZenBitmap(like, width, height, like->depth()));
        const ZenScratchContext context(*m_director.get(), bitmap->drawable());
        XSetForeground(display, context, background);
        XFillRectangle(display, bitmap->drawable(), context, 0, 0, width, height);
        const ZenDrawingScope drawing(bitmap);
        m_picture.draw(bitmap, {-m_part.x, -m_part.y});
        return bitmap;
    };
    const unsigned long background = m_picture.background->index(like);
    const ZenUse<ZenBitmap> picture = drawOn(background), other = drawOn(background ^ 1);
    const ZenScratchContext compare(*m_director.get(), other->drawable());
    XSetFunction(display, compare, GXxor);
    XCopyArea(display, picture->drawable(), other->drawable(), compare, 0, 0, width, height, 0, 0);

    const ZenUse<ZenBitmap> shape(new ZenBitmap(like, width, height, 1));
    const ZenScratchContext cut(*m_director.get(), shape->drawable()); // draws 0, and 1 where a plane has 0
    XCopyPlane(display, other->drawable(), shape->drawable(), cut, 0, 0, width, height, 0, 0, 1);
    XSetFunction(display, cut, GXor);
    const int edge = m_picture.edge;
    constexpr Zen2dPoint sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    for (int i = 0; i < edge; ++i)
        for (const Zen2dPoint& side : sides)
            XCopyArea(display, shape->drawable(), shape->drawable(), cut, 0, 0, width, height, side.x, side.y);

    // The server takes its time for all that lies below a shape of many parts, and so do desktops. So they are counted
    // out of sight. Where there are many, rows are joined, but text gets a ground on which it can be read.
    const Window trial = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, width, height, 0, 0, 0);
    XShapeCombineMask(display, trial, ShapeBounding, 0, 0, shape->drawable(), ShapeSet);
    int count = 0, order;
    XRectangle* const parts = XShapeGetRectangles(display, trial, ShapeBounding, &count, &order);
    XDestroyWindow(display, trial);
    const bool isText = hasLetters(parts, count);
    const int left = isText ? count : joinRows(parts, count, std::min(1 + count / 1500, 4));
    const bool isCut = count && left <= (isText ? 1000 : 3000);

    XSetWindowBackgroundPixmap(display, m_window, None); // would be put into each part on its own, which takes longer
    XResizeWindow(display, m_window, width, height);
    if (isCut)
        XShapeCombineRectangles(display, m_window, ShapeBounding, 0, 0, parts, count, ShapeSet, Unsorted);
    else
        XShapeCombineMask(display, m_window, ShapeBounding, 0, 0, None, ShapeSet);
    XFree(parts);
    // Without parts, all was drawn by exclusive or, as outlines never are, or nothing at all.
    const bool isSeen = count || (!edge && !isBare(*picture, background));
    return isSeen ? picture : nullptr;
}
