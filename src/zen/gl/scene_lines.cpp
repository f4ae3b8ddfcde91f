// Points, lines, and what is made of them.

#include "gl/scene_gl.h"

#include <zen/director.h>
#include <zen/font.h>
#include <zen/label3d.h>
#include <zen/makeup.h>
#include <zen/scene.h>

#include <algorithm>
#include <optional>

#include <GL/gl.h>

namespace {

void send(const Zen3dPoint& point)
{
    glVertex3fv(&point.x);
}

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
    m_gl->pen.wear(makeUp, true);
    sendAll(GL_POINTS, count, points, index);
}

void ZenScene::markers(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                       const unsigned int* index) const
{
    m_gl->pen.wear(makeUp, true);
    const ZenDirector* const all = director();
    const ZenMarkerType type = makeUp->markerType();
    const unsigned int size = makeUp->markerScale();
    for (unsigned int i = 0; i < count; ++i) {
        const Zen3dPoint& point = points[index ? index[i] : i];
        glRasterPos3f(point.x, point.y, point.z);
        if (isOffScreenRenderer())
            all->immediateMarker(type, size);
        else
            glCallList(static_cast<GLuint>(all->marker(type, size)));
    }
}

void ZenScene::line(const ZenMakeUp* makeUp, const Zen3dPoint& from, const Zen3dPoint& to) const
{
    m_gl->pen.wear(makeUp, true);
    glBegin(GL_LINES);
    send(from);
    send(to);
    glEnd();
}

void ZenScene::polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen3dPoint* points,
                        const unsigned int indexCount, const unsigned int* index) const
{
    m_gl->pen.wear(makeUp, true);
    const bool picks = indexCount && index;
    sendAll(GL_LINE_STRIP, picks ? indexCount : count, points, picks ? index : nullptr);
}

void ZenScene::box(const ZenMakeUp* makeUp, const Zen3dVolume& volume) const
{
    const Zen3dPoint a = volume.origin, b = volume.corner();
    const Zen3dPoint left[] = {{a.x, b.y, a.z}, {a.x, a.y, a.z}, {a.x, a.y, b.z}, {a.x, b.y, b.z}, {a.x, b.y, a.z}};
    m_gl->pen.wear(makeUp, true);
    glBegin(GL_LINE_STRIP);
    for (const Zen3dPoint& corner : left)
        send(corner);
    for (const Zen3dPoint& corner : left)
        send({b.x, corner.y, corner.z});
    glEnd();
    glBegin(GL_LINES);
    for (const int i : {1, 3, 2}) {
        send(left[i]);
        send({b.x, left[i].y, left[i].z});
    }
    glEnd();
}

void ZenScene::rectangle(const ZenMakeUp* makeUp, const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c,
                         const Zen3dPoint& d, unsigned long fill) const
{
    m_gl->pen.wear(makeUp, !fill);
    if (fill)
        count(2);
    const Zen3dPoint corners[] = {a, b, c, d};
    sendAll(fill ? GL_POLYGON : GL_LINE_LOOP, 4, corners, nullptr);
}

void ZenScene::string(const ZenMakeUp* makeUp, const ZenMakeUp* selection, const Zen3dLabel* label) const
{
    const bool filled = makeUp->frontStyle() == ZenFaceFilled;
    const bool isLit = filled && label->makeUp()->vfont() && label->makeUp()->vfont()->bezier();
    std::optional<Zen3dVolume> textured;
    if (renderTextureCoordinate(makeUp))
        textured = label->bbox3d(0);
    label->forEachContour(filled, [&](const Zen3dLabel::Contour& contour) {
        m_gl->pen.wear(label->isInSelection(contour.character) ? selection : makeUp, !isLit);
        const auto sendPoint = [&](const Zen3dPoint& point) {
            if (textured) {
                const float scale = 1 / std::max(textured->size.x, textured->size.y);
                glTexCoord2f((point.x - textured->origin.x) * scale, (point.y - textured->origin.y) * scale);
            }
            send(point);
        };
        if (contour.triangles.empty()) {
            glBegin(GL_LINE_STRIP);
            std::for_each(contour.points.begin(), contour.points.end(), sendPoint);
        } else {
            count(contour.triangles.size() / 3);
            glNormal3f(0, 0, 1);
            glBegin(GL_TRIANGLES);
            for (const unsigned short index : contour.triangles)
                sendPoint(contour.points[index]);
        }
        glEnd();
        return false;
    });
}
