/*
 * Keeps a bevelled rectangle together with its look, a set of makeups for the face, the bevels and
 * the sunken state. A look is derived from the actor's makeup and shared through a table of the
 * director, whose key is that makeup and whether its colours are exchanged. Drawing then only
 * picks from the look according to the inverted and highlighted states. The setters for colours,
 * font and line width therefore call computeMakeUps() after the base class has changed the makeup
 * and before flushDrawing().
 */
#include "display/state.h"
#include "foundation/place.h"
#include "stage/actor_flags.h"
#include "stage/bracket.h"

#include <zen/color.h>
#include <zen/makeup.h>
#include <zen/relief.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <utility>

namespace {

const zeninitZenReliefRectangle registration("ZenReliefRectangle", "ZenActor");

// Derives the makeups of a relief from the makeup of an actor, whose background and foreground may be exchanged. The
// result has the order of the class's enumerators.
ZenReliefLook::MakeUps deriveMakeUps(const ZenMakeUp& source, bool exchanged)
{
    ZenDirector* const director = source.director();
    ZenMakeUpAttributes own = ZenAttributesOf(source);
    if (exchanged)
        std::swap(own.background, own.foreground);
    const auto make = [&](ZenColor* background, ZenColor* foreground, ZenPattern* pattern, ZenBitmap* colorPattern) {
        // tmpMakeUp() takes no arguments: the request lies in this shared scratch place. It is
        // filled completely from `own` each time, so nothing of the previous makeup remains in it.
        ZenMakeUpAttributes& wanted = director->state().scratchMakeUp;
        wanted = own;
        wanted.background = background;
        wanted.foreground = foreground;
        wanted.pattern = pattern;
        wanted.colorPattern = colorPattern;
        wanted.fillStyle = ZenFillSolid;
        return director->tmpMakeUp();
    };
    ZenPattern* const solid = director->pattern("solid");
    ZenPattern* const gray = director->pattern("gray");
    ZenMakeUp* const face = make(own.foreground, own.background, solid, nullptr); // shapes are filled in the foreground
    ZenMakeUp* const unavailable = make(own.background, own.foreground, gray, own.colorPattern);
    // With a depth of 1 there are no shades, so patterns tell light, dark and sunken apart.
    if (director->depth() == 1)
        return {face, make(own.background, own.foreground, director->pattern("light"), nullptr),
                make(own.background, own.foreground, director->pattern("dark"), nullptr),
                make(own.background, own.foreground, gray, nullptr), unavailable};

    ZenColor *light, *dark, *sunken;
    // The shades come from the background after the exchange, the same colour that fills the face.
    ZenComputeReliefColors(own.background, light, dark, sunken);
    return {face, make(own.background, light, solid, nullptr), make(own.background, dark, solid, nullptr),
            make(own.background, sunken, solid, nullptr), unavailable};
}

} // namespace

ZenReliefLook::ZenReliefLook(const MakeUps& makeUps) : makeUps(makeUps)
{
    // A look holds one use of each entry, even if a makeup occurs twice; the destructor releases
    // just as many.
    for (ZenMakeUp* makeUp : makeUps)
        makeUp->use();
}

ZenReliefLook::~ZenReliefLook()
{
    // The table has to forget the look before it is gone, or find() could return a dangling
    // pointer. Without a director there is no table to tell.
    if (ZenDirector* const director = makeUps.front()->director())
        director->state().reliefLooks.forget(this);
    for (ZenMakeUp* makeUp : makeUps)
        makeUp->release();
}

ZenReliefRectangle::ZenReliefRectangle(ZenDirector* director, const Zen2dRect& rect, unsigned short thickness,
                                       ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp),
    m_rect(rect), m_thickness(thickness)
{
    computeMakeUps();
}

ZenReliefRectangle::ZenReliefRectangle(ZenDirector* director, unsigned short thickness, ZenMakeUp* makeUp) :
    ZenReliefRectangle(director, Zen2dRect(), thickness, makeUp)
{
}

