// The picture of a scene as a file, and as a printed page.

#include <zen/director.h>
#include <zen/off_scene.h>
#include <zen/report.h>

#include <cmath>
#include <fstream>
#include <locale>
#include <memory>

namespace {

// Sizes in inches. The number of a format picks its row, so the rows must keep the order of
// ZenPSPaperFormat.
constexpr struct {
    float width, height, margin;
} kPapers[] = {{8.268f, 11.693f, 1}, {11.693f, 16.535f, 1}, {16.535f, 23.386f, 1},   {23.386f, 33.07f, 1},
               {8.5f, 11, 1},        {8.5f, 14, 1},         {0.945f, 1.417f, 0.078f}};

// A point is 1/72 inch. Parts of a point are dropped: 8.268 inches are 595.296 points and become
// 595.
long inPoints(float inches)
{
    return static_cast<long>(std::floor(static_cast<double>(inches) * 72));
}

// Defines `colorimage` for PostScript interpreters that know only grey pictures.
constexpr const char* kColorImage = R"(/npixls 0 def
/rgbindx 0 def
/colorimage where
{ pop }
{
  /colortogray {
    /rgbdata exch store
    rgbdata length 3 idiv
    /npixls exch store
    /rgbindx 0 store
    0 1 npixls 1 sub {
      grays exch
      rgbdata rgbindx       get 20 mul
      rgbdata rgbindx 1 add get 32 mul
      rgbdata rgbindx 2 add get 12 mul
      add add 64 idiv
      put
      /rgbindx rgbindx 3 add store
    } for
    grays 0 npixls getinterval
  } bind def
  /mergeprocs {
    dup length
    3 -1 roll
    dup length
    dup
    5 1 roll
    3 -1 roll
    add
    array cvx
    dup
    3 -1 roll
    0 exch
    putinterval
    dup
    4 2 roll
    putinterval
  } bind def
  /colorimage {
    pop pop
    {colortogray} mergeprocs
    image
  } bind def
} ifelse
)";

} // namespace

unsigned long ZenOffScene::savePPM(const char* file, unsigned long raw, unsigned long pnm) const
{
    const ZenUse<ZenImage> picture(image(ZenColorImage, nullptr, 1));
    return picture ? director()->writeImage(file, picture, raw, pnm) : 0;
}

// Settings.

void ZenOffScene::initPS()
{
    // Orientation and rotation must be set before the paper, because maxPSRatioMapping() then
    // reads them. Orientation 1 is landscape.
    m_orientation = 1;
    m_place.rotation = 0;
    setPSPaperFormat(ZenPaperA4);
}

void ZenOffScene::setPSPaperFormat(ZenPSPaperFormat format)
{
    if (format >= std::size(kPapers))
        return;
    const auto& paper = kPapers[format];
    setPSPaperFormat(paper.width, paper.height, paper.margin, paper.margin);
    // Must follow the call, which sets ZenPaperOther.
    m_format = format;
}

void ZenOffScene::setPSPaperFormat(const float& width, const float& height, const float& marginX, const float& marginY)
{
    m_format = ZenPaperOther;
    m_paper = {width, height, marginX, marginY};
    // Replaces the place given to setPSMapping(), except while the view is empty.
    maxPSRatioMapping();
}

void ZenOffScene::setPSMapping(const float& x, const float& y, const float& width, const float& height,
                               const double& rotation)
{
    m_place = {x, y, width, height, rotation};
}

void ZenOffScene::getPSPaperInfo(float& width, float& height, float& marginX, float& marginY) const
{
    width = m_paper.width;
    height = m_paper.height;
    marginX = m_paper.marginX;
    marginY = m_paper.marginY;
}

void ZenOffScene::getPSMapping(float& x, float& y, float& width, float& height, double& rotation) const
{
    x = m_place.x;
    y = m_place.y;
    width = m_place.width;
    height = m_place.height;
    rotation = m_place.rotation;
}

// Fills the page inside the margins, whatever the shape of the view, and drops the rotation. In
// landscape the picture's width runs along the height of the paper: 8.268 by 11.693 with margins
// of 1 leaves 9.693 by 6.268.
void ZenOffScene::maxPSSizeMapping()
{
    float width, height, marginX, marginY;
    getPSPaperInfo(width, height, marginX, marginY);
    const float across = width - 2 * marginX, up = height - 2 * marginY;
    const bool landscape = getOrientation() == 1;
    setPSMapping(0, 0, landscape ? up : across, landscape ? across : up, 0);
}

