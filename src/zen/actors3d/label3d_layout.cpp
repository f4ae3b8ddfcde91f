// The places and the outlines of the characters of a label.

#include "display/vector_font.h"

#include <zen/director.h>
#include <zen/font.h>
#include <zen/label3d.h>
#include <zen/makeup.h>
#include <zen/pick.h>
#include <zen/report.h>
#include <zen/series.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

// Null, for no font or for one with neither description, tells the layout methods that there is
// nothing to measure.
const ZenFontDescription* descriptionOf(const ZenVectorialFont* font)
{
    if (!font)
        return nullptr;
    return font->hershey() ? static_cast<const ZenFontDescription*>(font->hershey()) : font->bezier();
}

const ZenGlyph* glyphOf(const ZenFontDescription& font, char character) // null when the font has none
{
    // The cast keeps characters above 127 from turning negative. 'A' (65) becomes glyph 33, while
    // a tab (9) wraps around to a huge number and fails the same comparison as a character beyond
    // the table.
    const unsigned int number = static_cast<unsigned char>(character) - 32u;
    return number < font.glyphs.size() ? &font.glyphs[number] : nullptr;
}

bool isAcross(ZenFontPath path)
{
    return path == ZenPathRight || path == ZenPathLeft;
}

} // namespace

float Zen3dLabel::advance(char character) const
{
    const ZenFontDescription* const font = descriptionOf(makeUp()->vfont());
    const ZenGlyph* const glyph = font ? glyphOf(*font, character) : nullptr;
    return glyph ? m_height * m_expansion * glyph->relativeWidth : 0;
}

float Zen3dLabel::labelWidth() const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    if (!descriptionOf(font))
        return 0;
    if (!isAcross(m_path))
        return m_path <= ZenPathDown ? font->maxWidth() / font->height() * m_expansion * m_height : 0;
    // Spacing stands only between characters: three of them with m_spacing 0.1 and m_height 10 add
    // 2 * 1 = 2 to the advances.
    float width = static_cast<float>(length() - 1) * m_spacing * m_height;
    for (const char character : m_text)
        width += advance(character);
    return width;
}

float Zen3dLabel::labelHeight() const
{
    // Both lines are measured from m_places[0], which cancels out in the difference, so
    // placeCharacters can ask for the height before it sets the new places. Three characters
    // upwards with a line of 12 and a spacing of 2 give 3 * 14 - 2 = 40.
    const float line = labelTopLine() - labelBottomLine(), spacing = m_height * m_spacing;
    return isAcross(m_path) ? line : static_cast<float>(length()) * (line + spacing) - spacing;
}

float Zen3dLabel::lineAt(float line) const
{
    // m_places must not be empty; placeCharacters leaves one entry in it even for an empty text.
    return m_places[0].y + line * m_height;
}

float Zen3dLabel::labelTopLine() const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    return descriptionOf(font) ? lineAt(font->topLine()) : 0;
}

float Zen3dLabel::labelCapLine() const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    return descriptionOf(font) ? lineAt(font->capLine()) : 0;
}

float Zen3dLabel::labelHalfLine() const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    return descriptionOf(font) ? lineAt(font->halfLine()) : 0;
}

float Zen3dLabel::labelBottomLine() const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    return descriptionOf(font) ? lineAt(font->bottomLine()) : 0;
}

void Zen3dLabel::getScaleXY(float& x, float& y) const
{
    const ZenVectorialFont* const font = makeUp()->vfont();
    y = descriptionOf(font) ? m_height / font->height() : 0;
    x = m_expansion * y;
}

Zen3dPoint Zen3dLabel::getOrigin() const
{
    return m_places[0];
}

// The places come first, because updateTransformer ends by computing m_box from them and from the
// cursor. Without a usable font the old places, matrix and box stay.
void Zen3dLabel::updateLabel()
{
    if (!descriptionOf(makeUp()->vfont()))
        return;
    placeCharacters();
    updateTransformer(m_origin);
}

