/*
 * Gives a box a table of six colours, one for each side, and stores a flag in its records. The
 * constructors that make or copy a box fill the table from defaultColors(), and the two color()
 * methods read and change single entries. A record is the part of the shape followed by the flag,
 * and reading takes them in that order.
 */
#include <zen/report.h>
#include <zen/solids3d.h>
#include <zen/stream.h>

static const zeninitZen3dColoredBox registration("Zen3dColoredBox", "Zen3dShape");

namespace {

constexpr unsigned short kSides = 6;

bool isSide(unsigned short side)
{
    return side < kSides || ZenError("Zen3dColoredBox::color : argument outbounds [0..5].\n");
}

} // namespace

Zen3dColoredBox::Zen3dColoredBox(ZenDirector* director, const Zen3dVolume& volume, ZenMakeUp* makeUp) :
    ZenActorClass(director, new ZenCube(volume), makeUp)
{
    m_colors = Zen3dColoredBox::defaultColors();
}

Zen3dColoredBox::Zen3dColoredBox(const Zen3dColoredBox& other) : ZenActorClass(other), m_flag(other.m_flag)
{
    m_colors = Zen3dColoredBox::defaultColors();
}

Zen3dColoredBox::Zen3dColoredBox(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_flag;
}

Zen3dColoredBox::~Zen3dColoredBox()
{
    // Called here because virtual calls still reach this class; in the destructor of a base they
    // no longer would.
    leaveContainer();
}

void Zen3dColoredBox::write(ZenOStream& out) const
{
    Zen3dShape::write(out);
    out.writeComments("Zen3dColoredBox class", 1);
    out << m_flag;
}

ZenShare* Zen3dColoredBox::defaultColors() const
{
    return new ZenShare(kSides, new ZenRGB[kSides]{{1, 0, 0}, {1, 0, 1}, {0, 0, 1}, {1, 1, 0}, {0, 1, 1}, {0, 1, 0}}, 0,
                        1);
}

ZenRGB Zen3dColoredBox::color(unsigned short side) const
{
    // Without a table, or where it is shorter than the side number, the answer is black.
    const ZenRGB* const colors = isSide(side) && m_colors ? m_colors->colors() : nullptr;
    return colors && side < m_colors->cardinal() ? colors[side] : ZenRGB(0, 0, 0);
}

void Zen3dColoredBox::color(unsigned short side, const ZenRGB& rgb)
{
    ZenRGB* const colors = isSide(side) && m_colors ? m_colors->colorsToBeChanged() : nullptr;
    if (!colors || side >= m_colors->cardinal())
        return;
    beginDrawing(1);
    colors[side] = rgb;
    takeAPicture();
    flushDrawing(1);
}
