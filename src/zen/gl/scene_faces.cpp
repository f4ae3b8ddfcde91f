// Polygons, and series of many faces.

#include "geometry3d/face_walk.h"
#include "gl/scene_gl.h"
#include "gl/vertices.h"

#include <zen/face_set.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scene.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

bool isSame(const ZenRGB& a, const ZenRGB& b)
{
    constexpr float tiny = 1e-6f;
    return std::fabs(a.red - b.red) < tiny && std::fabs(a.green - b.green) < tiny && std::fabs(a.blue - b.blue) < tiny;
}

// Draws faces one after the other. A face without a colour of its own has that of the face before it.
class FaceDrawing {
public:
    FaceDrawing(const ZenScene* scene, const ZenMakeUp* makeUp, unsigned long face) :
        m_scene(scene), m_pen(scene->gl().pen), m_makeUp(makeUp), m_fills(face != 0),
        m_textured(scene->renderTextureCoordinate(makeUp) != 0), m_cull(m_pen.worn(makeUp)->cull())
    {
    }
    ~FaceDrawing()
    {
        if (m_touched)
            m_pen.restore();
    }
    FaceDrawing(const FaceDrawing&) = delete;
    FaceDrawing& operator=(const FaceDrawing&) = delete;

    void draw(const ZenVertexData& data, const ZenRGB* color, const Zen3dVector* normal)
    {
        const unsigned int number = m_count++;
        const ZenGlVertices vertices(data, m_textured);
        const unsigned int count = data.vertexCardinal();
        if (!vertices.hasPoints()) {
            ZenError("ZenScene::polygon : No point available (%d). \n", static_cast<int>(number));
            return;
        }
        if (m_fills && !m_scene->renderFace(m_cull, vertices.points, vertices.points4d, vertices.pointIndex, count))
            return;
        if (vertices.colors) {
            m_touched = true;
            m_pen.beginVertexColors();
        } else if (color && !(m_color && isSame(*m_color, *color))) {
            m_touched = true;
            m_color = *color;
            m_pen.color(*color);
        }
        glBegin(!m_fills ? GL_LINE_STRIP : count == 3 ? GL_TRIANGLES : count == 4 ? GL_QUADS : GL_POLYGON);
        if (m_fills && normal && !vertices.normals)
            glNormal3fv(&normal->x);
        for (unsigned int i = 0; i < count; ++i)
            vertices.send(i);
        glEnd();
        if (vertices.colors)
            m_pen.endVertexColors();
    }

private:
    const ZenScene* const m_scene;
    const ZenGlPen& m_pen;
    const ZenMakeUp* const m_makeUp;
    const bool m_fills, m_textured;
    const ZenCullingMode m_cull;
    std::optional<ZenRGB> m_color;
    bool m_touched = false;
    unsigned int m_count = 0;
};

// What changes from face to face of a series.
struct FaceLooks {
    const ZenGlPen& pen;
    const ZenRGB* colors;
    const ZenColor* const* materials;
    const Zen3dVector* normals;

    void apply(unsigned int face) const
    {
        if (materials && materials[face])
            pen.material(*materials[face]);
        if (colors)
            glColor3fv(&colors[face].red);
        if (normals)
            glNormal3fv(&normals[face].x);
    }
};

// A quad is complete with its second pair, and has what is set then.
void drawMeshRow(const ZenGlVertices& vertices, const FaceLooks& looks, unsigned int row, unsigned int columns)
{
    const unsigned int here = row * (columns + 1), next = here + columns + 1;
    glBegin(GL_QUAD_STRIP);
    looks.apply(row * columns);
    for (unsigned int i = 0; i <= columns; ++i) {
        if (i >= 2)
            looks.apply(row * columns + i - 1);
        vertices.send(next + i);
        vertices.send(here + i);
    }
    glEnd();
}

void drawStrip(GLenum kind, const ZenGlVertices& vertices, const FaceLooks& looks, unsigned int first,
               unsigned int count, unsigned int firstFace)
{
    if (count < 3)
        return;
    glBegin(kind);
    looks.apply(firstFace);
    for (unsigned int i = 0; i < count; ++i) {
        if (i >= 3)
            looks.apply(firstFace + i - 2);
        vertices.send(first + i);
    }
    glEnd();
}

} // namespace

void ZenScene::count(unsigned long triangles) const
{
    if (m_counts)
        m_gl->triangles += triangles;
}

void ZenScene::polygon(const ZenMakeUp* makeUp, const ZenPolygon* polygon, const ZenRGB* color,
                       const Zen3dVector* normal, unsigned long face) const
{
    m_gl->wear(makeUp, !face);
    count(polygon->vertexCardinal() > 2 ? polygon->vertexCardinal() - 2 : 0);
    FaceDrawing(this, makeUp, face).draw(*polygon, color, normal);
}