// Works in the plane z = 0, without m_origin and the direction of the text, which `placed` brings
// in later. The font must exist, as updateLabel makes sure. Afterwards m_places has one entry more
// than the text, for the place behind the last character.
void Zen3dLabel::placeCharacters()
{
    const ZenVectorialFont& font = *makeUp()->vfont();
    const float width = labelWidth(), height = labelHeight(), h = m_height, spacing = h * m_spacing;
    const float above = (font.topLine() - font.capLine()) * h, below = std::fabs(font.bottomLine() * h);
    const bool isDown = m_path == ZenPathDown, isUp = m_path == ZenPathUp;

    // The place of the first character, which depends on the alignment.
    Zen3dPoint start;
    const float left = m_path == ZenPathLeft ? width : isUp || isDown ? width / 2 : 0;
    if (m_path <= ZenPathDown) {
        // `left` is the start that makes the text begin at x = 0. For a text of width 10 that runs
        // to the left, the last three columns are 10, 5 and 0; for one that runs up or down, where
        // start.x is the middle of the characters, they are 5, 0 and -5.
        const float fromLeft[] = {0, left, left - width / 2, left - width};
        start.x = m_horizontal <= ZenHAlignRight ? fromLeft[m_horizontal] : 0;
        const float top = below - height, cap = above - height + below;
        // The rows give the base line of the first character, and the last column serves values
        // after ZenVAlignBottom. With h 10, a cap line at h, and 2 each for `above` and `below`,
        // one line is 14 high: `top` is 2 - 14 = -12, which brings the top line, 12 above the base
        // line, to y = 0.
        const float across[] = {0, top, cap, -h / 2, 0, below, below};
        const float up[] = {0, top, cap, cap / 2, 0, below, 0};
        const float down[] = {-above - h, -above - h, -h, -cap / 2 - h, -top - above - h, height - above - h, 0};
        const float* const rows[] = {across, across, up, down};
        start.y = rows[m_path][std::min<unsigned int>(m_vertical, ZenVAlignBottom + 1)];
    }

    const auto putCursor = [&](float x, float y) {
        m_cursorBottom = {x, y - below, 0};
        m_cursorTop = {x, y + h + above, 0};
    };
    putCursor(start.x, start.y);
    m_places.assign(m_text.size() + 1, start);
    const float line = (h + above + below + spacing) * (isUp ? 1.f : -1.f);
    float edge = start.x, y = start.y; // where the previous character ends
    for (short i = 0; i < length(); ++i) {
        const float step = advance(m_text[static_cast<std::size_t>(i)]);
        // `ahead` and `behind` are the places of the cursor before and after the character.
        float x = start.x - step / 2, ahead = start.x + step / 2, behind = x;
        // m_places gets the left edge of a character on each path. With spacing 1 and two
        // characters of width 6, the path to the right gives x = 0 and 7 from an edge at 0, and
        // the path to the left gives 7 and 0 from an edge at 13. Upwards and downwards each
        // character is centred on start.x.
        switch (m_path) {
        case ZenPathRight:
            x = i ? edge + spacing : edge;
            ahead = x;
            behind = edge = x + step;
            break;
        case ZenPathLeft:
            ahead = edge;
            behind = edge = x = (i ? edge - spacing : edge) - step;
            break;
        case ZenPathUp:
            break;
        case ZenPathDown:
            std::swap(ahead, behind);
            break;
        default:
            continue;
        }
        const bool isLast = i == length() - 1;
        // Position i stands before character i, so position 3 in a text of three characters can
        // only be found behind the last one.
        if (m_cursor == i && (i == 0 || !isDown))
            putCursor(ahead, y);
        else if (m_cursor == i + 1 && (isLast || isDown)) // downwards, the cursor stands behind the previous character
            putCursor(behind, y);
        m_places[static_cast<std::size_t>(i)] = {x, y, 0};
        if (isLast)
            m_places.back() = {behind, y, 0};
        if (isUp || isDown)
            y += line;
    }
}

// The matrix turns the text around a point: the text then runs along m_base, and its characters stand along m_up.
void Zen3dLabel::updateTransformer(const Zen3dPoint& o)
{
    m_up.z = m_base.z = 0;
    const float up = m_up.length(), base = m_base.length();
    if (up > 0 && base > 0) { // otherwise the matrix stays as it is
        const Zen3dVector u = m_up * (1 / up), b = m_base * (1 / base);
        // The last column keeps `o` where it is. With b (0, 1), u (-1, 0) and o (5, 5) it holds 10
        // and 0, so (5, 5) maps to itself and (6, 5) to (5, 6), a quarter turn.
        m_transformer = Zen3dMatrix(b.x, u.x, 0, o.x * (1 - b.x) - o.y * u.x, //
                                    b.y, u.y, 0, o.y * (1 - u.y) - o.x * b.y, //
                                    0, 0, 1, 0,                               //
                                    0, 0, 0, 1);
    }
    m_box = bbox3dInternal(0);
}

