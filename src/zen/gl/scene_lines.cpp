// Points, markers, lines, rectangles and text.

#include "gl/scene_gl.h"
#include "gl/vertices.h"

#include <zen/director.h>
#include <zen/font.h>
#include <zen/label3d.h>
#include <zen/makeup.h>
#include <zen/scene.h>

#include <algorithm>
#include <optional>
#include <utility>

#include <GL/gl.h>

namespace {

// Reads three floats from &point.x on, so x, y and z must lie next to each other in Zen3dPoint.
void send(const Zen3dPoint& point)
{
    glVertex3fv(&point.x);
}

// With an index, `count` is the number of indices, not of points; a null index takes the points in
// their order.
void sendAll(GLenum kind, unsigned int count, const Zen3dPoint* points, const unsigned int* index)
{
    glBegin(kind);
    for (unsigned int i = 0; i < count; ++i)
        send(points[index ? index[i] : i]);
    glEnd();
}

} // namespace

void ZenScene::points(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                      const unsigned int* index) const
{
    m_gl->wear(makeUp, true);
    sendAll(GL_POINTS, count, points, index);
}

void ZenScene::markers(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                       const unsigned int* index) const
{
    // The makeup is resolved here, because `shadow` may have changed by the time the collected
    // handles are drawn.
    if (m_gl->collectsHandles)
        return m_gl->handles.add(*m_gl->pen.worn(makeUp), count, points, index);
    {
        const bool textures = std::exchange(m_gl->pen.texturing, false); // some drivers fail on markers with a texture
        m_gl->wear(makeUp, true);
        m_gl->pen.texturing = textures;
    }
    const ZenDirector* const director = this->director();
    // Type and size come from the makeup that was passed, even while a shadow replaces it in
    // wear().
    const ZenMarkerType type = makeUp->markerType();
    const unsigned int size = makeUp->markerScale();
    for (unsigned int i = 0; i < count; ++i) {
        const Zen3dPoint& point = points[index ? index[i] : i];
        // The raster position takes over the current colour, so the makeup must be set before. If
        // the point is clipped, the position is invalid, and OpenGL drops bitmaps drawn there.
        glRasterPos3f(point.x, point.y, point.z);
        if (isOffScreenRenderer())
            director->immediateMarker(type, size);
        else
            glCallList(static_cast<GLuint>(director->marker(type, size)));
    }
}

void ZenScene::line(const ZenMakeUp* makeUp, const Zen3dPoint& from, const Zen3dPoint& to) const
{
    m_gl->wear(makeUp, true);
    glBegin(GL_LINES);
    send(from);
    send(to);
    glEnd();
}

void ZenScene::polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                        const unsigned int indexCount, const unsigned int* index) const
{
    m_gl->wear(makeUp, true);
    // An index without a count, or a count without an index, is ignored: then all `count` points
    // are joined in order.
    const bool picks = indexCount && index;
    sendAll(GL_LINE_STRIP, picks ? indexCount : count, points, picks ? index : nullptr);
}

void ZenScene::box(const ZenMakeUp* makeUp, const Zen3dVolume& volume) const
{
    const Zen3dPoint a = volume.origin, b = volume.corner();
    // The side at a.x as a closed outline: the fifth point repeats the first.
    const Zen3dPoint left[] = {{a.x, b.y, a.z}, {a.x, a.y, a.z}, {a.x, a.y, b.z}, {a.x, b.y, b.z}, {a.x, b.y, a.z}};
    m_gl->wear(makeUp, true);
    glBegin(GL_LINE_STRIP);
    for (const Zen3dPoint& corner : left)
        send(corner);
    // The strip goes on at b.x, and the step across is itself an edge. So it draws 4 + 1 + 4 = 9
    // of the 12 edges.
    for (const Zen3dPoint& corner : left)
        send({b.x, corner.y, corner.z});
    glEnd();
    glBegin(GL_LINES);
    // The three edges along x that are left; the strip has already drawn the one at corner 0.
    for (const int i : {1, 3, 2}) {
        send(left[i]);
        send({b.x, left[i].y, left[i].z});
    }
    glEnd();
}

