// Makes the X graphics contexts of makeups. Canvases set the clips.

#include "display/state.h"
#include "display/x11/context.h"

#include <zen/color.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>

#include <algorithm>

namespace {

// The mode is an index into the table, so the table must keep the order of ZenDrawMode: mode 3
// gives GXxor. A mode of 9 or more gives GXcopy.
int function(ZenDrawMode mode)
{
    static constexpr int functions[] = {GXcopy,         GXor,         GXand,         GXxor,  GXinvert,
                                        GXcopyInverted, GXorInverted, GXandInverted, GXequiv};
    return mode < std::size(functions) ? functions[mode] : GXcopy;
}

// In XOR mode the context gets the difference of both colours, which turns the background into the foreground and back.
unsigned long foregroundPixel(const ZenMakeUp& makeUp, const ZenCanvas* canvas)
{
    const unsigned long pixel = makeUp.foreground()->index(canvas);
    const bool both = makeUp.mode() == ZenDrawXor || makeUp.mode() == ZenDrawEquivalence;
    // With foreground 5 and background 3 the context gets 6. XOR then turns 3 into 5, and 5 into
    // 3.
    return both ? pixel ^ makeUp.background()->index(canvas) : pixel;
}

bool isDashed(const ZenMakeUp& makeUp)
{
    return makeUp.lineStyle() != makeUp.director()->defaultLineStyle();
}

// Sets all values for lines and areas except colours. Returns the mask of these values.
unsigned long shapeValues(const ZenMakeUp& makeUp, const ZenCanvas& canvas, XGCValues& values)
{
    // Tile and stipple join the mask only when there is a pixmap for them, because X reads each
    // value named in the mask and refuses an invalid pixmap.
    unsigned long mask = GCLineWidth | GCLineStyle | GCFillStyle | GCFillRule | GCArcMode;
    values.line_width = makeUp.lineWidth();
    values.line_style = isDashed(makeUp) ? LineOnOffDash : LineSolid;
    values.fill_rule = makeUp.fillRule() == ZenFillEvenOdd ? EvenOddRule : WindingRule;
    values.arc_mode = makeUp.arcMode() == ZenArcPieSlice ? ArcPieSlice : ArcChord;

    // A tile only fits canvases of its own depth.
    const ZenBitmap* tile = makeUp.colorPattern();
    if (tile && tile->depth() == canvas.depth()) {
        values.tile = tile->drawable();
        mask |= GCTile;
    }
    ZenPattern* pattern = makeUp.pattern();
    if (const auto* stipple = pattern ? static_cast<ZenBitmap*>(pattern->internal(&canvas)) : nullptr) {
        values.stipple = stipple->drawable();
        mask |= GCStipple;
    }
    // Solid is the fallback: a tiled makeup without a fitting tile, or a stippled one without a
    // stipple, is filled with the plain foreground. A solid fill with a pattern other than the
    // default is drawn in both colours.
    values.fill_style = FillSolid;
    if (makeUp.fillStyle() == ZenFillTiled && mask & GCTile)
        values.fill_style = FillTiled;
    else if (makeUp.fillStyle() == ZenFillStippled && mask & GCStipple)
        values.fill_style = FillStippled;
    else if (makeUp.fillStyle() == ZenFillSolid && pattern && pattern != canvas.director()->defaultPattern())
        values.fill_style = FillOpaqueStippled;
    return mask;
}

int subwindowMode(const ZenMakeUp& makeUp)
{
    return makeUp.overwrite() ? IncludeInferiors : ClipByChildren;
}

// The context fits all drawables of this depth on the screen.
_XGC* makeContext(const ZenCanvas* rootCanvas, unsigned int depth)
{
    Display* display = rootCanvas->director()->display();
    // The pixmap only tells X the screen and depth. A context outlives the drawable it was made
    // with, so the pixmap can go at once.
    const Pixmap pixmap = XCreatePixmap(display, rootCanvas->drawable(), 1, 1, depth);
    const GC context = XCreateGC(display, pixmap, 0, nullptr);
    XFreePixmap(display, pixmap);
    return context;
}

void setDashes(Display* display, GC context, const ZenMakeUp& makeUp)
{
    if (!isDashed(makeUp))
        return;
    const ZenLineStyle& style = *makeUp.lineStyle();
    const unsigned char* dashes = style.dashes();
    const int count = style.count();
    // An empty list is refused as well. In both cases the context keeps the dashes it has.
    if (count && std::find(dashes, dashes + count, 0) == dashes + count) // X refuses dashes of length 0
        XSetDashes(display, context, style.offset(), reinterpret_cast<const char*>(dashes), count);
}

} // namespace

