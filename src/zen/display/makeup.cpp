/*
 * Makeups bundle the resources and settings for drawing, and here they are built, copied and taken
 * apart. The constructors that take single attributes put the director's defaults in place of null
 * and take a use of what they hold. On destruction the derived class drops its own resources
 * first, then ZenMakeUp leaves the canvases and the director and drops the common ones. All of
 * this depends on director(): once it is null, the resources are left alone.
 */
#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/report.h>
#include <zen/texture.h>

namespace {

// Null is allowed here and in dropUse(), because a pattern or a texture may be missing.
void takeUse(ZenResource* resource)
{
    if (resource)
        resource->use();
}

void dropUse(ZenResource* resource)
{
    if (resource)
        resource->release();
}

// Takes a use of a resource, or of `otherwise` when there is no resource.
template<class Resource>
Resource* useOr(Resource* resource, Resource* otherwise)
{
    Resource* used = resource ? resource : otherwise;
    takeUse(used);
    return used;
}

// The values go in by position, with smooth before distinguish, while ZenMakeUpAttributes and the
// constructors below have them the other way round. Both are unsigned long, so the compiler would
// not notice a swap.
ZenSurfaceAttributes surfaceOf(const ZenMakeUp& makeUp)
{
    return {makeUp.smooth(), makeUp.distinguish(), makeUp.cull(),        makeUp.frontStyle(), makeUp.backStyle(),
            makeUp.vfont(),  makeUp.markerType(),  makeUp.markerScale(), makeUp.texture()};
}

// Works on its own copy, so the caller's null font becomes the default one only in the result. A
// null texture stays null and means none.
ZenSurfaceAttributes withUses(ZenSurfaceAttributes surface, const ZenDirector& director)
{
    surface.vfont = useOr(surface.vfont, director.defaultVectorialFont());
    takeUse(surface.texture);
    return surface;
}

void dropUses(const ZenSurfaceAttributes& surface)
{
    dropUse(surface.vfont);
    dropUse(surface.texture);
}

} // namespace

ZenMakeUp::ZenMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                     unsigned short lineWidth, ZenPattern* pattern) :
    ZenResource(director, nullptr),
    m_background(useOr(background, director->defaultBackground())),
    m_foreground(useOr(foreground, director->defaultForeground())),
    m_lineStyle(useOr(lineStyle, director->defaultLineStyle())), m_lineWidth(lineWidth), m_pattern(pattern)
{
    // The pattern has no default, unlike the colours and the line style: null stays null.
    takeUse(m_pattern);
}

ZenMakeUp::ZenMakeUp(const ZenMakeUp* source) :
    ZenResource(source->director(), nullptr), m_background(source->background()), m_foreground(source->foreground()),
    m_lineStyle(source->lineStyle()), m_lineWidth(source->lineWidth()), m_pattern(source->pattern())
{
}

// Prepares a makeup for outliving its director, whose resources die.
void ZenMakeUp::leaveDirector()
{
    // Each remove() must take the first realisation off the list, or the loop would not end. That
    // is why the list is asked anew each time instead of being walked.
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    // This must come before the base class leaves, as director() is still needed here.
    director()->remove(this);
    ZenResource::leaveDirector();
}

ZenMakeUp::~ZenMakeUp()
{
    // A makeup that has already left its director must not touch its resources, which may have
    // died with it.
    if (!director())
        return;
    // The canvases and the director let go of the makeup while its resources still have their
    // uses.
    leaveDirector();
    dropUse(m_background);
    dropUse(m_foreground);
    dropUse(m_lineStyle);
    dropUse(m_pattern);
}

void* ZenMakeUp::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->makeMakeUp(const_cast<ZenMakeUp*>(this), 0); });
}

// These three are not in ZenMakeUpAttributes, so the tables neither hash nor compare them. A copy
// must therefore take them over separately.
void ZenMakeUp::copyInPlaceAttributes(const ZenMakeUp* source)
{
    m_mode = source->m_mode;
    m_overwrite = source->m_overwrite;
    m_planeMask = source->m_planeMask;
}

