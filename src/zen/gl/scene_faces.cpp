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
#include <vector>

namespace {

bool isSame(const ZenRGB& a, const ZenRGB& b)
{
    constexpr float tiny = 1e-6f;
    return std::fabs(a.red - b.red) < tiny && std::fabs(a.green - b.green) < tiny && std::fabs(a.blue - b.blue) < tiny;
}

// Draws faces one after the other. A face without a colour of its own has that of the last coloured face before it.
// Faces that are turned away are sent, too: OpenGL leaves them out faster, and the colours do not depend on the view.
class FaceDrawing {
public:
    FaceDrawing(const ZenScene* scene, const ZenMakeUp* makeUp, unsigned long face) :
        m_pen(scene->gl().pen), m_fills(face != 0), m_textured(scene->renderTextureCoordinate(makeUp) != 0)
    {
    }
    ~FaceDrawing()
    {
        if (m_color)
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
        if (vertices.colors) {
            m_pen.beginVertexColors();
        } else if (color && !(m_color && isSame(*m_color, *color))) {
            m_color = color;
            m_pen.color(*color);
        }
        glBegin(!m_fills ? GL_LINE_STRIP : count == 3 ? GL_TRIANGLES : count == 4 ? GL_QUADS : GL_POLYGON);
        if (m_fills && !vertices.normals && (normal || m_pen.needsNormals())) {
            Zen3dVector own;
            if (!normal)
                ZenVertexData::computeNormal(count, vertices.points, vertices.points4d, vertices.pointIndex, own);
            glNormal3fv(normal ? &normal->x : &own.x);
        }
        for (unsigned int i = 0; i < count; ++i)
            vertices.send(i);
        glEnd();
        vertices.reset();
        if (vertices.colors)
            m_pen.endVertexColors();
    }

private:
    const ZenGlPen& m_pen;
    const bool m_fills, m_textured;
    const ZenRGB* m_color = nullptr;
    unsigned int m_count = 0;
};

// The colours, materials and normals that change from face to face of a series. Each kind that is used must be set
// before the first vertex of a strip: Mesa tears a recorded strip apart where a new kind begins in its middle.
class FaceLooks {
public:
    FaceLooks(const ZenGlPen& pen, const ZenRGB* colors, const ZenColor* const* materials, const Zen3dVector* normals) :
        m_pen(pen), m_colors(colors), m_materials(materials), m_normals(normals)
    {
    }

    bool hasColors() const { return m_colors || m_materials; }

    void begin(GLenum kind, unsigned int face, unsigned int end)
    {
        if (m_materials)
            m_pen.forgetMaterial();
        glBegin(kind);
        apply(face, end);
    }