void ZenScene::polygon(const ZenMakeUp* makeUp, const ZenFaceSet* faces, unsigned long face) const
{
    m_gl->wear(makeUp, !face);
    FaceDrawing drawing(this, makeUp, face);
    for (const std::unique_ptr<ZenFace>& each : faces->faces()) {
        count(each->vertexCardinal() > 2 ? each->vertexCardinal() - 2 : 0);
        drawing.draw(*each, each->color(), each->normal());
    }
}

void ZenScene::series(const ZenMakeUp* makeUp, const ZenSeries* series, const ZenRGB* faceColors,
                      const ZenColor* const* faceMaterials) const
{
    const ZenGlPen& pen = m_gl->pen;
    m_gl->wear(makeUp, false);
    const ZenGlVertices vertices(*series, renderTextureCoordinate(makeUp) != 0);
    const unsigned int size = series->vertexPerFace(), faces = series->faceCardinal();
    const bool isWhole = series->seriesType() != QuadMesh || ZenHasAllVertices(*series);
    if (!vertices.hasPoints() || faces == 0 || size < 3 || !isWhole)
        return;
    count(static_cast<unsigned long>(faces) * (size - 2));

    const bool ownColors = vertices.colors != nullptr;
    const ZenShare* const normals = vertices.normals ? nullptr : series->normals();
    const FaceLooks looks{pen, ownColors || faceMaterials ? nullptr : faceColors, ownColors ? nullptr : faceMaterials,
                          normals && normals->cardinal() >= faces ? normals->normals() : nullptr};
    if (ownColors)
        pen.beginVertexColors();

    const ZenCullingMode cull = pen.worn(makeUp)->cull();
    const auto isSeen = [&](unsigned int face) {
        const unsigned int first = face * size;
        return renderFace(cull, vertices.pointsFrom(first), vertices.points4dFrom(first), vertices.indexFrom(first),
                          size) != 0;
    };
    const auto sendFace = [&](unsigned int face) {
        looks.apply(face);
        for (unsigned int i = 0; i < size; ++i)
            vertices.send(face * size + i);
    };
    switch (series->seriesType()) {
    case QuadMesh:
        for (unsigned int row = 0; row < series->rows(); ++row)
            drawMeshRow(vertices, looks, row, series->columns());
        break;
    case TriStrip:
        drawStrip(GL_TRIANGLE_STRIP, vertices, looks, 0, series->vertexCardinal(), 0);
        break;
    case TriFan:
        drawStrip(GL_TRIANGLE_FAN, vertices, looks, 0, series->vertexCardinal(), 0);
        break;
    case RowsTriStrip:
        for (unsigned int strip = 0, first = 0, face = 0; strip < series->rows(); ++strip) {
            const unsigned int length = std::min({series->vertexInTriangleStrip(strip), // which may promise any number
                                                  series->vertexCardinal() - first, faces - face + 2});
            drawStrip(GL_TRIANGLE_STRIP, vertices, looks, first, length, face);
            first += length;
            face += length > 2 ? length - 2 : 0;
        }
        break;
    default:
        if (size <= 4) {
            glBegin(size == 3 ? GL_TRIANGLES : GL_QUADS);
            for (unsigned int face = 0; face < faces; ++face)
                if (isSeen(face))
                    sendFace(face);
            glEnd();
            break;
        }
        for (unsigned int face = 0; face < faces; ++face) {
            if (!isSeen(face))
                continue;
            glBegin(GL_POLYGON);
            sendFace(face);
            glEnd();
        }
    }
    if (ownColors)
        pen.endVertexColors();
    if (ownColors || looks.colors || looks.materials)
        pen.restore();
}

// By the sign of its area on the screen. What reaches behind the viewer is left to OpenGL.
unsigned long ZenScene::renderFace(ZenCullingMode cull, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                   const unsigned int* index, unsigned int count) const
{
    const ZenSceneGl::Hiding& hiding = m_gl->hiding;
    if (!hiding.on || cull == ZenCullNone || count < 3)
        return 1;
    if (cull == ZenCullBoth)
        return 0;
    const Zen3dMatrix& toScreen = hiding.toScreen ? *hiding.toScreen : m_worldToScreen;
    float x[3], y[3];
    for (unsigned int i = 0; i < 3; ++i) {
        const unsigned int number = index ? index[i] : i;
        Zen4dPoint p = points ? points[number].to4dPoint() : points4d[number];
        toScreen.apply(p);
        if (p.w <= 0)
            return 1;
        x[i] = p.x / p.w;
        y[i] = p.y / p.w;
    }
    const float area = (x[0] * y[1] - x[1] * y[0]) + (x[1] * y[2] - x[2] * y[1]) + (x[2] * y[0] - x[0] * y[2]);
    return cull == ZenCullBack ? area < 0 : area > 0;
}