void ZenScene::rectangle(const ZenMakeUp* makeUp, const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c,
                         const Zen3dPoint& d, unsigned long fill) const
{
    m_gl->wear(makeUp, !fill);
    if (fill)
        count(2);
    const Zen3dPoint corners[] = {a, b, c, d};
    Zen3dVector normal;
    // The order of the corners decides to which side the normal points, and so how the face is
    // lit. An outline is unlit and needs none.
    if (fill)
        ZenVertexData::computeNormal(4, corners, nullptr, nullptr, normal);
    glBegin(fill ? GL_POLYGON : GL_LINE_LOOP);
    if (fill)
        glNormal3fv(&normal.x);
    for (const Zen3dPoint& corner : corners)
        send(corner);
    glEnd();
}

void ZenScene::string(const ZenMakeUp* makeUp, const ZenMakeUp* selection, const Zen3dLabel* label) const
{
    const bool filled = makeUp->frontStyle() == ZenFaceFilled;
    // Only filled text in a vector font with bezier outlines is lit; other text gets the plain
    // colour.
    const bool isLit = filled && label->makeUp()->vfont() && label->makeUp()->vfont()->bezier();
    std::optional<Zen3dVolume> textured;
    // The box is that of the whole label, so one texture spreads over all of the text instead of
    // starting again at each character.
    if (renderTextureCoordinate(makeUp))
        textured = label->bbox3d(0);
    const Zen3dVolume* const volume = textured ? &*textured : nullptr;
    label->forEachContour(filled, [&](const Zen3dLabel::Contour& contour) {
        // This runs for each contour, since a selection may begin or end between two characters.
        m_gl->wear(label->isInSelection(contour.character) ? selection : makeUp, !isLit);
        const bool fills = !contour.triangles.empty();
        glNormal3f(0, 0, 1);
        stringInternal(static_cast<unsigned int>(fills ? contour.triangles.size() : contour.points.size()),
                       contour.points.data(), nullptr, fills ? contour.triangles.data() : nullptr, volume);
        return false;
    });
}

// `length` counts the indices of triangles if there is an index, otherwise the points of a line.
void ZenScene::stringInternal(unsigned int length, const Zen3dPoint* points, const Zen3dMatrix* matrix,
                              const unsigned short* index, const Zen3dVolume* textured) const
{
    // The longer side of the box spans 0 to 1 and the shorter keeps its proportion: a box of 4 by
    // 2 has scale 0.25, and coordinates up to 1 and 0.5.
    const float scale = textured ? 1 / std::max(textured->size.x, textured->size.y) : 1;
    if (index) {
        count(length / 3);
        glDisable(GL_POLYGON_OFFSET_FILL); // text on a face lies over the face, as lines do
    }
    glBegin(index ? GL_TRIANGLES : GL_LINE_STRIP);
    for (unsigned int i = 0; i < length; ++i) {
        Zen3dPoint point = points[index ? index[i] : i];
        if (matrix) {
            const auto& m = matrix->m;
            // Only x and y are transformed. The column for z is left out, and z passes unchanged.
            point = {m[0][0] * point.x + m[0][1] * point.y + m[0][3], m[1][0] * point.x + m[1][1] * point.y + m[1][3],
                     point.z};
        }
        // Uses the point after the transformation, so the box must be in the same coordinates.
        if (textured)
            glTexCoord2f((point.x - textured->origin.x) * scale, (point.y - textured->origin.y) * scale);
        send(point);
    }
    glEnd();
    // beginRendering() switches the offset on once for the whole pass, so later faces rely on
    // finding it on.
    if (index)
        glEnable(GL_POLYGON_OFFSET_FILL);
    if (textured)
        ZenGlVertices::resetTexture();
}

void ZenScene::bitblit(const ZenMakeUp* makeUp, const ZenCanvas*, const Zen2dRect&, const Zen2dPoint&) const
{
    m_gl->wear(makeUp, false);
}

void ZenScene::restoreCurrentMaterial() const
{
    // Must come before restore(): otherwise the pen would leave out values that it believes are
    // still set.
    m_gl->pen.forgetMaterial();
    m_gl->pen.restore();
}

void ZenScene::restoreCurrentEmissiveMaterial() const
{
    // Sets no earlier colour again, but ends the makeup's emission, so that colours set afterwards
    // show under light.
    m_gl->pen.dim();
}
