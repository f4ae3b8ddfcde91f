// The document, and the current colour, font and line style.

#include "foundation/classic_format.h"
#include "images/grey.h"
#include "images/prolog.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/postscript.h>
#include <zen/report.h>

#include <cstring>
#include <fstream>

namespace {

// The styles of a family under their PostScript names. The symbol font repeats its plain name,
// because it has no styled variants to ask for.
struct FontFamily {
    const char* family;
    const char *plain, *bold, *italic, *boldItalic; // null when the name is the plain one with a suffix
};

constexpr FontFamily kFamilies[] = {
    {"helvetica", "Helvetica", nullptr, nullptr, nullptr},
    {"courier", "Courier", nullptr, nullptr, nullptr},
    {"times", "Times-Roman", "Times-Bold", "Times-Italic", "Times-BoldItalic"},
    {"symbol", "Symbol", "Symbol", "Symbol", "Symbol"},
};

// The comparison is exact, including case. A font with an unknown family or none is printed in
// Helvetica.
const FontFamily& familyOf(const ZenRasterFont* font)
{
    const char* name = font->family();
    for (const FontFamily& family : kFamilies)
        if (name && std::strcmp(family.family, name) == 0)
            return family;
    return kFamilies[0];
}

// A name of its own goes before the suffix: bold Courier becomes Courier-Bold, while bold Times is
// Times-Bold from the table.
std::string styled(const char* own, const char* plain, const char* suffix)
{
    return own ? own : std::string(plain) + suffix;
}

std::string fontName(const ZenRasterFont* font)
{
    const FontFamily& family = familyOf(font);
    switch (font->style() & (ZenFontBold | ZenFontItalic)) {
    case ZenFontBold:
        return styled(family.bold, family.plain, "-Bold");
    case ZenFontItalic:
        return styled(family.italic, family.plain, "-Oblique");
    case ZenFontBold | ZenFontItalic:
        return styled(family.boldItalic, family.plain, "-BoldOblique");
    default:
        return family.plain;
    }
}

} // namespace

// A size of 0 selects an A4 page in points for the output, while the base class still gets the
// size as it was given.
ZenPSCanvas::ZenPSCanvas(ZenDirector* director, unsigned long width, unsigned long height) :
    ZenCanvas(director, width, height, nullptr), m_pageWidth(width ? width : 595), m_pageHeight(height ? height : 842)
{
}

ZenPSCanvas::~ZenPSCanvas()
{
    dropDocument();
}

// Returns to the state without a document. The format goes before the stream because it was set up
// on that stream. Both init() functions and finished() come through here, so nothing carries over
// into the next document.
void ZenPSCanvas::dropDocument()
{
    forgetMakeUp();
    m_hasClip = false;
    m_missingIsReported = false;
    m_format.reset();
    m_out.reset();
}

const char* ZenPSCanvas::className() const
{
    return "ZenPSCanvas";
}

// The old document is closed before the new file is opened, so the same name can be used again. If
// the file cannot be opened, there is no document, and the first attempt to draw reports that.
void ZenPSCanvas::init(const char* file, const Zen2dRect* box)
{
    dropDocument();
    auto out = std::make_unique<std::ofstream>(file);
    if (*out)
        init(out.release(), box);
}

// Takes ownership of `out`, which must not be null.
void ZenPSCanvas::init(std::ostream* out, const Zen2dRect* box)
{
    dropDocument();
    m_out.reset(out);
    m_format = std::make_unique<ZenClassicFormat>(*out);
    m_page = 1;

    const long height = static_cast<long>(m_pageHeight);
    *out << "%!PS-Adobe-2.0 EPSF-2.0\n%%Creator: Zen Dump module\n";
    // PostScript counts y from the bottom edge, the box from the top. On a page 842 high, a box
    // with y 100 and height 50 reaches from 692 to 742.
    if (box)
        *out << "%%BoundingBox: " << box->x << ' ' << height - box->h - box->y << ' '
             << static_cast<long>(box->x) + box->w << ' ' << height - box->y << '\n';
    *out << "%%Date: " << ZenDate() << "\n%%Pages: (atend)\n" << kPostScriptProlog;
    *out << "%%Page: 1 1\n%%BeginPageSetup\n";
    setUpPage();
    *out << "/Courier findfont sf\n%%EndPageSetup\n";
}

// Moves the origin to the top left corner and turns y downwards, so that shapes can be written
// with window coordinates.
void ZenPSCanvas::setUpPage() const
{
    *m_out << " 0 " << m_pageHeight << " t 1 -1 scale\n";
}

void ZenPSCanvas::newPage() const
{
    if (!m_out)
        return;
    // The clip must end on the page where it began. The makeup is forgotten because showpage
    // resets the graphics state, so the next shape has to write colour, font and line style again.
    closeClip();
    forgetMakeUp();
    ++m_page;
    *m_out << "showpage\n%%Page: " << m_page << ' ' << m_page << "\n%%BeginPageSetup\n";
    setUpPage();
    *m_out << "%%EndPageSetup\n";
}