ZenReliefRectangle::ZenReliefRectangle(const ZenReliefRectangle& other) :
    ZenActorClass(other), m_rect(other.m_rect), m_thickness(other.m_thickness),
    m_colorsExchanged(other.m_colorsExchanged), m_border(other.m_border)
{
    computeMakeUps();
}

// Recovers the exchange from two flags: an inverted actor has exchanged colours unless it is
// marked as odd, and one that is not inverted has them only if it is marked.
ZenReliefRectangle::ZenReliefRectangle(ZenIStream& in) :
    ZenActorClass(in), m_thickness(0), m_colorsExchanged(isInverted() != getProperty(ZenOddColorsFlag))
{
    // The mark serves the stream alone; from here on, m_colorsExchanged holds the state.
    removeProperty(ZenOddColorsFlag);
    unsigned long border = m_border;
    in >> m_rect >> m_thickness >> border;
    m_border = border;
    computeMakeUps();
}

ZenReliefRectangle::~ZenReliefRectangle()
{
    leaveContainer();
}

void ZenReliefRectangle::write(ZenOStream& out) const
{
    // invert() turns both states together, so they usually agree and nothing needs to be marked.
    // The mark records that they differ, for the constructor that reads the stream.
    const bool isOdd = !m_keepsColors && isInverted() != m_colorsExchanged;
    ZenActor::write(out, isOdd ? ZenBits(ZenOddColorsFlag) : 0);
    out.writeComments("ZenReliefRectangle class", 1);
    out << m_rect << m_thickness << border();
}

// Reuses the look of another relief with the same makeup and exchange, and derives one only if
// there is none. Until this runs, a relief with a new makeup would still draw with the old look.
void ZenReliefRectangle::computeMakeUps()
{
    ZenReliefLooks& known = director()->state().reliefLooks;
    ZenReliefLook* look = known.find(makeUp(), m_colorsExchanged);
    if (!look) {
        look = new ZenReliefLook(deriveMakeUps(*makeUp(), m_colorsExchanged));
        if (director()->depth() != 1) // on a monochrome display, the application may still define the patterns
            known.keep(makeUp(), m_colorsExchanged, look);
    }
    m_relief.look = look;
}

// While the colours are exchanged, the makeup's foreground is the background that the user knows.
void ZenReliefRectangle::setBackground(ZenColor* color)
{
    // The comparison follows the exchange as the assignment does. If the colours are exchanged and
    // the makeup has a black background and a grey foreground, setBackground(grey) changes
    // nothing.
    if (color == (m_colorsExchanged ? makeUp()->foreground() : makeUp()->background()))
        return;
    beginDrawing(0);
    m_colorsExchanged ? ZenActor::setForeground(color) : ZenActor::setBackground(color);
    computeMakeUps();
    flushDrawing(0);
}

void ZenReliefRectangle::setForeground(ZenColor* color)
{
    if (color == (m_colorsExchanged ? makeUp()->background() : makeUp()->foreground()))
        return;
    beginDrawing(0);
    m_colorsExchanged ? ZenActor::setBackground(color) : ZenActor::setForeground(color);
    computeMakeUps();
    flushDrawing(0);
}

void ZenReliefRectangle::setFont(ZenRasterFont* font)
{
    if (font == makeUp()->font())
        return;
    beginDrawing(1);
    ZenActor::setFont(font);
    computeMakeUps();
    flushDrawing(1);
}

void ZenReliefRectangle::setLineWidth(unsigned short width)
{
    if (width == makeUp()->lineWidth())
        return;
    beginDrawing(1);
    ZenActor::setLineWidth(width);
    computeMakeUps();
    flushDrawing(1);
}

void ZenReliefRectangle::setOverwrite(unsigned long overwrite)
{
    ZenActor::setOverwrite(overwrite);
    // These makeups are altered in place, not derived again, so the change reaches every relief
    // that shares the look.
    for (ZenMakeUp* makeUp : m_relief.look->makeUps)
        makeUp->setOverwrite(overwrite);
}

