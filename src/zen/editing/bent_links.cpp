// Links made of horizontal and vertical lines only.

#include "editing/link_routes.h"

#include <zen/link_image.h>
#include <zen/stream.h>

#include <algorithm>

static zeninitZenOneLinkImage oneRegistration("ZenOneLinkImage", "ZenLinkImage");
static zeninitZenDoubleLinkImage doubleRegistration("ZenDoubleLinkImage", "ZenLinkImage");

ZenOneLinkImage::ZenOneLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented,
                                 ZenPosition orientation, float position, ZenMakeUp* makeUp) :
    ZenActorClass(director, from, to, oriented, position, makeUp),
    m_vertical(orientation == ZenVertical)
{
}

ZenOneLinkImage::ZenOneLinkImage(const ZenOneLinkImage& other) : ZenActorClass(other), m_vertical(other.m_vertical) {}

// Reads in the order in which write() has written: the part of the base class, then the
// orientation.
ZenOneLinkImage::ZenOneLinkImage(ZenIStream& in) : ZenActorClass(in), m_vertical(0)
{
    in >> m_vertical;
    // Any other number in the stream becomes 1, so the member holds only 0 or 1.
    m_vertical = m_vertical != 0;
}

ZenOneLinkImage::~ZenOneLinkImage()
{
    // Has to run here: in the destructor of the base class, virtual calls would no longer reach
    // this class.
    leaveContainer();
}

void ZenOneLinkImage::write(ZenOStream& out) const
{
    ZenLinkImage::write(out);
    out.writeComments("ZenOneLinkImage class ...", 1);
    out << m_vertical;
}

void ZenOneLinkImage::setOrientation(ZenPosition orientation)
{
    if (orientation == this->orientation())
        return;
    // The change stands between the two calls, so that the old and the new course of the link both
    // belong to one redraw.
    beginDrawing(1);
    m_vertical = orientation == ZenVertical;
    flushDrawing(1);
}

Zen2dPoint* ZenOneLinkImage::getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const
{
    Zen2dRect from, to;
    // The count must match the array from ZenBentRoute(). Without both ends there are no points
    // and the result is null.
    count = findEnds(from, to, matrix) ? 3 : 0;
    return count ? ZenBentRoute(from, to, m_vertical) : nullptr;
}

ZenDoubleLinkImage::~ZenDoubleLinkImage()
{
    leaveContainer();
}

void ZenDoubleLinkImage::write(ZenOStream& out) const
{
    ZenLinkImage::write(out);
    out.writeComments("ZenDoubleLinkImage class ...", 1);
}

unsigned long ZenDoubleLinkImage::isDirect(const Zen2dMatrix* matrix) const
{
    Zen2dRect from, to;
    return findEnds(from, to, matrix) && ZenAreInLine(from, to);
}

Zen2dPoint* ZenDoubleLinkImage::getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const
{
    Zen2dRect from, to;
    // Four points of the line and three of the arrow head, in one array.
    count = findEnds(from, to, matrix) ? 7 : 0;
    return count ? ZenTwiceBentRoute(from, to) : nullptr;
}

ZenLinkImage::Route ZenDoubleLinkImage::route(const Zen2dMatrix* matrix) const
{
    Zen2dRect from, to;
    if (!findEnds(from, to, matrix))
        return {};
    if (ZenAreInLine(from, to))
        return withArrow({2, ZenStraightRoute(from, to), {}});
    Route bent{4, ZenTwiceBentRoute(from, to), {}};
    // The arrow head is points 4 to 6 of the array. The count stays 4, which keeps them out of the
    // line.
    std::copy_n(bent.points + 4, 3, bent.arrow);
    return bent;
}