const Zen3dPoint& Zen3dLabel::placeOf(int character) const
{
    // A number past the end, or a negative one, which the cast makes huge, gives the place behind
    // the last character.
    return m_places[std::min(static_cast<std::size_t>(character), m_places.size() - 1)];
}

// Converts a place in the whole text: the first character that is shown stands at m_origin.
Zen3dPoint Zen3dLabel::placed(const Zen3dPoint& point) const
{
    // The shift comes before the turn, because the matrix made by updateLabel turns around
    // m_origin and so leaves the first shown character there.
    Zen3dPoint place = m_origin + (point - placeOf(firstShown()));
    m_transformer.apply(place);
    return place;
}

// Gives the ends of a line through the middle of the cell, in the direction of the text: at half
// the height for text that runs across, at half the width otherwise. Unlike placeOf, it needs a
// number within the text.
std::pair<Zen3dPoint, Zen3dPoint> Zen3dLabel::cellOf(short character) const
{
    const Zen3dPoint corner = placeOf(character);
    const float width = advance(m_text[static_cast<std::size_t>(character)]), height = m_height;
    const Zen3dVector middle = isAcross(m_path) ? Zen3dVector(0, height / 2, 0) : Zen3dVector(width / 2, 0, 0);
    const Zen3dVector length = isAcross(m_path) ? Zen3dVector(width, 0, 0) : Zen3dVector(0, height, 0);
    const Zen3dPoint low = placed(corner + middle), high = placed(corner + middle + length);
    const bool runsBack = m_path == ZenPathLeft || m_path == ZenPathDown;
    return runsBack ? std::pair(high, low) : std::pair(low, high);
}

// Hands the outlines of the shown characters, already turned and placed, to `take` until it
// returns true. The character number in a contour counts from firstShown(), and one `points`
// vector is refilled for each contour.
void Zen3dLabel::forEachContour(bool filled, const std::function<bool(const Contour&)>& take) const
{
    const ZenVectorialFont* const vfont = makeUp()->vfont();
    const ZenFontDescription* const font = descriptionOf(vfont);
    if (!font)
        return;
    float sx, sy, enlarged = 1;
    getScaleXY(sx, sy);
    const _ZenFontBezier_* const outlines = vfont->bezier();
    filled =
        filled && outlines && !outlines->indices.empty() && m_height == _ZenFilledBezierHeight_ && m_expansion == 1;
    if (filled) {
        // Curves divided at this size give the points that the triangles refer to by number, and
        // `enlarged` then brings them to m_height. The product of both factors is m_height /
        // height(), the same scale that getScaleXY gives.
        constexpr float triangulated = 0.1f; // the triangles were made for the lines of letters of this height
        sx = sy = triangulated / vfont->height();
        enlarged = m_height / triangulated;
    }

    std::vector<Zen3dPoint> points;
    std::vector<_ZenFontBezier_::Point> elements;
    for (short i = 0; i < shownCount(); ++i) {
        const auto number = static_cast<std::size_t>(firstShown() + i);
        const char character = m_text[number];
        const ZenGlyph* const glyph = glyphOf(*font, character);
        if (!glyph || character == ' ' || number >= m_places.size())
            continue;
        const auto place = [&](float x, float y) {
            return placed({m_places[number].x + x, m_places[number].y + y, 0});
        };
        if (!outlines) {
            const std::vector<_ZenFontHershey_::Point>& all = vfont->hershey()->points;
            for (std::size_t p = glyph->firstPoint; p < all.size(); ++p) {
                // A pen-up in x ends a stroke; if y has it too, the glyph ends as well.
                if (all[p].x != _ZenFontHershey_::kPenUp) {
                    points.push_back(place(static_cast<float>(all[p].x) * sx, static_cast<float>(all[p].y) * sy));
                    continue;
                }
                if (!points.empty() && take({i, points, {}}))
                    return;
                points.clear();
                if (all[p].y == _ZenFontHershey_::kPenUp)
                    break;
            }
            continue;
        }

        // Curves are divided into lines before the text is turned. Otherwise the number of points would depend on the
        // direction of the text, and the triangles refer to points by number.
        const auto first = outlines->points.begin() + static_cast<std::ptrdiff_t>(glyph->firstPoint);
        elements.assign(first, first + static_cast<std::ptrdiff_t>(glyph->pointCount));
        for (_ZenFontBezier_::Point& element : elements) {
            element.x *= sx;
            element.y *= sy;
        }
        // Also for all later characters: after one without triangles, the rest of the text is drawn in outlines.
        filled = filled && glyph->contourCount;
        std::size_t list = glyph->firstContour;
        unsigned short left = filled ? glyph->contourCount : 0;
        bool isTaken = false;
        const unsigned int tooMany =
            ZenWalkContours(elements.data(), elements.size(), 0, [&](const Zen3dPoint* contour, unsigned int count) {
                points.clear();
                for (const Zen3dPoint* p = contour; p < contour + count; ++p)
                    points.push_back(place(p->x * enlarged, p->y * enlarged));
                std::span<const unsigned short> triangles;
                if (left > 0) {
                    --left;
                    // The list holds a count and then that many indices: with 6 at position 10,
                    // the triangles are at 11 to 16 and the next contour starts at 17. A single
                    // index beyond the contour's points drops all its triangles, and it is passed
                    // on as an outline.
                    triangles = std::span(outlines->indices).subspan(list + 1, outlines->indices[list]);
                    list += 1 + triangles.size();
                    const auto isInside = [=](unsigned short index) { return index < count; };
                    if (!std::all_of(triangles.begin(), triangles.end(), isInside))
                        triangles = {};
                }
                return isTaken = take({i, points, triangles});
            });
        points.clear();
        if (isTaken)
            return;
        if (tooMany) {
            ZenError("ZenScene::string:Internal error (Bezier %d).\n", tooMany);
            return;
        }
    }
}

