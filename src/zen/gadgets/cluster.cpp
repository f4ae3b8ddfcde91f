/*
 * Draws a frame with a title in its top line, and counts a point as a hit on the frame or title
 * but not on the space inside. Drawing and hit test must agree on the geometry: the title lies in
 * titleBox(), and the top line runs through the middle of the title's height. A box smaller than
 * twice the thickness is drawn and hit as a plain rectangle.
 */
#include "foundation/place.h"

#include <zen/canvas.h>
#include <zen/cluster.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/stream.h>

#include <algorithm>

static const zeninitZenCluster registration("ZenCluster", "ZenReliefLabel");

ZenCluster::ZenCluster(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap,
                       ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, label, bitmap, position, thickness, space, makeUp)
{
}

ZenCluster::ZenCluster(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
                       ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenCluster(director, Zen2dRect(origin.x, origin.y, 0, 0), label, bitmap, position, thickness, space, makeUp)
{
    fitToContents();
}

ZenCluster::ZenCluster(ZenIStream& in) : ZenActorClass(in) {}

ZenCluster::~ZenCluster()
{
    // Done here, while virtual calls still reach this class.
    leaveContainer();
}

void ZenCluster::write(ZenOStream& out) const
{
    // A cluster saves no data of its own, so the stream constructor reads nothing more.
    ZenReliefLabel::write(out);
    out.writeComments("ZenCluster class", 1);
}

const char* ZenCluster::defaultRole() const
{
    return nullptr;
}

void ZenCluster::setThickness(unsigned short) {}

void ZenCluster::fitToContents()
{
    const Zen2dRect title = getLabelBitmapSizes(nullptr);
    // A title of 60 x 20 with thickness 2 gives a box of 104 x 72.
    change(m_rect, Zen2dRect(m_rect.x, m_rect.y, title.w + 2u * m_thickness + 40, title.h + m_thickness + 50));
}

bool ZenCluster::hasTitle() const
{
    return bitmap() || (label() && *label());
}

Zen2dRect ZenCluster::titleBox(const Zen2dRect& all) const
{
    const Zen2dRect size = getLabelBitmapSizes(nullptr);
    return Zen2dRect(all.x + 2 * m_thickness + 10, all.y, size.w, size.h).intersection(all);
}

void ZenCluster::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const unsigned int t = m_thickness;
    if (all.w < 2 * t || all.h < 2 * t) {
        canvas->rectangle(makeUp(), all, 0, nullptr);
        return;
    }
    const ZenMakeUp *const light = m_relief[Light], *const dark = m_relief[Dark];
    if (!hasTitle() || all.w < 4 * t + 40) {
        // The order matters: the dark rectangle covers the right and bottom sides of the first
        // light one. This leaves the light line outside on the left and top, and inside on the
        // right and bottom.
        canvas->rectangle(light, all, 0, nullptr);
        canvas->rectangle(light, {all.x, all.y, all.w - 1, all.h - 1}, 0, nullptr);
        canvas->rectangle(dark, {all.x + 1, all.y + 1, all.w - 1, all.h - 1}, 0, nullptr);
        return;
    }
    const Zen2dRect size = getLabelBitmapSizes(nullptr);
    canvas->clipStringBitmap(makeUp(), titleBox(all), label() ? ZenGetMessage(director(), label()) : nullptr, bitmap(),
                             0, 0, alignement(), ZenLeft, 1, labelBitmapSpace(), 1, nullptr);

    // The frame runs from the right side of the title around to its left side: a light line with a dark line beside it.
    const long thickness = t, left = all.x, right = left + all.w, bottom = all.y + long(all.h);
    // The limit keeps the top line above the bottom one in a low box.
    const long top = std::min(all.y + long(size.h / 2), bottom - thickness);
    const long titleLeft = left - thickness + 10;
    // With thickness 2 and a title 60 wide, the gap goes from left + 8 to left + 76, and the title
    // from left + 14 to left + 74. The limit keeps a piece of the top line at the right.
    const long titleRight = std::min(titleLeft + 4 * thickness + size.w, right - 3 * thickness);
    const auto frame = [&](const ZenMakeUp* makeUp, long x, long y, long farX, long farY) {
        const Zen2dPoint corners[] = {ZenPlace(titleRight, y), ZenPlace(farX, y), ZenPlace(farX, farY),
                                      ZenPlace(x, farY),       ZenPlace(x, y),    ZenPlace(titleLeft, y)};
        canvas->polyLine(makeUp, 6, corners, 0, nullptr);
    };
    frame(light, left, top, right, bottom);
    frame(light, left, top, right - 1, bottom - 1);
    frame(dark, left + 1, top + 1, right, bottom);
}

Zen2dRect ZenCluster::paintedBox(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenActor::paintedBox(matrix);
    // The lines around a title have points on x + w and y + h themselves, so the box must take in
    // these edges.
    return hasTitle() ? ZenWithFarEdges(box) : box;
}

unsigned long ZenCluster::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    if (isSelected() && dragger2d(point, matrix))
        return 1;
    Zen2dRect frame = bbox2d(matrix);
    const unsigned int t = m_thickness;
    if (frame.w < 2 * t || frame.h < 2 * t)
        return frame.contains(point);
    if (hasTitle()) {
        if (titleBox(frame).contains(point))
            return 1;
        const unsigned int above = getLabelBitmapSizes(nullptr).h / 2;
        if (above + 2 * t >= frame.h)
            return 0;
        frame.y += static_cast<int>(above);
        frame.h -= above;
    }
    // Signed, so that it can be negated below. With thickness 2, points up to 4 pixels outside or
    // inside the frame's edge count. A frame narrower or lower than 4 * t has no inside to leave
    // out.
    const int margin = static_cast<int>(2 * t);
    const bool hasInside = frame.w >= 4 * t && frame.h >= 4 * t;
    return frame.grown(margin).contains(point) && !(hasInside && frame.grown(-margin).contains(point));
}