// Finds the largest place inside the margins that has the shape of the view, centres it, and keeps
// the rotation. If 9.693 by 6.268 inches are free, a view of 200 by 100 could get 0.048 inches a
// pixel across and 0.063 up. The smaller one decides: the picture is 9.693 wide and 4.85 high, and
// starts at y = 0.71.
void ZenOffScene::maxPSRatioMapping()
{
    const float across = m_paper.width - 2 * m_paper.marginX, up = m_paper.height - 2 * m_paper.marginY;
    const bool landscape = getOrientation() == 1;
    const float width = landscape ? up : across, height = landscape ? across : up;
    const Zen2dRect size = viewRect();
    const auto w = static_cast<float>(size.w), h = static_cast<float>(size.h);
    // An empty view has no ratio, so the old place stays.
    if (w <= 0 || h <= 0)
        return;
    const float ratio = w / h;
    const double rotation = m_place.rotation;
    if (width / w < height / h)
        m_place = {0, (height - width / ratio) / 2, width, width / ratio, rotation};
    else
        m_place = {(width - height * ratio) / 2, 0, height * ratio, height, rotation};
}

// The page.

unsigned long ZenOffScene::savePostScript(const char* file, unsigned long color)
{
    if (!drawingCanvas() || !getTheater())
        return 0;
    std::ofstream out(file);
    if (!out) {
        ZenError("Couldn't open dump file '%s'", file);
        return 0;
    }
    out.imbue(std::locale::classic()); // the application may have a locale with decimal commas
    // The writers below reach the file through m_out. It points to a local stream, so it must be
    // cleared before the return.
    m_out = &out;
    writePostScriptHeader(color);
    writeImage(color);
    writePostScriptTrailer();
    m_out = nullptr;
    // Closing writes out what is still buffered, so that good() also reports a failure at the very
    // end.
    out.close();
    return out.good();
}

// The header ends with the operator that reads the pixels from the file itself, so the output of
// writeImage() must follow directly.
void ZenOffScene::writePostScriptHeader(unsigned long color) const
{
    if (!m_out)
        return;
    std::ostream& out = *m_out;
    const bool landscape = getOrientation() == 1;
    const Zen2dRect size = viewRect();
    const auto& [x, y, width, height, rotation] = m_place;
    const float left = m_paper.marginX + (landscape ? y : x), bottom = m_paper.marginY + (landscape ? x : y);

    out << "%!PS-Adobe-2.0 EPSF-2.0\n%%Creator: Quendor Zentor Dump module\n%%BoundingBox: " << inPoints(left) << ' '
        << inPoints(bottom) << ' ' << inPoints(left + (landscape ? height : width)) << ' '
        << inPoints(bottom + (landscape ? width : height)) << "\n%%Date: " << ZenDate()
        << "\n%%Pages: 1\n%%DocumentFonts:\n%%EndComments\n%%EndProlog\n\n%%Page: 1 1\ngsave\n/origstate save def\n"
           "20 dict begin\n";
    // Room for one grey row, in which colortogray puts one byte for three of colour.
    if (color)
        out << "/grays " << size.w << " string def  % space for gray scale line\n" << kColorImage;
    // The quarter turn takes the drawing off the left of the paper, and the shift brings it back.
    // For a width of 8.268 inches and margins of 1, the shift is 72 -523.
    if (landscape)
        out << "0 90 rotate\n"
            << inPoints(m_paper.marginY) << " -" << inPoints(m_paper.width - m_paper.marginX) << " translate\n";
    else
        out << inPoints(m_paper.marginX) << ' ' << inPoints(m_paper.marginY) << " translate\n";
    // The image operators draw into a square of side 1, so the scale gives the picture its size in
    // points.
    out << inPoints(x) << ' ' << inPoints(y) << " translate\n"
        << inPoints(width) << ' ' << inPoints(height) << " scale\n";
    if (rotation != 0)
        out << static_cast<long>(rotation) << " rotate\n";
    // A row has one byte a pixel in grey and three in colour. The negative height in the matrix
    // puts the first row at the top.
    out << "/linelength " << (color ? 3 : 1) * size.w << " string def\n"
        << size.w << ' ' << size.h << " 8 [" << size.w << " 0 0 -" << size.h << " 0 " << size.h << "]\n"
        << "{currentfile linelength readhexstring pop}\n"
        << (color ? "false 3 colorimage\n" : "image\n");
}

void ZenOffScene::writeImage(unsigned long color) const
{
    Zen2dRect rect = viewRect();
    const ZenImageType type = color ? ZenColorImage : ZenLuminance;
    const std::unique_ptr<unsigned char[]> read(m_out ? pixels(rect, type, nullptr, 1) : nullptr);
    if (!read)
        return;
    constexpr char digits[] = "0123456789ABCDEF";
    // The value of the image type serves as the bytes per pixel, and must match the 1 or 3 in the
    // header.
    const std::size_t length = static_cast<std::size_t>(rect.w) * type;
    // Two digits for each byte, and the last character stays a line break. The byte 167 is 10 * 16
    // + 7 and becomes A7.
    std::string line(2 * length + 1, '\n');
    for (unsigned int row = 0; row < rect.h; ++row) {
        for (std::size_t i = 0; i < length; ++i) {
            const unsigned char byte = read[row * length + i];
            line[2 * i] = digits[byte >> 4];
            line[2 * i + 1] = digits[byte & 15];
        }
        *m_out << line;
    }
}

void ZenOffScene::writePostScriptTrailer() const
{
    if (m_out)
        *m_out << "showpage\ngrestore\n%%Trailer\n%%EOF\n";
}