Zen3dVolume Zen3dLabel::bbox3dInternal(unsigned long inWorld) const
{
    if (!descriptionOf(makeUp()->vfont()))
        return {};
    std::optional<Zen3dVolume> box;
    const auto include = [&](const Zen3dPoint& point) { box = box ? box->extendBy(point) : Zen3dVolume(point, {}); };
    forEachContour(false, [&](const Contour& contour) {
        std::for_each(contour.points.begin(), contour.points.end(), include);
        return false;
    });
    // Blanks have no outline, so the places count too, including the one after the last shown
    // character if it is within the text. Of five characters with 1 and 2 shown, places 1 to 3 go
    // in.
    const int last = std::min<int>(firstShown() + shownCount(), length() - 1);
    for (int i = firstShown(); i <= last; ++i)
        include(placed(placeOf(i)));

    const Zen3dPoint bottom = placed(m_cursorBottom), top = placed(m_cursorTop);
    if (!box || box->size.x == 0 || box->size.y == 0) { // an empty text is as large as its cursor
        box = Zen3dVolume(bottom, {}).extendBy(top);
        // An upright cursor is a line without width, so one that is 14 high gets a box of 14 by
        // 14.
        box->size.x = box->size.y = std::max({box->size.x, box->size.y, box->size.z});
    } else if (showsCursor()) {
        include(bottom);
        include(top);
    } else {
        include(m_origin);
    }
    return Zen3dActor::inWorld(*box, inWorld);
}

// Returns the number, in the whole text, of the first shown character that is hit, or -1 without a
// hit or a scene.
short Zen3dLabel::pointToPosition(const Zen2dPoint& point, const ZenScene* scene) const
{
    short found = -1;
    if (!scene)
        return found;
    forEachContour(makeUp()->frontStyle() == ZenFaceFilled, [&](const Contour& contour) {
        if (contour.triangles.empty()) {
            if (!ZenPick3dPolyline(point, static_cast<unsigned int>(contour.points.size()), contour.points.data(),
                                   scene, this, contour.character))
                return false;
        } else {
            std::vector<Zen3dPoint> corners;
            // The series below has no index, so each index is replaced by its point and three
            // corners in a row make a face.
            for (const unsigned short index : contour.triangles)
                corners.push_back(contour.points[index]);
            ZenSeries triangles(Faces, 3, 0);
            triangles.setNonIndexed(new ZenShare(static_cast<unsigned int>(corners.size()), corners.data(), 1, 0),
                                    nullptr, nullptr, nullptr, nullptr);
            if (!triangles.pick(point, scene, this))
                return false;
            const ZenPick3d pick = director()->pick3dRecord(); // must not refer to the local `triangles`
            // The record is written again to add the character's number and to put null in place
            // of the series, which ends with this block.
            director()->setPick3dRecord(scene, pick.type, pick.actor, nullptr, &pick.point, contour.character,
                                        pick.second);
        }
        found = static_cast<short>(contour.character + firstShown());
        return true;
    });
    return found;
}