    // Sets the look of a face before its last vertex, which the next faces before `end` may share. A face without an
    // area has no normal: then the normal of the next face counts.
    void apply(unsigned int face, unsigned int end)
    {
        if (m_materials) {
            if (m_materials[face])
                m_material = m_materials[face];
            m_material ? m_pen.material(*m_material) : m_pen.restore();
        }
        if (m_colors)
            glColor3fv(&m_colors[face].red);
        if (!m_normals)
            return;
        unsigned int lit = face;
        while (m_normals[lit] == Zen3dVector() && lit + 1 < std::min(face + 3, end))
            ++lit;
        glNormal3fv(&m_normals[lit].x);
    }

private:
    const ZenGlPen& m_pen;
    const ZenRGB* const m_colors;
    const ZenColor* const* const m_materials;
    const Zen3dVector* const m_normals;
    const ZenColor* m_material = nullptr; // null for that of the makeup
};

// A quad gets the look that is set when its second pair of vertices is sent.
void drawMeshRow(const ZenGlVertices& vertices, FaceLooks& looks, unsigned int row, unsigned int columns)
{
    const unsigned int here = row * (columns + 1), next = here + columns + 1;
    const unsigned int firstFace = row * columns, end = firstFace + columns;
    looks.begin(GL_QUAD_STRIP, firstFace, end);
    for (unsigned int i = 0; i <= columns; ++i) {
        if (i >= 2)
            looks.apply(firstFace + i - 1, end);
        vertices.send(next + i);
        vertices.send(here + i);
    }
    glEnd();
}

void drawStrip(GLenum kind, const ZenGlVertices& vertices, FaceLooks& looks, unsigned int first, unsigned int count,
               unsigned int firstFace)
{
    if (count < 3)
        return;
    const unsigned int end = firstFace + count - 2;
    looks.begin(kind, firstFace, end);
    for (unsigned int i = 0; i < count; ++i) {
        if (i >= 3)
            looks.apply(firstFace + i - 2, end);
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
    const ZenShare* const shared = series->normals();
    const bool hasNormals = shared && shared->cardinal() >= faces;
    std::vector<Zen3dVector> computed;
    if (!vertices.normals && !hasNormals && pen.needsNormals())
        computed = ZenFaceNormals(*series);
    const Zen3dVector* const normals = hasNormals ? shared->normals() : computed.empty() ? nullptr : computed.data();
    FaceLooks looks(pen, ownColors || faceMaterials ? nullptr : faceColors, ownColors ? nullptr : faceMaterials,
                    vertices.normals ? nullptr : normals);
    if (ownColors)
        pen.beginVertexColors();

    const auto sendFace = [&](unsigned int face) {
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
            const unsigned int length = std::min({series->vertexInTriangleStrip(strip), // may be any number
                                                  series->vertexCardinal() - first, faces - face + 2});
            drawStrip(GL_TRIANGLE_STRIP, vertices, looks, first, length, face);
            first += length;
            face += length > 2 ? length - 2 : 0;
        }
        break;
    default:
        if (size <= 4) {
            looks.begin(size == 3 ? GL_TRIANGLES : GL_QUADS, 0, 1);
            for (unsigned int face = 0; face < faces; ++face) {
                looks.apply(face, face + 1);
                sendFace(face);
            }
            glEnd();
            break;
        }
        for (unsigned int face = 0; face < faces; ++face) {
            looks.begin(GL_POLYGON, face, face + 1);
            sendFace(face);
            glEnd();
        }
    }
    vertices.reset();
    if (ownColors)
        pen.endVertexColors();
    if (looks.hasColors()) {
        // glColorMaterial() changes nothing here. Without this call, Mesa's display lists believe that the materials
        // from before the last faces are still set, and leave out materials that equal them.
        glColorMaterial(GL_FRONT_AND_BACK, GL_DIFFUSE);
        pen.restore();
    }
}

// The sign of a face's area on the screen tells its side. A face that reaches behind the viewer is left to OpenGL.
unsigned long ZenScene::renderFace(ZenCullingMode cull, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                   const unsigned int* index, unsigned int count) const
{
    const ZenSceneGl::Hiding& hiding = m_gl->hiding;
    if (!hiding.on || cull == ZenCullNone || count < 3)
        return 1;
    if (cull == ZenCullBoth)
        return 0;
    const Zen3dMatrix& toScreen = hiding.toScreen ? *hiding.toScreen : m_worldToScreen;
    float firstX = 0, firstY = 0, x = 0, y = 0, area = 0;
    for (unsigned int i = 0; i < count; ++i) { // all corners, since the first three may lie on a line
        const unsigned int number = index ? index[i] : i;
        Zen4dPoint p = points ? points[number].to4dPoint() : points4d[number];
        toScreen.apply(p);
        if (p.w <= 0)
            return 1;
        if (i == 0) {
            firstX = p.x / p.w;
            firstY = p.y / p.w;
        }
        const float nextX = p.x / p.w - firstX, nextY = p.y / p.w - firstY;
        area += x * nextY - nextX * y;
        x = nextX;
        y = nextY;
    }
    return cull == ZenCullBack ? area < 0 : area > 0;
}