// Makes a context for this canvas and hands it to the makeup, whose setters change it in place
// until ZenMakeUp::remove frees it.
unsigned long ZenCanvas::makeMakeUp(ZenMakeUp* makeUp, unsigned long ghost)
{
    Display* display = m_director->display();
    const Drawable drawable = m_sharesRootResources ? m_director->rootCanvas()->drawable() : m_drawable;

    XGCValues values{};
    const unsigned long mask = shapeValues(*makeUp, *this, values) | GCFunction | GCPlaneMask | GCForeground |
                               GCBackground | GCSubwindowMode | GCGraphicsExposures;
    if (ghost) {
        const int screen = DefaultScreen(display);
        values.background = WhitePixel(display, screen);
        // A ghost ignores the colours of the makeup. Its foreground is the difference of white and
        // black, so that drawing in XOR mode swaps these two.
        values.foreground = values.background ^ BlackPixel(display, screen);
    } else {
        values.background = makeUp->background()->index(this);
        values.foreground = foregroundPixel(*makeUp, this);
    }
    values.function = function(makeUp->mode());
    values.plane_mask = makeUp->planeMask();
    values.subwindow_mode = subwindowMode(*makeUp);
    values.graphics_exposures = True;

    const GC context = XCreateGC(display, drawable, mask, &values);
    setDashes(display, context, *makeUp);
    makeUp->add(this, context);
    return 1;
}

_XGC* ZenDirector::defaultDepth1MakeUp(const ZenCanvas*)
{
    // Made at first use and then shared by all canvases of the director. What one caller sets in
    // it stays for the next.
    if (!m_state->depth1Context)
        m_state->depth1Context = makeContext(rootCanvas(), 1);
    return m_state->depth1Context;
}

_XGC* ZenDirector::defaultDepth8MakeUp(const ZenCanvas*)
{
    if (!m_state->depth8Context)
        m_state->depth8Context = makeContext(rootCanvas(), 8);
    return m_state->depth8Context;
}

// Sets up the shared context of depth 1 afresh, so the result fits this makeup only until the next
// call. The caller must not free it.
GC ZenOneBitContext(const ZenCanvas& canvas, const ZenMakeUp& makeUp)
{
    const GC context = canvas.director()->defaultDepth1MakeUp(&canvas);
    if (!context)
        return nullptr;
    Display* display = canvas.director()->display();
    XGCValues values;
    const unsigned long mask = shapeValues(makeUp, canvas, values) | GCFunction | GCForeground | GCBackground;
    // With a foreground of 1, GXequiv would leave a one-bit pixel as it is: the inverted
    // foreground is 0, and 0 ^ 1 is 1 again. GXxor flips the pixel.
    values.function = makeUp.mode() == ZenDrawEquivalence ? GXxor : function(makeUp.mode());
    values.foreground = 1;
    values.background = 0;
    XChangeGC(display, context, mask, &values);
    setDashes(display, context, makeUp);
    return context;
}

unsigned long ZenMakeUp::remove(const ZenCanvas* canvas)
{
    if (void* context = takeRealisation(canvas))
        XFreeGC(director()->display(), static_cast<GC>(context));
    return 0;
}

void ZenMakeUp::setMode(ZenDrawMode mode)
{
    // Stored first, because foregroundPixel reads the mode from the makeup. The foreground must
    // change along with the function: with pixels 5 and 3, going from copy to XOR turns 5 into 6.
    m_mode = mode;
    for (const Realisation* made = firstRealisation(); made; made = made->next) {
        XGCValues values;
        values.function = function(mode);
        values.foreground = foregroundPixel(*this, made->canvas);
        XChangeGC(director()->display(), static_cast<GC>(made->handle), GCFunction | GCForeground, &values);
    }
}

void ZenMakeUp::setOverwrite(unsigned long overwrite)
{
    // subwindowMode asks the makeup, so the new value must be in place before the loop.
    m_overwrite = overwrite;
    for (const Realisation* made = firstRealisation(); made; made = made->next)
        XSetSubwindowMode(director()->display(), static_cast<GC>(made->handle), subwindowMode(*this));
}

void ZenMakeUp::setPlaneMask(unsigned int mask)
{
    m_planeMask = mask;
    // Contexts made later get the mask in ZenCanvas::makeMakeUp.
    for (const Realisation* made = firstRealisation(); made; made = made->next)
        XSetPlaneMask(director()->display(), static_cast<GC>(made->handle), mask);
}