void ZenReliefRectangle::setMode(ZenDrawMode mode)
{
    ZenActor::setMode(mode);
    for (ZenMakeUp* makeUp : m_relief.look->makeUps)
        makeUp->setMode(mode);
}

void ZenReliefRectangle::invert()
{
    // Tells the colour setters and deriveMakeUps() which colour now stands where. No look is
    // derived here, since an inverted relief uses other entries of the same one.
    m_colorsExchanged = !m_colorsExchanged;
    ZenActor::invert();
}

unsigned long ZenReliefRectangle::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    // The base class is asked not to redraw, because that happens below with the box of this
    // relief.
    if (!ZenActor::setHighlighted(on, pointer, 0))
        return 0;
    if (const ZenStage* const stage = redraw ? visibleStage() : nullptr)
        redrawNow(bbox2d(stage->transformer()));
    return 1;
}

ZenStage* ZenReliefRectangle::visibleStage() const
{
    // An actor without a stage of its own may name one in a property. The result can still be
    // null, so callers must test it.
    ZenStage* const stage = getStage();
    return stage ? stage : static_cast<ZenStage*>(getUserProperty(_inVirtualStage));
}

// The outline of a part may be wide and cover more than the rectangle of the part.
void ZenReliefRectangle::redrawNow(const Zen2dRect& rect) const
{
    ZenStage* const stage = visibleStage();
    if (!stage || ZenForgetUpdateDrawing())
        return;
    const ZenBracket bracket(stage);
    stage->invalidate(rect.grown(makeUp()->lineWidth() / 2));
}

void ZenReliefRectangle::setThickness(unsigned short thickness)
{
    change(m_thickness, thickness);
}

void ZenReliefRectangle::border(unsigned long on)
{
    change(m_border, on != 0);
}

ZenMakeUp* ZenReliefRectangle::faceMakeUp() const
{
    // An inverted relief looks pressed, with a sunken face and exchanged bevels. A highlight gives
    // the face the shade of a bevel: dark if pressed, light otherwise.
    if (isInverted())
        return m_relief[isHighlighted() ? Dark : Sunken];
    return m_relief[isHighlighted() ? Light : Face];
}

ZenMakeUp* ZenReliefRectangle::topLeftMakeUp() const
{
    return m_relief[isInverted() ? Dark : Light];
}

ZenMakeUp* ZenReliefRectangle::bottomRightMakeUp() const
{
    return m_relief[isInverted() ? Light : Dark];
}

void ZenReliefRectangle::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    // The box is already transformed, so the matrix must not be passed on, or it would apply
    // twice.
    canvas->reliefRectangle(makeUp(), faceMakeUp(), topLeftMakeUp(), bottomRightMakeUp(), bbox2d(matrix), m_thickness,
                            m_border, nullptr);
}

void ZenReliefRectangle::apply2d(const Zen2dMatrix& matrix)
{
    beginDrawing(1);
    matrix.apply(m_rect);
    // A side that shrank to 0 could not be scaled up again, so at least 1 remains.
    m_rect.w = std::max(m_rect.w, 1u);
    m_rect.h = std::max(m_rect.h, 1u);
    flushDrawing(1);
}

Zen2dRect ZenReliefRectangle::bbox2d(const Zen2dMatrix* matrix) const
{
    return ZenTransformed(m_rect, matrix);
}

void ZenReliefRectangle::fillWithFace(ZenCanvas* canvas, const Zen2dRect& rect) const
{
    // Unlike faceMakeUp(), this leaves the highlight out.
    canvas->rectangle(m_relief[isInverted() ? Sunken : Face], rect, 1, nullptr);
}

void ZenReliefRectangle::drawRelief(ZenCanvas* canvas, const Zen2dRect& rect, const Zen2dRect& whole, bool lit) const
{
    // A part that reaches beyond `whole` is left out entirely, not clipped.
    if (whole.contains(rect))
        canvas->reliefRectangle(makeUp(), m_relief[lit ? Light : Face], m_relief[Light], m_relief[Dark], rect, 1, 0,
                                nullptr);
}