void ZenPSCanvas::finished()
{
    if (!m_out)
        return;
    // The header promised the number of pages at the end, and it is known only now. The flush
    // makes a failed write visible to the check that follows.
    closeClip();
    *m_out << "showpage\n%%Trailer\n%%Pages: " << m_page << "\n%%EOF\n" << std::flush;
    if (!*m_out)
        ZenError("ZenPSCanvas::finished: the document could not be written\n");
    dropDocument();
}

void ZenPSCanvas::setTransformer(const Zen2dMatrix& matrix) const
{
    if (!m_out)
        return;
    // Sets the matrix anew before adding this one, so calls do not build on each other. That also
    // drops the flip of setUpPage(), which is why the y parts are negated here and y0 is taken
    // from the page height: 100 becomes 742 on a page of 842.
    float m11, m12, m21, m22, x0, y0;
    matrix.getValues(m11, m12, m21, m22, x0, y0);
    *m_out << "imtrx setmatrix[" << m11 << ' ' << -m21 << ' ' << m12 << ' ' << -m22 << ' ' << x0 << ' '
           << static_cast<float>(m_pageHeight) - y0 << "]concat\n";
}

void ZenPSCanvas::send(const char* text) const
{
    if (m_out)
        *m_out << text << '\n';
}

// Releases the makeup, but does not delete it when nobody else uses it: drawing in a window does not delete makeups
// either.
void ZenPSCanvas::forgetMakeUp() const
{
    // Whether others held the makeup was noted in push() before this canvas became a user too.
    if (m_makeUp)
        m_makeUpWasUsed ? m_makeUp->release() : m_makeUp->releaseKeeping();
    m_makeUp = nullptr;
}

// Each shape calls this first. False means that there is no document, and then m_out must not be
// touched.
bool ZenPSCanvas::begin(const ZenMakeUp* makeUp) const
{
    push(makeUp);
    return m_out != nullptr;
}

// Writes only what differs from the makeup before, which keeps the document small.
void ZenPSCanvas::push(const ZenMakeUp* makeUp) const
{
    if (!m_out) {
        // One message per document is enough, since every shape would repeat it.
        if (!m_missingIsReported)
            ZenError("ZenPSCanvas::setCurrentMakeUp: file not opened\n");
        m_missingIsReported = true;
        return;
    }
    if (makeUp == m_makeUp)
        return;
    const ZenMakeUp* before = m_makeUp;
    // Nothing is known about the state of the page yet, so all four settings are written.
    if (!before) {
        push(makeUp->foreground());
        push(makeUp->font());
        push(makeUp->lineStyle());
        push(makeUp->lineWidth());
    } else {
        if (makeUp->font() != before->font())
            push(makeUp->font());
        if (makeUp->foreground() != before->foreground())
            push(makeUp->foreground());
        if (makeUp->lineStyle() != before->lineStyle())
            push(makeUp->lineStyle());
        if (makeUp->lineWidth() != before->lineWidth())
            push(makeUp->lineWidth());
        *m_out << '\n';
    }
    // The old makeup is released only now, because the comparisons above still read it. uses() has
    // to be asked before use(), or the canvas would count itself.
    forgetMakeUp();
    m_makeUp = const_cast<ZenMakeUp*>(makeUp);
    m_makeUpWasUsed = m_makeUp->uses() > 0;
    m_makeUp->use();
}

void ZenPSCanvas::push(const ZenColor* color) const
{
    const ZenRGB rgb = color->rgb();
    // A pure grey is written with its full precision. Other colours go through ToGrey() and have
    // 256 steps.
    const bool isGrey = rgb.red == rgb.green && rgb.green == rgb.blue;
    *m_out << (isGrey ? rgb.red : ToGrey(rgb) / 255.0) << " setgray\n";
}

void ZenPSCanvas::push(const ZenRasterFont* font) const
{
    // Such a font has no usable size, so its height less one stands in: 13 gives 12. The maximum
    // keeps a height of 0 from wrapping around.
    if (font->style() & ZenFontServerName || font->size() < 1) // named by the server's own name, such as "fixed"
        *m_out << "/Helvetica findfont  " << std::max(font->extents().h, 1u) - 1 << " scalefont sf\n";
    else
        *m_out << '/' << fontName(font) << " findfont " << static_cast<unsigned short>(font->size())
               << " scalefont sf\n";
}

void ZenPSCanvas::push(const ZenLineStyle* style) const
{
    // The default style is recognised by its address and means an unbroken line.
    if (style == m_director->defaultLineStyle()) {
        *m_out << "[] 0 setdash\n";
        return;
    }
    *m_out << '[';
    // The cast makes the dash lengths appear as numbers and not as characters.
    for (int i = 0; i < style->count(); ++i)
        *m_out << static_cast<int>(style->dashes()[i]) << ' ';
    *m_out << "] " << style->offset() << " setdash\n";
}

void ZenPSCanvas::push(int lineWidth) const
{
    *m_out << lineWidth << " slw\n";
}