Zen2dRect ZenMakeUp::markerSize() const
{
    // The scale is an index: 2 gives 6 by 6 pixels, 7 gives 16 by 16, and both 0 and 1 give 4 by
    // 4. From 8 on, an error is reported and the size is empty.
    constexpr unsigned int sizes[] = {4, 4, 6, 8, 10, 12, 14, 16};
    const unsigned short scale = markerScale();
    if (scale >= std::size(sizes)) {
        ZenError("ZenMakeUp::markerSize : Marker scale unknown.\n");
        return {0, 0, 0, 0};
    }
    return {0, 0, sizes[scale], sizes[scale]};
}

// A makeup without a font of its own answers with the default one. So a Zen3dMakeUp still has a
// complete set of attributes for the table to compare.
ZenRasterFont* ZenMakeUp::font() const
{
    return director()->defaultFont();
}

ZenVectorialFont* ZenMakeUp::vfont() const
{
    return director()->defaultVectorialFont();
}

Zen2dMakeUp::Zen2dMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                         unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font, ZenBitmap* colorPattern,
                         ZenFillStyle fillStyle, ZenArcMode arcMode, ZenFillRule fillRule) :
    ZenMakeUp(director, background, foreground, lineStyle, lineWidth, pattern),
    m_font(useOr(font, director->defaultFont())), m_colorPattern(colorPattern), m_fillStyle(fillStyle),
    m_arcMode(arcMode), m_fillRule(fillRule)
{
    // The bitmap is held by a lock instead of a use, and the destructor unlocks it.
    if (m_colorPattern)
        m_colorPattern->lock();
}

Zen2dMakeUp::Zen2dMakeUp(const ZenMakeUp* source) :
    ZenMakeUp(source), m_font(source->font()), m_colorPattern(source->colorPattern()), m_fillStyle(source->fillStyle()),
    m_arcMode(source->arcMode()), m_fillRule(source->fillRule())
{
    copyInPlaceAttributes(source);
}

Zen2dMakeUp::~Zen2dMakeUp()
{
    // This runs before ~ZenMakeUp(), so the director is still known here unless leaveDirector()
    // was called earlier.
    if (!director())
        return;
    dropUse(m_font);
    if (m_colorPattern)
        m_colorPattern->unLock();
}

Zen3dMakeUp::Zen3dMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                         unsigned short lineWidth, ZenPattern* pattern, ZenVectorialFont* vfont,
                         unsigned long distinguish, unsigned long smooth, ZenCullingMode cull, ZenFaceStyle frontStyle,
                         ZenFaceStyle backStyle, ZenMarkerType markerType, const unsigned short& markerScale,
                         ZenTexture* texture) :
    ZenMakeUp(director, background, foreground, lineStyle, lineWidth, pattern),
    m_surface(withUses({smooth, distinguish, cull, frontStyle, backStyle, vfont, markerType, markerScale, texture},
                       *director))
{
}

Zen3dMakeUp::Zen3dMakeUp(const ZenMakeUp* source) : ZenMakeUp(source), m_surface(surfaceOf(*source))
{
    copyInPlaceAttributes(source);
}

Zen3dMakeUp::~Zen3dMakeUp()
{
    if (director())
        dropUses(m_surface);
}

ZenTotalMakeUp::ZenTotalMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground,
                               ZenLineStyle* lineStyle, unsigned short lineWidth, ZenPattern* pattern,
                               ZenRasterFont* font, ZenBitmap* colorPattern, ZenFillStyle fillStyle, ZenArcMode arcMode,
                               ZenFillRule fillRule, ZenVectorialFont* vfont, unsigned long distinguish,
                               unsigned long smooth, ZenCullingMode cull, ZenFaceStyle frontStyle,
                               ZenFaceStyle backStyle, ZenMarkerType markerType, const unsigned short& markerScale,
                               ZenTexture* texture) :
    Zen2dMakeUp(director, background, foreground, lineStyle, lineWidth, pattern, font, colorPattern, fillStyle, arcMode,
                fillRule),
    m_surface(withUses({smooth, distinguish, cull, frontStyle, backStyle, vfont, markerType, markerScale, texture},
                       *director))
{
}

ZenTotalMakeUp::ZenTotalMakeUp(const ZenMakeUp* source) : Zen2dMakeUp(source), m_surface(surfaceOf(*source)) {}

// The surface goes first, then ~Zen2dMakeUp() gives up the font and the colour pattern, and
// ~ZenMakeUp() the rest.
ZenTotalMakeUp::~ZenTotalMakeUp()
{
    if (director())
        dropUses(m_surface);
}
